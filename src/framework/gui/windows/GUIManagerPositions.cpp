/*
 * Converts positions between spaces by way of the screen: the source is projected to pixels, then
 * a ray or plane gives the point in the target space. Objects and stored positions go through the
 * same conversion, and unless the space of an object is given, it is inferred from its rectangle
 * or layer. The last method swaps image materials and shares no state with the rest.
 */
#include <algorithm>

#include "core/extensions/Materials.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Layers.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

namespace {

// The distance from the camera at which a screen point is placed.
constexpr float DistanceInUI = 1, DistanceInWorld = 100;

}  // namespace

Vec3 GUIManager::PositionConvert(CoordSpace source, CoordSpace target, Vec3 position) {
    if (source == target) return position;
    const Ref<Engine::Camera> eye = Camera(), worldEye = Engine::Camera::Main();
    // There is no world camera between scenes, while animations in the UI may still be running.
    if (!worldEye && (source == CoordSpace::WorldSpace || target == CoordSpace::WorldSpace)) return position;
    switch (source) {
        case CoordSpace::UISpaceLocal:
            position = eye->WorldToScreen(canvas->GetObject().ToWorld().Point(position));
            break;
        case CoordSpace::UISpace:
            position = eye->WorldToScreen(position);
            break;
        case CoordSpace::WorldSpace:
            position = worldEye->WorldToScreen(position);
            break;
        case CoordSpace::ScreenSpace:
            break;
    }
    // Depth is dropped here, so a trip to another space and back needn't return the original
    // point.
    const Vec2 point(position.x, position.y);
    switch (target) {
        case CoordSpace::UISpace:
            return eye->ScreenRay(point).At(DistanceInUI);
        case CoordSpace::WorldSpace:
            return worldEye->ScreenRay(point).At(DistanceInWorld);
        case CoordSpace::UISpaceLocal:
            return eye->ScreenToPlane(point, canvas->GetObject());
        case CoordSpace::ScreenSpace:
            break;
    }
    return position;
}

Vec3 GUIManager::PositionConvert(const Ref<SceneObject>& object, CoordSpace target) {
    const Vec2 pointer = Input::Position();
    // Without an object the space is ScreenSpace, which matches the pointer's pixels.
    return PositionConvert(GetSpace(object), target, object ? object->Position() : Vec3(pointer.x, pointer.y, 0));
}

CoordSpace GUIManager::GetSpace(const Ref<SceneObject>& object) {
    if (!object) return CoordSpace::ScreenSpace;
    const bool isInUI = Rect::Of(object.Get()) != nullptr || object->Layer() == Layers::Find("UI");
    return isInUI ? CoordSpace::UISpace : CoordSpace::WorldSpace;
}

Vec3 GUIManager::MultispacePosition::GetPosition(CoordSpace space) {
    // The position is read only on a call, so once the object is gone, the result is the place
    // seen by the last call, or by the constructor.
    if (target) lastPosition = target->Position();
    return PositionConvert(sourceSpace, space, lastPosition);
}

void GUIManager::ToggleSpriteMode(const std::vector<Ref<Image>>& images, SpriteMode mode) {
    using enum MaterialType;
    // Both tables must keep the same order, as `mode` indexes either one and has to be 0, 1 or 2.
    // With a mode of 2, an image that has UIPostDrawAdditive gets GrayscalePost, and one that has
    // UIAdditive gets Grayscale.
    constexpr MaterialType Usual[] = {UINormal, UIAdditive, Grayscale};
    constexpr MaterialType PostDrawn[] = {UIPostDraw, UIPostDrawAdditive, GrayscalePost};
    for (const Ref<Image>& image : images) {
        const Ref<Material> now = image->GetMaterial();
        const bool isPostDrawn = std::ranges::any_of(PostDrawn, [&](MaterialType type) {
            const Ref<Material> material = Materials::Get(type);
            // Without the null check, a missing material would match an image whose material is
            // null.
            return material && material == now;
        });
        image->SetMaterial(Materials::Get((isPostDrawn ? PostDrawn : Usual)[static_cast<size_t>(mode)]));
    }
}

}  // namespace Tolvar::SDK
