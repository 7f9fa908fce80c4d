#pragma once

#include "progression/quests/QuestConditions.h"

namespace Tolvar::SDK {

/// Shows its object once a level and quest condition is unlocked. If `showIf` is false, it shows the object until then.
/// The object is hidden while a profile loads.
class ConditionVisible : public Component {
public:
    static void Describe(TypeBuilder<ConditionVisible>& type);

    virtual void Init();
    /// Applies the unlocked state and plays the effect.
    virtual void Activate();
    /// Stops observing the condition and hides the object.
    void Deactivate();
    void Deinit();

    void OnCreate() override;
    void OnDestroy() override { Deinit(); }

private:
    void PlayEffect() const;

    bool showIf = true;
    Shared<UnlockConditionQuests> Conditions = MakeShared<UnlockConditionQuests>();
    std::string EffectOnEnable;  // an effect of the pool "particles"; only UI elements play it
};

}  // namespace Tolvar::SDK
