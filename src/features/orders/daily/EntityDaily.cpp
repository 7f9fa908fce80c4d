/*
 * Keeps a day counter, works out the items that its value gives, and grants them once until the
 * counter moves on. A date change found on load, or a change in the player's days played, leads to
 * MoveToNextDay, which clears the collected flag that CollectReward sets. TodayRewards joins the
 * lists that apply, while ChooseRewards has already marked which of its two lists each day
 * returns. OnBeforeCollected and OnCollected enclose the grant, and OnDataUpdate follows a move of
 * the counter.
 */
#include "orders/daily/EntityDaily.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/CCRepairable.h"
#include "entities/repair/ComponentRepairable.h"
#include "itemgui/rewards/RewardController.h"
#include "items/inventory/PlayerItems.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK::DailyBonus {

namespace {

ItemList AtLevelOf(const Player& player, const std::vector<ItemDynamic>& items) {
    const Expression::Arg level[] = {{"L", static_cast<double>(player.Level())}};
    return ItemDynamic::AsItems(items, level);
}

}  // namespace

// Taking 1 off before the remainder and adding it back after keeps the result within 1 to `max`.
// With `max` 7, 7 gives 6 % 7 + 1 = 7 and 8 gives 7 % 7 + 1 = 1. Testing `max` first keeps an
// empty table from dividing by zero.
int DailyRewardUtils::ClampNumber(int num, int max) { return num < 1 || max < 1 ? 1 : (num - 1) % max + 1; }

void DailyReward::Describe(TypeBuilder<DailyReward>& type) {
    type.Field("day", &DailyReward::Day)
        .Field("rewards", &DailyReward::rewards)
        .Field("alternativeRewards", &DailyReward::alternativeRewards)
        .Field("useAlternativeRewards", &DailyReward::useAlternativeRewards);
}

ItemList DailyReward::NormalRewards() const { return AtLevelOf(*Player::Current(), rewards); }
ItemList DailyReward::AlternativeRewards() const { return AtLevelOf(*Player::Current(), alternativeRewards); }

void EntityDaily::Describe(TypeBuilder<EntityDaily>& type) {
    type.Base<EntityBase>()
        .Field("guaranteedEverydayList", &EntityDaily::guaranteedEverydayList)
        .Field("bonusEffect", &EntityDaily::bonusEffect)
        .Field("bonusList", &EntityDaily::bonusList)
        .Field("alternativeBonusEffect", &EntityDaily::alternativeBonusEffect)
        .Field("dailyRewards", &EntityDaily::dailyRewards)
        .Field("weeklyRewards", &EntityDaily::weeklyRewards)
        .Field("resetOnWeeklyRewards", &EntityDaily::resetOnWeeklyRewards)
        .Field("savePlayerOnCollectionRewards", &EntityDaily::savePlayerOnCollectionRewards)
        .Field("adTag", &EntityDaily::adTag)
        .Field("needToCollectReward", &EntityDaily::needToCollectReward);
}

Ref<EntityDaily> EntityDaily::Find() {
    return PlayerEntities::Current() ? PlayerEntities::Current()->FindFirst<EntityDaily>() : nullptr;
}

void EntityDaily::Init() {
    EntityBase::Init();
    subscriptions.Add<&EntityDaily::ChooseRewards>(SDK::Player::OnLoadFinished, this);
    subscriptions.Add<&EntityDaily::ChooseRewards>(PlayerEffects::OnEffectStart, this);
    subscriptions.Add<&EntityDaily::ChooseRewards>(PlayerEffects::OnEffectFinish, this);
    subscriptions.Add(SDK::Player::OnDaysPlayedChanged, this, [this](SDK::Player& player) {
        // The event passes the player it concerns, and only the entity's own player may move this
        // counter.
        if (Player() == &player) MoveToNextDay();
    });
}

void EntityDaily::Deinit() { subscriptions.Clear(); }

