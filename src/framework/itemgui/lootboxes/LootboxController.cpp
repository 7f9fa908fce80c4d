/*
 * Builds a lootbox from its record, fills in its rewards, adds them to the inventory and then
 * announces the opening. LootboxBuilder starts from the record's defaults and lets its setters
 * override them, and its TryOpen generates the rewards before handing over to LootboxController.
 * Whether OnOpen has a listener decides how the items are presented: hidden by the inventory for a
 * window to show, or as a drop.
 */
#include "itemgui/lootboxes/LootboxController.h"

#include "entities/base/EntityData.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"

namespace Tolvar::SDK {

namespace {

// Preset and premade rewards belong to the designer's data, so a box gets copies.
ItemList CopyRewards(const ItemList& items) {
    ItemList copies;
    for (const Shared<Item>& item : items) {
        if (item) copies.push_back(item->Clone());
    }
    return copies;
}

}  // namespace

constinit StaticEvent<const LootboxOpening&> LootboxController::OnOpen;

bool LootboxController::TryOpen(int lootboxId, const Options& options) {
    LootboxBuilder builder(lootboxId);
    // An unset level keeps the one that the builder copied from the record.
    if (options.level) builder.SetLevel(*options.level);
    // The owner's character must be set before the major character, so that an explicit figure
    // replaces it.
    return builder.SetOwnerId(options.ownerId)
        .SetMajorCharacter(options.majorCharacter)
        .SetMinorCharacter(options.minorCharacter)
        .SetCharacterTag(options.characterTag)
        .SetAddMethod(options.addMethod)
        .SetPresetReward(options.presetReward)
        .SetOpenInQueue(options.inQueue)
        .SetPlayDropEffect(options.playDropEffect)
        .SetCollectedCallback(options.onCollected)
        .SetImitate(options.imitate)
        .TryOpen();
}

bool LootboxController::TryOpen(const LootboxOpening& opening, ProcessMethod addMethod, bool imitate) {
    // Items are given first, so a box whose items don't fit is never announced.
    if (!GiveReward(*opening.lootbox, addMethod, imitate)) return false;
    if (!OnOpen.IsEmpty()) {
        OnOpen.Raise(opening);
    } else if (opening.onCollected.IsLiving()) {
        opening.onCollected();
    }
    return true;
}

void LootboxController::SetReward(Lootbox& lootbox, const LootboxRecord& record, const ItemList& presetReward) {
    lootbox.Reward = presetReward.empty() ? GenerateReward(record.RewardGenerator) : CopyRewards(presetReward);
    // Generated even if the player has no right to a bonus. GiveReward decides whether it is
    // handed out.
    lootbox.BonusReward = GenerateReward(record.BonusRewardGenerator);
}

bool LootboxController::GiveReward(const Lootbox& lootbox, ProcessMethod addMethod, bool imitate) {
    ItemList items = imitate ? ItemList() : lootbox.Reward;
    if (imitate || lootbox.IsBonusAllowed) {
        items.insert(items.end(), lootbox.BonusReward.begin(), lootbox.BonusReward.end());
    }
    const DisplayType display = OnOpen.IsEmpty() ? DisplayType::Drop : DisplayType::Hidden;
    // An empty list succeeds without touching the inventory. With `imitate`, AddItems still runs
    // for the bonus, but its result doesn't matter.
    return items.empty() || PlayerItems::Current()->AddItems(items, nullptr, addMethod, display) || imitate;
}

ItemList LootboxController::GenerateReward(int generator) {
    const Ref<TaskData> record = TaskDatabase::Instance() ? TaskDatabase::Instance()->Get(generator) : nullptr;
    // An id without a record gives an empty list, which GiveReward counts as a success.
    if (!record) return {};
    const Ref<Tasks> tasks = Tasks::Current();
    // Without current tasks there is nothing premade, so a random task is generated below.
    Shared<QuestInfo> task = tasks ? tasks->GetPremade(record) : nullptr;
    if (task) {
        tasks->QuestComplete(task, Tasks::Notify::Silent);
    } else {
        task = record->Generate();
    }
    return task ? CopyRewards(task->RewardItems()) : ItemList();
}

std::string LootboxController::GetLootboxName(int lootboxId) {
    const LootboxRecord* record = LootboxData::GetLootboxRecord(lootboxId);
    return record != nullptr ? record->Name : "";
}

// LootboxBuilder ------------------------------------------------------------------------------------------------------

LootboxBuilder::LootboxBuilder(int lootboxId) : lootboxRecord(LootboxData::GetLootboxRecord(lootboxId)) {
    // With an unknown id the setters still work on an empty box, and TryOpen returns false.
    if (lootboxRecord == nullptr) return;
    Lootbox& lootbox = *opening.lootbox;
    lootbox.ParentId = lootboxRecord->ID;
    lootbox.Level = lootboxRecord->Level;
    lootbox.MajorCharacter = lootboxRecord->MajorCharacter;
    lootbox.MinorCharacter = lootboxRecord->MinorCharacter;
    lootbox.DoubleRewardTag = lootboxRecord->DoubleRewardTag;
    // Read once here, so an effect that ends before TryOpen still counts for this box.
    lootbox.IsBonusAllowed = LootboxData::IsBonusAllowed();
}

LootboxBuilder& LootboxBuilder::SetMajorCharacter(const LootboxFigure& character) {
    // A figure without an entity changes nothing, so an owner without a character leaves the
    // record's default in place.
    return character.Entity ? Set(opening.lootbox->MajorCharacter, character) : *this;
}

LootboxBuilder& LootboxBuilder::SetMinorCharacter(const LootboxFigure& character) {
    return character.Entity ? Set(opening.lootbox->MinorCharacter, character) : *this;
}

bool LootboxBuilder::TryOpen() {
    if (lootboxRecord == nullptr) return false;
    LootboxController::SetReward(*opening.lootbox, *lootboxRecord, presetReward);
    return LootboxController::TryOpen(opening, addMethod, imitate);
}

}  // namespace Tolvar::SDK
