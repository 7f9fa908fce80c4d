#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "core/data/StringHashed.h"
#include "engine/math/Math.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

class UnitPathPosition;

/// Where strollers go: places, and the ways between them as a designer drew them.
class UnitPath final : public Counted {
public:
    using Places = std::vector<Ref<UnitPathPosition>>;

    enum class TransitionType : int {
        Normal,     // both ways
        MoveAlong,  // both ways, but nobody turns round and goes straight back
        OneWay,
    };
    struct Transition {
        static void Describe(TypeBuilder<Transition>& type);

        TransitionType kind = TransitionType::Normal;
        Ref<UnitPathPosition> start = {}, end = {};
    };

    enum class FlipState : uint8_t { Unchanged, Right, Left };
    /// What someone does while standing somewhere.
    struct AnimationState {
        static void Describe(TypeBuilder<AnimationState>& type);

        StringHashed name = "Idle";
        FlipState flipState = FlipState::Unchanged;
        float durationOffset = 0;  // seconds that it takes longer than the animation
    };

    static void Describe(TypeBuilder<UnitPath>& type);

    /// Reads the ways: to be called before anything is asked.
    void Init();
    bool IsEmtpy() const { return walkPath.empty(); }
    const Places& Nodes() const { return nodes; }

    /// Where one can go from here, having come from there. Good until the next call.
    const Places& GetConnections(const Ref<UnitPathPosition>& current, const Ref<UnitPathPosition>& previous) const;
    /// One of these where the fewest are; none at a dead end. From nowhere, the first place of all.
    Ref<UnitPathPosition> GetNext(const Ref<UnitPathPosition>& current, const Ref<UnitPathPosition>& previous) const;
    static Places GetLeastUsers(const Places& places);
    Places GetLeastUsers() const { return GetLeastUsers(nodes); }
    Ref<UnitPathPosition> GetFirst() const;
    Ref<UnitPathPosition> GetRandom() const;
    Ref<UnitPathPosition> GetNearest(Vec3 point) const;
    /// The one that holds the point, at whatever height.
    Ref<UnitPathPosition> GetOverlapping(Vec3 point) const;

private:
    struct NodeInfo {
        Places connections;
        std::vector<const Transition*> transitions;
        bool isDynamic = false;  // where one can go depends on where one comes from
    };

    void Connect(const Ref<UnitPathPosition>& place, const Transition& transition);

    std::vector<Transition> walkPath;
    Places nodes;
    std::unordered_map<Ref<UnitPathPosition>, NodeInfo> connections;
    mutable Places found;
};

}  // namespace Tolvar::SDK
