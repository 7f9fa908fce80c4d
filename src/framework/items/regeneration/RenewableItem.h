#pragma once

#include "core/data/Expression.h"
#include "core/facades/PushNotifications.h"
#include "core/runtime/Deadline.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// An item that comes back one unit per cooldown until the player holds its maximum, also while the game is closed.
class RenewableItemBase : public Counted {
public:
    static void Describe(TypeBuilder<RenewableItemBase>& type);

    /// Raised whenever the count, the limits or the timer may have changed.
    Event<RenewableItemBase&> OnTimerValidate;

    /// Returns the active renewable item with this item id, or none.
    static Ref<RenewableItemBase> GetItemInfo(int itemId);
    struct TimerInfo {
        Deadline next;
        int cooldown;
    };
    /// Returns nothing if the item isn't active.
    static std::optional<TimerInfo> GetTimerInfo(int itemId);

    const Ref<ItemData>& Record() const { return item; }
    int ItemId() const { return item ? item->ID() : Item::NoID; }
    double StartCount() const { return limits.startCount; }
    double MaxCount() const { return limits.maxCount; }
    int Cooldown() const { return limits.cooldown; }
    double CurrentCount() const;
    bool IsMaxCount() const { return CurrentCount() >= MaxCount(); }

    bool IsActive() const { return isActive; }
    bool IsTimerActive() const { return timerStart > 0; }
    /// Returns when the running period began, or -1 without a timer.
    int64_t TimerStart() const { return timerStart; }
    /// These return when the running period ends, and when the item is full. They aren't set without a timer.
    Deadline TimerNext() const { return IsTimerActive() ? Deadline(timerStart + Cooldown()) : Deadline(); }
    Deadline TimeFull() const;

    /// Resumes from `saved`, or tops the item up to its start count if that is null. Returns false if already active.
    bool Activate(const Shared<JsonObject>& saved, Expression::Args arguments);
    /// Returns false if it wasn't active.
    bool Deactivate();
    /// Activates the item again with the timer that it was last activated with.
    void ForcedRefresh(Expression::Args arguments);
    void UpdateArguments(Expression::Args arguments);
    const std::vector<Expression::Arg>& LastProvidedArguments() const { return lastArguments; }
    /// Removes all of the item from the inventory.
    void CleanupItems() const;
    Shared<JsonObject> Serialize() const;

protected:
    struct Limits {
        double startCount = 0, maxCount = 0;
        int cooldown = 0;  // seconds per unit; nothing comes back unless it is positive
    };

    virtual Limits Evaluate(Expression::Args arguments) const = 0;
    virtual void OnActivate() {}
    virtual void OnDeactivate() {}

private:
    enum class Start { New, Resumed };

    bool Begin(Start start, int64_t savedTimer, Expression::Args arguments);
    void Add(double count) const;
    void PayElapsedPeriods();
    void TimerValidate();
    void HandleItemChange(int id);

    Ref<ItemData> item;

    Limits limits;
    std::vector<Expression::Arg> lastArguments;
    int64_t timerStart = -1, deserializedTime = 0;
    bool isActive = false;
};

/// A renewable item whose limits are formulas of the arguments that RenewableItemManager collects.
class RenewableItem : public RenewableItemBase {
public:
    static void Describe(TypeBuilder<RenewableItem>& type);

private:
    Limits Evaluate(Expression::Args arguments) const override;

    Expression maxCount = "3", startCount = "3", cooldown = "7200";
};

/// Also asks for a notification at the time when the item is full again.
class RenewableItemWithNotification final : public RenewableItem {
public:
    static void Describe(TypeBuilder<RenewableItemWithNotification>& type);

private:
    void OnActivate() override;
    void OnDeactivate() override;
    PushNotifications::Messages GetMessage() const;

    std::string notificationTag;  // the key of the text
    bool isCritical = true;
};

}  // namespace Tolvar::SDK
