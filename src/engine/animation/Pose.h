#pragma once

#include <optional>

#include "engine/animation/AnimationClip.h"
#include "engine/math/Math.h"
#include "engine/types/Field.h"

namespace Engine {

/// Blends the playing clips and applies the result to an object and its children. A value that no clip animates any
/// more returns to its rest value.
class Pose {
public:
    /// Forgets the rest values. A rest value is captured when a clip that animates it is first mixed in.
    void Clear();
    /// In each frame, call Mix for the clips of a layer (with weights that sum to at most 1), then EndLayer to blend
    /// that layer over the earlier ones, and finally Show.
    void Mix(SceneObject& player, const AnimationClip& clip, float time, float weight);
    void EndLayer(float weight = 1);
    void Show();
    /// Restores all rest values.
    void ShowRest();

private:
    enum class Kind { Position, Rotation, Scale, Active, Number, Reference };

    /// One animated number or reference.
    struct Channel {
        Kind kind = Kind::Active;
        Ref<Object> owner;
        std::string name;  // the track's field name
        int axis = 0;
        std::optional<Field> field = {};

        float rest = 0, result = 0, sum = 0, weight = 0;
        Ref<Object> restTarget, target;
        float targetWeight = 0;
        bool isUsed = false, wasUsed = false;
    };
    /// The channel index of each track of a clip; -1 for a track whose target is missing.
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
    std::vector<Turned> turned;       // cached, because single Euler angles can't be read back
    std::vector<Ref<Object>> filled;  // the objects to notify with OnFilled
    std::vector<Ref<Object>> spare;   // a reused buffer for that list
};

}  // namespace Engine
