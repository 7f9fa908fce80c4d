#pragma once

#include "engine/scene/Scene.h"
#include "engine/scene/UpdateList.h"

namespace Engine {

/// Runs the hooks of components in their order, each once, and only while they are due.
class Lifecycle {
public:
    /// Applies the active flags of a tree: creates and enables newly active components and disables inactive ones.
    static void Refresh(SceneObject& root);
    /// The same for one component that was added or whose own flag changed.
    static void Refresh(Component& component);
    /// Creates and enables all components of a newly loaded scene.
    static void Activate(Scene& scene);

    // Scene-wide searches find a component between AddLiving and RemoveLiving.
    static void AddLiving(Component& component);
    static void RemoveLiving(Component& component);

    static void Destroy(SceneObject& object);
    static void Destroy(Component& component);
    /// Destroys a tree without running hooks.
    static void BuryTree(SceneObject& object);
    static void MarkForDestruction(Object& object);
    static void DestroyLater(SceneObject& object, double seconds);

    // Steps of the frame.
    static void RunStarts();
    static void RunUpdates();
    static void RunLateUpdates();
    static void RunViewUpdates();
    /// Destroys the marked objects, including any that their hooks mark in turn.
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
