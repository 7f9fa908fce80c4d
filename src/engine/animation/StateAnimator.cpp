/*
 * Runs a state machine with a current state per layer and, during a cross-fade, a next one. Each
 * Advance moves the clips of all layers and takes at most one due transition per layer, then
 * blends the layers into the pose, shows it and calls the events. Requests such as Play and Fade
 * go through Find and end in Enter, as transitions do. Code that uses the parameter values or
 * layers must call Prepare first, because these are built on demand and rebuilt when the machine
 * has changed.
 */
#include "engine/animation/StateAnimator.h"

#include <algorithm>

#include "engine/objects/ReusedList.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

namespace {

double LengthOf(const StateMachine::State& state) { return state.clip ? state.clip->Length() : state.length; }

}  // namespace

void StateAnimator::Describe(TypeBuilder<StateAnimator>& type) {
    type.Name("StateAnimator")
        .Base<Component>()
        .Field("machine", &StateAnimator::machine)
        .Field("speed", &StateAnimator::speed)
        .Field("keepsState", &StateAnimator::keepsState)
        .Operation("Play", &StateAnimator::PlayNamed)
        .Operation("SetTrigger", &StateAnimator::SetTriggerNamed);
}

// Compares the machine with the one the runtime state was built for, so replacing the machine or
// clearing `preparedFor` causes a rebuild at the next use.
bool StateAnimator::Prepare() const {
    if (!machine) return false;
    if (preparedFor == machine) return true;
    // The previous values stay at hand while the list is rebuilt. A parameter with the same hash
    // takes over its old value, and a new one starts with the machine's default.
    const ReusedList old(values);
    values.clear();
    values.reserve(machine->Parameters().size());
    for (const StateMachine::Parameter& parameter : machine->Parameters()) {
        const auto same = std::ranges::find(old, parameter.hash, &std::pair<int32_t, double>::first);
        values.emplace_back(parameter.hash, same != old.end() ? same->second : parameter.value);
    }
    layers.assign(machine->Layers().size(), {});
    for (size_t i = 0; i < layers.size(); ++i) {
        const std::vector<StateMachine::State>& states = machine->Layers()[i].states;
        // A layer starts in its first state. A layer without states keeps state -1, which the
        // other methods check for.
        if (!states.empty()) layers[i].current = {0, {states[0].clip}};
    }
    const StateMachine::ClipTotals& totals = machine->GetClipTotals();
    pose.Reserve(totals.clips, totals.tracks, totals.values);
    preparedFor = machine;
    return true;
}

void StateAnimator::OnDisable() {
    Animated::OnDisable();
    // Forces a restart of the layers at the next use. The parameter values survive, because
    // Prepare carries them over from the old list.
    if (!keepsState) preparedFor = nullptr;
}

// Parameters ----------------------------------------------------------------------------------------------------------

bool StateAnimator::HasParameter(HashedName name, std::optional<ParameterKind> kind) const {
    const int index = machine ? machine->FindParameter(name.hash) : -1;
    return index >= 0 && (!kind || machine->Parameters()[static_cast<size_t>(index)].kind == *kind);
}

double StateAnimator::Get(HashedName name) const {
    // An index from the machine also fits `values`, as both have the same order. Unknown names
    // read as 0.
    const int index = Prepare() ? machine->FindParameter(name.hash) : -1;
    return index >= 0 ? values[static_cast<size_t>(index)].second : 0;
}

void StateAnimator::Set(HashedName name, double value) {
    const int index = Prepare() ? machine->FindParameter(name.hash) : -1;
    if (index >= 0) values[static_cast<size_t>(index)].second = value;
}

// States --------------------------------------------------------------------------------------------------------------

std::optional<StateAnimator::Spot> StateAnimator::Find(HashedName name, int layer) const {
    if (!Prepare()) return std::nullopt;
    for (int i = 0; i < static_cast<int>(layers.size()); ++i) {
        if (layer != AnyLayer && layer != i) continue;
        const auto index = static_cast<size_t>(i);
        // An empty layer yields -1 for hash 0 too, so the search goes on to the next layer.
        const int state = name.hash == 0 ? layers[index].current.state : machine->Layers()[index].Find(name.hash);
        if (state >= 0) return Spot{i, state};
    }
    return std::nullopt;
}

