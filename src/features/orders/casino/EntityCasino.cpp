/*
 * Runs a spin of the prize wheel and saves its state. GenerateRewards fills the sectors,
 * DetermineReward chooses a prize, SetReward stores it as won, and TakeReward grants it and
 * charges the price. Choosing doesn't store the prize, so the caller has to pass it to SetReward.
 * A prize that was won is saved until it is taken and can be granted after a restart.
 */
#include "orders/casino/EntityCasino.h"

#include "core/data/JSONHelper.h"
#include "core/extensions/FlagScope.h"
#include "engine/drawing/Sprite.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// `constinit` has the events ready before any dynamic initialisation, so static objects elsewhere
// can subscribe at any time.
constinit StaticEvent<EntityCasino&> EntityCasino::OnGenerateRewards;
constinit StaticEvent<EntityCasino&, int> EntityCasino::OnTakeReward;
constinit StaticEvent<EntityCasino&, const Shared<ICasinoReward>&> EntityCasino::OnSetReward;

void EntityCasino::Describe(TypeBuilder<EntityCasino>& type) {
    type.Base<EntityBase>()
        .Field("price", &EntityCasino::price)
        .Field("canRollByCurrency", &EntityCasino::canRollByCurrency)
        .Field("adsIcon", &EntityCasino::adsIcon)
        .Field("adTag", &EntityCasino::adTag)
        .Field("adTagDB", &EntityCasino::adTagDB)
        .Field("rewardDisplayType", &EntityCasino::rewardDisplayType)
        .Field("needSerializeRewards", &EntityCasino::needSerializeRewards)
        .Field("casinoRewardGenerator", &EntityCasino::casinoRewardGenerator);
}

Ref<EntityCasino> EntityCasino::Find() {
    return PlayerEntities::Current() ? PlayerEntities::Current()->FindFirst<EntityCasino>() : nullptr;
}

bool EntityCasino::IsBroken() const {
    const auto repair = GetData<ComponentRepairableData>();
    return repair && repair->IsBroken();
}

std::vector<Shared<ICasinoReward>> EntityCasino::CurrentPrizes() const {
    std::vector<Shared<ICasinoReward>> list;
    for (const auto& entry : prizes) list.push_back(entry.value);
    return list;
}

int EntityCasino::CurrentRewardIndex() const {
    // Compares by identity. A prize repeated on sectors 2 and 5 gives 2.
    const auto found = std::ranges::find(prizes, currentReward, &WeightedRewardList::value_type::value);
    return found != prizes.end() ? static_cast<int>(found - prizes.begin()) : -1;
}

void EntityCasino::GenerateRewards(int count) {
    if (count <= 0) return;
    // The new prizes are in place before the event, so listeners can read them.
    prizes = Generator().GenerateRewards(count);
    OnGenerateRewards.Raise(*this);
}

// The wheel turns until the prize is under its pointer, so the prize has to be on it.
Shared<ICasinoReward> EntityCasino::DetermineReward() {
    if (prizes.empty()) return nullptr;
    // The exchange uses up the preset, so it decides one draw only. It survives a call on an empty
    // wheel, which returns above.
    Shared<ICasinoReward> prize = IsPresetSet() ? std::exchange(PresetReward, {}) : Generator().DetermineReward(prizes);
    const int anySector = Random::Shared().Whole(0, static_cast<int>(prizes.size()));
    // Nothing was drawn because no prize has a chance; any sector will do then.
    if (!prize) return prizes[anySector].value;
    if (!prizes.Contains(prize)) prizes.SetValue(anySector, prize);
    return prize;
}

void EntityCasino::SetReward(const Shared<ICasinoReward>& reward) {
    currentReward = reward;
    OnSetReward.Raise(*this, reward);
}

bool EntityCasino::TakeReward(int kBonus) {
    // Experience in the prize can raise the level, and a level-up takes the waiting prize.
    if (!currentReward || isTaking) return false;
    const FlagScope taking(isTaking);
    // The temporary copy keeps the prize alive if `currentReward` changes during the call. On
    // failure the reward stays and the price isn't taken, so the call can be repeated.
    if (!Shared(currentReward)->TryCollect(ViewGameObject().Get(), rewardDisplayType, kBonus)) return false;
    // The price is taken once, whatever `kBonus` is.
    PlayerItems::Current()->RemoveItem(*RollPrice(), nullptr, DisplayType::Hidden);
    OnTakeReward.Raise(*this, kBonus);
    // Cleared after the event, so listeners can still read the reward that was taken.
    currentReward = nullptr;
    return true;
}

// Saving and loading both ask this, so a list saved yesterday isn't read today. The won prize and
// the preset don't depend on it.
bool EntityCasino::KeepsPrizes() const { return needSerializeRewards && !Player()->IsDateChanged(); }

Shared<JsonObject> EntityCasino::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    if (KeepsPrizes() && !prizes.empty()) {
        const auto list = MakeShared<JsonArray>();
        for (const auto& entry : prizes) list->push_back(Generator().Serialize(entry.value));
        saved->Set("l", list);
    }
    // A save made while the prize is being granted already holds its items.
    if (currentReward && !isTaking) saved->Set("r", Generator().Serialize(currentReward));
    if (PresetReward) saved->Set("pre", Generator().Serialize(PresetReward));
    return saved;
}

void EntityCasino::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    if (KeepsPrizes()) prizes = Generator().DeserializeList(*JSONHelper::GetList(saved, "l"));
    const auto readPrize = [&](const char* key) {
        const auto record = JSONHelper::GetRecord(saved, key);
        // The check is needed because the generators answer a null record with a new prize, which
        // would give the player a win that never happened.
        return record ? Generator().Deserialize(record) : nullptr;
    };
    currentReward = readPrize("r");
    PresetReward = readPrize("pre");
}

}  // namespace Tolvar::SDK
