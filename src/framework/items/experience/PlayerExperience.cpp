/*
 * Turns collected experience into player levels. The asset holds blocks of level data, and
 * GetLevelData picks the block that supplies the price, rewards and conditions of a level. When
 * the current player loads, the conditions of the level are started. TryIncreaseLevel then pays
 * experience, gives rewards, raises the level and starts the next conditions, for as long as the
 * experience lasts. The visual effects of the rewards wait in `lastRewardStack` until
 * ApplyRewardEffects plays them.
 */
#include "items/experience/PlayerExperience.h"

#include <algorithm>

#include "core/extensions/FlagScope.h"
#include "core/localisation/Language.h"
#include "engine/drawing/Sprite.h"
#include "engine/math/Rounding.h"
#include "engine/scene/SceneObject.h"
#include "items/inventory/ItemsHelpers.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// Carries true when all conditions of the current level are ready. It is raised after the
// conditions start and whenever one of them reports progress.
StaticEvent<bool> PlayerExperience::OnLevelUpConditionUpdated;

void PlayerExperience::Describe(TypeBuilder<PlayerExperience>& type) {
    type.Name("Tolvar.SDK.PlayerExperience")
        .Base<Asset>()
        .Field("maxLevel", &PlayerExperience::maxLevel)
        .Field("levels", &PlayerExperience::levels)
        .Field("automaticLevelUp", &PlayerExperience::AutomaticLevelUp)
        .Field("clearExtraExpOnLevelUp", &PlayerExperience::ClearExtraExpOnLevelUp)
        .Field("customRewardsApplying", &PlayerExperience::customRewardsApplying);
}

void PlayerExperience::LevelData::Describe(TypeBuilder<LevelData>& type) {
    type.Field("level", &LevelData::Level)
        .Field("experience", &LevelData::experienceExpression)
        .Field("rewards", &LevelData::RewardDynamicList)
        .Field("conditions", &LevelData::Conditions);
}

void PlayerExperience::Reward::CopyFrom(const Item& source) {
    Item::CopyFrom(source);
    // A source that is a plain Item has no reward type, so the present one is kept.
    if (const auto* reward = dynamic_cast<const Reward*>(&source)) rewardType = reward->rewardType;
}

// Conditions ----------------------------------------------------------------------------------------------------------

void PlayerExperience::Condition::Describe(TypeBuilder<Condition>& type) {
    type.Name("Tolvar.SDK.PlayerExperience.Condition").Field("required", &Condition::required);
}

std::string PlayerExperience::Condition::GetHint(std::span<const std::string> values) const {
    // The localisation key comes from the class name: a condition type named Foo looks up
    // "Foo_info". Renaming a condition class therefore changes its key.
    return Language::Get(std::string(Type::Of(*this).ShortName()) + "_info", values);
}

void PlayerExperience::Condition::Init(Expression::Args newArguments) {
    // Ends an earlier run first, so Begin is never called twice without an End between.
    Deinit();
    isInitialized = true;
    // Copied because the caller passes a temporary array that is gone after the call.
    arguments.assign(newArguments.begin(), newArguments.end());
    Begin();
}

void PlayerExperience::Condition::Deinit() {
    // Clearing the flag in the same step makes repeated calls harmless: End runs once for each
    // Init.
    if (std::exchange(isInitialized, false)) End();
}

void PlayerExperience::Condition::SetProgress(double value) {
    progress = value;
    OnUpdate.Raise(*this);
}

void PlayerExperience::InitConditions(int level) {
    // Has to run before `currentLevelData` changes, since it finds the old conditions through that
    // pointer. Neighbouring levels can share a block, in which case the same condition objects are
    // restarted with new arguments.
    DeinitConditions();
    currentLevelData = GetLevelData(level);
    if (currentLevelData == nullptr) return;
    for (const Shared<Condition>& condition : currentLevelData->Conditions) {
        // Started before it is subscribed, so progress that a condition sets in its own Begin
        // isn't reported separately. The call after the loop reports the combined state.
        condition->Init(currentLevelData->Arguments(level));
        condition->OnUpdate.Add<&PlayerExperience::UpdateConditions>(this);
    }
    UpdateConditions();
}

void PlayerExperience::DeinitConditions() {
    if (currentLevelData == nullptr) return;
    for (const Shared<Condition>& condition : currentLevelData->Conditions) {
        // Unsubscribed first, so that changes made while the condition ends raise no event.
        condition->OnUpdate.Remove<&PlayerExperience::UpdateConditions>(this);
        condition->Deinit();
    }
}

void PlayerExperience::UpdateConditions() {
    // A level without conditions counts as ready, because all_of is true for an empty list.
    OnLevelUpConditionUpdated.Raise(std::ranges::all_of(currentLevelData->Conditions, &Condition::IsReady,
                                                        [](const auto& one) -> const Condition& { return *one; }));
}

