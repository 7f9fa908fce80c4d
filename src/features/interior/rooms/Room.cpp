/*
 * Holds the looks of one room's items and derives from them which stages are finished, on offer or
 * repeatable and which reward is due. PickVariantInStage turns a stage into looks with LooksOf and
 * passes each to PickVariant, either at once or, after a delay, through the waiting list and
 * ApplyWaiting. Both picking and saving go through Apply, so they follow the same rules.
 * GiveReward compares the finished stages with nextRewardingStep, which has to be updated together
 * with lastRewardingStep. Deserialize resets the room before it reads a save.
 */
#include "interior/rooms/Room.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

namespace {
using ItemChangeKind = RoomItemGroup::ItemState;
}

constinit StaticEvent<const ItemList&, const Action<>&> Room::OnCollectReward;

Room::Room(Ref<RoomData> record, const Shared<JsonObject>& saved) : data(std::move(record)) {
    // Deserialize returns at once without a save, so a new room needs its defaults set here first.
    ToDefaultState();
    Deserialize(saved);
}

void Room::ToDefaultState() {
    for (const RoomItem& item : data->Items) {
        // An item that has the room's default variant starts with it, which marks it as untouched.
        // Any other item starts empty.
        itemState[item.name] = item.GotVariant(data->defaultVariant) ? data->defaultVariant : "";
    }
    roomUnlock = data->DefaultUnlock;
    lastRewardingStep = 0;
    nextRewardingStep = GetNextRewardingStep(0);
    wasOpen = haveProgress = false;
    unlocks.clear();
    // Clearing the list is what cancels delayed stages: their timers still fire, but find no entry
    // with their ticket.
    waiting.clear();
}

void Room::FirstOpen() {
    if (std::exchange(wasOpen, true)) return;
    OnRoomFirstOpen.Raise();
    InteriorController::OnRoomFirstOpen.Raise(*this);
}

// Looks ---------------------------------------------------------------------------------------------------------------

void Room::SelectVariant(const RoomStage* stage, std::string variant) {
    selection = {stage, variant};
    OnSelectVariant.Raise(stage, variant);
}

std::string Room::GetItemState(std::string_view item) const {
    const auto found = itemState.find(item);
    return found != itemState.end() ? found->second : "";
}

const RoomItemGroup::LockedStepVariant* Room::CheckItemVariantUnlock(const RoomItemGroup& group,
                                                                     const std::string& variant) const {
    return std::ranges::count(unlocks, VariantUnlock{group.name, variant}) > 0 ? nullptr
                                                                               : group.ItemVariantUnlock(variant);
}

void Room::UnlockVariant(const RoomItemGroup& group, const std::string& variant, LockType lockType) {
    if (CheckItemVariantUnlock(group, variant) == nullptr) return;
    for (const std::string& item : group.itemList) {
        // An unlock is stored per item, and only for items whose variants the group controls. The
        // events are raised for each of them, even if the pair was already stored.
        if (!group.ControlsItemVariants(item)) continue;
        if (std::ranges::count(unlocks, VariantUnlock{item, variant}) == 0) unlocks.push_back({item, variant});
        const Unlock unlock{*this, item, variant, lockType};
        OnVariantUnlocked.Raise(unlock);
        InteriorController::OnVariantUnlocked.Raise(unlock);
    }
    haveProgress = true;
}

std::vector<Room::NewLook> Room::LooksOf(const RoomStage& stage, const std::string& variant) const {
    std::vector<NewLook> looks;
    const RoomItemGroup::ItemLevel* level = FindLevel(stage.name, stage.level);
    if (level == nullptr) return looks;
    for (const RoomItemGroup::ItemUpgrade& upgrade : level->itemStates) {
        // An item can occur several times in a level, and its last entry wins: Repaired followed
        // by ForcedVariant yields just the forced variant.
        auto look = std::ranges::find(looks, upgrade.item, &NewLook::item);
        if (look == looks.end()) look = looks.insert(look, NewLook{upgrade.item, ""});
        switch (upgrade.change) {
            case ItemChangeKind::Broken:
            case ItemChangeKind::Empty:
                look->variant.clear();
                break;
            case ItemChangeKind::Repaired:
                look->variant = data->GetMinorUpgrade(upgrade.item);
                break;
            case ItemChangeKind::Upgraded:
                look->variant = variant;
                break;
            case ItemChangeKind::ForcedVariant:
                look->variant = upgrade.forcedVariant;
                break;
        }
    }
    return looks;
}

