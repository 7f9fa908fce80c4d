/*
 * Runs a savings box: gained currency and completed tasks fill it, a store purchase or a
 * withdrawal pays it out, and a timer breaks it once it is full. The static methods work on the
 * one `instance`, and a set `currentSettings` means that a variant is running. Load restores the
 * fields, then HandleLoaded calls Init, which resumes that state or draws a new variant through
 * ResetValues. Break ends a variant, and Restart begins the next after the cooldown; both waits
 * share `endTime` and the delay queue keyed by the box. A purchase is kept as an order until its
 * bundle arrives.
 */
#include "offers/moneybox/MoneyBox.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "core/data/JSONHelper.h"
#include "core/extensions/FlagScope.h"
#include "core/runtime/Delay.h"
#include "engine/chance/Random.h"
#include "engine/text/NumberText.h"
#include "items/goods/GoodsController.h"
#include "items/goods/Store.h"
#include "items/payment/GamePricing.h"
#include "items/tasks/Tasks.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* MoneyBoxKey = "moneybox";

// Sums a list in one pass. Items without data count but add no price: 3 items priced at 20 each
// and 2 without data give a count of 5 and a price of 60.
struct ItemTotals {
    explicit ItemTotals(const ItemList& items) {
        for (const Shared<Item>& item : items) {
            count += item->Count();
            if (item->Data()) price += item->Count() * GamePricing::GetFinalPrice(item->Data());
        }
    }

    double count = 0, price = 0;
};

/// A variant as the save's lists name it.
struct SavedVariant {
    std::string name;

    Shared<JsonObject> Serialize() const {
        const auto saved = MakeShared<JsonObject>();
        saved->Set("n", name);
        return saved;
    }
    void Deserialize(const Shared<JsonObject>& saved) { name = JSONHelper::Get<std::string>(saved, "n"); }
};

}  // namespace

// constinit has the events ready before any dynamic initialiser runs, so the order in which source
// files are initialised doesn't matter to them.
constinit StaticEvent<> MoneyBox::OnInitialized, MoneyBox::OnDeinitialized, MoneyBox::OnUnlocked, MoneyBox::OnRestarted,
    MoneyBox::OnPurchased, MoneyBox::OnReached, MoneyBox::OnFilled;
constinit StaticEvent<double> MoneyBox::OnRefill, MoneyBox::OnWithdrawn;
constinit StaticEvent<const ItemList&> MoneyBox::OnRewarded;

void MoneyBox::Describe(TypeBuilder<MoneyBox>& type) {
    type.Name("Tolvar.SDK.IAP.MoneyBox")
        .Base<Component>()
        .Field("restartTime", &MoneyBox::restartTime)
        .Field("cooldownTime", &MoneyBox::cooldownTime)
        .Field("conditions", &MoneyBox::conditions)
        .Field("initBeforeUnlocked", &MoneyBox::initBeforeUnlocked)
        .Field("settings", &MoneyBox::settings)
        .Field("tasks", &MoneyBox::tasks)
        .Field("useWithdrawal", &MoneyBox::useWithdrawal)
        .Field("isFixedWithdrawal", &MoneyBox::isFixedWithdrawal)
        .Field("minWithdrawal", &MoneyBox::minWithdrawal)
        .Field("maxWithdrawal", &MoneyBox::maxWithdrawal)
        .Field("withdrawalTag", &MoneyBox::withdrawalTag)
        .Operation("Deposit", &MoneyBox::Deposit);
}

Ref<IGoodsBundle> MoneyBox::GoodBundle() {
    return IsInitialized() ? GoodsController::GetByID(instance->currentBundle) : nullptr;
}

// The life cycle ------------------------------------------------------------------------------------------------------

void MoneyBox::OnCreate() {
    // The static methods reach the box through this pointer, and most of them dereference it
    // without a check.
    instance = this;
    Player::OnAfterLoaded.Add<&MoneyBox::HandleLoaded>(this);
    Player::OnUnload.Add(this, [this](Player& player) {
        if (player.IsCurrent()) Deinit();
    });
    PlayerData::SerializationSubscribe(MoneyBoxKey, Bind<&MoneyBox::Save>(this), Bind<&MoneyBox::Load>(this));
}

