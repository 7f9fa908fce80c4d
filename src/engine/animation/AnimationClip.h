#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

namespace Engine {

class SceneObject;

/// Movements over a time, drawn by a designer once and played on any object with parts of these names.
class AnimationClip final : public Asset {
public:
    /// What changes one number, or which object a field refers to.
    struct Track {
        static void Describe(TypeBuilder<Track>& type);

        /// Where it is, seen from the object that plays the clip: "body/arm"; empty for that object itself.
        std::string object;
        /// "position.x", "rotation.z" in degrees, "scale.y", "active", or a field of a component there:
        /// "SpriteView.color.a".
        std::string field;
        Curve curve;
        /// Instead of a curve: from when on a field refers to what, such as a sprite.
        std::vector<std::pair<float, Ref<Object>>> steps;
    };
    /// An operation of the object, or of a component there, that is called when the clip comes past.
    struct Event {
        static void Describe(TypeBuilder<Event>& type);

        float time = 0;
        std::string object;
        std::string operation;
        Value argument;
    };

    static void Describe(TypeBuilder<AnimationClip>& type);

    /// In seconds: as set, or else to the last key or event.
    float Length() const { return length > 0 ? length : end; }
    bool Loops() const { return loops; }
    const std::vector<Track>& Tracks() const { return tracks; }
    const std::vector<Event>& Events() const { return events; }

    void OnFilled() override;

private:
    float length = 0, end = 0;
    bool loops = false;
    std::vector<Track> tracks;
    std::vector<Event> events;
};

/// What a track or an event means when the clip is played on this object; null when it isn't there.
SceneObject* FindPart(SceneObject& player, std::string_view path);

}  // namespace Engine
