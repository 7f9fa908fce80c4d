#pragma once

#include "core/database/Database.h"
#include "core/runtime/Deadline.h"
#include "items/triggers/TriggerController.h"

namespace Tolvar::SDK {

/// A record that grants items, effects or generated rewards when it is fired.
class TriggerData final : public DatabaseEntryOf<> {
public:
    static void Describe(TypeBuilder<TriggerData>& type);

    enum class Presets : uint8_t { Default, OneShot, LevelScaling, LevelScalingOneShot };

    /// Raised after every Fire and every Off.
    static StaticEvent<const TriggerData&> OnCallTrigger;

    /// Returns whether the profile doesn't count this trigger.
    bool IsSilent() const { return isSilent; }
    /// Returns how often the current player has fired this trigger.
    uint64_t Activations() const;

    void Fire(uint64_t activations, int power, SceneObject* target = nullptr) const;
    void Off() const;
    void Sync(const Deadline& endTime, int power) const;

    /// These return what firing would grant, or an empty list if the trigger is of another kind.
    ItemList GetItems(int power) const;
    std::vector<Ref<EffectData>> GetEffects() const;

private:
    bool isSilent = true;
    Shared<TriggerController> controller;
    // Notes for designers; the game doesn't read them.
    Presets preset = Presets::Default;
    float k1 = 1, k2 = 1, k3 = 1;
};

class TriggerDatabase final : public DatabaseOf<TriggerDatabase, TriggerData> {
public:
    static void Describe(TypeBuilder<TriggerDatabase>& type);

    /// Returns none if there is no such trigger.
    static Ref<TriggerData> GetTrigger(std::string_view name) { return Instance() ? Instance()->Get(name) : nullptr; }
    /// Returns the names of all triggers.
    static std::vector<std::string> GetIndex();
    /// Throws if there is no such trigger.
    static void FireTrigger(std::string_view name, int power, uint64_t activations, SceneObject* target = nullptr);
};

/// A trigger and the power to fire it with.
struct TriggerCallRecord {
    static void Describe(TypeBuilder<TriggerCallRecord>& type);

    Ref<TriggerData> trigger;
    int power = 1;

    /// Fires the trigger once, with `count` times the power.
    void Fire(int count = 1) const { trigger->Fire(trigger->Activations(), count * power); }
    void Sync(const Deadline& endTime) const { trigger->Sync(endTime, power); }
    void Off() const { trigger->Off(); }
};

}  // namespace Tolvar::SDK

/// In content it is written as "triggers#gems 50", or "triggers#gems" for a power of 1.
template<>
struct Engine::FieldTraits<Tolvar::SDK::TriggerCallRecord> {
    static constexpr Tolvar::SDK::ItemTextKind Kind{&Type::Of<Tolvar::SDK::TriggerCallRecord>};
};
