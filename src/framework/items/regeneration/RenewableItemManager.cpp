/*
 * Ties a list of renewable items to the current player's profile. Loading keeps the saved timers
 * in savedTimers, and ActivateAll then hands each item its entry together with the formula
 * arguments; unloading deactivates the items. Level-ups, effect changes and the end of a load lead
 * to UpdateRenewableItems, which collects the arguments anew. The callbacks that receive a player
 * ignore one that isn't current.
 */
#include "items/regeneration/RenewableItemManager.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

StaticEvent<std::vector<Expression::Arg>&> RenewableItemManager::OnCollectArguments;
constinit Ref<RenewableItemManager> RenewableItemManager::instance;

void RenewableItemManager::Describe(TypeBuilder<RenewableItemManager>& type) {
    type.Name("Tolvar.SDK.Items.RenewableItemManager")
        .Base<Component>()
        .Field("items", &RenewableItemManager::items)
        .Field("renewableEffect", &RenewableItemManager::renewableEffect);
}

void RenewableItemManager::OnCreate() {
    instance = this;
    Player::OnLoaded.Add<&RenewableItemManager::ActivateAll>(this);
    Player::OnUnload.Add<&RenewableItemManager::DeactivateAll>(this);
    Player::OnLevelUp.Add<&RenewableItemManager::HandleLevelUp>(this);
    Player::OnLoadFinished.Add<&RenewableItemManager::UpdateRenewableItems>(this);
    PlayerEffects::OnEffectStart.Add<&RenewableItemManager::UpdateRenewableItems>(this);
    PlayerEffects::OnEffectFinish.Add<&RenewableItemManager::UpdateRenewableItems>(this);
    // The items go on refilling during a visit, and the inventory is saved there too.
    constexpr bool IsMultiplayer = true;
    PlayerData::SerializationSubscribe(SaveKey, Bind<&RenewableItemManager::Serialize>(this),
                                       Bind<&RenewableItemManager::Deserialize>(this), PlayerData::Pass::Default,
                                       IsMultiplayer);
}

void RenewableItemManager::OnDestroy() {
    PlayerData::SerializationUnsubscribe(SaveKey);
    // Takes the items out of the inventory event, the delay queue and the table of active items.
    for (const Shared<RenewableItemBase>& item : items) item->Deactivate();
}

// Searches the manager's own list, so it also finds an item that isn't active, unlike
// RenewableItemBase::GetItemInfo.
Ref<RenewableItemBase> RenewableItemManager::GetRenewableItem(const Ref<ItemData>& data) {
    if (!instance) return nullptr;
    const auto found = std::ranges::find_if(instance->items, [&](const auto& item) { return item->Record() == data; });
    return found != instance->items.end() ? found->Get() : nullptr;
}

// Needs a current player. At level 12 with the effect active, the list is L = 12, B = 1 before
// listeners add theirs; without a renewableEffect, B is 0.
std::vector<Expression::Arg> RenewableItemManager::CollectArguments() const {
    std::vector<Expression::Arg> arguments{{"L", static_cast<double>(Player::Current()->Level())},
                                           {"B", renewableEffect && renewableEffect->IsActive() ? 1.0 : 0.0}};
    OnCollectArguments.Raise(arguments);
    return arguments;
}

void RenewableItemManager::UpdateRenewableItems() {
    const std::vector<Expression::Arg> arguments = CollectArguments();
    // Items that aren't active ignore this and get their arguments from ActivateAll.
    for (const Shared<RenewableItemBase>& item : items) item->UpdateArguments(arguments);
}

void RenewableItemManager::HandleLevelUp(Player& player) {
    if (player.IsCurrent()) UpdateRenewableItems();
}

void RenewableItemManager::DeactivateAll(Player& player) {
    if (!player.IsCurrent()) return;
    for (const Shared<RenewableItemBase>& item : items) item->Deactivate();
}

Value RenewableItemManager::Serialize(Player& player) const {
    if (!player.IsCurrent()) return {};
    const auto timers = MakeShared<JsonObject>();
    // Keyed by item id and not by position, so the timers survive a reordering of the list.
    for (const Shared<RenewableItemBase>& item : items) timers->Set(std::to_string(item->ItemId()), item->Serialize());
    return MakeShared<JsonObject>(JsonObject{{"i", timers}});
}

void RenewableItemManager::Deserialize(Player& player, const Value& saved) {
    if (!player.IsCurrent()) return;
    savedTimers = JSONHelper::GetRecord(JSONHelper::GetRecord(saved), "i");
    // During a load the inventory may not have been read yet, so the items wait for OnLoaded.
    if (player.LoadingPhase() >= Player::LoadPhase::Load) ActivateAll(player);
}

void RenewableItemManager::ActivateAll(Player& player) {
    if (!player.IsCurrent()) return;
    const std::vector<Expression::Arg> arguments = CollectArguments();
    for (const Shared<RenewableItemBase>& item : items) {
        // A null entry makes the item begin with its start count instead of resuming. An item that
        // is already active returns early, so Deserialize and OnLoaded may both lead here.
        item->Activate(JSONHelper::GetRecord(savedTimers, std::to_string(item->ItemId())), arguments);
    }
}

}  // namespace Tolvar::SDK
