#pragma once

#include "core/data/Expression.h"
#include "core/runtime/Deadline.h"
#include "items/stacks/Item.h"
#include "items/stacks/ItemTextKind.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

class TaskData;
class TriggerData;

/// What a trigger grants. In formulas, "L" is the player's level, "AC" how often the trigger has fired before, and "P"
/// the power that it is fired with.
class TriggerController : public Counted {
public:
    static void Describe(TypeBuilder<TriggerController>& type);

    /// Returns the display name of the kind.
    virtual std::string_view ComponentName() const = 0;
    virtual void Fire(uint64_t activations, int power, SceneObject* target) = 0;
    /// Stops whatever the trigger keeps running.
    virtual void Off() {}
    /// Keeps it running until `endTime`.
    virtual void Sync(const Deadline& /*endTime*/, const TriggerData& /*owner*/, int /*power*/) {}
};

/// An item and the formula of its count. In content it is written as "items#gem 20 * P".
struct TriggerPrize {
    static void Describe(TypeBuilder<TriggerPrize>& type);

    Ref<ItemData> data;
    Expression count = "1";
};

/// An effect and the formula of its strength. In content it is written as "effects#free-seeds P".
struct TriggerEffect {
    static void Describe(TypeBuilder<TriggerEffect>& type);

    Ref<EffectData> data;
    Expression power = "1";

    std::string effectName() const { return data ? data->Name() : "Empty"; }
};

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::TriggerPrize> {
    static constexpr Tolvar::SDK::ItemTextKind Kind{&Type::Of<Tolvar::SDK::TriggerPrize>};
};
template<>
struct Engine::FieldTraits<Tolvar::SDK::TriggerEffect> {
    static constexpr Tolvar::SDK::ItemTextKind Kind{&Type::Of<Tolvar::SDK::TriggerEffect>};
};

namespace Tolvar::SDK {

/// Adds items to the inventory, regardless of its capacity.
class TCAddItem : public TriggerController {
public:
    static void Describe(TypeBuilder<TCAddItem>& type);

    ItemList GetItems(uint64_t activations, int power) const;

    std::string_view ComponentName() const override { return "AddItems"; }
    void Fire(uint64_t activations, int power, SceneObject* target) override;

private:
    std::vector<TriggerPrize> items;
};

/// Starts timed effects. Only those of a master trigger with a key can be stopped or synchronised later.
class TCStartEffect final : public TriggerController {
public:
    static void Describe(TypeBuilder<TCStartEffect>& type);

    std::vector<Ref<EffectData>> GetEffects() const;

    std::string_view ComponentName() const override { return "AddEffects"; }
    void Fire(uint64_t activations, int power, SceneObject* target) override;
    void Off() override;
    void Sync(const Deadline& endTime, const TriggerData& owner, int power) override;

private:
    std::string MasterKey() const { return isMasterTrigger ? effectKey : std::string(); }
    void Start(const TriggerEffect& effect, uint64_t activations, int power, int seconds) const;

    bool isMasterTrigger = false;
    std::string effectKey;
    bool startPermanent = false;
    int startDuration = 1;  // seconds
    std::vector<TriggerEffect> effects;
};

/// Generates one task with each generator and gives its rewards.
class TCCallGenerator final : public TriggerController {
public:
    static void Describe(TypeBuilder<TCCallGenerator>& type);

    std::string_view ComponentName() const override { return "AddGenerator"; }
    void Fire(uint64_t activations, int power, SceneObject* target) override;

private:
    std::vector<Ref<TaskData>> generators;
};

}  // namespace Tolvar::SDK