const StateMachine::State& StateAnimator::StateAt(Spot spot) const {
    return machine->Layers()[static_cast<size_t>(spot.layer)].states[static_cast<size_t>(spot.state)];
}

bool StateAnimator::HasState(HashedName name, int layer) const { return Find(name, layer).has_value(); }

void StateAnimator::Play(HashedName name, int layer, std::optional<float> share) {
    const std::optional<Spot> spot = Find(name, layer);
    if (!spot) return;
    const LayerRun& run = layers[static_cast<size_t>(spot->layer)];
    // Only a settled state just continues. During a fade, playing the current state restarts it
    // and drops the fade.
    if (!share && run.current.state == spot->state && run.next.state < 0) return;
    // A share of 0.5 starts a state of 2 seconds at 1 second.
    Enter(*spot, 0, share.value_or(0) * LengthOf(StateAt(*spot)));
}

void StateAnimator::PlayFrom(HashedName name, float seconds, int layer) {
    if (const std::optional<Spot> spot = Find(name, layer)) Enter(*spot, 0, seconds);
}

void StateAnimator::Fade(HashedName name, float fadeSeconds, int layer, float from) {
    if (const std::optional<Spot> spot = Find(name, layer)) Enter(*spot, fadeSeconds, from);
}

void StateAnimator::Enter(Spot spot, double fadeSeconds, double time) {
    LayerRun& run = layers[static_cast<size_t>(spot.layer)];
    const Run entered{spot.state, {StateAt(spot).clip, time}};
    if (fadeSeconds > 0) {
        // A fade that interrupts another starts from the state that was being faded to, which
        // takes full weight at once; the older state is dropped.
        if (run.next.state >= 0) run.current = run.next;
        run.next = entered;
    } else {
        run.current = entered;
        run.next = {};
    }
    run.fadeLength = fadeSeconds;
    run.faded = 0;
    NoteBeginning();
}

StateAnimator::StateInfo StateAnimator::InfoOf(int layer, Run LayerRun::* which) const {
    if (!Prepare() || layer < 0 || layer >= static_cast<int>(layers.size())) return {};
    const Run& run = layers[static_cast<size_t>(layer)].*which;
    if (run.state < 0) return {};
    const StateMachine::State& state = StateAt({layer, run.state});
    const double length = LengthOf(state);
    // The clip time isn't wrapped, so a looping clip of 2 seconds has a share of 2.5 at 5 seconds.
    // Without looping the share stops at 1, and a state without length counts as finished.
    double share = length > 0 ? run.clip.time / length : 1;
    if (!state.clip || !state.clip->Loops()) share = std::min(share, 1.0);
    // The reported length includes the state's speed but not the animator's: 3 seconds at speed
    // 1.5 are reported as 2.
    return {state.hash, state.tagHash, state.name, static_cast<float>(state.speed > 0 ? length / state.speed : length),
            static_cast<float>(share)};
}

// Advancing -----------------------------------------------------------------------------------------------------------

void StateAnimator::Advance(double seconds) {
    if (!Prepare()) return;
    for (int i = 0; i < static_cast<int>(layers.size()); ++i) AdvanceLayer(i, seconds * speed);
    for (size_t i = 0; i < layers.size(); ++i) {
        const LayerRun& run = layers[i];
        // The division is valid because Enter sets `next` only for a positive fade length. After
        // 0.1 of 0.4 seconds, the weights are 0.75 and 0.25.
        const auto share = static_cast<float>(run.next.state >= 0 ? run.faded / run.fadeLength : 0);
        for (const auto& [clip, weight] : {std::pair(&run.current.clip, 1 - share), {&run.next.clip, share}}) {
            if (clip->clip) pose.Mix(GetObject(), *clip->clip, clip->TimeInClip(), weight);
        }
        pose.EndLayer(machine->Layers()[i].weight);
    }
    pose.Show();
    // Called last, after all layers have been advanced and the pose has been applied.
    events.Call(GetObject());
}

