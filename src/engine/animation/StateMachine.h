#pragma once

#include <optional>

#include "engine/animation/AnimationClip.h"

namespace Engine {

/// What a StateAnimator goes by: the states in which something can be, and when it passes from one to another.
class StateMachine final : public Asset {
public:
    enum class ParameterKind : int { Bool, Int, Float, Trigger };
    struct Parameter {
        static void Describe(TypeBuilder<Parameter>& type);

        std::string name;
        ParameterKind kind = ParameterKind::Bool;
        double value = 0;  // at the beginning; true is 1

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

        std::string from;  // empty: from any state, also out of a transition
        std::string to;
        std::vector<Condition> conditions;  // all must hold; triggers among them are used up
        std::optional<float> leaveAt;       // only when this share of the state, or of its loop, is played
        float fade = 0;                     // seconds in which one state passes into the other

        int fromIndex = -1, toIndex = -1;
    };

    /// Each layer is in a state of its own, and covers the ones before it where its clips change the same.
    struct Layer {
        static void Describe(TypeBuilder<Layer>& type);

        float weight = 1;
        std::vector<State> states;  // it begins in the first
        std::vector<Transition> transitions;

        /// By the hash of its name; -1 when there is none.
        int Find(int32_t hash) const;
    };

    static void Describe(TypeBuilder<StateMachine>& type);

    const std::vector<Parameter>& Parameters() const { return parameters; }
    const std::vector<Layer>& Layers() const { return layers; }
    /// By the hash of its name; -1 when there is none.
    int FindParameter(int32_t hash) const;

    void OnFilled() override;

private:
    void Warn(std::string_view mistake, std::string_view name) const;

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
};

}  // namespace Engine
