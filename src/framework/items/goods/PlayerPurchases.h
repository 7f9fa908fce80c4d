#pragma once

#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// Grants each confirmed payment exactly once. The profile keeps its receipt from the moment that it arrives. At home,
/// the purchase is recorded, granted and saved. Recording also saves, so the profile lists the purchase as unfinished
/// until the grant, and a load finishes what is still listed.
class PlayerPurchases final : public PlayerStored<PlayerPurchases> {
public:
    static constexpr const char* NameShort = "pur";
    static constexpr const char* NameFull = "Purchases";
    static void Describe(TypeBuilder<PlayerPurchases>& type);
    static void Reset() { early.clear(); }

    bool IsMultiplayer() const override { return true; }
    void OnCreate() override;
    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    friend class IStore;

    struct Receipt {
        std::string shopTag;
        float price = 0;
        std::string currency;

        Shared<JsonObject> Serialize() const;
        void Deserialize(const Shared<JsonObject>& saved);
    };

    static void Accept(Receipt receipt);
    void HandleLoadFinished(Player& loaded);
    static Routine<> ProcessAfterLoad();
    void Process();
    void GrantUnfinished();

    static std::vector<Receipt> early;    // payments reported while the local player's profile wasn't loaded
    std::vector<Receipt> receipts;        // payments that aren't recorded yet
    std::vector<std::string> unfinished;  // shop tags that are recorded but not yet granted
};

}  // namespace Tolvar::SDK
