#pragma once

#include "characters/events/EventReference.h"
#include "core/data/TypeSerialized.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

class SceneConnectionData;

/// An objective that is met at a map event: by handing over goods there, or when a condition holds.
class QuestLogicEvent final : public QuestLogic, public IQuestLogicItem, public IQuestLogicScene {
public:
    static void Describe(TypeBuilder<QuestLogicEvent>& type);

    enum class ShowType { Default, ShowEntity, ShowEvent, ShowWindow };
    enum class SceneIndicatorShow { No, CurrentStage, WholeQuest };

    /// Returns the objectives of one running quest that wait for goods at `event`. A quest that the player can pay is
    /// preferred.
    static std::vector<Ref<QuestLogicEvent>> GetActive(const Ref<MapEvent>& event);

    Ref<MapEvent> GetEvent() const { return eventRef.GetEvent(); }
    std::string TargetScene() const override { return eventRef.Scene; }
    Shared<Item> ItemRequested() const override { return itemRequest.AsItem(); }

    bool IsRequestingItem() const { return static_cast<bool>(itemRequest.data); }
    bool AllowItemComplete() const { return allowItemComplete && IsRequestingItem() && !isPaid; }
    /// Returns whether the event would accept the goods now.
    bool AllowedGoComplete() const { return AllowItemComplete() && GetEvent() && GetEvent()->CanBeActivated(); }
    bool CanGoComplete() const { return AllowedGoComplete() && CanPay(); }
    bool GotCondition() const { return static_cast<bool>(objectiveCondition); }
    bool IsObjectiveComplete() const;

    /// Marks the objective as met without ending its stage, and returns the action that ends it.
    Action<> SoftSkip();
    /// Records that the goods were handed over, for an objective that still waits for its condition.
    void MarkPaid() { isPaid = true; }

    bool CanSkip() const override;
    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    std::string Autoname() const override { return "Event Quest: " + eventRef.ToString(); }
    void InitObjectives(bool forced) override;
    void ResetComplete() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void OnDestroy() override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;
    void OnEnd() override;
    void OnQuestEnd() override;
    bool CanPay() const;
    void ReleaseCondition();
    void SetIndicator(bool isShown);
    /// Returns the exit towards the event's scene, or none if that scene is loaded.
    Ref<SceneConnectionData> FindExit() const;
    void ShowDefault();

    std::string actionText = "QuestLogicEvent";
    EventReference eventRef;
    ItemLight itemRequest;
    bool allowItemComplete = true;
    Shared<ICondition> objectiveCondition;
    bool keepComplete = false;
    ShowType showType = ShowType::Default;
    TypeSerialized window = nullptr;
    bool hideObjectives = false;
    SceneIndicatorShow showSceneIndicator = SceneIndicatorShow::CurrentStage;

    bool isObjectiveComplete = false, isConditionInitialized = false, isPaid = false;
    Ref<SceneConnectionData> indicatorTarget;  // the marked exit
    Subscriptions indicatorSubscriptions;
};

/// An objective that is met once its stage has started in a given scene. A scene change starts the stage again.
/// A subclass that implements IQuestLogicItem gives the trip a price on the world map.
class QuestLogicEnterScene : public QuestLogic, public IQuestLogicScene {
public:
    static void Describe(TypeBuilder<QuestLogicEnterScene>& type);

    std::string TargetScene() const override { return scene; }
    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    void ResetComplete() override;

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnObjectiveStart() override;
    void OnEnd() override;
    bool IsThere() const;
    /// Finds and marks the exit towards the scene.
    void FindConnector();

    std::string scene, sceneDescription;  // Both are also localisation keys.
    bool wasThere = false;
    Ref<SceneConnectionData> connector;
};

}  // namespace Tolvar::SDK
