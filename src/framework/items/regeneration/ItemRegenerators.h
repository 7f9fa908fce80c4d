#pragma once

#include "items/regeneration/RegeneratedItemController.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// The state of an item's regeneration, for display.
struct RegeneratedItemData {
    bool IsActive = false;
    int Timer = 0;  // seconds between batches
    Ref<ItemData> Item;
    int64_t SecondsTill = 0;
};

/// Refills items of the player as time passes, also while the game is closed.
class ItemRegenerators final : public PlayerStored<ItemRegenerators> {
public:
    static constexpr const char* NameShort = "ireg";
    static constexpr const char* NameFull = "ItemsRegenerator";
    static void Describe(TypeBuilder<ItemRegenerators>& type);

    RegeneratedItemData GetDataForItem(const Ref<ItemData>& data) const;

    void OnActivated() override;
    void OnDeactivated() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void CheckReg();

    std::vector<Shared<RegeneratedItemController>> regenerators;
    bool isChecking = false;
};

}  // namespace Tolvar::SDK
