/*
 * Tracks how each actor stands during a dialogue and reports changes to the presenter. A run
 * starts by clearing the states and taking the default presenter, which it keeps until it ends.
 * Nodes then change states through `UpdateActor` and `SetActivity`, and both send a copy of the
 * state before they begin its next batch of changes.
 */
#include "engine/graphs/DialogueTree.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

namespace Engine {

constinit StaticEvent<DialogueActorState&> DialogueTree::OnActorStateCreated;
constinit Ref<IDialoguePresenter> DialogueTree::defaultPresenter;

void DialogueTree::Describe(TypeBuilder<DialogueTree>& type) {
    type.Base<Graph>().Field("actors", &DialogueTree::actorNames);
}

void DialogueTree::OnRunStarted() {
    states.clear();
    isChained = false;
    presenter = defaultPresenter;
    if (!presenter) throw std::runtime_error("The dialogue " + Name() + " has no presenter");
    presenter->OnDialogueStarted(*this);
}

void DialogueTree::OnRunEnded() {
    // The presenter is cleared before it is told, so the end is reported only once, and not at all
    // if the start failed for lack of one.
    if (const Ref<IDialoguePresenter> last = std::exchange(presenter, {})) last->OnDialogueEnded(*this);
}

bool DialogueTree::DeclaresActor(std::string_view name) const {
    return name == Self || std::ranges::find(actorNames, name) != actorNames.end();
}

std::string DialogueTree::FirstActorName() const { return actorNames.empty() ? std::string(Self) : actorNames.front(); }

Ref<IDialogueActor> DialogueTree::FindActor(std::string_view name) {
    if (!DeclaresActor(name)) return {};
    // A lookup that fails leaves a null entry, so the next call tries again. Self is sought below
    // the agent first; the presenter is the last resort for every name.
    Ref<IDialogueActor>& actor = boundActors[std::string(name)];
    if (!actor && name == Self && Agent()) actor = Agent()->FindBelow<IDialogueActor>();
    if (!actor && presenter) actor = presenter->ProvideActor(name);
    return actor;
}

DialogueActorState& DialogueTree::StateOf(Ref<IDialogueActor> actor) {
    const auto known = std::ranges::find_if(states, [&](const auto& state) { return state.actor == actor; });
    if (known != states.end()) return *known;
    DialogueActorState& state = states.emplace_back();
    state.actor = actor;
    state.index = static_cast<int>(states.size()) - 1;
    // Raised once actor and index are filled in, so that listeners can rely on both.
    OnActorStateCreated.Raise(state);
    return state;
}

// A batch begins where the last message ended, so that a message also reports the changes that were made silently.
void DialogueTree::UpdateActor(Ref<IDialogueActor> actor, const std::function<void(DialogueActorState&)>& update) {
    if (!actor) return;
    DialogueActorState& state = StateOf(actor);
    update(state);
    // Being updated makes an actor visible unless `update` decided otherwise. `WasSet` also
    // notices false being set on an actor that is hidden already, so that one stays hidden.
    if (!state.visible.WasSet()) state.visible.Set(true);
    // The copy keeps the change marks for the presenter, while the state itself is reset before
    // the call.
    const DialogueActorState message = state;
    state.BeginBatch();
    Presenter().ApplyActorState(message);
}

void DialogueTree::SetActivity(const Activity& activity) {
    if (activity.actor) StateOf(activity.actor).active.Set(activity.isActive);
    for (DialogueActorState& state : states) {
        // A chained activity spares the others once. If A is chained and B follows unchained, both
        // are active; C then deactivates both. Without an actor, everyone is deactivated unless
        // the last activity was chained.
        if (!isChained && state.actor != activity.actor) state.active.Set(false);
    }
    isChained = activity.chainWithNext;
    // Without messages the marks stay set and go out with the actor's next message. The size is
    // read anew each time, as the presenter's reaction may add actors.
    for (size_t i = 0; activity.sendsMessages && i < states.size(); ++i) {
        if (!states[i].active.HasChanged()) continue;
        const DialogueActorState message = states[i];
        states[i].BeginBatch();
        Presenter().ApplyActorState(message);
    }
}

}  // namespace Engine
