/*
 * Turns a list of transitions into a graph and answers queries about it. Init fills `nodes` and
 * `connections` from `walkPath`. GetNext then chains three steps: GetConnections finds the
 * reachable places, GetLeastUsers keeps those with the fewest users, and PickFrom draws one at
 * random. The const queries write their results to the mutable vectors `found` and `leastUsed`, so
 * queries on one path must not run at the same time.
 */
#include "units/walking/UnitPath.h"

#include <algorithm>

#include "engine/chance/Random.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

namespace {

void AddOnce(UnitPath::Places& places, const Ref<UnitPathPosition>& place) {
    if (std::ranges::find(places, place) == places.end()) places.push_back(place);
}

Ref<UnitPathPosition> PickFrom(const UnitPath::Places& places) {
    return places.empty() ? Ref<UnitPathPosition>() : Random::Shared().Pick(places);
}

}  // namespace

void UnitPath::Transition::Describe(TypeBuilder<Transition>& type) {
    type.Field("Type", &Transition::kind).Field("Start", &Transition::start).Field("End", &Transition::end);
}

void UnitPath::AnimationState::Describe(TypeBuilder<AnimationState>& type) {
    type.Field("AnimationName", &AnimationState::name)
        .Field("FlipState", &AnimationState::flipState)
        .Field("DurationOffset", &AnimationState::durationOffset);
}

void UnitPath::Describe(TypeBuilder<UnitPath>& type) {
    type.Name("Tolvar.SDK.World.UnitPath").Field("WalkPath", &UnitPath::walkPath);
}

// Building the graph --------------------------------------------------------------------------------------------------

void UnitPath::Init() {
    nodes.clear();
    connections.clear();
    for (const Transition& transition : walkPath) {
        if (!transition.start || !transition.end) continue;
        AddOnce(nodes, transition.start);
        AddOnce(nodes, transition.end);
        Connect(transition.start, transition);
        // A one-way transition is entered only at its start: with just A to B, B is a node without
        // an entry in `connections`, a dead end. A transition from a place to itself is entered
        // once, as a second call would list it twice.
        if (transition.kind != TransitionType::OneWay && transition.end != transition.start) {
            Connect(transition.end, transition);
        }
    }
}

void UnitPath::Connect(const Ref<UnitPathPosition>& place, const Transition& transition) {
    NodeInfo& info = connections[place];
    // This points into `walkPath`, so after any change to that vector Init must run again before
    // the next query.
    info.transitions.push_back(&transition);
    info.isDynamic |= transition.kind == TransitionType::MoveAlong;
    info.connections.push_back(transition.start == place ? transition.end : transition.start);
}

const UnitPath::Places& UnitPath::GetConnections(const Ref<UnitPathPosition>& current,
                                                 const Ref<UnitPathPosition>& previous) const {
    const auto known = connections.find(current);
    // Without a MoveAlong transition the answer doesn't depend on `previous`, so the list built by
    // Init is returned without a copy.
    if (known != connections.end() && !known->second.isDynamic) return known->second.connections;
    found.clear();
    if (known == connections.end()) return found;
    for (const Transition* transition : known->second.transitions) {
        const Ref<UnitPathPosition>& other = transition->start == current ? transition->end : transition->start;
        // With MoveAlong transitions A-B and B-C, a unit at B that came from A gets only C. At C,
        // coming from B, it gets nothing, and GetNext returns null.
        if (transition->kind != TransitionType::MoveAlong || other != previous) AddOnce(found, other);
    }
    return found;
}

// Choosing positions --------------------------------------------------------------------------------------------------

Ref<UnitPathPosition> UnitPath::GetNext(const Ref<UnitPathPosition>& current,
                                        const Ref<UnitPathPosition>& previous) const {
    if (!current) return walkPath.empty() ? previous : GetFirst();
    return PickFrom(GetLeastUsers(GetConnections(current, previous)));
}

const UnitPath::Places& UnitPath::GetLeastUsers(const Places& places) const {
    Places& least = leastUsed;
    least.clear();
    // `places` may be `found` but must not be `leastUsed`, which was just cleared. For user counts
    // 2, 1, 1, 3, the first 1 throws out the 2, the second joins it and the 3 is skipped.
    for (const Ref<UnitPathPosition>& place : places) {
        if (!least.empty() && place->Users < least.front()->Users) least.clear();
        if (least.empty() || place->Users == least.front()->Users) least.push_back(place);
    }
    return least;
}

Ref<UnitPathPosition> UnitPath::GetFirst() const {
    return walkPath.empty() ? Ref<UnitPathPosition>() : walkPath.front().start;
}

Ref<UnitPathPosition> UnitPath::GetRandom() const { return PickFrom(nodes); }

Ref<UnitPathPosition> UnitPath::GetNearest(Vec3 point) const {
    // Squared distances give the same order as distances. Height counts here, unlike in
    // GetOverlapping.
    const auto nearest = std::ranges::min_element(
        nodes, {}, [&](const Ref<UnitPathPosition>& place) { return (place->Center() - point).SquaredLength(); });
    return nearest == nodes.end() ? Ref<UnitPathPosition>() : *nearest;
}

Ref<UnitPathPosition> UnitPath::GetOverlapping(Vec3 point) const {
    // Where rectangles overlap, the place that comes first in `walkPath` wins.
    const auto around =
        std::ranges::find_if(nodes, [&](const Ref<UnitPathPosition>& place) { return place->IsInside(point); });
    return around == nodes.end() ? Ref<UnitPathPosition>() : *around;
}

}  // namespace Tolvar::SDK
