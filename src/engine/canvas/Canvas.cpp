/*
 * Fits canvases to their cameras and runs the canvas step of the frame. UpdateAll first sizes the
 * canvases, then runs the marked layouts, and then lets each standalone canvas place its parts and
 * build their meshes. Nested canvases without their own order are handled by the outer one. Static
 * change counters tell the cached results, such as the outer canvas, when they are out of date.
 */
#include "engine/canvas/Canvas.h"

#include <algorithm>

#include "engine/canvas/Layout.h"
#include "engine/canvas/Lettering.h"
#include "engine/drawing/Camera.h"
#include "engine/log/Log.h"

namespace Engine {

void Canvas::Describe(TypeBuilder<Canvas>& type) {
    type.Name("Canvas")
        .Base<Drawable>()
        .Companion<Rect>()
        .Field("camera", &Canvas::camera)
        .Field("ownOrder", &Canvas::ownOrder)
        .Field("takesTouches", &Canvas::takesTouches);
}

Canvas::Canvas() { SetSortingLayer(SortingLayer::Interface); }

Ref<Canvas> Canvas::Around(const SceneObject& object) { return object.FindAbove<Canvas>(Search::All); }

// The result is cached until treeChanges moves, so changes to the nesting must be reported through
// NoteTreeChange.
const Canvas* Canvas::Outer() const {
    if (outerFoundAt != treeChanges) {
        outerFoundAt = treeChanges;
        const SceneObject* parent = GetObject().Parent();
        outer = parent != nullptr ? Around(*parent) : nullptr;
    }
    return outer.Get();
}

bool Canvas::IsOn() const { return IsActiveAndEnabled() && (Outer() == nullptr || Outer()->IsOn()); }

// This decides which canvas collects the parts below, so the outer canvas must collect anew as
// well.
void Canvas::SetOwnOrder(bool hasOwnOrder) {
    ownOrder = hasOwnOrder;
    NoteTreeChange();
}

// The screen ----------------------------------------------------------------------------------------------------------

Ref<Camera> Canvas::OwnCamera() const { return camera || Outer() == nullptr ? camera : Outer()->OwnCamera(); }

Ref<Camera> Canvas::GetCamera() const {
    const Ref<Camera> own = OwnCamera();
    return own ? own : Camera::Main();
}

void Canvas::SetCamera(Ref<Camera> newCamera) {
    camera = newCamera;
    FitToScreen();
}

// A screen of 1080 x 1920 gives 1080 / 720 = 1.5 pixels per unit.
float Canvas::ScaleOn(Vec2 screen) { return std::min(screen.x, screen.y) / ShorterSide; }

// Without a camera of its own, the canvas measures a vertical line through the camera that shows
// it: 100 units spanning 150 pixels give 1.5. With no camera at all the factor is 1.
float Canvas::ScaleFactor() const {
    if (camera) return ScaleOn(camera->PixelSize());
    const Ref<Camera> from = GetCamera();
    if (!from) return 1;
    constexpr float Length = 100;  // of the measured line; one unit may be too short to measure
    const Matrix4& world = GetObject().ToWorld();
    const Vec3 foot = from->WorldToScreen(world.Point({})), head = from->WorldToScreen(world.Point({0, Length, 0}));
    return (Vec2{head.x, head.y} - Vec2{foot.x, foot.y}).Length() / Length;
}

// At 1080 x 1920 pixels and factor 1.5 the canvas becomes 720 x 1280 units. At object scale 1, the
// camera size is then half the height, 640.
void Canvas::FitToScreen() {
    if (!camera) return;
    const SceneObject& object = GetObject();
    Rect& rect = *Rect::Of(&object);
    rect.SetSize(camera->PixelSize() / ScaleFactor());

    // The camera stands in the middle of the canvas, so it doesn't matter which of the two moves the other.
    constexpr float Depth = 1000;
    camera->SetOrthographic(true);
    camera->SetPlanes(-Depth, Depth);
    camera->SetSize(rect.Size().y * object.Scale().y / 2);
    SceneObject& eye = camera->GetObject();
    const Vec2 center = rect.Area().Center();
    const Vec3 middle = object.ToWorld().Point({center.x, center.y, 0});
    if (eye.Position() != middle) eye.SetPosition(middle);
    // Two axes fix the whole orientation, so the third needs no comparison.
    const bool isTurned = eye.ForwardAxis() != object.ForwardAxis() || eye.UpAxis() != object.UpAxis();
    if (isTurned) eye.SetRotation(object.Rotation());
}

// The frame -----------------------------------------------------------------------------------------------------------

template<class F>
void Canvas::ForEach(F&& step) {
    const std::vector<Component*>& all = Type::Of<Canvas>().Living();
    // Indexing with a fresh size on each pass stays valid if a step makes the list grow, where
    // iterators could dangle.
    for (size_t i = 0; i < all.size(); ++i) {
        auto* canvas = static_cast<Canvas*>(all[i]);
        Guard(canvas, [&] { step(*canvas); });
    }
}

void Canvas::FitAllToScreen() {
    ForEach([](Canvas& canvas) { canvas.FitToScreen(); });
}

void Canvas::UpdateAll() {
    FitAllToScreen();
    Layout::RunMarked();
    // If the glyph atlas fills up and is cleared, the texts typeset before that need another round.
    constexpr int MostRounds = 3;
    for (int round = 0; round < MostRounds; ++round) {
        const uint32_t generation = Lettering::Generation();
        ForEach([](Canvas& canvas) {
            if (!canvas.StandsAlone() || !canvas.IsOn()) return;
            canvas.PlaceParts();
            canvas.BuildMeshes();
        });
        // If the generation goes from 4 to 5 during a round, another round runs; if it then stays
        // at 5, the loop ends.
        if (generation == 0 || generation == Lettering::Generation()) break;
    }
}

void Canvas::Reset() {
    Layout::Reset();
    Graphic::Reset();
    Lettering::Reset();
}

// Filled fields bypass SetCamera and SetOwnOrder, so their follow-up work is done here.
void Canvas::OnFilled() {
    FitToScreen();
    NoteTreeChange();
    SortAnew();
}

void Canvas::OnEnable() {
    Drawable::OnEnable();
    NoteTreeChange();
    FitToScreen();
}

void Canvas::OnDisable() {
    Drawable::OnDisable();
    NoteTreeChange();
}

}  // namespace Engine