// The choice is stored in the days, not looked up when rewards are read, so it has to be made
// again whenever the effect may have changed: after loading and when an effect starts or finishes.
void EntityDaily::ChooseRewards() {
    const bool isAlternative = alternativeBonusEffect && alternativeBonusEffect->IsActive();
    for (DailyReward& day : dailyRewards) day.SetUseAlternativeReward(isAlternative);
    for (DailyReward& day : weeklyRewards) day.SetUseAlternativeReward(isAlternative);
}

int EntityDaily::CurrentDayClamped() const {
    return DailyRewardUtils::ClampNumber(currentDay, static_cast<int>(dailyRewards.size()));
}

bool EntityDaily::IsBroken() const {
    const auto custom = CustomComponentsController::GetCustomComponent<CCRepairable>(*this);
    const auto repair = GetData<ComponentRepairableData>();
    return CurrentEntityState() == EntityState::BROKEN || (repair && repair->IsBroken()) ||
           (custom && custom->GetState() != CCRepairable::State::Complete);
}

ItemList EntityDaily::TodayRewards() const {
    ItemList today = AtLevelOf(*Player(), guaranteedEverydayList);
    const auto append = [&today](const ItemList& items) { today.insert(today.end(), items.begin(), items.end()); };
    if (bonusEffect && bonusEffect->IsActive()) append(AtLevelOf(*Player(), bonusList));
    // The daily table is searched with the wrapped counter, the weekly one with the raw counter.
    // With 7 days and counter 10, the entry with Day 3 applies here (9 % 7 + 1), while a weekly
    // entry needs Day 10. An empty table simply adds nothing.
    const auto day = std::ranges::find(dailyRewards, CurrentDayClamped(), &DailyReward::Day);
    if (day != dailyRewards.end()) append(day->Rewards());
    for (const DailyReward& weekly : weeklyRewards) {
        if (weekly.Day == currentDay) append(weekly.Rewards());
    }
    return today;
}

void EntityDaily::CollectReward(const std::optional<std::vector<std::string>>& weeklyRewardsTag) {
    // The flag is set before any event or grant, so a repeated call, even from a handler of these
    // events, returns here.
    if (std::exchange(IsCollected, true)) return;
    OnBeforeCollected.Raise();
    const ItemList today = TodayRewards();
    const Ref<SceneObject> object = ViewGameObject();
    PlayerItems::Current()->AddItems(today, object.Get(), ProcessMethod::NoCheck);
    if (weeklyRewardsTag && object) RewardController::RewardRequest(today, *object, *weeklyRewardsTag);
    OnCollected.Raise();
    if (savePlayerOnCollectionRewards) Player()->Save(true);
}

void EntityDaily::MoveToNextDay() {
    if (needToCollectReward && !IsCollected) return;
    IsCollected = false;
    const auto last = std::ranges::max_element(weeklyRewards, {}, &DailyReward::Day);
    // The largest Day is searched for, so the order of the table doesn't matter here. If it is 30,
    // counter 29 moves to 30 and 30 moves to 1. Without weekly rewards the counter keeps rising,
    // and at INT_MAX it returns to 1 instead of overflowing.
    const bool isOver = resetOnWeeklyRewards && last != weeklyRewards.end() && currentDay >= last->Day;
    currentDay = isOver || currentDay == INT_MAX ? 1 : currentDay + 1;
    OnDataUpdate.Raise();
}

Shared<JsonObject> EntityDaily::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    saved->Set("dr_ic", IsCollected);
    saved->Set("dr_cd", currentDay);
    return saved;
}

void EntityDaily::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    IsCollected = JSONHelper::Get(saved, "dr_ic", false);
    // A counter of 0 still selects day 1 of the daily table, because ClampNumber gives 1 for it,
    // and the next move makes it 1.
    currentDay = std::max(JSONHelper::Get(saved, "dr_cd", 0), 0);
    // Must come after both values are restored, since the move reads the collected flag and then
    // changes both.
    if (Player()->IsDateChanged()) MoveToNextDay();
}

}  // namespace Tolvar::SDK::DailyBonus
