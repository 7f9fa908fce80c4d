#pragma once

#include "engine/events/Action.h"
#include "engine/math/Math.h"
#include "engine/objects/Object.h"
#include "engine/routines/Routine.h"
#include "engine/types/Type.h"

namespace Engine {

class Scene;
class SceneObject;

/// Behaviour of a scene object. The engine calls the hooks that a class overrides; the others cost nothing.
///
/// OnCreate runs once, when the object first becomes active; OnEnable and OnDisable on every change; OnStart once,
/// before the first update; OnDestroy once. In any hook, other objects may already be partly destroyed.
class Component : public Object {
public:
    static void Describe(TypeBuilder<Component>& type);

    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    /// Called after animation. The camera's late update runs last.
    virtual void OnLateUpdate() {}
    /// Called after the camera has moved, for anything that depends on its final position.
    virtual void OnViewUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnParentChanged() {}
    virtual void OnChildrenChanged() {}

    SceneObject& GetObject() const { return *object; }
    const std::string& Name() const override;
    void SetName(std::string newName) override;

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool newEnabled);
    /// Returns whether the component is enabled and its object is active in the scene.
    bool IsActiveAndEnabled() const;
    /// Returns a number that increases each time the component is enabled. Compare it to detect a disable in between.
    uint64_t EnableNumber() const { return enableNumber; }

    /// Returns the first component on the same object that is a T, which may be a base class or an interface.
    template<class T>
    Ref<T> Find() const;

    /// Starts a routine that stops when this component is disabled. If it is disabled already, nothing runs and the
    /// handle is empty.
    template<class T>
    RoutineRef<T> Start(Routine<T> routine);
    /// Stops the routine in `slot`, then starts `routine` and stores its handle there.
    void Restart(RoutineRef<>& slot, Routine<> routine);
    /// Stops all routines that run on this component.
    void StopAll();

    /// Destroys the component at the end of the frame. It keeps working until then.
    void Destroy();
    void DestroyNow() override;

    enum Hook : unsigned {
        Update = 1,
        LateUpdate = 2,
        ViewUpdate = 4,
        ParentChanged = 8,
        ChildrenChanged = 16,
    };
    template<class T>
    static constexpr unsigned OverriddenHooks() {
        return (IsOwn(&T::OnUpdate) ? Update : 0u) | (IsOwn(&T::OnLateUpdate) ? LateUpdate : 0u) |
               (IsOwn(&T::OnViewUpdate) ? ViewUpdate : 0u) | (IsOwn(&T::OnParentChanged) ? ParentChanged : 0u) |
               (IsOwn(&T::OnChildrenChanged) ? ChildrenChanged : 0u);
    }

private:
    friend class Lifecycle;
    friend class SceneObject;
    friend class UpdateList;

    // The type of &T::OnUpdate names the class that defines it last.
    template<class Definer>
    static constexpr bool IsOwn(void (Definer::*)()) {
        return !std::is_same_v<Definer, Component>;
    }
    void Begin(Shared<RoutineState> routine);

    SceneObject* object = nullptr;
    Pin objectPin;              // a dead component may still access its object
    uint64_t startNumber = 0;   // order of first activation
    uint64_t enableNumber = 0;  // order of the last enabling
    int livingIndex = -1;
    bool enabled = true;
    bool marked = false;  // to be destroyed at the end of the frame
    bool dying = false;
    bool created = false;
    bool isOn = false;
    bool started = false;
    bool waitsForStart = false;
    bool hasRoutines = false;
};

template<class T>
RoutineRef<T> Component::Start(Routine<T> routine) {
    if (!IsActiveAndEnabled()) return {};
    const auto state = MakeShared<RoutineStateOf<T>>(std::move(routine));
    Begin(state);
    return RoutineRef<T>(state);
}

}  // namespace Engine
