#pragma once

#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/drawing/Drawable.h"

namespace Engine {

class Opacity;

/// Shows the graphics on its object and below, in the order of the tree, and finds what lies under a touch.
///
/// One with a camera of its own fills that camera's picture: its unit is a pixel on a screen whose shorter side has 720
/// of them. Others lie in the world, where the scale of their objects counts. Inside another canvas it is a part of
/// that unless it has an order of its own. While it is off, what it shows is neither drawn nor found, and rows, columns
/// and grids wait; its objects go on.
class Canvas final : public Drawable {
public:
    static constexpr float ShorterSide = 720;
    /// The size of a world unit of a sprite: sprites of 100 pixels per unit are shown pixel by pixel.
    static constexpr float UnitsPerSpriteUnit = 100;

    static void Describe(TypeBuilder<Canvas>& type);
    Canvas();

    /// The nearest one on an object and its parents, on or off.
    static Ref<Canvas> Around(const SceneObject& object);

    /// The one that sees it; the main camera for one in the world.
    Ref<Camera> GetCamera() const;
    /// An orthographic one, which the canvas places and fits to its size.
    void SetCamera(Ref<Camera> newCamera);
    /// How many pixels a unit takes on the screen.
    float ScaleFactor() const;

    void SetOwnOrder(bool hasOwnOrder);
    bool TakesTouches() const { return takesTouches; }
    void SetTakesTouches(bool takes) { takesTouches = takes; }
    /// Itself and the canvases that it lies in.
    bool IsOn() const;

    /// Whether the last picture shows anything of a graphic: it isn't off, faded out or cut off by masks.
    static bool Shows(const Graphic& graphic);

    // Touches --------------------------------------------------------------------------------------------------------

    /// One thing under a point.
    struct Hit {
        Ref<SceneObject> object;
        Ref<Canvas> canvas;
    };
    /// Raised with what a canvas found under a point of the screen, front to back, also when that is nothing. Handlers
    /// may take hits out or put others in.
    static StaticEvent<Canvas&, std::vector<Hit>&, Vec2> OnHits;
    /// Everything of the interface under a point of the screen, front to back, as the handlers have left it.
    static std::vector<Hit> HitsAt(Vec2 screenPoint);

    // For the frame and the other classes of this folder -------------------------------------------------------------

    /// The frame's canvas step: layout where something changed, then texts and meshes.
    static void UpdateAll();
    /// Gives canvases their new size after that of the screen has changed.
    static void FitAllToScreen();
    static void Reset();
    /// A part of some canvas has come, gone or moved in the tree.
    static void NoteTreeChange() { ++treeChanges; }
    /// Something looks different.
    static void NoteLookChange() { ++lookChanges; }

    Bounds WorldBounds() const override { return bounds; }
    void Draw(Gpu::Pass& pass, const Camera& camera) override;
    void OnCreate() override { FitToScreen(); }
    void OnFilled() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Where the plane of an object lies on the canvas.
    struct Placement {
        Vec2 right{1, 0}, up{0, 1}, origin;

        Vec2 Point(Vec2 point) const { return origin + right * point.x + up * point.y; }
        Rectangle Around(const Rectangle& area) const;
        /// Whether a point of the canvas lies in an area of the object.
        bool Covers(const Rectangle& area, Vec2 point) const;
    };
    /// What many parts have in common: all that is below an object with a mask, an opacity or a canvas inside this one.
    struct Group {
        int outer;
        const Rect* mask = nullptr;
        const Opacity* veil = nullptr;
        const Canvas* canvas = nullptr;

        Placement place = {};  // of the mask
        Rectangle area = {};   // that all masks leave open, on the canvas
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

    /// An object without a Rect, which would tell when its children change places.
    struct Folder {
        Ref<const SceneObject> object;
        std::vector<SceneObject*> children;
    };

    const Canvas* Outer() const;
    /// None for one in the world, which every camera sees.
    Ref<Camera> OwnCamera() const;
    bool StandsAlone() const { return ownOrder || Outer() == nullptr; }
    template<class F>
    static void ForEach(F&& step);
    void FitToScreen();

    bool HasOldParts() const;
    void Collect();
    void Collect(const SceneObject& object, int group);
    int AddGroup(const Group& group);
    /// Sees to it that parts stand where they are drawn and found.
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
