#pragma once

#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/drawing/Drawable.h"

namespace Engine {

class Opacity;

/// Draws the graphics on its object and descendants in tree order, and hit-tests them.
///
/// A canvas with its own camera fills that camera's view; one unit is a pixel on a screen whose shorter side is 720
/// pixels. Other canvases lie in the world and use their objects' scale. A nested canvas is part of the outer one
/// unless it has its own order. A disabled canvas isn't drawn, hit-tested or laid out, but its objects keep updating.
class Canvas final : public Drawable {
public:
    static constexpr float ShorterSide = 720;
    /// Canvas units per world unit of a sprite: a sprite with 100 pixels per unit gets one canvas unit per pixel.
    static constexpr float UnitsPerSpriteUnit = 100;

    static void Describe(TypeBuilder<Canvas>& type);
    Canvas();

    /// Returns the nearest canvas on the object or its ancestors, enabled or not.
    static Ref<Canvas> Around(const SceneObject& object);

    /// Returns the camera that draws this canvas; the main camera for a world canvas.
    Ref<Camera> GetCamera() const;
    /// Sets an orthographic camera, which the canvas positions and sizes.
    void SetCamera(Ref<Camera> newCamera);
    /// How many pixels a unit takes on the screen.
    float ScaleFactor() const;
    /// The same for every canvas that fills a screen of this size in pixels.
    static float ScaleOn(Vec2 screen);

    void SetOwnOrder(bool hasOwnOrder);
    bool TakesTouches() const { return takesTouches; }
    void SetTakesTouches(bool takes) { takesTouches = takes; }
    /// Returns whether this canvas and all enclosing ones are enabled.
    bool IsOn() const;

    /// Returns whether the graphic was visible in the last frame: enabled, not faded out and not fully masked.
    static bool Shows(const Graphic& graphic);

    // Touches --------------------------------------------------------------------------------------------------------

    /// One hit-test result.
    struct Hit {
        Ref<SceneObject> object;
        Ref<Canvas> canvas;
    };
    struct HitTest {
        Canvas& canvas;
        std::vector<Hit>& hits;  // front to back; handlers may edit the list
        Vec2 screenPoint;
    };
    /// Raised after each hit test of a canvas, even if nothing was hit.
    static StaticEvent<const HitTest&> OnHits;
    /// Returns all UI hits at a screen point, front to back, after the OnHits handlers have run.
    static std::vector<Hit> HitsAt(Vec2 screenPoint);

    // For the frame and the other classes of this folder -------------------------------------------------------------

    /// The frame's canvas step: layout where something changed, then texts and meshes.
    static void UpdateAll();
    /// Resizes all canvases after the screen size has changed.
    static void FitAllToScreen();
    static void Reset();
    /// Call it when a canvas element was added, removed or moved in the tree.
    static void NoteTreeChange() { ++treeChanges; }
    /// Call it when the appearance of a canvas element has changed.
    static void NoteLookChange() { ++lookChanges; }

    Bounds WorldBounds() const override { return bounds; }
    void Draw(Gpu::Pass& pass, const Camera& camera) override;
    void OnCreate() override { FitToScreen(); }
    void OnFilled() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// The position of an object's plane on the canvas.
    struct Placement {
        Vec2 right{1, 0}, up{0, 1}, origin;

        Vec2 Point(Vec2 point) const { return origin + right * point.x + up * point.y; }
        Rectangle Around(const Rectangle& area) const;
        /// Returns whether a point of the canvas lies in an area of the object.
        bool Covers(const Rectangle& area, Vec2 point) const;
    };
    /// State shared by all parts below an object that has a mask, an Opacity or a nested canvas.
    struct Group {
        int outer;
        const Rect* mask = nullptr;
        const Opacity* veil = nullptr;
        const Canvas* canvas = nullptr;

        Placement place = {};  // of the mask
        Rectangle area = {};   // the intersection of all masks, in canvas space
        bool isMasked = false;
        float opacity = 1;
    };
    struct Part {
        Graphic* graphic;
        const Rect* rect;
        int group;

        Placement place = {};
        bool isSeen = false;
    };

    /// An object that has no Rect to report when its children are reordered.
    struct Folder {
        Ref<const SceneObject> object;
        std::vector<SceneObject*> children;
    };

    const Canvas* Outer() const;
    /// Returns none for a world canvas, which every camera sees.
    Ref<Camera> OwnCamera() const;
    bool StandsAlone() const { return ownOrder || Outer() == nullptr; }
    template<class F>
    static void ForEach(F&& step);
    void FitToScreen();

    bool HasOldParts() const;
    void Collect();
    void Collect(const SceneObject& object, int group);
    int AddGroup(const Group& group);
    /// Updates the placements used for drawing and hit-testing.
    void PlaceParts();
    void Place(Group& group, const Matrix4& toCanvas) const;
    void Place(Part& part, const Matrix4& toCanvas) const;
    static Placement PlacementOf(const SceneObject& object, const Matrix4& toCanvas);
    void BuildMeshes();
    void UpdateBounds();
    static uint64_t ChangesNow();
    bool IsSharp(const Part& part) const;
    Rectangle OnScreen(const Rectangle& area, const Camera& from) const;

    bool IsTouchable(const Part& part, Vec2 point) const;
    void FindHits(const Camera& from, Vec2 screenPoint, std::vector<Hit>& hits);

    static inline uint64_t treeChanges = 0, lookChanges = 0;

    Ref<Camera> camera;
    bool ownOrder = false, takesTouches = true;

    mutable Ref<Canvas> outer;
    mutable uint64_t outerFoundAt = ~0ull;

    std::vector<Group> groups;
    std::vector<Part> parts;  // in the order of drawing
    std::vector<Folder> folders;
    uint64_t collectedAt = ~0ull, placedAt = ~0ull;
    float scaleFactor = 1;
    Bounds bounds;
};

}  // namespace Engine
