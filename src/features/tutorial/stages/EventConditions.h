#pragma once

#include "core/runtime/UnlockCondition.h"
#include "engine/input/PointerEvent.h"
#include "items/experience/UnlockConditionLevel.h"
#include "progression/stages/TutorialStage.h"

// Stages that wait for a press, a click or an unlock.

namespace Tolvar::SDK {

/// Reports clicks on the object that a stage has added it to.
class StageClickTrigger final : public Component, public IPointerClick {
public:
    static void Describe(TypeBuilder<StageClickTrigger>& type) { type.Base<Component>(); }

    Event<> OnClick;

    void OnPointerClick(PointerEvent&) override { OnClick.Raise(); }
};

/// Waits for a press anywhere on the screen, even while taps are forbidden.
class TutorialConditionAnyclick final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionAnyclick>& type);

private:
    void Begin() override;
};

/// Waits for a click on any interface target, and lets input through to them. Without one, it never completes.
class TutorialConditionClickUI final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionClickUI>& type);

    void OnDestroy() override;

private:
    void Begin() override;
    void End() override;

    std::vector<Ref<StageClickTrigger>> triggers;
};

/// Waits until `condition` is unlocked for the current player.
class TutorialConditionOnUnlocked final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionOnUnlocked>& type);

    Shared<IUnlockCondition> condition = MakeShared<UnlockConditionLevel>();

    std::string Autoname() const override;

private:
    void Begin() override;
    void End() override;
};

/// A placeholder condition that always holds.
class TutorialConditionCustomParameter final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionCustomParameter>& type);

    std::string parameterNeeded;

    std::string Autoname() const override;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