void Room::PickVariantInStage(const RoomStage& stage, const std::string& variant) {
    std::vector<NewLook> looks = LooksOf(stage, variant);
    if (const double delay = stage.delayOnComplete; delay > 0) {
        // ToDefaultState empties the waiting list but doesn't reset this counter, so a timer left
        // over from before a load can't match a newer stage.
        const int ticket = ++lastTicket;
        waiting.push_back({ticket, &stage, std::move(looks)});
        const auto hideBubbles = [this, ticket] {
            if (std::ranges::count(waiting, ticket, &WaitingStage::ticket) > 0)
                InteriorViewController::OnStageDelay.Raise(*this, true);
        };
        // The bubbles must hide before the stage is applied. A delay of 0.2 hides them after 0.05,
        // while a delay of 1 hides them after 0.25.
        Delay::CallIn(Action<>(this, hideBubbles), delay < 0.25 ? delay * 0.25 : 0.25);
        Delay::CallIn(Action<>(this, [this, ticket] { ApplyWaiting(ticket); }), delay);
    } else {
        for (const NewLook& look : looks) PickVariant(look);
    }
    InteriorViewController::CallOnStageComplete(*this, &stage);
}

void Room::ApplyWaiting(int ticket) {
    // The entry is gone if a profile was loaded meanwhile. It stays listed during the picks, since a listener may save.
    const auto found = std::ranges::find(waiting, ticket, &WaitingStage::ticket);
    if (found != waiting.end()) {
        // The loop runs over a copy, since a listener may load a save and thereby clear the list.
        // For the same reason the entry is searched again by its ticket afterwards.
        for (const NewLook& look : std::vector(found->looks)) PickVariant(look);
        std::erase_if(waiting, [&](const WaitingStage& entry) { return entry.ticket == ticket; });
    }
    // Raised even without an entry, so that bubbles that are already hidden come back.
    InteriorViewController::OnStageDelay.Raise(*this, false);
}

bool Room::Apply(const NewLook& look, Looks& looks) const {
    const auto shown = looks.find(look.item);
    // The default is never set here, and an empty look replaces nothing but the default. An Empty
    // change thus clears an untouched item but leaves a chosen variant alone. Setting the same
    // variant again still returns true.
    if (shown == looks.end() || look.variant == data->defaultVariant) return false;
    if (look.variant.empty() && shown->second != data->defaultVariant) return false;
    shown->second = look.variant;
    return true;
}

void Room::PickVariant(const NewLook& look) {
    // This has to be computed first, because Apply overwrites the look that is compared.
    const bool isDifferent = GetItemState(look.item) != look.variant;
    const bool isApplied = Apply(look, itemState);
    if (isApplied) haveProgress = true;
    OnVariantPicked.Raise(look.item, look.variant);
    if (isApplied && isDifferent) InteriorController::OnVariantPicked.Raise(Pick{*this, look.item, look.variant});
}

// Stages --------------------------------------------------------------------------------------------------------------

const RoomItemGroup::ItemLevel* Room::FindLevel(std::string_view group, int level) const {
    const RoomItemGroup* found = data->GetGroup(group);
    if (found == nullptr) {
        Log::Error("Group not found!");
        return nullptr;
    }
    if (level < 1 || level > std::ssize(found->levels)) {
        Log::Error("Group {} has less than {} levels!", group, level);
        return nullptr;
    }
    return &found->levels[level - 1];
}

// Judges by the current look alone whether a change still has to be made. Broken never needs work,
// and the other kinds do while the default variant is shown. An item that Empty has cleared is
// done for Empty but still to do for Repaired and Upgraded, so successive stages can work on one
// item. Items that the room doesn't have can't block a stage.
bool Room::IsToDo(const RoomItemGroup::ItemUpgrade& upgrade) const {
    const auto shown = itemState.find(upgrade.item);
    if (shown == itemState.end()) return false;
    const bool isUntouched = shown->second == data->defaultVariant;
    switch (upgrade.change) {
        case ItemChangeKind::Broken:
            return false;
        case ItemChangeKind::Empty:
            return isUntouched;
        case ItemChangeKind::Repaired:
        case ItemChangeKind::Upgraded:
            return isUntouched || shown->second.empty();
        case ItemChangeKind::ForcedVariant:
            return isUntouched || shown->second != upgrade.forcedVariant;
    }
    return false;
}

bool Room::IsFinished(std::string_view group, int level) const {
    const RoomItemGroup::ItemLevel* found = FindLevel(group, level);
    // A missing level counts as finished, so a faulty record can't hold up the stages that depend
    // on it.
    return found == nullptr ||
           std::ranges::none_of(found->itemStates, [&](const auto& upgrade) { return IsToDo(upgrade); });
}

