#pragma once

#include "engine/scene/Scene.h"
#include "engine/scene/UpdateList.h"

namespace Engine {

/// Runs the hooks of components in their order, each once, and only while they are due.
class Lifecycle {
public:
    /// Brings a tree in line with its flags: whatever is newly active is created and enabled, the rest disabled.
    static void Refresh(SceneObject& root);
    /// The same for one component that was added or whose own flag changed.
    static void Refresh(Component& component);
    /// Brings a new scene to life as a whole.
    static void Activate(Scene& scene);

    // From the first to the second, searches of all scenes find it.
    static void AddLiving(Component& component);
    static void RemoveLiving(Component& component);

    static void Destroy(SceneObject& object);
    static void Destroy(Component& component);
    /// Ends a tree without hooks.
    static void BuryTree(SceneObject& object);
    static void MarkForDestruction(Object& object);
    static void DestroyLater(SceneObject& object, double seconds);

    // Steps of the frame.
    static void RunStarts();
    static void RunUpdates();
    static void RunLateUpdates();
    static void RunViewUpdates();
    /// Also what the hooks of the dying mark for destruction.
    static void DestroyMarked();
    static void TidyLists();
    static void Reset();

private:
    class Walk;

    static void SetActiveFlags(SceneObject& object, bool parentIsActive, std::vector<Component*>& changed);
    static void SwitchOnInOrder(std::vector<Component*>& components);
    static void SwitchOn(Component& component);
    static void SwitchOff(Component& component);
    static void BuryComponent(Component& component);
    static bool IsBeingSwitched(const SceneObject& object);
    static bool IsBeingSwitched(Object& object);
};

}  // namespace Engine
