#pragma once

#include "progression/quests/QuestActions.h"

namespace Tolvar::SDK {

/// The acts of a quest, in order. On the record's template it only lists them; a copy is a running quest, which plays
/// them one after another and stops after the last.
class QuestActionsOrder final : public Component, public ISerializable<> {
public:
    static void Describe(TypeBuilder<QuestActionsOrder>& type);

    /// Identifies an act in statistics.
    struct ActReport {
        std::string quest;
        int index;
        std::string act;
    };
    /// The end event is also raised, with index 0, when a quest stops.
    static StaticEvent<const ActReport&> onGlobalActionBegin, onGlobalActionEnd;
    /// Raised once, just before the first act begins.
    static StaticEvent<QuestActionsOrder&> OnQuestBegin;
    /// Raised when a quest stops for any reason, including its destruction.
    static StaticEvent<QuestActionsOrder&> OnQuestComplete;
    /// Raised after an act has begun, with the act that is current by then. That may be null.
    Event<Ref<QuestActions>> OnStartEvent;
    Event<> OnStopEvent;
    /// Raised when a claim has paid the reward, which happens at most once.
    Event<> OnPaid;

    Ref<QuestData> OwnerQuest;
    /// If the file lists no acts, they are all those below the quest's object.
    std::vector<Ref<QuestActions>> Acts;
    /// Whether the reward was paid or the quest was abandoned. The quest then pays nothing when it stops.
    bool IsComplete = false;
    /// Whether the quest was restored from a save.
    bool IsLoaded = false;

    /// Sets the record of the quest and of all its acts.
    void SetOwnerQuest(const Ref<QuestData>& quest);
    /// Returns null if `index` is out of range.
    Ref<QuestActions> GetAct(int index) const;
    /// Returns the current act, or null.
    const Ref<QuestActions>& Active() const { return active; }
    /// Returns whether the current act is the one at `index` or a later one.
    bool HasReached(int index) const { return active && stage >= index; }

    /// Creates a running quest from this template. It takes over the objectives that were generated on the template.
    QuestActionsOrder& Instantiate(SceneObject* parent);
    /// Begins the first act that is neither passed nor skipped, or stops if there is none.
    void Begin();
    /// Stops the quest for good. Its group treats that as its completion.
    void Stop();
    /// Stops without raising OnStopEvent, and destroys the quest's object.
    void Destroy();

    /// Returns null if no act is current. An act that is weak or was claimed is saved as passed.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

    void OnFilled() override;

private:
    void HandleActStop();

    int stage = 0;
    Ref<QuestActions> active;
    bool isStarted = false, isStopped = false;
};

}  // namespace Tolvar::SDK
