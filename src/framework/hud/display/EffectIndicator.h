#pragma once

#include "engine/scene/Component.h"
#include "player/effects/EffectData.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

/// Shows how much time is left of one of the player's effects. It explains the effect at a tap, and when it starts. The
/// object also has an EffectObserver, listed after this component, which hides it while the effect doesn't run.
class EffectIndicator final : public Component {
public:
    static void Describe(TypeBuilder<EffectIndicator>& type);

    void Explain();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowTime() const;

    Ref<EffectData> effect;
    Ref<Label> timeText;
};

}  // namespace Tolvar::SDK
