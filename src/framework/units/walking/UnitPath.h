#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "core/data/StringHashed.h"
#include "engine/math/Math.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

class UnitPathPosition;

/// A designer-made graph of positions and connections along which units wander.
class UnitPath final : public Counted {
public:
    using Places = std::vector<Ref<UnitPathPosition>>;

    enum class TransitionType : int {
        Normal,     // Usable in both directions.
        MoveAlong,  // Usable in both directions, but units don't turn straight back.
        OneWay,
    };
    struct Transition {
        static void Describe(TypeBuilder<Transition>& type);

        TransitionType kind = TransitionType::Normal;
        Ref<UnitPathPosition> start = {}, end = {};
    };

    enum class FlipState : uint8_t { Unchanged, Right, Left };
    /// An animation that a unit plays while it rests.
    struct AnimationState {
        static void Describe(TypeBuilder<AnimationState>& type);

        StringHashed name = "Idle";
        FlipState flipState = FlipState::Unchanged;
        float durationOffset = 0;  // Seconds added to the animation's length.
    };

    static void Describe(TypeBuilder<UnitPath>& type);

    /// Builds the graph from the transitions. Must be called before any query.
    void Init();
    bool IsEmtpy() const { return walkPath.empty(); }
    const Places& Nodes() const { return nodes; }

    /// Returns the positions reachable from `current` when arriving from `previous`. The result is valid until the next
    /// call.
    const Places& GetConnections(const Ref<UnitPathPosition>& current, const Ref<UnitPathPosition>& previous) const;
    /// Returns one of the least used reachable positions, or null at a dead end. If `current` is null, returns the
    /// path's first position.
    Ref<UnitPathPosition> GetNext(const Ref<UnitPathPosition>& current, const Ref<UnitPathPosition>& previous) const;
    /// Returns the positions that the fewest units use. The result is valid until the next call.
    const Places& GetLeastUsers() const { return GetLeastUsers(nodes); }
    Ref<UnitPathPosition> GetFirst() const;
    Ref<UnitPathPosition> GetRandom() const;
    Ref<UnitPathPosition> GetNearest(Vec3 point) const;
    /// Returns the position whose rectangle contains `point`, ignoring height.
    Ref<UnitPathPosition> GetOverlapping(Vec3 point) const;

private:
    struct NodeInfo {
        Places connections;
        std::vector<const Transition*> transitions;
        bool isDynamic = false;  // The reachable positions depend on the previous position.
    };

    const Places& GetLeastUsers(const Places& places) const;
    void Connect(const Ref<UnitPathPosition>& place, const Transition& transition);

    std::vector<Transition> walkPath;
    Places nodes;
    std::unordered_map<Ref<UnitPathPosition>, NodeInfo> connections;
    mutable Places found, leastUsed;
};

}  // namespace Tolvar::SDK
