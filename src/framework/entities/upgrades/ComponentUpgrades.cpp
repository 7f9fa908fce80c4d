/*
 * Manages the upgrades of an entity: what they cost, whether they can be taken, and which of their
 * effects are active. Progress is not stored separately but read from the state of each effect,
 * which is also what gets saved. `OnInit` has to size the list and bind the effects before
 * `Deserialize` restores their states by position. `TakeUpgrade` checks, charges, rewards,
 * activates and then notifies; a pack paid for with an ad takes a detour through `ShowVideo`,
 * which calls it again free of charge. `ForceSetLevel` sets the effects directly, without cost or
 * rewards.
 */
#include "entities/upgrades/ComponentUpgrades.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "core/facades/AdsTolvar.h"
#include "engine/text/NumberText.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<ComponentUpgradesData&, int> ComponentUpgradesData::OnUpgradeRecieved;
constinit StaticEvent<Expression::Arg()> ComponentUpgradesData::OnGetCustomParameter;

namespace {

using EffectState = UpgradeData::ActivationState;

// A pack without an effect is in no state at all, so it counts neither as taken nor as the next
// upgrade.
bool IsIn(const ComponentUpgradesData::UpgradePack& pack, EffectState state) {
    return pack.Upgrade && pack.Upgrade->State() == state;
}

}  // namespace

void ComponentUpgradesSettings::Describe(TypeBuilder<ComponentUpgradesSettings>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentUpgradesSettings")
        .Base<ComponentSettings>()
        .Field("UpgradeCount", &ComponentUpgradesSettings::UpgradeCount);
}

void ComponentUpgrades::Describe(TypeBuilder<ComponentUpgrades>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentUpgrades")
        .Base<ComponentController>()
        .Field("buyUpgradePrice", &ComponentUpgrades::buyUpgradePrice)
        .Field("buyUpgradeCurrency", &ComponentUpgrades::buyUpgradeCurrency);
}

Shared<Item> ComponentUpgrades::GetBuyUpgradePrice(int level) const {
    // The names differ only in case: `L` is the player's level and `l` is the value passed in,
    // which `GetUpgradeHardPrice` sets to the zero-based upgrade index.
    const Expression::Arg playerLevel("L", Player::Current()->Level()), index("l", level);
    return MakeShared<Item>(buyUpgradeCurrency, buyUpgradePrice.Evaluate({playerLevel, index}));
}

void ComponentUpgradesData::Describe(TypeBuilder<ComponentUpgradesData>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentUpgradesData")
        .Base<ComponentData>()
        .Field("Upgrades", &ComponentUpgradesData::upgrades);
}

void ComponentUpgradesData::UpgradePack::Describe(TypeBuilder<UpgradePack>& type) {
    type.Field("Upgrade", &UpgradePack::Upgrade)
        .Field("forAd", &UpgradePack::ForAd)
        .Field("adTag", &UpgradePack::AdTag)
        .Field("Items", &UpgradePack::Items)
        .Field("ItemDynamics", &UpgradePack::ItemDynamics)
        .Field("Rewards", &UpgradePack::Rewards)
        .Field("buildDuration", &UpgradePack::BuildDuration)
        .Field("displayType", &UpgradePack::displayType)
        .Field("neededPlayerLevel", &UpgradePack::NeededPlayerLevel);
}

void ComponentUpgradesData::OnInit() {
    // Makes the list match the configured count, dropping surplus packs or adding empty ones; a
    // negative count gives an empty list. It can move the packs, so pointers to them must be taken
    // afterwards.
    upgrades.resize(static_cast<size_t>(std::max(Settings().UpgradeCount, 0)));
    for (UpgradePack& pack : upgrades) {
        if (pack.Upgrade) pack.Upgrade->Init(*Entity());
        if (!pack.ItemDynamics.empty()) continue;
        // Turns fixed prices into constant expressions, so that `GetRequiredItems` only has to
        // evaluate `ItemDynamics`.
        for (const ItemLight& item : pack.Items)
            pack.ItemDynamics.push_back({item.data, NumberText(item.count).ToString()});
    }
}

