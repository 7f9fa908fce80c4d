#pragma once

#include "engine/scene/Component.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// Shows its object while the player has an effect, but not while visiting another town. Can be inverted.
class EffectObserver final : public Component {
public:
    static void Describe(TypeBuilder<EffectObserver>& type);

    void OnCreate() override;

private:
    void Refresh();

    Ref<EffectData> bonus;
    bool inverted = false;
};

/// Sets a mode switcher to mode 1 while the player has an effect, and to mode 0 otherwise.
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
