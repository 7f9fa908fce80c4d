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
/// Create comes once, when the object is first active; enable and disable whenever the component goes on and off; start
/// once, before its first update; destroy once. Any hook may find its neighbours half gone.
class Component : public Object {
public:
    static void Describe(TypeBuilder<Component>& type);

    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    /// After animation: the camera comes last.
    virtual void OnLateUpdate() {}
    /// The camera stands still now: for what must be where the picture will show it.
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
    /// Its object is active in the scene and the component itself enabled.
    bool IsActiveAndEnabled() const;
    /// Grows whenever a component goes on: one that shows a larger number than before was off meanwhile.
    uint64_t EnableNumber() const { return enableNumber; }

    /// Another component of the same object, of this class, an heir or an interface.
    template<class T>
    Ref<T> Find() const;

    /// Runs a routine that ends with this component going off. On one that is off already nothing runs, and the
    /// handle is empty.
    template<class T>
    RoutineRef<T> Start(Routine<T> routine);
    /// At most one routine in a slot: stops the one that is there first.
    void Restart(RoutineRef<>& slot, Routine<> routine);
    /// Stops all routines that run on this component.
    void StopAll();

    /// It works on until the end of the frame.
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
    Pin objectPin;              // code of a dead component may still ask for its object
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
