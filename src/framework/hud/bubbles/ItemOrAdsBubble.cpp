/*
 * Keeps one bubble above an object in step with the inventory and with video availability. Events
 * only trigger Refresh, which decides afresh from the current state what should be visible; Show
 * then creates the bubble or changes its icon. The `bubble` reference is what tells these two
 * cases apart.
 */
#include "hud/bubbles/ItemOrAdsBubble.h"

#include "core/facades/AdsTolvar.h"
#include "core/runtime/Delay.h"
#include "engine/drawing/Sprite.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void ItemOrAdsBubble::Describe(TypeBuilder<ItemOrAdsBubble>& type) {
    type.Base<Component>()
        .Field("bubbleNode", &ItemOrAdsBubble::bubbleNode)
        .Field("needItem", &ItemOrAdsBubble::needItem)
        .Field("groupKey", &ItemOrAdsBubble::groupKey)
        .Field("useCustomIcon", &ItemOrAdsBubble::useCustomIcon)
        .Field("customIcon", &ItemOrAdsBubble::customIcon)
        .Field("useAds", &ItemOrAdsBubble::useAds)
        .Field("AdTag", &ItemOrAdsBubble::adTag)
        .Field("AdsIcon", &ItemOrAdsBubble::adsIcon)
        .Field("repairableViewController", &ItemOrAdsBubble::repairableViewController);
}

void ItemOrAdsBubble::OnEnable() {
    if (useAds) AdsTolvar::OnVideoReady.Add<&ItemOrAdsBubble::Refresh>(this);
    PlayerItems::ItemsUpdatedEventGlobal.Add<&ItemOrAdsBubble::OnItemsUpdated>(this);
    if (Player::IsAtHome()) Delay::Call(Action<>(Bind<&ItemOrAdsBubble::Refresh>(this)));
}

// The video handler is removed without a look at useAds, so the flag may change while the
// component is enabled.
void ItemOrAdsBubble::OnDisable() {
    AdsTolvar::OnVideoReady.Remove<&ItemOrAdsBubble::Refresh>(this);
    PlayerItems::ItemsUpdatedEventGlobal.Remove<&ItemOrAdsBubble::OnItemsUpdated>(this);
}

void ItemOrAdsBubble::OnItemsUpdated(const ItemChange& change) {
    if (change.player.IsCurrent() && needItem && change.id == needItem->ID()) Refresh();
}

void ItemOrAdsBubble::Refresh() {
    if (!bubbleNode) return;
    const bool isAllowed = !repairableViewController || repairableViewController->IsIntact();
    // An owned item takes precedence over a ready video. While the repairable object isn't intact,
    // both branches fail and an existing bubble is removed.
    if (isAllowed && needItem && PlayerItems::Current()->ItemCount(needItem->ID()) != 0) {
        Show(useCustomIcon && customIcon ? customIcon : Item(needItem, 1).Icon());
    } else if (isAllowed && useAds && AdsTolvar::RewardVideoReady(adTag)) {
        Show(adsIcon);
    } else if (bubble) {
        // The member is emptied as part of the removal, so the next Show creates a new bubble
        // instead of setting an icon on the removed one.
        std::exchange(bubble, {})->Remove();
    }
}

void ItemOrAdsBubble::Show(const Ref<Sprite>& icon) {
    if (bubble) {
        bubble->Set(icon);
    } else {
        bubble = ExBubbleIcon::Icon(bubbleNode->GroupFindOrAdd(groupKey), icon, BubbleType::Drop);
    }
}

}  // namespace Tolvar::SDK