void MoneyBox::OnDestroy() {
    PlayerData::SerializationUnsubscribe(MoneyBoxKey);
    Deinit();
}

// Clearing first keeps a second load from subscribing the handlers twice. The conditions are set
// up before IsUnlocked is asked, and HandleUnlocked is subscribed only if they aren't met yet.
void MoneyBox::HandleLoaded(Player& player) {
    if (!player.IsCurrent()) return;
    whileLoaded.Clear();
    if (conditions && !conditions->Init("MoneyBox")) {
        whileLoaded.Add<&MoneyBox::HandleUnlocked>(conditions->OnUnlocked(), this);
    }
    if (IsUnlocked() || initBeforeUnlocked) Init();
    whileLoaded.Add(Tasks::OnGlobalQuestComplete, this, [this](Tasks&, QuestInfo& task) { HandleTask(task); });
    whileLoaded.Add<&MoneyBox::HandleItems>(PlayerItems::OnGlobalItemsUpdate, this);
    // Subscribed whatever state the box is in, because an order can still arrive during the
    // cooldown.
    whileLoaded.Add<&MoneyBox::HandlePurchase>(GoodsController::OnPurchase, this);
}

// With `initBeforeUnlocked` this is the second call of Init. It then keeps the running variant and
// its savings, and only catches up on the timer and the event that the locked box skipped. During
// a cooldown Init leaves the box without a variant, so OnUnlocked isn't raised.
void MoneyBox::HandleUnlocked() {
    whileLoaded.Remove<&MoneyBox::HandleUnlocked>(conditions->OnUnlocked(), this);
    Init();
    if (IsInitialized()) OnUnlocked.Raise();
}

void MoneyBox::Init() {
    if (!currentSettings) {
        // No variant but a running deadline means that the game was closed during a cooldown, so
        // only the wait is resumed. If the cooldown has passed, the next variant starts right
        // here, without OnRestarted.
        if (cooldownTime > 0 && endTime.IsRunning()) {
            return Delay::CallInQueueAt(endTime, Bind<&MoneyBox::Restart>(this), this);
        }
        ResetValues();
    }
    // A locked box may already hold a variant and collect savings, but it isn't announced yet.
    if (!IsUnlocked()) return;
    if (endTime.IsRunning()) {
        // With a variant present, a set deadline means that the box is full. It either waits out
        // the rest or, if the time ran out while the game was closed, breaks now.
        Delay::CallInQueueAt(endTime, Bind<&MoneyBox::Break>(this), this);
    } else if (endTime.IsSet()) {
        Break();
    }
    OnInitialized.Raise();
}

// Leaves the orders, the variant queue and the shown names alone, since Load replaces all three.
void MoneyBox::Deinit() {
    Delay::RemoveQueue(this);
    whileLoaded.Clear();
    if (conditions) conditions->Unsubscribe();
    currentSettings = nullptr;
    currentCount = 0;
    endTime = {};
    OnDeinitialized.Raise();
}

// Ends the variant and starts the cooldown. The earlier of the deadline and the present counts:
// with a cooldown of 3600 seconds, a box that expired 600 seconds ago has 3000 left, while a full
// box bought before its deadline waits the full 3600. Orders still open become late, so that they
// are paid from their own copy and not from the next variant's savings.
void MoneyBox::Break() {
    currentSettings = nullptr;
    currentCount = -1;
    for (Order& order : orders) order.isLate = true;
    // A box that expired while the game was closed cools down from its deadline.
    endTime = (endTime.IsSet() ? std::min(endTime, Deadline::In(0)) : Deadline::In(0)) + cooldownTime;
    OnDeinitialized.Raise();
    // If even the cooldown has already passed, the restart still comes a second later and not
    // within this call.
    Delay::CallInQueueAt(std::max(endTime, Deadline::In(1)), Bind<&MoneyBox::Restart>(this), this);
}

void MoneyBox::Restart() {
    ResetValues();
    OnRestarted.Raise();
}

// Without an applicable variant the box stays uninitialised, and the count keeps its previous
// value. The name is remembered for every variant, but GetSettings heeds it only for those with
// `oneTimeShow`.
void MoneyBox::ResetValues() {
    endTime = {};
    currentSettings = GetSettings();
    if (!currentSettings) return;
    currentBundle = currentSettings->bundle;
    currentCount = currentSettings->initCount;
    shownSettings.insert(currentSettings->Name());
}

