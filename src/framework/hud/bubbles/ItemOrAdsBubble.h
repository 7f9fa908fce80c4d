#pragma once

#include "entities/repair/IRepairableView.h"
#include "items/inventory/ItemChange.h"
#include "items/records/ItemData.h"
#include "world/bubbles/BubbleIcon.h"

namespace Tolvar::SDK {

class Player;

/// Shows a bubble while the player owns the item that an object needs, or else while a video for it is ready.
class ItemOrAdsBubble : public Component {
public:
    static void Describe(TypeBuilder<ItemOrAdsBubble>& type);

    virtual void Refresh();

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnItemsUpdated(const ItemChange& change);
    void Show(const Ref<Sprite>& icon);

    Ref<BubbleNode> bubbleNode;
    Ref<ItemData> needItem;
    std::string groupKey = "need_item";
    bool useCustomIcon = false, useAds = false;
    Ref<Sprite> customIcon, adsIcon;
    std::string adTag;
    Ref<IRepairableView> repairableViewController;  // optional

    Ref<BubbleIcon> bubble;
};

}  // namespace Tolvar::SDK
