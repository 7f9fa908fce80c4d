#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/ClipRun.h"
#include "engine/animation/Pose.h"
#include "engine/animation/StateMachine.h"
#include "engine/math/Rounding.h"
#include "engine/text/NameHash.h"

namespace Engine {

/// A state or a parameter, by its name or by the hash of that.
struct HashedName {
    HashedName(int32_t nameHash) : hash(nameHash) {}
    template<class T>
        requires std::is_convertible_v<const T&, std::string_view>
    HashedName(const T& name) : hash(NameHash(name)) {}

    int32_t hash;
};

/// Moves its object by a state machine: walking, working, open. The game sets parameters or asks for states; what has
/// no such parameter or state does nothing.
class StateAnimator final : public Animated {
public:
    using ParameterKind = StateMachine::ParameterKind;

    static void Describe(TypeBuilder<StateAnimator>& type);

    StateAnimator() : Animated(Turn::StateMachines) {}

    Ref<StateMachine> Machine() const { return machine; }
    /// Begins anew, with the values of all parameters that the new one has too.
    void SetMachine(Ref<StateMachine> newMachine) { machine = newMachine; }

    // Parameters keep their values whether it is on or off, and can be read back at once.

    bool HasParameter(HashedName name, std::optional<ParameterKind> kind = {}) const;
    bool GetBool(HashedName name) const { return Get(name) != 0; }
    int GetInt(HashedName name) const { return ToInt(Get(name)); }
    float GetFloat(HashedName name) const { return static_cast<float>(Get(name)); }
    void SetBool(HashedName name, bool value) { Set(name, value ? 1 : 0); }
    void SetInt(HashedName name, int value) { Set(name, value); }
    void SetFloat(HashedName name, float value) { Set(name, value); }
    /// On until a transition has used it up.
    void SetTrigger(HashedName name) { Set(name, 1); }
    void ResetTrigger(HashedName name) { Set(name, 0); }

    // States. Without a number, a layer is the first one that has the state; hash 0 is the state in which it is.

    static constexpr int AnyLayer = -1;

    bool HasState(HashedName name, int layer = AnyLayer) const;
    /// Is in this state from now on. One in which it is already goes on, unless a share of it is given to play from.
    void Play(HashedName name, int layer = AnyLayer, std::optional<float> share = {});
    /// The same, from so many seconds after its beginning.
    void PlayFrom(HashedName name, float seconds, int layer = AnyLayer);
    /// Passes into this state, from so many seconds after its beginning.
    void Fade(HashedName name, float fadeSeconds, int layer = AnyLayer, float from = 0);

    struct StateInfo {
        int32_t hash = 0, tagHash = 0;
        std::string_view name;
        float length = 0;  // in seconds
        float share = 0;   // of it that is played: above 1 once it loops
    };
    StateInfo Current(int layer = 0) const { return InfoOf(layer, &LayerRun::current); }
    /// Into which it is just passing; all 0 when it isn't.
    StateInfo Next(int layer = 0) const { return InfoOf(layer, &LayerRun::next); }
    bool IsFading(int layer = 0) const { return Next(layer).hash != 0; }

    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = std::max(0.0f, newSpeed); }
    /// Whether it goes on where it was after it has been off, instead of beginning anew.
    void SetKeepsState(bool keeps) { keepsState = keeps; }
    /// By hand. With 0 seconds, whatever was asked for happens and shows at once.
    void Advance(double seconds);
    /// Puts all that its clips have changed back to how it was.
    void ShowRest() { pose.ShowRest(); }

    void OnDisable() override;

private:
    struct Run {
        int state = -1;
        ClipRun clip;
    };
    struct LayerRun {
        Run current, next;
        double fadeLength = 0, faded = 0;
    };
    struct Spot {
        int layer, state;
    };

    void Animate(double seconds) override { Advance(seconds); }
    void PlayNamed(const std::string& name) { Play(name); }
    void SetTriggerNamed(const std::string& name) { SetTrigger(name); }

    /// False without a machine.
    bool Prepare() const;
    double Get(HashedName name) const;
    void Set(HashedName name, double value);
    std::optional<Spot> Find(HashedName name, int layer) const;
    const StateMachine::State& StateAt(Spot spot) const;
    void Enter(Spot spot, double fadeSeconds, double time);
    void AdvanceLayer(int layer, double seconds);
    void Move(int layer, Run& run, double seconds);
    bool IsDue(const StateMachine::Transition& transition, int layer, double timeBefore) const;
    void UseUpTriggers(const StateMachine::Transition& transition);
    StateInfo InfoOf(int layer, Run LayerRun::* which) const;

    Ref<StateMachine> machine;
    float speed = 1;
    bool keepsState = false;

    // Made for a machine when it is first needed, which may be before the object is first active.
    mutable Ref<StateMachine> preparedFor;
    mutable std::vector<std::pair<int32_t, double>> values;  // as its parameters
    mutable std::vector<LayerRun> layers;
    Pose pose;
    ClipEvents events;
};

}  // namespace Engine
