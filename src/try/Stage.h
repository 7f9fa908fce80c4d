#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Try {

using namespace Engine;

/// What a player can see and reach now.
class Stage {
public:
    /// An object with a place on the screen, in pixels from the lower left.
    struct Target {
        Ref<SceneObject> object;  // none for a mere point
        Vec2 point;
    };

    /// "640 360" in two words, a name or path with or without "#3" for the third, a text in quotes, or "@3,-2" on the
    /// ground. Throws a Failure when there is none, or when it is hidden, covered or off the screen.
    static Target Find(const std::vector<std::string>& words, size_t& next);

    /// Whether a text on the screen contains it.
    static bool Shows(std::string_view text);
    /// The active objects below a name, or all, with their places and texts.
    static std::string Tree(std::string_view name);

    /// An object by name or path, in any state; or the component or asset of a class by the name of the class.
    static Ref<Object> FindAnything(std::string_view name);

private:
    static std::vector<Target> FindTexts(std::string_view text);
    static std::vector<Target> FindNamed(std::string_view name);
    static Vec2 PlaceOf(const SceneObject& object);
    /// Why a finger can't get there; empty when it can.
    static std::string Obstacle(const Target& target);
};

}  // namespace Try
