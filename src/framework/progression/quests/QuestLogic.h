#pragma once

#include "items/stacks/ItemLight.h"
#include "progression/quests/QuestActions.h"
#include "progression/stages/TutorialPrefab.h"

namespace Tolvar::SDK {

/// One objective of a quest. It is a stage of its act, and completes itself when the objective is met. Stages nested
/// in it, such as pointers, run while it is open.
///
/// It has two life cycles. OnQuestBegin and OnQuestEnd bracket the whole quest, so an objective can count before its
/// act reaches it. OnObjectiveStart and OnEnd bracket its run as a stage. A typical subclass:
///
///     void OnQuestBegin() override {
///         ListenUntilEnd(Well::OnFilled, [this] { ReportProgress(++count >= goal); });
///     }
///     void OnObjectiveStart() override {
///         if (count >= goal) Complete();
///     }
///     std::optional<Info> GetObjectivesInfo() override { return Info{this, Language::Get("fill"), count, goal}; }
class QuestLogic : public TutorialPrefab, public ISerializable<> {
public:
    static void Describe(TypeBuilder<QuestLogic>& type);

    using Info = QuestActions::Objective;

    /// Each global event is raised right after the matching instance event.
    Event<> OnProgressUpdate;
    static StaticEvent<QuestLogic&> OnGlobalProgressUpdate;
    Event<bool> OnProgressReady;
    static StaticEvent<QuestLogic&, bool> OnGlobalProgressReady;

    /// Whether a saved record was read.
    bool IsLoaded = false;
    bool IsSkipped = false;

    /// Returns the act, or null if the root isn't one.
    Ref<QuestActions> OwnerActions();
    /// Returns whether the player could make progress right now.
    bool IsProgressReady() const { return isProgressReady && !IsComplete(); }
    void SetProgressReady(bool isReady);

    /// Returns the objective's text and progress, or nothing if it isn't listed.
    virtual std::optional<Info> GetObjectivesInfo() = 0;
    /// Returns GetObjectivesInfo with the designer's text and icon applied.
    std::optional<Info> GetFinalObjectivesInfo();
    /// Returns the objective's text for tools, or the message of the exception that building it throws.
    std::string objective();
    /// Shows the player where to work on the objective.
    virtual void Show() = 0;
    /// Returns the items that this objective adds to the quest's reward.
    virtual ItemList GetBonusReward() { return {}; }
    /// Returns what is wrong with the designer's settings, or an empty string.
    virtual std::string GetObjectivesCorrect() { return {}; }
    /// Re-evaluates the objective on request. Returns whether anything changed.
    virtual bool Refresh() { return false; }

    virtual bool CanSkip() const { return true; }
    /// Marks the objective as met and completes the stage.
    void Skip();
    /// Ends the whole quest as complete, without a reward. In a template it only completes this stage.
    void Abandon();

    // Generation. Before a quest starts, its group calls InitObjectives(true) and ShouldAbandon on the template. ------

    /// Chooses the target from the player's state. Unless `forced` is set, an earlier choice is kept.
    virtual void InitObjectives(bool /*forced*/) {}
    /// Returns whether the objective can't be met at all, in which case the quest is abandoned.
    virtual bool ShouldAbandon() { return false; }
    /// Hands the choice that was made on the template to the running copy.
    virtual void CopyObjectiveTo(QuestLogic& /*copy*/) {}

    /// Overrides add their keys to the base's record. The record that is read may be null.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

    /// Overrides must call the base.
    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Called when the quest begins, after its record was read, and again if the component is re-enabled. The
    /// subscriptions of an earlier call have ended by then.
    virtual void OnQuestBegin() { InitObjectives(false); }
    virtual void OnQuestEnd() {}
    /// Called when the stage begins, unless it is skipped or abandoned. It must complete the stage if the objective is
    /// already met. Subscriptions made with Listen last until the stage ends.
    virtual void OnObjectiveStart() = 0;
    /// Called when the act stops.
    virtual void OnOwnerEnd() {}

    bool ContinueOnEmpty() const override { return false; }
    void OnBegin() override;
    void OnEnd() override { SetProgressReady(false); }
    void End() override;

    /// Subscribes until the quest ends. Call it from OnQuestBegin.
    template<class E, class F>
    void ListenDuringQuest(E& event, F handler) {
        questSubscriptions.Add(event, this, std::move(handler));
    }
    /// Subscribes until the stage or the quest ends. Call it from OnQuestBegin.
    template<class E, class F>
    void ListenUntilEnd(E& event, F handler) {
        objectiveSubscriptions.Add(event, this, std::move(handler));
    }
    /// Subscribes until the act stops, for progress that can be lost again. Call it from OnObjectiveStart.
    template<class E, class F>
    void ListenDuringAct(E& event, F handler) {
        actSubscriptions.Add(event, this, std::move(handler));
    }
    bool UsesCustomDescription() const { return useCustomDescription; }
    /// Returns the values for the placeholders of a custom description.
    virtual std::vector<std::string> DescriptionValues() const { return {}; }

    /// Raises the progress events, and then completes the stage if `isMet` is set.
    void ReportProgress(bool isMet = false);

    /// Returns the items with each count multiplied by `factor` and rounded up.
    static ItemList Scaled(const std::vector<ItemLight>& items, double factor);

private:
    void BeginQuest();
    void EndQuest();

    bool useCustomDescription = false;
    Ref<Sprite> customIcon;
    std::string customDescription;  // a localisation key

    bool isProgressReady = false;
    Subscriptions enabledSubscriptions, questSubscriptions, actSubscriptions, objectiveSubscriptions;
};

/// Implemented by objectives that ask for an item.
class IQuestLogicItem {
public:
    virtual ~IQuestLogicItem() = default;
    virtual Shared<Item> ItemRequested() const = 0;
};

/// Implemented by objectives that lead to a scene.
class IQuestLogicScene {
public:
    virtual ~IQuestLogicScene() = default;
    virtual std::string TargetScene() const = 0;
};

namespace ExQuestLogicItems {
/// Returns the item that `logic` asks for, or null.
Shared<Item> IsRequestingItem(const QuestLogic& logic);
}  // namespace ExQuestLogicItems

namespace ExQuestLogicScenes {
/// Returns the scene that `logic` leads to, if any.
std::optional<std::string> GetTargetScene(const QuestLogic& logic);
}  // namespace ExQuestLogicScenes

}  // namespace Tolvar::SDK
