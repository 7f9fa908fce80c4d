#pragma once

#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Waits until one of the trains among the targets arrives at the station.
class TutorialConditionTrainArrived final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionTrainArrived>& type);

private:
    void Begin() override;
};

/// Waits until the rewards of one of the trains among the targets are collected.
class TutorialConditionTrainTakeReward final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionTrainTakeReward>& type);

private:
    void Begin() override;
};

/// Calls in the airport's plane, now or as soon as the airport has a view, and completes at once.
class TutorialActionStartShip final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionStartShip>& type);

    enum class Kind : uint8_t { Airplane };

private:
    void Begin() override;
    void SummonPlane();

    Kind DeskType = Kind::Airplane;
    Subscriptions waitForView;  // It outlasts the stage's end.
};

}  // namespace Tolvar::SDK