void ComponentUpgradesData::OnDestroy() {
    for (const UpgradePack& pack : upgrades) {
        if (pack.Upgrade) pack.Upgrade->Deactivate();
    }
}

// Queries -------------------------------------------------------------------------------------------------------------

Ref<ComponentUpgradesData> ComponentUpgradesData::Of(const EntityBase& entity) {
    const auto data = entity.GetData<ComponentUpgradesData>();
    const auto hasEffect = [](const UpgradePack& pack) { return static_cast<bool>(pack.Upgrade); };
    // A component whose packs all lack an effect is treated like a missing one.
    return data && std::ranges::any_of(data->upgrades, hasEffect) ? data : nullptr;
}

const ComponentUpgradesData::UpgradePack* ComponentUpgradesData::GetUpgrade(int index) const {
    return ExList::IsInRange(upgrades, index) ? &upgrades[static_cast<size_t>(index)] : nullptr;
}

// Finds the first inactive effect, so a deactivated one counts as passed: the states Deactivated,
// Active, Inactive give level 2. If none is inactive, the result is the size of the list, which
// `NextUpgradeIndex` turns into -1.
int ComponentUpgradesData::UpgradeLevel() const {
    const auto isNext = [](const UpgradePack& pack) { return IsIn(pack, EffectState::Inactive); };
    return static_cast<int>(std::ranges::find_if(upgrades, isNext) - upgrades.begin());
}

int ComponentUpgradesData::NextUpgradeIndex() const { return UpgradeLevel() < UpgradeCount() ? UpgradeLevel() : -1; }

bool ComponentUpgradesData::IsUpgradeTaken(int index) const {
    const UpgradePack* const pack = GetUpgrade(index);
    return pack != nullptr && IsIn(*pack, EffectState::Active);
}

ItemList ComponentUpgradesData::GetRequiredItems(const UpgradePack& pack) const {
    const int index = ExList::IndexOf(PlayerEntities::Current()->GetEntities(*Data()), Entity());
    // Price expressions can use the player's level as `L` and the entity's position among the
    // player's entities of the same kind as `I`. A listener can supply one more argument.
    std::vector<Expression::Arg> arguments{Expression::Arg("L", Player::Current()->Level()),
                                           Expression::Arg("I", index)};
    if (!OnGetCustomParameter.IsEmpty()) arguments.push_back(OnGetCustomParameter.Last({}));
    return ItemDynamic::AsItems(pack.ItemDynamics, arguments);
}

Shared<Item> ComponentUpgradesData::GetUpgradeHardPrice(int index) const {
    return GetUpgrade(index) != nullptr ? Owner().GetBuyUpgradePrice(index) : nullptr;
}

ComponentUpgradesData::CanTakeUpgradeResult ComponentUpgradesData::CanTakeUpgrade(const UpgradePack* pack) const {
    using enum CanTakeUpgradeResult;
    if (pack == nullptr) return Error;
    // An ad replaces the item price, so the items are not checked for such a pack.
    if (pack->ForAd) return AdsTolvar::RewardVideoReady(pack->AdTag) ? Success : NoAd;
    return PlayerItems::Current()->CanRemoveItems(GetRequiredItems(*pack)) ? Success : NeedItems;
}

// Upgrading -----------------------------------------------------------------------------------------------------------

ComponentUpgradesData::CanTakeUpgradeResult ComponentUpgradesData::TakeUpgrade(const UpgradePack* pack, Cost cost) {
    using enum CanTakeUpgradeResult;
    // Compares addresses, so null or a copy of a pack ends in `Error` before `pack` is
    // dereferenced. Callers must pass a pointer obtained from this component.
    const auto found = std::ranges::find(upgrades, pack, [](const UpgradePack& each) { return &each; });
    if (found == upgrades.end() || (pack->Upgrade && !IsIn(*pack, EffectState::Inactive))) return Error;
    const int index = static_cast<int>(found - upgrades.begin());
    if (cost == Cost::Paid) {
        if (const CanTakeUpgradeResult result = CanTakeUpgrade(pack); result != Success) return result;
        if (pack->ForAd) {
            ShowVideo(index);
            // `Error` only means that the upgrade has not been taken yet; it follows from the
            // callback once the video has been watched.
            return Error;
        }
        PlayerItems::Current()->RemoveItems(GetRequiredItems(*pack), View().Get());
    }
    PlayerItems::Current()->AddItems(ItemLight::AsItems(pack->Rewards), View().Get(), ProcessMethod::NoCheck,
                                     pack->displayType);
    if (pack->Upgrade) pack->Upgrade->Activate();
    // Raised last, so that listeners run after the rewards have been added and the effect has been
    // activated.
    OnUpgradeRecieved.Raise(*this, index);
    return Success;
}