// Takes the next applicable variant from the queue and refills the queue once if that yields none.
// Variants A, B, C are queued as C, B, A; C runs first, and B and A wait for the following
// restarts. Variants that don't apply are dropped until the next refill. If the second pass finds
// nothing either, the result is null.
Ref<MoneyBoxSettings> MoneyBox::GetSettings() {
    const auto takeApplicable = [this]() -> Ref<MoneyBoxSettings> {
        while (!moneyBoxQueue.empty()) {
            const Ref<MoneyBoxSettings> variant = moneyBoxQueue.front();
            moneyBoxQueue.pop_front();
            if (variant->IsApplicable()) return variant;
        }
        return nullptr;
    };
    if (const Ref<MoneyBoxSettings> queued = takeApplicable()) return queued;
    for (const Shared<MoneyBoxSettings>& variant : std::views::reverse(settings)) {
        if (!variant->oneTimeShow || !shownSettings.contains(variant->Name()))
            moneyBoxQueue.emplace_back(variant.Get());
    }
    return takeApplicable();
}

// Filling -------------------------------------------------------------------------------------------------------------

bool MoneyBox::CanAddCurrency() {
    // IsInitialized has to come first, because the other checks dereference the instance and its
    // variant.
    return IsInitialized() && (IsUnlocked() || instance->initBeforeUnlocked) && !IsFilled();
}

bool MoneyBox::TryAddCurrency(int itemId, double count) {
    // Written as a negation so that NaN is refused along with zero and negative counts. This is
    // also what keeps losses of the currency, passed on by HandleItems, from changing the box.
    if (!(count > 0) || !CanAddCurrency(itemId)) return false;
    instance->AddCurrency(count);
    return true;
}

void MoneyBox::AddCurrency(double count) {
    // Rounds up, so a small gain still adds something: 3 with a multiplier of 0.5 adds 2.
    const double amount = std::ceil(count * currentSettings->fillMultiplier);
    const bool wasReached = IsReached();
    currentCount = std::min(currentCount + amount, MaxCount());
    const bool isFilled = IsFilled();
    // TryAddCurrency refuses a full box, so the deadline is set once per filling and later gains
    // can't push it back.
    if (isFilled) {
        endTime = Deadline::In(restartTime);
        Delay::CallInQueueAt(endTime, Bind<&MoneyBox::Break>(this), this);
    }
    if (!wasReached && MinCount() > 0 && IsReached()) OnReached.Raise();
    // Below the capacity nothing was cut off, so `amount` is exactly what was added. One large
    // addition can raise both OnReached and OnFilled, in that order.
    isFilled ? OnFilled.Raise() : OnRefill.Raise(amount);
}

void MoneyBox::HandleTask(const QuestInfo& task) {
    const Ref<TaskData> generator = task.Owner();
    if (!generator || !CanAddCurrency()) return;
    // A rule for the exact task id wins over a rule for its category, wherever the two stand in
    // the list.
    auto rule = std::ranges::find(tasks, task.OwnerID, &MoneyBoxTask::taskId);
    if (rule == tasks.end()) {
        rule = std::ranges::find_if(tasks, [&](const MoneyBoxTask& candidate) {
            return candidate.taskCategory.IsDefined() && candidate.taskCategory.Hash() == generator->Category();
        });
    }
    if (rule == tasks.end()) return;

    // With the default expression "10 + TP / 5", a request worth 60 deposits 10 + 60 / 5 = 22, to
    // which AddCurrency then applies the variant's multiplier.
    const ItemTotals requested(task.TaskItems()), rewards(task.RewardItems());
    Deposit(rule->currencyExpression.EvaluateToInt({{"TP", requested.price},
                                                    {"TC", requested.count},
                                                    {"RP", rewards.price},
                                                    {"RC", rewards.count},
                                                    {"L", static_cast<double>(Player::Current()->Level())},
                                                    {"R", Random::Shared().Unit()}}));
}

void MoneyBox::HandleItems(const ItemChange& change) {
    // The flag keeps currency that the box itself pays out from counting as a gain and flowing
    // back in.
    if (!isPayingOut && currentSettings && currentSettings->refillByItemUpdate) TryAddCurrency(change.id, change.count);
}

