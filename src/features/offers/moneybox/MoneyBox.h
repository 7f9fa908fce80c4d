#pragma once

#include <deque>
#include <set>
#include <string>
#include <vector>

#include "core/runtime/Deadline.h"
#include "core/runtime/UnlockCondition.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "offers/moneybox/MoneyBoxSettings.h"

namespace Tolvar::SDK {

class QuestInfo;
struct ItemChange;

/// A piggy bank that fills as the player plays and is bought out through the store. A full box breaks if it isn't
/// bought in time. After a break or a purchase, the next variant starts when the cooldown is over.
class MoneyBox final : public Component {
public:
    static void Describe(TypeBuilder<MoneyBox>& type);

    static StaticEvent<> OnInitialized, OnDeinitialized, OnUnlocked, OnRestarted, OnPurchased;
    /// Raised when the savings reach the minimum for a purchase, and the capacity, respectively.
    static StaticEvent<> OnReached, OnFilled;
    /// Raised with the amount. An addition that fills the box raises OnFilled instead.
    static StaticEvent<double> OnRefill, OnWithdrawn;
    /// Raised with items that the box has paid out.
    static StaticEvent<const ItemList&> OnRewarded;

    /// Returns whether there is a box with a current variant.
    static bool IsInitialized() { return instance && instance->currentSettings; }
    /// These return -1 or none unless the box is initialised.
    static int ItemId() { return IsInitialized() ? Variant().itemId : -1; }
    static Ref<SDK::ItemData> ItemData() { return Item::Get(ItemId()); }
    static Ref<IGoodsBundle> GoodBundle();

    // These need an initialised box. ----------------------------------------------------------------------------------

    static double MinCount() { return Variant().minCount; }
    static double MaxCount() { return Variant().maxCount; }
    static const std::vector<MoneyBoxReward>& Rewards() { return Variant().rewards; }
    static bool IsReached() { return CurrentCount() >= MinCount(); }
    static bool IsFilled() { return CurrentCount() >= MaxCount(); }
    static bool IsWithdrawalAllowed();

    enum class Savings { Excluded, Included };
    /// Returns the items of the reached stages, optionally after the saved currency.
    static ItemList GetReward(Savings savings);

    // The state and the settings --------------------------------------------------------------------------------------

    /// Returns the saved currency, or -1 during the cooldown.
    static double CurrentCount() { return instance->currentCount; }
    /// Returns when a full box breaks or the cooldown ends. Otherwise it isn't set.
    static const Deadline& EndTime() { return instance->endTime; }
    static bool IsUnlocked() { return !instance->conditions || instance->conditions->IsUnlocked(); }
    static int RestartTime() { return instance->restartTime; }
    static int CooldownTime() { return instance->cooldownTime; }
    static const std::string& WithdrawalTag() { return instance->withdrawalTag; }
    static int MinWithdrawal() { return instance->minWithdrawal; }
    static int MaxWithdrawal() { return instance->maxWithdrawal; }
    static bool IsFixedWithdrawal() { return instance->isFixedWithdrawal; }

    // Actions. Each does nothing if the state of the box doesn't allow it. --------------------------------------------

    static bool CanAddCurrency();
    static bool CanAddCurrency(int itemId) { return itemId >= 0 && CanAddCurrency() && itemId == ItemId(); }
    static bool TryAddCurrency(int itemId, double count);
    /// Asks the store for the box's bundle. The savings are paid when the bundle arrives, even if the box has broken
    /// by then.
    static void Purchase();
    /// Pays out a part of the savings, as the reward for a video.
    static void Withdraw();

    void OnCreate() override;
    void OnDestroy() override;

private:
    /// A purchase that the store hasn't answered yet.
    struct Order {
        int number = 0;
        std::string bundle;
        ItemList payout;      // as it was when the purchase began
        bool isLate = false;  // the box has broken since

        Shared<JsonObject> Serialize() const;
        void Deserialize(const Shared<JsonObject>& saved);
    };

    static const MoneyBoxSettings& Variant() { return *instance->currentSettings; }

    void HandleLoaded(Player& player);
    void HandleUnlocked();
    void Init();
    void Deinit();
    void Break();
    void Restart();
    void ResetValues();
    Ref<MoneyBoxSettings> GetSettings();

    void Deposit(double count) { TryAddCurrency(ItemId(), count); }
    void AddCurrency(double count);
    void HandleTask(const QuestInfo& task);
    void HandleItems(const ItemChange& change);
    void HandlePurchase(IGoodsBundle& bundle);
    void AddPayout(const ItemList& items, DisplayType display);
    void DropReward(const ItemList& items);

    Ref<MoneyBoxSettings> FindVariant(std::string_view name) const;
    Value Save(Player& player) const;
    void Load(Player& player, const Value& section);

    static inline constinit Ref<MoneyBox> instance;

    int restartTime = 3600;              // seconds until a full box breaks
    int cooldownTime = 3600;             // seconds from a break to the next variant
    Shared<UnlockCondition> conditions;  // optional
    bool initBeforeUnlocked = true;
    std::vector<Shared<MoneyBoxSettings>> settings;  // The last variant comes first.
    std::vector<MoneyBoxTask> tasks;
    bool useWithdrawal = false, isFixedWithdrawal = false;
    int minWithdrawal = 0, maxWithdrawal = 0;
    std::string withdrawalTag = "moneybox";

    Ref<MoneyBoxSettings> currentSettings;
    std::string currentBundle;  // A running box keeps its bundle if an update changes that of its variant.
    double currentCount = 0;
    Deadline endTime;
    std::set<std::string> shownSettings;
    std::deque<Ref<MoneyBoxSettings>> moneyBoxQueue;
    std::vector<Order> orders;
    bool isPayingOut = false;
    Subscriptions whileLoaded;
};

}  // namespace Tolvar::SDK
