#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {
class IMapObject;
}

namespace Try {

namespace SDK = Tolvar::SDK;
using namespace Engine;

/// Turns intentions such as "tap this building" into lines of a script. The autoplayer changes the game only through
/// these lines, so it can do nothing that a player couldn't.
class Gestures {
public:
    using Runner = std::function<void(const std::string&)>;

    explicit Gestures(Runner lineRunner) : run(std::move(lineRunner)) {}

    /// Runs a line. Throws a Failure if its target is missing or covered.
    void Do(const std::string& line) const { run(line); }
    /// Taps a target of the script language and waits for the reaction. Returns false if it can't be reached.
    bool TryTap(const std::string& target) const;
    /// Taps the button that has exactly the text of this key, unlike Labelled, which also finds it within a sentence.
    /// Returns false if there is none in reach.
    bool TryTapButton(std::string_view key) const;
    /// Like TryTap, but throws a Failure.
    void Tap(const std::string& target) const;
    void Tap(const SceneObject& object) const { Tap(PointOf(object)); }
    /// Scrolls to the entity and taps it, at a different spot each time in case something is in the way.
    void Tap(const SDK::EntityBase& entity);
    /// Stands for scrolling to the place, so it does nothing while a lesson holds the camera.
    void LookAt(Vec3 place) const;
    /// Drags `card` across the objects. Those that are off the screen are left out.
    void Sweep(const Ref<SceneObject>& card, const std::vector<Ref<SceneObject>>& objects) const;
    /// Drags an offer out of the open shop, and drops it on `home` or else on the free ground nearest to `place`.
    void Build(const SceneObject& offer, const Ref<SDK::EntityBase>& home, Vec3 place) const;
    /// Drags a carried object, which may lie on occupied ground, to the nearest free ground.
    void PutDown(const SDK::IMapObject& carried) const;

    /// Returns the target of the script language that has the text of this key, in the language of the game.
    static std::string Labelled(std::string_view key);
    /// Returns whether a target of the script language can be reached.
    static bool CanTap(const std::string& target);
    /// Returns the object's place on the screen, as a target of the script language.
    static std::string PointOf(const SceneObject& object);

private:
    void Drop(Vec3 place, int searchRings) const;

    Runner run;
    int taps = 0;
};

}  // namespace Try
