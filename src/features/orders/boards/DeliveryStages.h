#pragma once

#include <vector>

#include "progression/achievements/AchievementCondition.h"
#include "progression/quests/QuestLogic.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

class EntityDelivery;

/// Summons or sends the cargo vehicles on and below all targets.
class TutorialActionDeliveryCall final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionDeliveryCall>& type);

    enum class CallType : uint8_t { SummonEmpty, SummonReward, Send };

private:
    void Begin() override;
    void Call(const Ref<SceneObject>& object) const;

    CallType callType = CallType::SummonEmpty;
};

/// Waits until the vehicle of the first board among the targets parks. Without a board it completes at once.
class TutorialConditionCargoArrived final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionCargoArrived>& type);

private:
    void Begin() override;
};

/// Waits until the first vehicle among the interface targets ends a route. Without a vehicle it completes at once.
class TutorialConditionVehicleStop final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionVehicleStop>& type);

private:
    void Begin() override;

    bool completeIfAlreadyStop = false;
};

/// Ends the running trip of a board free of charge.
class TutorialActionInstantCompleteDelivery final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionInstantCompleteDelivery>& type);

private:
    void Begin() override;

    Ref<EntityData> multiDelivery;
};

/// Waits until the first board among the targets reaches a state.
class TutorialConditionBoardCollected final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionBoardCollected>& type);

    enum class Mode : uint8_t {
        OrderReady = 0,       // The player holds the items of some request.
        GotReward = 1,        // The vehicle is back.
        RewardCollected = 2,  // No request is on its way or waits to be collected.
        QuestDone = 4,        // A request is handed over after the stage began.
        IsWait = 7,           // the same as RewardCollected
        IsRun = 8             // The vehicle has been sent.
    };

    std::string Autoname() const override;

private:
    void Begin() override;

    Mode State = Mode::OrderReady;
};

/// Adds one step for each send of a listed board.
class AchievementConditionMultidelivery final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionMultidelivery>& type);

private:
    void Begin() override;

    std::vector<Ref<EntityData>> entities;
};

/// Asks the player to hand over a number of requests at one kind of board.
class QuestLogicFillOrders final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicFillOrders>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    Ref<EntityData> Board;
    int Count = 1;
    int filled = 0;
};

}  // namespace Tolvar::SDK
