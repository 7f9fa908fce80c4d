/*
 * Changes the player's items and waits for changes to them. The action builds a list from its
 * settings, finds the object the items fly from, and applies the list in one of three modes before
 * it completes. The conditions listen to the global item update event, which isn't tied to one
 * item, so they filter by item or read the inventory again. The count condition compares what is
 * held, while the collected conditions can also demand a gain.
 */
#include "tutorial/stages/ItemStages.h"

#include <cmath>

#include "core/data/NumberShortener.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "tutorial/stages/PresentationStages.h"
#include "tutorial/stages/TargetObjects.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void TutorialActionGiveItem::Describe(TypeBuilder<TutorialActionGiveItem>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Player/Items")
        .Field("mode", &TutorialActionGiveItem::mode)
        .Field("Items", &TutorialActionGiveItem::Items)
        .Field("Display", &TutorialActionGiveItem::Display)
        .Field("FromBubble", &TutorialActionGiveItem::FromBubble);
}

void TutorialActionGiveItem::Begin() {
    ItemList list;
    for (const ItemLight& item : Items) {
        // Entries without item data are left out, so a blank row in the settings changes nothing.
        if (item.data) list.push_back(item.AsItem());
    }
    SceneObject* source = FindSource().Get();
    switch (mode) {
        case ItemMode::Add:
            PlayerItems::Current()->AddItems(list, source, ProcessMethod::NoCheck, Display);
            break;
        case ItemMode::Set:
            SetCounts(list, source);
            break;
        case ItemMode::Remove:
            Remove(list, source);
            break;
    }
    Complete();
}

// Picks the most specific object there is: the tutorial's bubble group, then the bubble node, then
// the first target itself. Without targets the source is null.
Ref<SceneObject> TutorialActionGiveItem::FindSource() {
    const std::vector<Ref<SceneObject>> objects = TargetObjects(*this);
    if (objects.empty()) return nullptr;
    // The bubble is looked up only when the targets have at least one view.
    const bool useBubble = FromBubble && !TargetViews(*this).empty();
    const Ref<BubbleNode> node = useBubble ? Bubbles::GetBubbleNode(*objects.front()) : nullptr;
    if (!node) return objects.front();
    const Ref<BubbleGroup> group = node->GroupFind(TutorialActionShowBubble::GroupKey);
    return group ? &group->GetObject() : &node->GetObject();
}

// Moves each count by the difference only. With 7 held, a wanted 10 adds 3 and a wanted 5 removes
// 2, while an equal count causes no change. If an item is listed twice, the later entry decides,
// because each pass reads the inventory anew.
void TutorialActionGiveItem::SetCounts(const ItemList& list, SceneObject* source) const {
    PlayerItems& inventory = *PlayerItems::Current();
    for (const Shared<Item>& item : list) {
        const double missing = item->Count() - inventory.ItemCount(item->ID());
        if (missing > 0) inventory.AddItem(item->ID(), missing, source, ProcessMethod::NoCheck, Display);
        if (missing < 0) inventory.RemoveItem(item->ID(), -missing, source, Display);
    }
}

void TutorialActionGiveItem::Remove(const ItemList& list, SceneObject* source) const {
    PlayerItems& inventory = *PlayerItems::Current();
    // RemoveItem isn't given `Display` here, so hidden removal is done by putting the loop between
    // EffectDelayBegin and EffectDelayEnd. The two calls must stay paired: a return between them
    // would leave the delay open.
    if (Display == DisplayType::Hidden) PlayerItems::EffectDelayBegin();
    for (const Shared<Item>& item : list) {
        // Limits the removal to what is held: 10 asked with 4 held takes 4. Items the player
        // doesn't have are skipped by the test below.
        const double count = std::min(item->Count(), inventory.ItemCount(item->ID()));
        if (count > 0) inventory.RemoveItem(item->ID(), count, source);
    }
    if (Display == DisplayType::Hidden) PlayerItems::EffectDelayEnd();
}

void TutorialConditionAnyCollected::Describe(TypeBuilder<TutorialConditionAnyCollected>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/AnyItemCollected");
}

void TutorialConditionAnyCollected::Begin() {
    Listen(PlayerItems::ItemUpdatedEventEndGlobal, [this](const ItemChange& change) {
        // A loss reports a count that isn't above 0, so spending an item doesn't complete the
        // stage.
        if (change.count > 0 && change.id != Item::ExperienceID()) Complete();
    });
}

void TutorialConditionsOnItemCollected::Describe(TypeBuilder<TutorialConditionsOnItemCollected>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/ItemCollected")
        .Field("ItemData", &TutorialConditionsOnItemCollected::ItemData)
        .Field("Count", &TutorialConditionsOnItemCollected::Count)
        .Field("instantComplete", &TutorialConditionsOnItemCollected::instantComplete);
}

std::string TutorialConditionsOnItemCollected::Autoname() const {
    return fmt::format("Item Collected: {} x {}", ItemData ? ItemData->Name() : "None", ToStringShortened(Count));
}

void TutorialConditionsOnItemCollected::Begin() {
    if (instantComplete && HasEnough()) return Complete();
    Listen(PlayerItems::ItemUpdatedEventEndGlobal, [this](const ItemChange& change) {
        // A change counts only while the active player is also the current one.
        const bool isAtHome = Player::Active() && Player::Active()->IsCurrent();
        // With `instantComplete`, an update of the item without a gain is enough too, as long as
        // the total suffices. HasEnough must stay ahead of the ID comparison, because it is what
        // rules out a null `ItemData`.
        if ((change.count > 0 || instantComplete) && isAtHome && HasEnough() && change.id == ItemData->ID()) Complete();
    });
}

bool TutorialConditionsOnItemCollected::HasEnough() const {
    return ItemData && PlayerItems::Current()->CanRemoveItem(ItemData->ID(), Count);
}

void TutorialConditionsOnItemCount::Describe(TypeBuilder<TutorialConditionsOnItemCount>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/ItemCount")
        .Field("ItemData", &TutorialConditionsOnItemCount::ItemData)
        .Field("Count", &TutorialConditionsOnItemCount::Count)
        .Field("conditionType", &TutorialConditionsOnItemCount::type);
}

std::string TutorialConditionsOnItemCount::Autoname() const {
    return fmt::format("Item Count: {} {} {}", ItemData ? ItemData->Name() : "None",
                       Enumeration::Of<ConditionType>().NameOf(static_cast<int>(type)), ToStringShortened(Count));
}

void TutorialConditionsOnItemCount::Begin() {
    // An update of any item leads to a fresh test, which reads the count itself and ignores the
    // details of the change.
    CompleteWhen(PlayerItems::ItemUpdatedEventEndGlobal, [this] { return IsMet(); });
}

bool TutorialConditionsOnItemCount::IsMet() const {
    if (!ItemData) return true;
    // Dropping the fraction lets Equal work on fractional counts. With 4.7 held and a `Count` of
    // 4, Equal holds and More doesn't, because 4 is compared with 4.
    const double held = std::trunc(PlayerItems::Current()->ItemCount(ItemData->ID()));
    return type == ConditionType::Less ? held < Count : type == ConditionType::More ? held > Count : held == Count;
}

}  // namespace Tolvar::SDK
