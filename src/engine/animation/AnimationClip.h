#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

namespace Engine {

class SceneObject;

/// A keyframe animation. It can be played on any object that has children with the names that its tracks use.
class AnimationClip final : public Asset {
public:
    /// Animates one numeric field or one reference field.
    struct Track {
        static void Describe(TypeBuilder<Track>& type);

        /// The path of the animated object, relative to the one that plays the clip ("body/arm"); empty for that
        /// object.
        std::string object;
        /// "position.x", "rotation.z" in degrees, "scale.y", "active", or a field of a component there:
        /// "SpriteView.color.a".
        std::string field;
        Curve curve;
        /// Used instead of a curve for reference fields such as a sprite: pairs of a start time and the object to
        /// assign.
        std::vector<std::pair<float, Ref<Object>>> steps;
    };
    /// An operation of the object or of one of its components, called when playback passes the event's time.
    struct Event {
        static void Describe(TypeBuilder<Event>& type);

        float time = 0;
        std::string object;
        std::string operation;
        Value argument;
        /// A non-empty path marks the event as a sound, which listeners play at `volume`.
        std::string audioPath = {};
        float volume = 1;
    };

    static void Describe(TypeBuilder<AnimationClip>& type);

    /// Returns the configured length in seconds or, if none is set, the time of the last key or event.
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

/// Resolves the object path of a track or event relative to `player`. Returns null if there is no such object.
SceneObject* FindPart(SceneObject& player, std::string_view path);

}  // namespace Engine