// Level requirements and rewards --------------------------------------------------------------------------------------

std::array<Expression::Arg, 2> PlayerExperience::LevelData::Arguments(int level) const {
    // `L` is the level itself and `LL` its distance from the start of the block. In a block that
    // starts at level 10, level 12 gives L = 12 and LL = 2. A level below the first block gives a
    // negative LL.
    return {{{"L", static_cast<double>(level)}, {"LL", static_cast<double>(level - Level)}}};
}

// Flattens the lists of all reward types into one and evaluates the amounts for `level`. Each
// reward remembers the type it was listed under.
PlayerExperience::Rewards PlayerExperience::LevelData::GetRewards(int level) const {
    Rewards rewards;
    for (const auto& [type, items] : RewardDynamicList) {
        for (const ItemDynamic& item : items) {
            rewards.push_back(MakeShared<Reward>(*item.AsItem(Arguments(level)), type));
        }
    }
    return rewards;
}

// Searches from the back for the last block that starts at or below `level`, which requires
// `levels` to be in ascending order. With blocks at 1, 10 and 20, level 15 uses the block at 10. A
// level below all blocks uses the first one. The result points into the asset's own list, so that
// list must not change while the pointer is kept.
const PlayerExperience::LevelData* PlayerExperience::GetLevelData(int level) {
    const Ref<PlayerExperience> experience = Instance();
    if (!experience || experience->levels.empty()) return nullptr;
    const std::vector<LevelData>& levels = experience->levels;
    const auto block =
        std::find_if(levels.rbegin(), levels.rend(), [&](const auto& one) { return one.Level <= level; });
    return block != levels.rend() ? &*block : &levels.front();
}

double PlayerExperience::MaxExp() {
    const int level = Player::Current()->Level();
    const LevelData* data = GetLevelData(level);
    // Returns -1 without level data, which TryIncreaseLevel treats as a reason to stop.
    return data != nullptr ? data->Experience(level) : -1;
}

// This is the price of leaving `level`, not the total collected up to it. Missing data counts as
// 0, so sums aren't affected.
double PlayerExperience::ExpAtLevel(int level) {
    const LevelData* data = GetLevelData(level);
    return data != nullptr ? data->Experience(level) : 0;
}

// The end is excluded: from 3 to 5 adds the prices of levels 3 and 4. If `to` isn't above `from`,
// the sum is 0.
double PlayerExperience::ExpBetweenLevels(int from, int to) {
    double sum = 0;
    for (int level = from; level < to; ++level) sum += ExpAtLevel(level);
    return sum;
}

PlayerExperience::Rewards PlayerExperience::RewardsAtLevel(int level) {
    const LevelData* data = GetLevelData(level);
    return data != nullptr ? data->GetRewards(level) : Rewards();
}

PlayerExperience::Rewards PlayerExperience::CurrentLevelUpRewards() {
    return RewardsAtLevel(Player::Current()->Level());
}

// The list is a copy, but it shares the live condition objects with the asset.
std::vector<Shared<PlayerExperience::Condition>> PlayerExperience::CurrentLevelUpConditions() {
    const LevelData* data = Instance() ? Instance()->currentLevelData : nullptr;
    return data != nullptr ? data->Conditions : std::vector<Shared<Condition>>();
}

// Levelling up --------------------------------------------------------------------------------------------------------

void PlayerExperience::OnLoaded() {
    Player::OnUnload.Add<&PlayerExperience::HandleUnload>(this);
    Player::OnLoaded.Add<&PlayerExperience::HandleLoaded>(this);
    // Without automatic level-up the two handlers below aren't connected, and a level-up needs an
    // explicit call of TryIncreaseLevel.
    if (!AutomaticLevelUp) return;
    PlayerItems::OnGlobalItemsUpdate.Add<&PlayerExperience::HandleItems>(this);
    // A loaded player may already hold enough experience, with no item change to announce it.
    Player::OnLoadFinished.Add<&PlayerExperience::HandleLoadFinished>(this);
}

void PlayerExperience::HandleLoaded(Player& player) {
    if (player.IsCurrent()) InitConditions(player.Level());
}

void PlayerExperience::HandleUnload(Player& player) {
    if (player.IsCurrent()) DeinitConditions();
}

void PlayerExperience::HandleLoadFinished(Player& player) {
    if (player.IsCurrent()) TryIncreaseLevel();
}

void PlayerExperience::HandleItems(const ItemChange& change) {
    // Only gains count, so paying for a level doesn't start another attempt.
    if (change.count > 0 && change.id == Item::ExperienceID()) TryIncreaseLevel();
}

