#include "engine/animation/StateMachine.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/text/NameHash.h"
#include "engine/types/FieldTraits.h"

namespace Engine {

namespace {

template<class T>
int IndexOf(const std::vector<T>& items, int32_t hash) {
    const auto found = std::ranges::find(items, hash, &T::hash);
    return found != items.end() ? static_cast<int>(found - items.begin()) : -1;
}

}  // namespace

void StateMachine::Parameter::Describe(TypeBuilder<Parameter>& type) {
    type.Field("name", &Parameter::name).Field("kind", &Parameter::kind).Field("value", &Parameter::value);
}

void StateMachine::State::Describe(TypeBuilder<State>& type) {
    type.Field("name", &State::name)
        .Field("tag", &State::tag)
        .Field("clip", &State::clip)
        .Field("length", &State::length)
        .Field("speed", &State::speed);
}

void StateMachine::Condition::Describe(TypeBuilder<Condition>& type) {
    type.Field("parameter", &Condition::parameter).Field("test", &Condition::test).Field("value", &Condition::value);
}

void StateMachine::Transition::Describe(TypeBuilder<Transition>& type) {
    type.Field("from", &Transition::from)
        .Field("to", &Transition::to)
        .Field("conditions", &Transition::conditions)
        .Field("leaveAt", &Transition::leaveAt)
        .Field("fade", &Transition::fade);
}

void StateMachine::Layer::Describe(TypeBuilder<Layer>& type) {
    type.Field("weight", &Layer::weight).Field("states", &Layer::states).Field("transitions", &Layer::transitions);
}

void StateMachine::Describe(TypeBuilder<StateMachine>& type) {
    type.Name("StateMachine")
        .Base<Asset>()
        .Field("parameters", &StateMachine::parameters)
        .Field("layers", &StateMachine::layers);
}

int StateMachine::FindParameter(int32_t hash) const { return IndexOf(parameters, hash); }
int StateMachine::Layer::Find(int32_t hash) const { return IndexOf(states, hash); }

void StateMachine::OnFilled() {
    for (Parameter& parameter : parameters) parameter.hash = NameHash(parameter.name);
    for (Layer& layer : layers) {
        for (State& state : layer.states) {
            state.hash = NameHash(state.name);
            state.tagHash = state.tag.empty() ? 0 : NameHash(state.tag);
        }
        for (Transition& transition : layer.transitions) {
            transition.fromIndex = layer.Find(NameHash(transition.from));
            transition.toIndex = layer.Find(NameHash(transition.to));
            if (transition.toIndex < 0) Warn("no state", transition.to);
            if (transition.fromIndex < 0 && !transition.from.empty()) Warn("no state", transition.from);
            for (Condition& condition : transition.conditions) {
                condition.index = FindParameter(NameHash(condition.parameter));
                if (condition.index < 0) Warn("no parameter", condition.parameter);
            }
        }
    }
}

void StateMachine::OnLoaded() {
    std::set<const AnimationClip*> clips;
    std::set<std::pair<std::string_view, std::string_view>> values;
    clipTotals = {};
    for (const Layer& layer : layers) {
        for (const State& state : layer.states) {
            if (!state.clip || !clips.insert(state.clip.Get()).second) continue;
            clipTotals.tracks += state.clip->Tracks().size();
            for (const AnimationClip::Track& track : state.clip->Tracks()) values.emplace(track.object, track.field);
        }
    }
    clipTotals.clips = clips.size();
    clipTotals.values = values.size();
}

void StateMachine::Warn(std::string_view mistake, std::string_view name) const {
    Assets::Report(fmt::format("{}: there is {} \"{}\"", AssetId(), mistake, name));
}

}  // namespace Engine
