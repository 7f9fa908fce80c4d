/*
 * Gives back one unit of an item per cooldown until the maximum is reached, with a single
 * timestamp, timerStart, as the state of the refill. Activation, inventory changes, new arguments
 * and the delayed call all lead to TimerValidate. It pays the periods that have passed, then
 * either clears the timer or queues itself for the end of the running period. Begin must set the
 * timer and the limits before that call, and Deactivate takes the item out of the event and the
 * queue again.
 */
#include "items/regeneration/RenewableItem.h"

#include <algorithm>
#include <unordered_map>

#include "core/data/JSONHelper.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

namespace {

std::unordered_map<int, Ref<RenewableItemBase>> allActive;  // by item id

}  // namespace

void RenewableItemBase::Describe(TypeBuilder<RenewableItemBase>& type) {
    type.Name("Tolvar.SDK.Items.RenewableItemBase").Field("item", &RenewableItemBase::item);
}

Ref<RenewableItemBase> RenewableItemBase::GetItemInfo(int itemId) {
    const auto found = allActive.find(itemId);
    return found != allActive.end() ? found->second : nullptr;
}

std::optional<RenewableItemBase::TimerInfo> RenewableItemBase::GetTimerInfo(int itemId) {
    const Ref<RenewableItemBase> info = GetItemInfo(itemId);
    return info ? std::optional(TimerInfo{info->TimerNext(), info->Cooldown()}) : std::nullopt;
}

double RenewableItemBase::CurrentCount() const { return PlayerItems::Current()->ItemCount(ItemId()); }

// Counts whole cooldowns from the start of the running period: with timerStart 1000, a cooldown of
// 60 and 2 units missing, the item is full at 1120.
Deadline RenewableItemBase::TimeFull() const {
    if (!IsTimerActive()) return {};
    return Deadline(timerStart) + Cooldown() * static_cast<int64_t>(MaxCount() - CurrentCount());
}

// Activation ----------------------------------------------------------------------------------------------------------

bool RenewableItemBase::Activate(const Shared<JsonObject>& saved, Expression::Args arguments) {
    return Begin(saved ? Start::Resumed : Start::New, JSONHelper::Get<int64_t>(saved, "t", -1), arguments);
}

bool RenewableItemBase::Begin(Start start, int64_t savedTimer, Expression::Args arguments) {
    if (isActive) return false;
    isActive = true;
    // A timer that starts in the future would stop the refills until then. Profiles of older versions can have one.
    timerStart = deserializedTime = std::min(savedTimer, Clocks::time);
    lastArguments = std::vector(arguments.begin(), arguments.end());
    limits = Evaluate(lastArguments);
    // A new item is only ever raised to its start count, since Add ignores a negative difference.
    // On resuming, a missing timer counts as full only with a positive cooldown, because
    // TimerValidate also clears the timer when there is no cooldown.
    if (start == Start::New) {
        Add(StartCount() - CurrentCount());
    } else if (!IsTimerActive() && Cooldown() > 0) {
        Add(MaxCount() - CurrentCount());  // it was full when it was saved
    }
    // Subscribed after the top-up above, so TimerValidate first runs through the explicit call
    // below, with the count already raised.
    PlayerItems::Current()->ItemsUpdatedEvent.Add<&RenewableItemBase::HandleItemChange>(this);
    TimerValidate();
    if (GetItemInfo(ItemId())) {
        Log::Error("Renewable item for {} was registered multiple times.", item->Name());
    } else {
        allActive[ItemId()] = this;
    }
    OnActivate();
    return true;
}

bool RenewableItemBase::Deactivate() {
    if (!std::exchange(isActive, false)) return false;
    if (const Ref<PlayerItems>& inventory = PlayerItems::Current()) {
        inventory->ItemsUpdatedEvent.Remove<&RenewableItemBase::HandleItemChange>(this);
    }
    // Without this, a queued TimerValidate could still run on the inactive item. timerStart stays
    // as it is, so Serialize can still save the running period.
    Delay::RemoveQueue(this);
    allActive.erase(ItemId());
    OnDeactivate();
    return true;
}

void RenewableItemBase::ForcedRefresh(Expression::Args arguments) {
    Deactivate();
    Begin(Start::Resumed, deserializedTime, arguments);
}

