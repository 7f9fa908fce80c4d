#pragma once

#include "engine/scene/Component.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// Shows its object while the player has a bonus, and never in somebody else's town; the other way round if inverted.
class EffectObserver final : public Component {
public:
    static void Describe(TypeBuilder<EffectObserver>& type);

    void OnCreate() override;

private:
    void Refresh();

    Ref<EffectData> bonus;
    bool inverted = false;
};

/// Sets mode 1 of a switcher while the player has a bonus, else 0.
class EffectSwitcher final : public Component {
public:
    static void Describe(TypeBuilder<EffectSwitcher>& type);

    void OnCreate() override;

private:
    void Refresh();

    Ref<EffectData> bonus;
    Ref<ModeSwitcher> swither;
};

}  // namespace Tolvar::SDK
