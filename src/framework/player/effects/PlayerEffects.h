#pragma once

#include <climits>
#include <unordered_map>

#include "player/effects/EffectData.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// The bonuses that run for the player, and those that wait for their turn.
class PlayerEffects final : public PlayerStored<PlayerEffects> {
public:
    static constexpr const char* NameShort = "ef";
    static constexpr const char* NameFull = "Effects";
    static void Describe(TypeBuilder<PlayerEffects>& type);

    static constexpr int Endless = INT_MAX;

    static StaticEvent<const EffectData&> OnEffectStart, OnEffectFinish;

    /// 0 when none runs.
    double GetEffectValue(const EffectData& data) const;
    EffectData::TimeData GetTimeData(const EffectData& data) const;
    /// Seconds until all of this kind, one after the other, are over.
    int64_t GetQueueTimeData(const EffectData& data) const;

    /// The key names who gave it; a second one from there starts it anew.
    void AddTimedEffect(const EffectData& data, int power, int seconds, const std::string& masterKey = {});
    void AddPermanentEffect(const EffectData& data, int power, const std::string& masterKey = {}) {
        AddTimedEffect(data, power, Endless, masterKey);
    }
    void DropEffect(const std::string& masterKey);
    void SyncEffectTimer(const std::string& masterKey, int64_t endTime);
    void CalcEffects();

    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    struct Effect {
        std::string name, key;
        Ref<const EffectData> data;  // none for a kind that this version of the game doesn't know
        int power = 0;
        int64_t endTime = 0;  // 0 while it waits
        int timer = 0;        // what is left while it waits
        int baseTimer = 0;
        bool isActive = false;

        double Value() const;
        int64_t Activate();
        void Stop();
    };

    std::vector<Effect> effects;                    // in the order in which they came
    std::unordered_map<std::string, double> index;  // combined values by the names of the kinds
};

}  // namespace Tolvar::SDK
