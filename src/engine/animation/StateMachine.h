#pragma once

#include <optional>

#include "engine/animation/AnimationClip.h"

namespace Engine {

/// The states and transitions that a StateAnimator runs.
class StateMachine final : public Asset {
public:
    enum class ParameterKind : int { Bool, Int, Float, Trigger };
    struct Parameter {
        static void Describe(TypeBuilder<Parameter>& type);

        std::string name;
        ParameterKind kind = ParameterKind::Bool;
        double value = 0;  // the initial value; 1 means true

        int32_t hash = 0;
    };

    struct State {
        static void Describe(TypeBuilder<State>& type);

        std::string name, tag;
        Ref<AnimationClip> clip;
        float length = 0;  // in seconds, of a state without a clip
        float speed = 1;

        int32_t hash = 0, tagHash = 0;
    };

    enum class Test : int { On, Off, Greater, Less, Equal, NotEqual };
    struct Condition {
        static void Describe(TypeBuilder<Condition>& type);

        std::string parameter;
        Test test = Test::On;
        double value = 0;

        int index = -1;  // of the parameter
    };
    struct Transition {
        static void Describe(TypeBuilder<Transition>& type);

        std::string from;  // empty means any state, even during a transition
        std::string to;
        std::vector<Condition> conditions;  // all must hold; triggers among them are consumed
        std::optional<float> leaveAt;       // the normalised time of the state or loop at which it may fire
        float fade = 0;                     // the length of the cross-fade, in seconds

        int fromIndex = -1, toIndex = -1;
    };

    /// Each layer has its own current state and overrides earlier layers where they animate the same value.
    struct Layer {
        static void Describe(TypeBuilder<Layer>& type);

        float weight = 1;
        std::vector<State> states;  // the first is the initial state
        std::vector<Transition> transitions;

        /// Returns the index of the state with this name hash, or -1.
        int Find(int32_t hash) const;
    };

    static void Describe(TypeBuilder<StateMachine>& type);

    const std::vector<Parameter>& Parameters() const { return parameters; }
    const std::vector<Layer>& Layers() const { return layers; }
    /// Returns the index of the parameter with this name hash, or -1.
    int FindParameter(int32_t hash) const;

    /// The sizes of all clips of the states together.
    struct ClipTotals {
        size_t clips = 0, tracks = 0;
        size_t values = 0;  // the different values that the tracks animate
    };
    /// Returns zeros until the machine has been loaded from a file.
    const ClipTotals& GetClipTotals() const { return clipTotals; }

    void OnFilled() override;
    void OnLoaded() override;

private:
    void Warn(std::string_view mistake, std::string_view name) const;

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
    ClipTotals clipTotals;
};

}  // namespace Engine
