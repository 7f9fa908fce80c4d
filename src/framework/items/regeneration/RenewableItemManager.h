#pragma once

#include "engine/scene/Component.h"
#include "items/regeneration/RenewableItem.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

/// Holds the renewable items of a scene, activates them with the profile and saves their timers.
///
/// In their formulas, "L" is the player's level, and "B" is 1 while `renewableEffect` is active and 0 otherwise.
class RenewableItemManager final : public Component {
public:
    static void Describe(TypeBuilder<RenewableItemManager>& type);
    static constexpr const char* SaveKey = "rwit";

    /// Listeners may append further formula arguments.
    static StaticEvent<std::vector<Expression::Arg>&> OnCollectArguments;

    /// Returns the renewable item of the newest manager for this record, or none.
    static Ref<RenewableItemBase> GetRenewableItem(const Ref<ItemData>& data);
    /// Evaluates the formulas of all items again.
    void UpdateRenewableItems();

    void OnCreate() override;
    void OnDestroy() override;

private:
    std::vector<Expression::Arg> CollectArguments() const;
    void HandleLevelUp(Player& player);
    void DeactivateAll(Player& player);
    Value Serialize(Player& player) const;
    void Deserialize(Player& player, const Value& saved);
    void ActivateAll(Player& player);

    static constinit Ref<RenewableItemManager> instance;

    std::vector<Shared<RenewableItemBase>> items;
    Ref<EffectData> renewableEffect;

    Shared<JsonObject> savedTimers;  // by item id
};

}  // namespace Tolvar::SDK
