/*
 * Switches a fence piece between its door and fence pictures on one sprite renderer, and takes the
 * piece off the map when it is destroyed.
 */
#include "town/fences/HouseFence.h"

#include "engine/drawing/SpriteView.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit StaticEvent<FenceView&> FenceView::OnClick;

void HouseFence::Describe(TypeBuilder<HouseFence>& type) {
    type.Name("Tolvar.SDK.Fences.HouseFence")
        .Field("HouseId", &HouseFence::HouseId)
        .Field("FenceID", &HouseFence::FenceID);
}

void FenceView::Describe(TypeBuilder<FenceView>& type) {
    type.Name("Tolvar.SDK.Fences.FenceView")
        .Base<Component>()
        .Field("Door", &FenceView::Door)
        .Field("Fence", &FenceView::Fence);
}

void FenceView::SetDoor() { Show(Door); }

void FenceView::SetFence() {
    if (Fence) Show(Fence);
}

void FenceView::Show(const Ref<Sprite>& picture) const {
    const Ref<SpriteView> renderer = GetObject().FindBelow<SpriteView>(Search::All);
    if (!renderer) return;
    // A null picture turns the renderer off, which makes the opening; a later picture turns it on
    // again.
    renderer->SetEnabled(static_cast<bool>(picture));
    if (picture) renderer->SetSprite(picture);
}

void FenceView::PutOnMap() { Map::Instance()->ObjectPut(*this, -1); }

void FenceView::OnDestroy() {
    // The map may already be gone when the piece is destroyed.
    if (Map::Instance()) Map::Instance()->ObjectRemove(*this);
}

}  // namespace Tolvar::SDK