bool Room::StepPaid(const RoomStage& stage) const {
    return std::ranges::count(waiting, &stage, &WaitingStage::stage) > 0 || StepComplete(stage);
}

int Room::GetFinishedCount() const {
    return static_cast<int>(
        std::ranges::count_if(data->stages, [&](const RoomStage& stage) { return StepComplete(stage); }));
}

bool Room::IsOffered(const RoomStage& stage) const {
    if (StepComplete(stage)) return false;
    // The lower levels of the same group come first: level 3 isn't offered until levels 1 and 2
    // are finished. The prerequisites below may lie in other groups.
    for (int level = 1; level < stage.level; ++level) {
        if (!IsFinished(stage.name, level)) return false;
    }
    return std::ranges::all_of(FindLevel(stage.name, stage.level)->prerequisites,
                               [&](const RoomStageSimple& needed) { return IsFinished(needed.name, needed.level); });
}

IRoom::Stages Room::GetNextSteps() const {
    Stages offered;
    if (!roomUnlock) return offered;
    for (const RoomStage& stage : data->stages) {
        // With a stepChoice of 2 and four stages ready, the first two in list order are offered.
        if (std::ssize(offered) >= data->stepChoice) break;
        if (IsOffered(stage)) offered.push_back(&stage);
    }
    return offered;
}

bool Room::HasOtherLook(const RoomItemGroup::ItemUpgrade& upgrade) const {
    const std::string shown = GetItemState(upgrade.item);
    if (upgrade.change != ItemChangeKind::Upgraded || shown.empty()) return false;
    return std::ranges::any_of(data->GetVariants(upgrade.item), [&](const ItemVariant& variant) {
        return variant.name != shown && variant.name != data->defaultVariant;
    });
}

IRoom::Stages Room::GetRepeatable() const {
    Stages repeatable;
    if (!roomUnlock) return repeatable;
    for (auto stage = data->stages.rbegin(); stage != data->stages.rend(); ++stage) {
        // A group counts as taken only once one of its stages is in the result. If its third stage
        // is unfinished, its second can still be offered for a new look.
        if (std::ranges::count(repeatable, stage->name, &RoomStage::name) > 0) continue;
        const RoomItemGroup::ItemLevel* level = FindLevel(stage->name, stage->level);
        if (level == nullptr || !StepComplete(*stage)) continue;
        if (std::ranges::any_of(level->itemStates, [&](const auto& upgrade) { return HasOtherLook(upgrade); })) {
            repeatable.push_back(&*stage);
        }
    }
    return repeatable;
}

// Rewards -------------------------------------------------------------------------------------------------------------

int Room::GetNextRewardingStep(int lastStep) const {
    int next = -1;
    for (const RoomReward& reward : data->rewards) {
        // The rewards can be in any order. With rewards at 3, 6 and 10 stages, a last step of 0
        // gives 3, 3 gives 6, and 10 gives -1, which stands for no reward left.
        if (reward.stepCount > lastStep && (next < 0 || reward.stepCount < next)) next = reward.stepCount;
    }
    return next;
}

int Room::GetCurrentReward() const {
    return static_cast<int>(std::ranges::count_if(
        data->rewards, [&](const RoomReward& reward) { return reward.stepCount <= nextRewardingStep; }));
}

bool Room::RewardCollected(int finishedCount) const {
    // A reward stays due after its step is passed: with the next one at 3, both 3 and 5 finished
    // stages give false.
    return finishedCount == 0 || nextRewardingStep == -1 || finishedCount < nextRewardingStep;
}

