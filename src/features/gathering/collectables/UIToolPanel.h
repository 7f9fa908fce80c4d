#pragma once

#include "gui/videos/SmartVideoButton.h"
#include "itemgui/production/UIFeedBase.h"

namespace Tolvar::SDK {

class EntityCollectable;

/// The base of the panels from which the player drags tools over collectables. It reports the tools that the player
/// lacks through IPriceProvider.
class UIToolPanel : public UIFeedBase, public IPriceProvider {
public:
    static void Describe(TypeBuilder<UIToolPanel>& type) { type.Base<UIFeedBase>(); }

    void OnRewarded() override;

protected:
    /// Returns false if the object could not be treated.
    using Treatment = bool (*)(EntityCollectable&);

    /// Makes `opened` the first target, followed by the others.
    void SetTargetsFrom(const Ref<EntityBase>& opened, std::vector<Ref<EntityBase>> others);
    /// Returns the target whose view contains `object` and accepts taps, or null.
    Ref<EntityCollectable> TargetAt(const SceneObject& object) const;
    /// Hides the panel when the first object is served.
    void AddInCollectedItem(EntityBase& entity) override;
    bool IsToolBonus(int itemId) const;

    /// Adds the card of the tool that `collectable` needs. Without a tool, the card has the id of the basket.
    static void OfferTool(FeedUIResult& info, const EntityCollectable& collectable, ItemList& missing);
    static void OfferBonus(FeedUIResult& info, const Ref<ItemData>& bonus, ItemList& missing);

    /// Queues `collectable` for payment at the end of the drag.
    void QueueForTool(EntityCollectable& collectable, int toolId);
    /// Charges the tools for all queued objects at once and applies `treat` to each. An object that requires `toolId`
    /// costs its own count of it, and any other costs one. Tools that can't be used after all go to the inventory.
    void PayStartQueue(int toolId, Treatment treat);
    static bool CollectPaid(EntityCollectable& collectable);
};

}  // namespace Tolvar::SDK
