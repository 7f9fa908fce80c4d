/*
 * Keeps a pooled pointer on its targets and tells its owner when it is hidden or a cycle ends.
 * Show empties the target list, so it has to run before Set, which stores the owner and the first
 * target; Add appends more. On each view update the destroyed targets are dropped, and
 * currentTarget, a fractional position along the list, picks the two neighbours that Follow
 * blends. Subclasses move that position, end the cycles and may replace Follow. Hide despawns the
 * object for later reuse.
 */
#include "gui/pointers/FloatingElement.h"

#include "engine/animation/Tweens.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "gui/pointers/FloatingGUI.h"

namespace Tolvar::SDK {

namespace {

constexpr float PointerFadeSeconds = 0.2f;
constexpr float WidgetOffsetScale = 0.85f;

// Widgets of a world canvas, such as the contents of bubbles, are seen through the game camera.
bool IsScreenWidget(const SceneObject& object) {
    const Ref<Canvas> canvas = Rect::Of(&object) != nullptr ? Canvas::Around(object) : nullptr;
    return canvas && canvas->GetCamera() == GUIManager::Camera();
}

}  // namespace

constinit StaticEvent<const OwnerKey&> FloatingElement::OnCycleEnd, FloatingElement::OnHidden;

void FramePadding::Describe(TypeBuilder<FramePadding>& type) {
    type.Field("left", &FramePadding::left)
        .Field("bottom", &FramePadding::bottom)
        .Field("right", &FramePadding::right)
        .Field("top", &FramePadding::top);
}

void FloatingElement::Describe(TypeBuilder<FloatingElement>& type) { type.Base<SpawnableProp>(); }

void FloatingElement::OnCreate() {
    alphaTweener = Find<AlphaTween>();
    if (alphaTweener) alphaTweener->SetDuration(PointerFadeSeconds);
    GetObject().FindOrAdd<Canvas>().SetTakesTouches(false);
}

void FloatingElement::OnEnable() {
    if (!alphaTweener) return;
    // The fade starts from zero on each activation, so a pointer that is switched off and on again
    // fades in anew.
    alphaTweener->SetFactor(0);
    alphaTweener->PlayForward();
}

void FloatingElement::Show() {
    targets.clear();
    currentTarget = 0;
    OnShow();
    if (!alphaTweener) return;
    // The object is reused, so handlers left from an earlier showing must not fire in this one.
    alphaTweener->OnFinished.Clear();
    alphaTweener->PlayForward();
}

// The event comes last, because a handler may show another pointer, which can be this object again.
void FloatingElement::Hide() {
    OnHide();
    // The owner is taken out before the event, so a handler that shows this object again can set a
    // new owner without losing it here.
    const OwnerKey lastOwner = std::exchange(owner, {});
    Despawn();
    if (!lastOwner.IsEmpty()) OnHidden.Raise(lastOwner);
}

void FloatingElement::Set(SceneObject& target, Vec3 offset, Ease ease, const OwnerKey& newOwner) {
    owner = newOwner;
    // Undoes the order that AttachAbove may have set for an earlier widget; a target in the world
    // needs none.
    GetObject().FindOrAdd<Canvas>().SetOwnOrder(false);
    if (IsScreenWidget(target)) AttachAbove(target);
    targets.clear();
    Add(target, offset, ease);
}

// Moves the pointer to the outermost canvas, where no list clips or lays it out, and above every canvas on the way.
void FloatingElement::AttachAbove(const SceneObject& widget) {
    const Ref<Canvas> own = Find<Canvas>();
    SceneObject* outermost = nullptr;
    int order = 0;
    for (SceneObject* ancestor = widget.Parent(); ancestor != nullptr; ancestor = ancestor->Parent()) {
        const Ref<Canvas> canvas = ancestor->Find<Canvas>();
        if (!canvas) continue;
        outermost = ancestor;
        if (canvas->SortingOrder() <= 0) continue;
        // Ancestor canvases with orders 5 and 20 raise the result to 6 and then 21. If none is
        // above zero, the order stays 0 and the pointer gets no order of its own.
        order = std::max(order, canvas->SortingOrder() + 1);
        own->SetSortingLayer(canvas->GetSortingLayer());
    }
    if (outermost != nullptr) GetObject().SetParent(outermost, SceneObject::Keep::LocalPlace);
    GetObject().SetLocalRotation({});
    own->SetSortingOrder(order);
    own->SetOwnOrder(order > 0);
}

void FloatingElement::Add(SceneObject& target, Vec3 offset, Ease ease) {
    if (!IsScreenWidget(target)) return targets.push_back({&target, offset, CoordSpace::WorldSpace, ease});
    const Rect& rect = *Rect::Of(&target);
    // The shift runs from the pivot. A 100 by 40 widget with its pivot at (0, 0) and an offset of
    // (0, 1) gives x = 100 * 0.5 = 50 and y = 40 * (0.5 + 0.85) = 54.
    const Vec2 shift = rect.Size() * (Vec2(0.5f, 0.5f) - rect.Pivot() + Vec2(offset.x, offset.y) * WidgetOffsetScale);
    targets.push_back({&target, {shift.x, shift.y, 0}, CoordSpace::UISpace, ease});
}

FloatingElement::TargetElement FloatingElement::GetTarget(int index) const {
    // The empty case must be handled first, because the upper bound of the clamp would be -1.
    return targets.empty() ? TargetElement() : targets[static_cast<size_t>(std::clamp(index, 0, TargetCount() - 1))];
}

void FloatingElement::SetCurrentTarget(float position) {
    currentTarget = Clamp(position, 0, static_cast<float>(std::max(TargetCount() - 1, 0)));
}

Vec2 FloatingElement::GetPosition(Vec3 position, Vec3 offset, const SceneObject& parent, CoordSpace space) {
    const bool isWidget = space == CoordSpace::UISpace;
    const Ref<Camera> guiCamera = GUIManager::Camera(), seenBy = isWidget ? guiCamera : Camera::Main();
    if (!guiCamera || !seenBy) return {};
    const Vec3 screen = seenBy->WorldToScreen(isWidget ? position : position + offset);
    // A world offset is added before the projection, so it shrinks with distance under a
    // perspective camera. A widget's offset is in canvas units already and is added afterwards.
    const Vec3 local = guiCamera->ScreenToPlane({screen.x, screen.y}, parent) + (isWidget ? offset : Vec3());
    return {local.x, local.y};
}

Vec2 FloatingElement::GetPosition(const TargetElement& target) const {
    if (!target.Target) return {};
    return GetPosition(target.Target->Position(), target.Offset, *GetObject().Parent(), target.Space);
}

bool FloatingElement::KeepLivingTargets() {
    std::erase_if(targets, [](const TargetElement& target) { return !target.Target; });
    return !targets.empty();
}

void FloatingElement::OnViewUpdate() {
    if (!KeepLivingTargets()) return FloatingGUI::CheckUnused();
    if (!IsActiveAndEnabled() || GetObject().Parent() == nullptr) return;
    // With currentTarget at 1.25, the pointer is a quarter of the way from target 1 to target 2.
    // At the last target both calls return the same one.
    const int index = static_cast<int>(currentTarget);
    Follow(GetTarget(index), GetTarget(index + 1), currentTarget - static_cast<float>(index));
}

void FloatingElement::Follow(const TargetElement& left, const TargetElement& right, float mix) {
    Vec2 position = GetPosition(left);
    if (left.Target != right.Target) position += (GetPosition(right) - position) * Eased(left.Tweener, mix);
    GetObject().SetLocalPosition({position.x, position.y, 0});
}

void FloatingElement::EndCycle() const {
    // Passes a copy, because a handler may hide this pointer, which empties the owner.
    if (!owner.IsEmpty()) OnCycleEnd.Raise(OwnerKey(owner));
}

}  // namespace Tolvar::SDK