// Paying out ----------------------------------------------------------------------------------------------------------

ItemList MoneyBox::GetReward(Savings savings) {
    ItemList payout;
    if (savings == Savings::Included) payout.push_back(MakeShared<Item>(ItemId(), CurrentCount()));
    for (const MoneyBoxReward& stage : Rewards()) {
        // Stages add up: with stages at 100 and 500, savings of 300 earn the first and savings of
        // 500 earn both.
        if (stage.stageCount <= CurrentCount())
            AddItemsToListWithoutDuplicates(ItemLight::AsItems(stage.items), payout);
    }
    return payout;
}

void MoneyBox::AddPayout(const ItemList& items, DisplayType display) {
    const FlagScope payingOut(isPayingOut);
    PlayerItems::Current()->AddItems(items, &GetObject(), ProcessMethod::NoCheck, display);
}

void MoneyBox::DropReward(const ItemList& items) {
    AddPayout(items, DisplayType::Hidden);  // The box's button shows the payout.
    OnRewarded.Raise(items);
}

// Records the order and saves the player before the store is asked, so the payout promised now
// survives if the game is killed during the payment. Numbers rise along the list, which keeps them
// unique among open orders even when two are for the same bundle.
void MoneyBox::Purchase() {
    const Ref<IGoodsBundle> bundle = GoodBundle();
    if (!bundle || !IsReached()) return;

    MoneyBox& box = *instance;
    const int number = box.orders.empty() ? 1 : box.orders.back().number + 1;
    box.orders.push_back({.number = number, .bundle = bundle->GetID(), .payout = GetReward(Savings::Included)});
    Player::Current()->Save();
    const auto dropUnlessPaid = [&box, number](PurchaseResult result) {
        // A paid order is left for HandlePurchase to settle. Any other result removes it, by
        // number, since positions may have shifted meanwhile.
        if (result == PurchaseResult::Paid) return;
        std::erase_if(box.orders, [&](const Order& order) { return order.number == number; });
    };
    Store::Buy(*bundle, Action<PurchaseResult>(&box, dropUnlessPaid));
}

// Settles a delivered bundle. A late order, or one for a bundle that isn't the current one, is
// paid from its stored payout and leaves the running box untouched. Otherwise the current box pays
// its savings as they stand now, even if no order was found.
void MoneyBox::HandlePurchase(IGoodsBundle& bundle) {
    const bool isForThisBox = GoodBundle().Get() == &bundle;
    // The newest order is settled first, because an older one may be left over from a run that was killed.
    const auto newest = std::ranges::find(orders.rbegin(), orders.rend(), bundle.GetID(), &Order::bundle);
    if (newest != orders.rend()) {
        const Order order = std::move(*newest);
        // Steps one further before base(), because a reverse iterator's base points at the element
        // after its own.
        orders.erase(std::next(newest).base());
        if (order.isLate || !isForThisBox) return AddPayout(order.payout, DisplayType::Normal);
    }
    if (!isForThisBox) return;

    // Cancels the pending break of a full box, which would otherwise fire during the new cooldown.
    // The reward is taken before Break, as that discards the variant and the count.
    Delay::RemoveQueue(this);
    DropReward(GetReward(Savings::Included));
    OnPurchased.Raise();
    Break();
}

bool MoneyBox::IsWithdrawalAllowed() {
    // The starting amount can't be withdrawn. A full box is excluded as well: its deadline is
    // already running, and a withdrawal wouldn't stop it.
    return instance->useWithdrawal && CurrentCount() > Variant().initCount && !IsFilled();
}

void MoneyBox::Withdraw() {
    if (!IsInitialized() || !IsWithdrawalAllowed()) return;
    const int wanted =
        IsFixedWithdrawal() ? MaxWithdrawal() : Random::Shared().Whole(MinWithdrawal(), MaxWithdrawal() + 1);
    // Cuts the amount to the whole units above the starting count: with 130 saved, a start of 100
    // and 50 wanted, 30 are paid.
    const double amount = std::min<double>(wanted, std::trunc(CurrentCount() - Variant().initCount));
    instance->currentCount -= amount;
    instance->DropReward({MakeShared<Item>(ItemId(), amount)});
    OnWithdrawn.Raise(amount);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> MoneyBox::Order::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("no", number);
    saved->Set("bid", bundle);
    saved->Set("items", JSONHelper::Serialize(payout));
    saved->Set("late", isLate);
    return saved;
}