bool Room::GiveReward(SceneObject* source, const Action<>& onComplete) {
    if (RewardCollected(GetFinishedCount())) return false;
    // The items and the ordinal belong to the step that is due, so both must be read before the
    // advance. With rewards at 3, 6 and 10 and 6 due, the ordinal is 2. If several rewards are
    // due, each call gives one.
    const ItemList items = *data->GetReward(nextRewardingStep);
    const int ordinal = GetCurrentReward();
    // Advance first, so that a listener that saves or throws can't make the reward due again.
    lastRewardingStep = nextRewardingStep;
    nextRewardingStep = GetNextRewardingStep(lastRewardingStep);

    const bool isPresented = !OnCollectReward.IsEmpty();
    PlayerItems::Current()->AddItems(items, source, ProcessMethod::NoCheck,
                                     isPresented ? DisplayType::Hidden : DisplayType::Normal);
    OnCollectReward.Raise(items, onComplete);
    OnRoomCollectReward.Raise(items, ordinal);
    InteriorController::OnRoomCollectReward.Raise(InteriorController::Reward{*this, items, onComplete, ordinal});
    return isPresented;
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> Room::Serialize() const {
    // Stages that are still waiting are applied to a copy, so a save during the delay holds their
    // result while the room itself doesn't change early.
    Looks looks = itemState;
    for (const WaitingStage& entry : waiting) {
        for (const NewLook& look : entry.looks) Apply(look, looks);
    }
    auto state = MakeShared<JsonObject>();
    for (const RoomItem& item : data->Items) {
        // Default looks are left out, since ToDefaultState restores them on loading. An empty look
        // is saved if it isn't the default.
        if (looks[item.name] != data->defaultVariant) state->Set(item.name, looks[item.name]);
    }

    auto saved = MakeShared<JsonObject>();
    if (wasOpen) saved->Set("wasOpen", 1);
    saved->Set("state", state);
    saved->Set("unlock", JSONHelper::Serialize(unlocks));
    if (roomUnlock && !data->DefaultUnlock) saved->Set("isUnlock", 1);
    saved->Set("lastRewardingStep", lastRewardingStep);
    saved->Set("haveProgress", haveProgress || !waiting.empty() ? 1 : 0);
    return saved;
}

void Room::Deserialize(const Shared<JsonObject>& saved) {
    if (!saved) return;
    ToDefaultState();
    const Value &stored = saved->Get("state"), &unlocked = saved->Get("unlock");
    if (stored.Map() == nullptr || (!unlocked.IsNone() && unlocked.List() == nullptr)) {
        JSONHelper::ReportDamage(fmt::format("Room {} has no valid \"state\" and \"unlock\"", data->Name()));
    }
    const auto state = JSONHelper::GetForced<JsonObject>(saved, "state");
    ReadLooks(*state);
    wasOpen = saved->Find("wasOpen") != nullptr || state->Count() > 0;
    roomUnlock = data->DefaultUnlock || JSONHelper::Get<int>(saved, "isUnlock") > 0;
    unlocks = JSONHelper::Deserialize<VariantUnlock>(saved, "unlock");
    std::erase_if(unlocks, [](const VariantUnlock& each) { return each.item.empty() || each.variant.empty(); });

    // Older saves have "reward" once everything was given, and no "haveProgress".
    const bool isAllGiven = saved->Find("reward") != nullptr;
    lastRewardingStep =
        isAllGiven ? static_cast<int>(data->stages.size()) : JSONHelper::Get<int>(saved, "lastRewardingStep");
    nextRewardingStep = isAllGiven ? -1 : GetNextRewardingStep(lastRewardingStep);
    // The fallback of -1 tells a missing entry from a saved 0. A save without the entry but with
    // looks or unlocks shows that the room was in use, so it is unlocked too.
    if (JSONHelper::Get<int>(saved, "haveProgress", -1) < 0 && (state->Count() > 0 || !unlocks.empty())) {
        haveProgress = roomUnlock = true;
    }
}

void Room::ReadLooks(const JsonObject& state) {
    size_t lost = 0;
    for (const auto& [name, value] : state) {
        if (value.GetKind() != Value::Kind::Text) {
            JSONHelper::ReportDamage(fmt::format("The look of {} in room {} is not text", name.View(), data->Name()));
            continue;
        }
        const std::string_view look = value.Text();
        if (const RoomItem* item = data->GetItem(name.View())) {
            // A variant that the item doesn't have is replaced with its first one, so the item
            // keeps a look that exists.
            const bool isValid = look.empty() || look == RoomData::emptyVariant || item->GotVariant(look);
            itemState[item->name] = isValid ? std::string(look) : item->variants.at(0).name;
        } else {
            ++lost;
        }
    }
    if (lost > 0) CarryOverLostLooks(lost);
}

// Each saved look of an item that no longer exists is credited to an item whose stage is unfinished.
void Room::CarryOverLostLooks(size_t count) {
    // The items are gathered before the first look changes, since a change can finish a stage and
    // so alter what StepComplete returns. With three lost looks, at most three items are credited.
    std::vector<const RoomItem*> unfinished;
    for (const RoomItem& item : data->Items) {
        const RoomStage* stage = data->GetStage(item.name);
        if (unfinished.size() < count && stage != nullptr && !StepComplete(*stage)) unfinished.push_back(&item);
    }
    for (const RoomItem* item : unfinished) {
        const RoomItemGroup* group = data->GetGroup(item->name);
        if (group == nullptr) continue;
        for (const std::string& member : group->itemList) {
            if (itemState.contains(member)) itemState[member] = item->variants.at(0).name;
        }
    }
}

}  // namespace Tolvar::SDK
