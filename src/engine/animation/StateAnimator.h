#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/ClipRun.h"
#include "engine/animation/Pose.h"
#include "engine/animation/StateMachine.h"
#include "engine/math/Rounding.h"
#include "engine/text/NameHash.h"

namespace Engine {

/// Identifies a state or parameter by its name or the name's hash.
struct HashedName {
    HashedName(int32_t nameHash) : hash(nameHash) {}
    template<class T>
        requires std::is_convertible_v<const T&, std::string_view>
    HashedName(const T& name) : hash(NameHash(name)) {}

    int32_t hash;
};

/// Animates its object with a state machine. Callers set parameters or request states; unknown names are ignored.
class StateAnimator final : public Animated {
public:
    using ParameterKind = StateMachine::ParameterKind;

    static void Describe(TypeBuilder<StateAnimator>& type);

    StateAnimator() : Animated(Turn::StateMachines) {}

    Ref<StateMachine> Machine() const { return machine; }
    /// Switches to another machine and restarts. Parameters that both machines have keep their values.
    void SetMachine(Ref<StateMachine> newMachine) { machine = newMachine; }

    // Parameters keep their values while the animator is disabled, and can be read back immediately.

    bool HasParameter(HashedName name, std::optional<ParameterKind> kind = {}) const;
    bool GetBool(HashedName name) const { return Get(name) != 0; }
    int GetInt(HashedName name) const { return ToInt(Get(name)); }
    float GetFloat(HashedName name) const { return static_cast<float>(Get(name)); }
    void SetBool(HashedName name, bool value) { Set(name, value ? 1 : 0); }
    void SetInt(HashedName name, int value) { Set(name, value); }
    void SetFloat(HashedName name, float value) { Set(name, value); }
    /// Sets a trigger, which stays set until a transition consumes it.
    void SetTrigger(HashedName name) { Set(name, 1); }
    void ResetTrigger(HashedName name) { Set(name, 0); }

    // Selects the first layer that has the requested state. In the calls below, hash 0 means the current state.

    static constexpr int AnyLayer = -1;

    bool HasState(HashedName name, int layer = AnyLayer) const;
    /// Switches to the state at once. If it is already current it continues, unless `share` gives a normalised time.
    void Play(HashedName name, int layer = AnyLayer, std::optional<float> share = {});
    /// Switches to the state and starts it `seconds` after its beginning.
    void PlayFrom(HashedName name, float seconds, int layer = AnyLayer);
    /// Cross-fades to the state, starting it `from` seconds after its beginning.
    void Fade(HashedName name, float fadeSeconds, int layer = AnyLayer, float from = 0);

    struct StateInfo {
        int32_t hash = 0, tagHash = 0;
        std::string_view name;
        float length = 0;  // in seconds
        float share = 0;   // the normalised time; above 1 once the state has looped
    };
    StateInfo Current(int layer = 0) const { return InfoOf(layer, &LayerRun::current); }
    /// Returns the state being faded to; all fields are 0 if there is no fade.
    StateInfo Next(int layer = 0) const { return InfoOf(layer, &LayerRun::next); }
    bool IsFading(int layer = 0) const { return Next(layer).hash != 0; }

    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = std::max(0.0f, newSpeed); }
    /// Sets whether the animator resumes instead of restarting when it is enabled again.
    void SetKeepsState(bool keeps) { keepsState = keeps; }
    /// Advances the animator manually. Passing 0 applies pending requests immediately.
    void Advance(double seconds);
    /// Restores everything that the clips have changed.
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

    /// Returns false without a machine.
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

    // The runtime state is built on first use, which may be before the object is first active.
    mutable Ref<StateMachine> preparedFor;
    mutable std::vector<std::pair<int32_t, double>> values;  // in the order of the machine's parameters
    mutable std::vector<LayerRun> layers;
    mutable Pose pose;
    ClipEvents events;
};

}  // namespace Engine
