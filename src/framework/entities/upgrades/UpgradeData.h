#pragma once

#include "core/Core.h"
#include "engine/types/Type.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

class EntityBase;

/// Base of the effects of upgrades. An effect is activated once, and stays off for good once it has been deactivated.
class UpgradeData : public Counted {
public:
    static void Describe(TypeBuilder<UpgradeData>& type);

    enum class ActivationState : uint8_t { Inactive, Active, Deactivated };

    struct IconWithText {
        Ref<Sprite> Icon;
        std::string Text = {};
    };
    /// What windows show of an effect.
    struct Description : IconWithText {
        /// A value before and after the upgrade.
        struct Stats {
            std::string OldValue, NewValue;
            bool operator==(const Stats&) const = default;
        };

        const Ref<Sprite>& hintIcon() const { return hintSubIcon && !Subicons.empty() ? Subicons.front().Icon : Icon; }

        std::vector<IconWithText> Subicons;
        std::vector<Stats> StatsValue;
        std::string Help;
        bool hintSubIcon = false;
    };

    ActivationState State() const { return state; }
    const Ref<EntityBase>& Owner() const { return owner; }

    void Init(EntityBase& entity);
    /// Restores the state of an effect that had been deactivated when it was saved.
    void InitDeactivatedState() { state = ActivationState::Deactivated; }
    /// Does nothing unless the effect is inactive and has an owner.
    void Activate();
    /// Does nothing unless the effect is active.
    void Deactivate();

    /// By default, the owner's icon and the help text whose key is the name of the class.
    virtual Description GetDescription() const;
    /// Formats 1.2 as "120%".
    static std::string MultiplierToText(float multiplier);
    /// Formats 5 as "+5".
    static std::string AddToText(double amount);

protected:
    virtual void OnActivated() = 0;
    virtual void OnDeactivated() = 0;

private:
    ActivationState state = ActivationState::Inactive;
    Ref<EntityBase> owner;
};

}  // namespace Tolvar::SDK