bool PlayerExperience::IsLevelUpAvailable() {
    const Ref<PlayerExperience> experience = Instance();
    return experience && experience->currentLevelData != nullptr && Player::Current()->Level() < Maxlevel() &&
           PlayerItems::Current()->ItemCount(Item::ExperienceID()) >= MaxExp() &&
           std::ranges::all_of(
               experience->currentLevelData->Conditions, [](const auto& one) { return one->IsReady(); });
}

// Returns true if a level-up was started. IsLevelUpAvailable is asked first because it also
// establishes that the instance exists.
bool PlayerExperience::TryIncreaseLevel() {
    // Rewards may contain experience. The loop that gave them handles it in its next iteration.
    if (!IsLevelUpAvailable() || Instance()->isIncreasing) return false;
    PlayerExperience& experience = *Instance();
    const FlagScope increasing(experience.isIncreasing);
    Player& player = *Player::Current();
    // One call can climb several levels. With 250 experience and prices of 100 and 120, two levels
    // are paid and 30 remains. With ClearExtraExpOnLevelUp, the first level takes all 250, and
    // only experience among the rewards can pay for another.
    while (player.Level() < Maxlevel()) {
        const double needed = MaxExp(), held = PlayerItems::Current()->ItemCount(Item::ExperienceID());
        // A price of zero or less stops the loop, which would otherwise climb to the maximum level
        // for free.
        if (needed <= 0 || held < needed) break;
        PlayerItems::Current()->RemoveItem(Item::ExperienceID(), experience.ClearExtraExpOnLevelUp ? held : needed,
                                           nullptr, DisplayType::Hidden);
        // Must come before SetLevel, because the rewards are looked up by the player's present
        // level, the one being left.
        if (!experience.customRewardsApplying) experience.GiveRewards();
        player.SetLevel(player.Level() + 1);
        if (!experience.AutomaticLevelUp) LevelUpAnimationFinished(player.Level());
        // Must come after SetLevel, so that the conditions belong to the new level.
        experience.InitConditions(player.Level());
    }
    return true;
}

void PlayerExperience::GiveRewards() {
    const Rewards rewards = CurrentLevelUpRewards();
    // Effects caused by AddItems are held back between this call and EffectDelayEnd, which returns
    // them as a stack.
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems({rewards.begin(), rewards.end()}, nullptr, ProcessMethod::NoCheck,
                                     DisplayType::Drop);
    const Shared<PlayerItems::EffectStack> stack = PlayerItems::EffectDelayEnd();
    // Keeps effects that haven't been played yet, for example when one call gains several levels.
    // The newest come first.
    if (lastRewardStack) stack->insert(stack->end(), lastRewardStack->begin(), lastRewardStack->end());
    lastRewardStack = stack;
}

void PlayerExperience::LevelUpAnimationFinished(int level) {
    Player::OnLevelUpAnimationCall(*Player::Current(), level);
}

void PlayerExperience::ApplyRewardEffects(SceneObject* target) {
    // Taking the stack out of the field ensures that its effects play once. A further call finds
    // nothing and returns.
    const Shared<PlayerItems::EffectStack> stack = std::exchange(Instance()->lastRewardStack, nullptr);
    if (!stack) return;
    // Points each change at `target` before the delayed effects run.
    for (PlayerItems::OnItemUpdateStack& change : *stack) change.Object = target;
    PlayerItems::EffectDelayExecute(stack);
}

// Players -------------------------------------------------------------------------------------------------------------

double PlayerExperienceHelper::ExpNeedToLevel(Player& player) { return ExpNeedToLevel(player, player.Level() + 1); }

// Subtracts the held experience from the summed prices. At level 3, with prices of 100 and 150 and
// 80 held, reaching level 5 needs 170. Holding more than the sum gives 0, not a negative number.
double PlayerExperienceHelper::ExpNeedToLevel(Player& player, int level) {
    const double held = ItemsHelpers::Items(&player)->ItemCount(Item::ExperienceID());
    return std::max(PlayerExperience::ExpBetweenLevels(player.Level(), level) - held, 0.0);
}

// Adds just the missing experience. The level itself changes only when TryIncreaseLevel runs.
void PlayerExperienceHelper::LevelUp(Player& player) {
    ItemsHelpers::Items(&player)->AddItem(Item::ExperienceID(), ExpNeedToLevel(player), nullptr,
                                          ProcessMethod::NoCheck);
}

int PlayerExperienceHelper::LevelQuater(Player& player) {
    const double held = ItemsHelpers::Items(&player)->ItemCount(Item::ExperienceID());
    // Gives the progress within the level in quarters, from 0 to 3. With a price of 100, holding
    // 50 gives 2. Holding the full 100 would give 4 and is limited to 3.
    return std::clamp(ToInt(held / (PlayerExperience::ExpAtLevel(player.Level()) * 0.25)), 0, 3);
}

}  // namespace Tolvar::SDK
