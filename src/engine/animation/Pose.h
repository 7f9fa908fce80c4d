#pragma once

#include <optional>
#include <span>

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
    /// Makes room for clips that have `tracks` tracks in total and animate `values` different values, so that mixing
    /// them in for the first time doesn't allocate.
    void Reserve(size_t clips, size_t tracks, size_t values);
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
        int axis = 0;
        std::optional<Field> field = {};

        float rest = 0, result = 0, sum = 0, weight = 0;
        Ref<Object> restTarget, target;
        float targetWeight = 0;
        bool isUsed = false, wasUsed = false;
    };
    /// A clip that has been mixed in, and where the channels of its tracks begin in `boundChannels`.
    struct Binding {
        Ref<const AnimationClip> clip;
        size_t first;
    };

    /// Returns the channel index of each track of the clip; -1 for a track whose target is missing.
    std::span<const int> Bind(SceneObject& player, const AnimationClip& clip);
    int FindChannel(SceneObject& object, const AnimationClip::Track& track);
    static bool ChangeTheSame(const Channel& a, const Channel& b);
    void Put(const Channel& channel);
    void PutField(const Channel& channel);

    static void TakeRest(Channel& channel);

    std::vector<Channel> channels;
    std::vector<Binding> bindings;
    std::vector<int> boundChannels;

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
