#pragma once

#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// Grants each confirmed payment exactly once: it records the purchase, grants the goods and saves. Recording also
/// saves, so the profile lists the purchase as unfinished until the grant, and a load finishes what is still listed.
class PlayerPurchases final : public PlayerStored<PlayerPurchases> {
public:
    static constexpr const char* NameShort = "pur";
    static constexpr const char* NameFull = "Purchases";
    static void Describe(TypeBuilder<PlayerPurchases>& type);
    static void Reset() { held.clear(); }

    void OnCreate() override;
    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>&) override { unfinished.clear(); }
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    friend class IStore;

    struct Receipt {
        std::string shopTag;
        float price;
        std::string currency;
    };

    static void Accept(Receipt receipt);
    void HandleLoadFinished(Player& loaded);
    void Process();
    void GrantUnfinished();

    static std::vector<Receipt> held;     // payments reported while the player's own profile wasn't ready
    std::vector<std::string> unfinished;  // shop tags that are recorded but not yet granted
};

}  // namespace Tolvar::SDK
