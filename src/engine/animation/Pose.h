#pragma once

#include <optional>

#include "engine/animation/AnimationClip.h"
#include "engine/math/Math.h"
#include "engine/types/Field.h"

namespace Engine {

/// What clips change about an object and its parts. Mixes the clips that are playing and puts the result in place; what
/// no clip changes any more goes back to how it was at rest.
class Pose {
public:
    /// How everything is when a clip that changes it is first mixed in is how it is at rest. After this, that is anew.
    void Clear();
    /// For each frame: mix the clips of one layer, whose weights are 1 together or less, then lay that over the layers
    /// before it, and show the result at last.
    void Mix(SceneObject& player, const AnimationClip& clip, float time, float weight);
    void EndLayer(float weight = 1);
    void Show();
    /// Puts everything back.
    void ShowRest();

private:
    enum class Kind { Position, Rotation, Scale, Active, Number, Reference };

    /// One number, or one reference.
    struct Channel {
        Kind kind = Kind::Active;
        Ref<Object> owner;
        std::string name;  // of the track
        int axis = 0;
        std::optional<Field> field = {};

        float rest = 0, result = 0, sum = 0, weight = 0;
        Ref<Object> restTarget, target;
        float targetWeight = 0;
        bool isUsed = false, wasUsed = false;
    };
    /// The channels of a clip's tracks; -1 for those that have nothing to change.
    struct Binding {
        Ref<const AnimationClip> clip;
        std::vector<int> channels;
    };

    const Binding& Bind(SceneObject& player, const AnimationClip& clip);
    int FindChannel(SceneObject& object, const AnimationClip::Track& track);
    void Put(const Channel& channel);
    void PutField(const Channel& channel);

    static void TakeRest(Channel& channel);

    std::vector<Channel> channels;
    std::vector<Binding> bindings;

    struct Turned {
        Ref<SceneObject> object;
        Vec3 degrees;
        bool isDue = false;
    };
    std::vector<Turned> turned;       // angles can't be read back one by one
    std::vector<Ref<Object>> filled;  // whom to tell
    std::vector<Ref<Object>> spare;   // memory for the next such list
};

}  // namespace Engine
