#pragma once

#include "progression/stages/TutorialStage.h"

// Stages that trim the target lists, test them, or wait for a tap on a target.

namespace Tolvar::SDK {

class TutorialActionClearTarget final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionClearTarget>& type);

    bool ClearEntities = true, ClearUIs = true;

private:
    void Begin() override;
};

/// Keeps only the first entity target.
class TutorialActionDropSecondaryTargets final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionDropSecondaryTargets>& type);

private:
    void Begin() override;
};

/// Removes the entity targets that don't accept taps.
class TutorialActionDropUnclikable final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionDropUnclikable>& type);

private:
    void Begin() override;
};

/// Waits until the targets are shown, or hidden if `inverted` is set. It completes at once if there are no targets.
class TutorialConditionTargetActive final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionTargetActive>& type);

    bool AnyIsFine = true, inverted = false;

private:
    void Begin() override;
    void StageUpdate() override;
    bool IsMet();
};

/// Compares the number of targets with `Value` once, when it begins. If the test fails, the stage holds its owner.
class TutorialConditionTargetNumber final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionTargetNumber>& type);

    enum class Kind { Less, More, Equal, LessEqual, MoreEqual };

    bool CountTargets = true, CountUITargets = false;
    Kind CheckType = Kind::Equal;
    int Value = 0;

private:
    void Begin() override;
    bool Passes(int number) const;
};

/// Waits for a tap on any entity target. It completes at once if there is none.
class TutorialStageClickEntity final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialStageClickEntity>& type);

    /// Consumes the tap, so that the entity doesn't react to it.
    bool HighPriority = false;

    void OnDestroy() override;

private:
    void Begin() override;
    void End() override;
};

}  // namespace Tolvar::SDK