void MoneyBox::Order::Deserialize(const Shared<JsonObject>& saved) {
    number = JSONHelper::Get(saved, "no", 0);
    bundle = JSONHelper::Get<std::string>(saved, "bid");
    payout = JSONHelper::Deserialize<Item>(saved, "items");
    // Drops items whose data no longer exists; the rest of the order is still paid.
    std::erase_if(payout, [](const Shared<Item>& item) { return !item->Data(); });
    isLate = JSONHelper::Get(saved, "late", false);
}

Ref<MoneyBoxSettings> MoneyBox::FindVariant(std::string_view name) const {
    const auto found = std::ranges::find(settings, name, &MoneyBoxSettings::Name);
    return found != settings.end() ? found->Get() : nullptr;
}

Value MoneyBox::Save(Player& player) const {
    if (!player.IsCurrent()) return {};
    const auto saved = MakeShared<JsonObject>();
    saved->Set("c", NumberText(currentCount).ToString());
    saved->Set("t", endTime.End());
    if (currentSettings) {
        saved->Set("sn", currentSettings->Name());
        if (GoodBundle()) saved->Set("bid", currentBundle);
    } else {
        // Marks a box without a variant. No "bid" is written here, so Load finds no name and
        // leaves the box uninitialised.
        saved->Set("sid", -1);
    }

    std::vector<SavedVariant> shown, queue;
    // Goes through the settings and not the set, so names of variants that have been removed drop
    // out of the save.
    for (const Shared<MoneyBoxSettings>& variant : settings) {
        if (shownSettings.contains(variant->Name())) shown.push_back({variant->Name()});
    }
    for (const Ref<MoneyBoxSettings>& variant : moneyBoxQueue) queue.push_back({variant->Name()});
    saved->Set("shown", JSONHelper::Serialize(shown));
    saved->Set("queue", JSONHelper::Serialize(queue));
    if (!orders.empty()) saved->Set("orders", JSONHelper::Serialize(orders));
    return saved;
}

// Only restores fields. Timers and events follow when HandleLoaded calls Init, which judges the
// phase by `currentSettings` and `endTime`.
void MoneyBox::Load(Player& player, const Value& section) {
    if (!player.IsCurrent()) return;
    const Shared<JsonObject> saved = JSONHelper::GetRecord(section);
    currentCount = JSONHelper::Get(saved, "c", 0.0);
    endTime = Deadline(JSONHelper::Get<int64_t>(saved, "t", 0));
    orders = JSONHelper::Deserialize<Order>(saved, "orders");

    // Older saves have no "sn", and name the variant by its bundle.
    const auto bundle = JSONHelper::Get<std::string>(saved, "bid");
    auto name = JSONHelper::Get<std::string>(saved, "sn");
    if (name.empty() && JSONHelper::TryGet<int>(saved, "sid")) name = bundle;
    currentSettings = nullptr;
    for (const Shared<MoneyBoxSettings>& variant : settings) {
        // The loop doesn't stop at a match, so the last of several variants with the same name is
        // taken.
        if (!name.empty() && variant->Name() == name) currentSettings = variant.Get();
    }
    // Keeps the saved bundle while the store still knows it, and otherwise takes the variant's
    // present one.
    if (currentSettings) currentBundle = GoodsController::GetByID(bundle) ? bundle : currentSettings->bundle;

    shownSettings.clear();
    for (const SavedVariant& shown : JSONHelper::Deserialize<SavedVariant>(saved, "shown")) {
        shownSettings.insert(shown.name);
    }
    moneyBoxQueue.clear();
    for (const SavedVariant& queued : JSONHelper::Deserialize<SavedVariant>(saved, "queue")) {
        const Ref<MoneyBoxSettings> variant = FindVariant(queued.name);
        // Skips variants that are gone and repeated entries, so a variant is queued at most once.
        if (variant && std::ranges::count(moneyBoxQueue, variant) == 0) moneyBoxQueue.push_back(variant);
    }
}

}  // namespace Tolvar::SDK
