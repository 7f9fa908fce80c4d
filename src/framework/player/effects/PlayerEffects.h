#pragma once

#include <climits>
#include <unordered_map>

#include "core/runtime/Deadline.h"
#include "player/effects/EffectData.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// Holds the player's running and queued effects.
class PlayerEffects final : public PlayerStored<PlayerEffects> {
public:
    static constexpr const char* NameShort = "ef";
    static constexpr const char* NameFull = "Effects";
    static void Describe(TypeBuilder<PlayerEffects>& type);

    static constexpr int Endless = INT_MAX;

    static StaticEvent<const EffectData&> OnEffectStart, OnEffectFinish;

    /// Returns the combined value of the running effects of this kind, or 0 if there are none.
    double GetEffectValue(const EffectData& data) const;
    EffectData::TimeData GetTimeData(const EffectData& data) const;
    /// Returns the seconds until all effects of this kind, including queued ones, have ended.
    int64_t GetQueueTimeData(const EffectData& data) const;

    /// `masterKey` identifies the source of the effect. Adding it again with the same key restarts it.
    void AddTimedEffect(const EffectData& data, int power, int seconds, const std::string& masterKey = {});
    void AddPermanentEffect(const EffectData& data, int power, const std::string& masterKey = {}) {
        AddTimedEffect(data, power, Endless, masterKey);
    }
    void DropEffect(const std::string& masterKey);
    void SyncEffectTimer(const std::string& masterKey, const Deadline& endTime);
    void CalcEffects();

    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    struct Effect {
        std::string name, key;
        Ref<const EffectData> data;  // null if this game version doesn't know the effect
        int power = 0;
        Deadline endTime;  // not set while queued
        int timer = 0;     // seconds remaining while queued
        int baseTimer = 0;
        bool isActive = false;

        double Value() const;
        const Deadline& Activate();
        void Stop();
    };

    std::vector<Effect> effects;                    // in the order they were added
    std::unordered_map<std::string, double> index;  // combined value by effect name
};

}  // namespace Tolvar::SDK
