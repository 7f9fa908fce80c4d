/*
 * Finds the graphics under a screen point. HitsAt goes through the cameras and their visible
 * drawables in reverse drawing order, and each canvas tests its parts from last to first. A
 * canvas's hits pass through the OnHits handlers before they join the result.
 */
#include <ranges>

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawing.h"

namespace Engine {

constinit StaticEvent<const Canvas::HitTest&> Canvas::OnHits;

std::vector<Canvas::Hit> Canvas::HitsAt(Vec2 screenPoint) {
    std::vector<Hit> all;
    std::vector<Camera*> cameras;
    Drawing::FindCameras(cameras);
    for (const Camera* from : cameras | std::views::reverse) {
        if (from->Target() || !from->PixelArea().Contains(screenPoint)) continue;
        const auto visible = from->Visible();
        // Loops over a copy, because OnHits handlers run inside FindHits and could change what the
        // camera sees.
        for (Drawable* drawable : std::vector<Drawable*>(visible.rbegin(), visible.rend())) {
            if (auto* canvas = Type::Cast<Canvas>(drawable)) canvas->FindHits(*from, screenPoint, all);
        }
    }
    return all;
}

void Canvas::FindHits(const Camera& from, Vec2 screenPoint, std::vector<Hit>& all) {
    if (!takesTouches || !StandsAlone() || !IsOn()) return;
    // Touches can arrive after objects have moved, so the placements are refreshed first.
    PlaceParts();
    const Vec3 onCanvas = from.ScreenToPlane(screenPoint, GetObject());
    std::vector<Hit> hits;
    for (const Part& part : parts | std::views::reverse) {
        if (IsTouchable(part, {onCanvas.x, onCanvas.y})) hits.push_back({&part.graphic->GetObject(), this});
    }
    // Handlers get this canvas's own list, so their edits can't affect hits from canvases in
    // front.
    OnHits.Raise({*this, hits, screenPoint});
    all.insert(all.end(), hits.begin(), hits.end());
}

bool Canvas::IsTouchable(const Part& part, Vec2 point) const {
    if (!part.isSeen || !part.graphic->TakesTouches() || !part.graphic->IsVisible()) return false;
    if (!part.place.Covers(part.rect->Area(), point)) return false;
    // Climbs to the root group. One nested canvas that refuses touches, or one mask that misses
    // the point, is enough to reject the part.
    for (int i = part.group; i >= 0; i = groups[static_cast<size_t>(i)].outer) {
        const Group& group = groups[static_cast<size_t>(i)];
        if (group.canvas != nullptr && !group.canvas->takesTouches) return false;
        if (group.mask != nullptr && !group.place.Covers(group.mask->Area(), point)) return false;
    }
    return true;
}

}  // namespace Engine
