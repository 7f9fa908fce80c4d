#pragma once

#include <map>

#include "engine/events/Event.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

class TriggerData;

/// Counts how often the player has fired each trigger that isn't silent. Switching a trigger off counts too.
class PlayerTriggers final : public PlayerStored<PlayerTriggers> {
public:
    static constexpr const char* NameShort = "tr";
    static constexpr const char* NameFull = "Triggers";
    static void Describe(TypeBuilder<PlayerTriggers>& type);

    /// Raised after Fire.
    static StaticEvent<const TriggerData&> OnFire;

    uint64_t GetActivationsCount(const TriggerData& data) const;
    void Fire(const TriggerData& data, int power, SceneObject* target = nullptr);

    void OnActivated() override;
    void OnDeactivated() override;
    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>&) override { index.clear(); }
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Count(const TriggerData& data);

    std::map<int, uint64_t> index;  // counts by record id
};

}  // namespace Tolvar::SDK
