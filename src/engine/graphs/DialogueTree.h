#pragma once

#include "engine/graphs/DialogueActor.h"
#include "engine/graphs/Graph.h"

namespace Engine {

class ConditionTask;
class DialogueTree;

/// A line to show. Without an actor and a text, the presenter only waits for the player's input.
struct DialogueStatement {
    Ref<IDialogueActor> actor = {};
    /// The key of the text in the language tables.
    std::string text = {};
    Ref<GraphNode> node = {};
    Action<> onContinue = {};
};

/// A question to ask. It lists only the options whose conditions hold.
struct DialogueChoice {
    struct Option {
        int index;  // what to pass to onChosen
        std::string text;
        bool wasSelected;
        /// May carry a price for the presenter to show and collect.
        Ref<ConditionTask> condition;
    };
    Ref<IDialogueActor> actor = {};
    std::vector<Option> options = {};
    Action<int> onChosen = {};
};

/// Shows dialogues to the player. The game implements it.
class IDialoguePresenter {
public:
    virtual ~IDialoguePresenter() = default;

    virtual void OnDialogueStarted(DialogueTree& /*dialogue*/) {}
    /// Called exactly once per start, also when the dialogue is interrupted.
    virtual void OnDialogueEnded(DialogueTree& /*dialogue*/) {}
    /// Supplies the actor for a name that the dialogue declares and nobody has bound.
    virtual Ref<IDialogueActor> ProvideActor(std::string_view /*name*/) { return {}; }

    virtual void ShowStatement(const DialogueStatement& statement) = 0;
    virtual void ShowChoice(const DialogueChoice& choice) = 0;
    virtual void ApplyActorState(const DialogueActorState& state) = 0;
};

/// A graph whose nodes make actors speak. Without a presenter, a run logs an error and ends with failure.
class DialogueTree final : public Graph {
public:
    static void Describe(TypeBuilder<DialogueTree>& type);
    /// The name of the actor on the graph's agent.
    static constexpr std::string_view Self = "SELF";

    /// Raised when a dialogue first meets an actor, so that the game can give it its first position.
    static StaticEvent<DialogueActorState&> OnActorStateCreated;

    static void SetPresenter(Ref<IDialoguePresenter> newPresenter) { defaultPresenter = newPresenter; }
    /// Returns the presenter of this run. Throws if it is gone, which ends the run with failure.
    IDialoguePresenter& Presenter() const { return *presenter; }

    bool DeclaresActor(std::string_view name) const;
    /// Returns the first declared name, or "SELF" if there is none.
    std::string FirstActorName() const;
    void BindActor(std::string name, Ref<IDialogueActor> actor) { boundActors[std::move(name)] = actor; }
    /// Returns the actor for a declared name: the bound one, or else the presenter's. None if there is none.
    Ref<IDialogueActor> FindActor(std::string_view name);

    /// Returns the state of an actor in this run, creating it on first use.
    DialogueActorState& StateOf(Ref<IDialogueActor> actor);
    /// Applies `update` as one batch and sends the state to the presenter. The actor becomes visible unless the update
    /// sets its visibility. Does nothing without an actor.
    void UpdateActor(Ref<IDialogueActor> actor, const std::function<void(DialogueActorState&)>& update);

    struct Activity {
        Ref<IDialogueActor> actor = {};
        bool isActive = true;
        /// Makes the next call leave the other actors as they are.
        bool chainWithNext = false;
        bool sendsMessages = false;
    };
    /// Sets whether an actor is active. All others become inactive, unless the previous call asked to chain.
    void SetActivity(const Activity& activity);
    void SetChained(bool chained) { isChained = chained; }

private:
    void OnRunStarted() override;
    void OnRunEnded() override;

    static constinit Ref<IDialoguePresenter> defaultPresenter;

    std::vector<std::string> actorNames;

    Ref<IDialoguePresenter> presenter;
    std::map<std::string, Ref<IDialogueActor>, std::less<>> boundActors;
    std::deque<DialogueActorState> states;  // a deque keeps references valid when it grows
    bool isChained = false;
};

}  // namespace Engine