void StateAnimator::Move(int layer, Run& run, double seconds) {
    events.Advance(run.clip, seconds * StateAt({layer, run.state}).speed);
}

void StateAnimator::AdvanceLayer(int layer, double seconds) {
    LayerRun& run = layers[static_cast<size_t>(layer)];
    if (run.current.state < 0) return;
    // IsDue needs the time before this step to notice when a looping state passes its exit time.
    double timeBefore = run.current.clip.time;
    Move(layer, run.current, seconds);
    if (run.next.state >= 0) {
        const double nextBefore = run.next.clip.time;
        Move(layer, run.next, seconds);
        // Fade time follows the animator's speed, but not the speed of either state.
        run.faded += seconds;
        if (run.faded >= run.fadeLength) {
            run.current = std::exchange(run.next, {});
            // The earlier time must belong to the state that is now current, or the loop check
            // would compare two different clips.
            timeBefore = nextBefore;
        }
    }
    // The order of the transitions is their priority: the first one due is taken and ends the
    // search.
    for (const StateMachine::Transition& transition : machine->Layers()[static_cast<size_t>(layer)].transitions) {
        if (!IsDue(transition, layer, timeBefore)) continue;
        UseUpTriggers(transition);
        Enter({layer, transition.toIndex}, transition.fade, 0);
        // Enter has put the new run in `next` for a fade and in `current` for a cut. It is moved
        // by 0 seconds, so time left over from this step isn't carried into the new state.
        Move(layer, transition.fade > 0 ? run.next : run.current, 0);
        break;
    }
}

bool StateAnimator::IsDue(const StateMachine::Transition& transition, int layer, double timeBefore) const {
    const LayerRun& run = layers[static_cast<size_t>(layer)];
    const bool isFading = run.next.state >= 0;
    if (transition.toIndex < 0) return false;
    // A transition without a source state may start anywhere, even during a fade, but not into the
    // state that is already being entered. One with a source must wait until the fade is over.
    if (transition.from.empty()) {
        if (transition.toIndex == (isFading ? run.next : run.current).state) return false;
    } else if (isFading || transition.fromIndex != run.current.state) {
        return false;
    }
    if (transition.leaveAt) {
        const StateMachine::State& state = StateAt({layer, run.current.state});
        const double length = LengthOf(state), leaveAt = *transition.leaveAt * length;
        if (run.current.clip.time < leaveAt) return false;
        // In a looping state the exit time recurs in every loop.
        const bool loops = state.clip && state.clip->Loops() && length > 0 && leaveAt <= length;
        const auto round = [&](double time) { return std::floor((time - leaveAt) / length); };
        // Due only in the step that passes the exit time. With a length of 2 and an exit at 1.5,
        // going from 3.4 to 3.6 changes the round from 0 to 1, while going from 3.6 to 3.8 stays
        // in round 1. An exit time beyond the length skips this test and remains due once reached.
        if (loops && round(run.current.clip.time) == round(timeBefore)) return false;
    }
    // All conditions must hold. An empty list passes, so an exit time alone can trigger a
    // transition, and a condition without a valid parameter index blocks it.
    return std::ranges::all_of(transition.conditions, [&](const StateMachine::Condition& condition) {
        if (condition.index < 0) return false;
        const double value = values[static_cast<size_t>(condition.index)].second;
        switch (condition.test) {
            case StateMachine::Test::On:
                return value != 0;
            case StateMachine::Test::Off:
                return value == 0;
            case StateMachine::Test::Greater:
                return value > condition.value;
            case StateMachine::Test::Less:
                return value < condition.value;
            case StateMachine::Test::Equal:
                return value == condition.value;
            case StateMachine::Test::NotEqual:
                return value != condition.value;
        }
        return false;
    });
}

// Call this only for a transition that IsDue has accepted, since that rules out negative indices.
// Triggers that the transition doesn't test stay set for others.
void StateAnimator::UseUpTriggers(const StateMachine::Transition& transition) {
    for (const StateMachine::Condition& condition : transition.conditions) {
        const auto index = static_cast<size_t>(condition.index);
        if (machine->Parameters()[index].kind == ParameterKind::Trigger) values[index].second = 0;
    }
}

}  // namespace Engine