void ComponentUpgradesData::ShowVideo(int index) {
    // The component or its entity may be gone by the time the video ends, hence the checks. The
    // pack is looked up again by index, and `TakeUpgrade` repeats its state check in case the
    // upgrade was taken meanwhile. `Cost::Free` is needed because a paid call would show another
    // video.
    const auto take = [self = Ref(this), index](bool isWatched) {
        if (isWatched && self && !self->Entity()->IsDestroyed()) self->TakeUpgrade(self->GetUpgrade(index), Cost::Free);
    };
    AdsTolvar::ShowRewardVideo(Action<bool>(this, take), GetUpgrade(index)->AdTag);
}

void ComponentUpgradesData::ActivateReplacing(int index) {
    const UpgradePack* const pack = GetUpgrade(index);
    if (pack == nullptr || !pack->Upgrade) return;
    // Only the latest effect of each type should stay active, so earlier ones of the same type are
    // switched off first. Effects of other types keep running.
    for (const UpgradePack& earlier : std::span(upgrades.data(), static_cast<size_t>(index))) {
        if (earlier.Upgrade && &Type::Of(*earlier.Upgrade) == &Type::Of(*pack->Upgrade)) earlier.Upgrade->Deactivate();
    }
    pack->Upgrade->Activate();
}

void ComponentUpgradesData::ForceSetLevel(int level) {
    level = std::clamp(level, 0, UpgradeCount());
    // Must run in ascending order so that later effects replace earlier ones. For level 3 with
    // effect types A, A, B, the second A replaces the first, leaving indices 1 and 2 active.
    for (int index = 0; index < UpgradeCount(); ++index) {
        if (index < level) {
            ActivateReplacing(index);
        } else if (IsUpgradeTaken(index)) {
            GetUpgrade(index)->Upgrade->Deactivate();
        }
    }
    // Passes the clamped level, which is the number of packs applied, whereas `TakeUpgrade` passes
    // an index.
    OnUpgradeRecieved.Raise(*this, level);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> ComponentUpgradesData::Serialize() const {
    if (upgrades.empty()) return nullptr;
    const auto states = MakeShared<JsonArray>();
    for (const UpgradePack& pack : upgrades) {
        // A pack without an effect still writes an entry, because loading matches states to packs
        // by position. Reordering the packs would therefore assign saved states to the wrong
        // upgrades.
        states->push_back(Value(pack.Upgrade ? pack.Upgrade->State() : EffectState::Inactive).To<std::string>());
    }
    const auto saved = MakeShared<JsonObject>();
    saved->Set("u", states);
    return saved;
}

void ComponentUpgradesData::Deserialize(const Shared<JsonObject>& saved) {
    const auto states = JSONHelper::GetList(saved, "u");
    // The shorter length is used because the number of packs may have changed since the save.
    for (size_t i = 0; i < std::min(states->size(), upgrades.size()); ++i) {
        const Shared<UpgradeData>& effect = upgrades[i].Upgrade;
        const std::optional<EffectState> state = (*states)[i].TryTo<EffectState>();
        if (effect && state == EffectState::Active) effect->Activate();
        // Restores a replaced effect without activating it first. Inactive or unrecognized states
        // leave the effect as it is.
        if (effect && state == EffectState::Deactivated) effect->InitDeactivatedState();
    }
}

}  // namespace Tolvar::SDK