// The new cooldown also applies to the running period: if 80 seconds have passed and it falls from
// 100 to 50, one unit is paid at once and 30 seconds carry over.
void RenewableItemBase::UpdateArguments(Expression::Args arguments) {
    if (!isActive) return;
    lastArguments = std::vector(arguments.begin(), arguments.end());
    limits = Evaluate(lastArguments);
    TimerValidate();
}

Shared<JsonObject> RenewableItemBase::Serialize() const {
    return MakeShared<JsonObject>(JsonObject{{"i", ItemId()}, {"t", timerStart}});
}

// Refilling -----------------------------------------------------------------------------------------------------------

void RenewableItemBase::Add(double count) const {
    if (count > 0)
        PlayerItems::Current()->AddItem(ItemId(), count, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
}

void RenewableItemBase::CleanupItems() const {
    if (CurrentCount() > 0) PlayerItems::Current()->RemoveItem(ItemId(), CurrentCount(), nullptr, DisplayType::Hidden);
}

// All refills go through here and advance timerStart, so each period is paid once, however the time has passed.
void RenewableItemBase::PayElapsedPeriods() {
    if (!IsTimerActive() || Cooldown() <= 0 || TimerNext().IsRunning()) return;
    // The division drops the unfinished period: with timerStart 1000, a cooldown of 60 and the
    // time at 1190, it pays 3 periods and moves timerStart to 1180, so 10 seconds count towards
    // the next unit. Units beyond the maximum are lost.
    const int64_t periods = (Clocks::time - timerStart) / Cooldown();
    // Moved before adding, so that an inventory event raised by Add finds no elapsed period and
    // can't pay it twice.
    timerStart += periods * Cooldown();
    Add(std::min(static_cast<double>(periods), MaxCount() - CurrentCount()));
}

void RenewableItemBase::TimerValidate() {
    PayElapsedPeriods();
    if (IsMaxCount() || Cooldown() <= 0) {
        timerStart = -1;
        Delay::RemoveQueue(this);
    } else {
        // A running timer is kept, so using another unit doesn't restart the wait.
        if (!IsTimerActive()) timerStart = Clocks::time;
        Delay::CallInQueueAt(TimerNext(), Bind<&RenewableItemBase::TimerValidate>(this), this);
    }
    OnTimerValidate.Raise(*this);
}

void RenewableItemBase::HandleItemChange(int id) {
    if (id == ItemId()) TimerValidate();
}

// The kinds -----------------------------------------------------------------------------------------------------------

void RenewableItem::Describe(TypeBuilder<RenewableItem>& type) {
    type.Name("Tolvar.SDK.Items.RenewableItem")
        .Base<RenewableItemBase>()
        .Field("maxCount", &RenewableItem::maxCount)
        .Field("startCount", &RenewableItem::startCount)
        .Field("cooldown", &RenewableItem::cooldown);
}

// The order must match the fields of Limits; swapping the two counts would still compile.
RenewableItemBase::Limits RenewableItem::Evaluate(Expression::Args arguments) const {
    return {startCount.Evaluate(arguments), maxCount.Evaluate(arguments), cooldown.EvaluateToInt(arguments)};
}

void RenewableItemWithNotification::Describe(TypeBuilder<RenewableItemWithNotification>& type) {
    type.Name("Tolvar.SDK.Items.RenewableItemWithNotification")
        .Base<RenewableItem>()
        .Field("notificationTag", &RenewableItemWithNotification::notificationTag)
        .Field("isCritical", &RenewableItemWithNotification::isCritical);
}

void RenewableItemWithNotification::OnActivate() {
    if (Utf8::Trim(notificationTag).empty()) return;
    PushNotifications::GetNotifications.Add<&RenewableItemWithNotification::GetMessage>(this);
}

void RenewableItemWithNotification::OnDeactivate() {
    PushNotifications::GetNotifications.Remove<&RenewableItemWithNotification::GetMessage>(this);
}

// Without a timer the item is full or has no cooldown, so there is no refill to announce.
PushNotifications::Messages RenewableItemWithNotification::GetMessage() const {
    if (!IsTimerActive()) return {};
    return {
        {.Key = "rni", .TimeLeft = TimeFull().SecondsLeft(), .MessageTag = notificationTag, .Critical = isCritical}};
}

}  // namespace Tolvar::SDK
