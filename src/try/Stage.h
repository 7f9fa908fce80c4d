#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Try {

using namespace Engine;

/// Finds what a player can currently see and reach.
class Stage {
public:
    /// An object with a place on the screen, in pixels from the lower left.
    struct Target {
        Ref<SceneObject> object;  // none for a mere point
        Vec2 point;
    };

    /// Reads a target from `words` at `next` and advances `next`; README.md lists the forms. Throws a Failure if there
    /// is no such target, or if it is hidden, covered or off the screen.
    static Target Find(const std::vector<std::string>& words, size_t& next);

    /// Returns whether any visible label contains `text`.
    static bool Shows(std::string_view text);
    /// Returns what is wrong with the first visible text that shows its key or sticks out of its panel, or an empty
    /// string if there is none.
    static std::string FindUnreadableText();
    /// Describes each visible text that the edge of the screen cuts, and its place, which changes while it slides.
    static std::vector<std::string> FindCutTexts();
    /// Lists the active objects below `name`, or all if it is empty, with their screen positions and texts.
    static std::string Tree(std::string_view name);

    /// Returns the object with this name or path, active or not, or else the first living object of the class with this
    /// name. Throws a Failure if there is neither.
    static Ref<Object> FindAnything(std::string_view name);
    /// Returns where the middle of the object is on the screen.
    static Vec2 PlaceOf(const SceneObject& object);
    /// Returns whether a press on the middle of the object would reach it.
    static bool IsReachable(SceneObject& object) { return Obstacle({&object, PlaceOf(object)}).empty(); }

private:
    static std::vector<Target> FindTexts(std::string_view text);
    static std::vector<Target> FindNamed(std::string_view name);
    /// Returns the reason why the target can't be touched, or an empty string if it can.
    static std::string Obstacle(const Target& target);
};

}  // namespace Try
