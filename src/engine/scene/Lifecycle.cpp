/*
 * Switches components on and off, starts and updates them, and destroys them. A change to a tree
 * first sets the activeInScene flags and collects the affected components, then calls their hooks,
 * so that hooks see the new flags throughout the tree. A Walk covers the tree meanwhile and defers
 * immediate destruction in it until no walk covers the target. Delayed destruction is queued for
 * DestroyMarked. The queues, update lists and numbering are shared through one State.
 */
#include "engine/scene/Lifecycle.h"

#include <algorithm>
#include <deque>
#include <queue>

#include "engine/log/Log.h"
#include "engine/objects/ReusedList.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

struct PendingStart {
    int order;
    uint64_t number;
    Ref<Component> component;

    bool operator<(const PendingStart& other) const {  // the queue gives the largest first
        // Order 0 compares as larger than order 5 and so starts first. Equal orders start by lower
        // number, that is, by earlier first activation.
        return order != other.order ? order > other.order : number > other.number;
    }
};

struct TimedDestruction {
    Ref<SceneObject> object;
    double time;
};

struct State {
    UpdateList updates, lateUpdates, viewUpdates;
    std::priority_queue<PendingStart> starts;
    std::vector<Ref<Object>> marked;
    std::vector<TimedDestruction> timed;
    // Roots of the trees whose hooks are running; nested walks add more.
    std::vector<const SceneObject*> walks;
    // Holds what was to be destroyed at once but lay in a walked tree.
    std::vector<Ref<Object>> afterWalks;
    uint64_t number = 0;
};

State& The() {
    // Is not deleted, so it stays valid while static objects are destroyed at exit.
    static auto* state = new State;
    return *state;
}

void CollectComponents(const SceneObject& object, std::vector<Component*>& all) {
    all.insert(all.end(), object.Components().begin(), object.Components().end());
    for (const SceneObject* child : object.Children()) CollectComponents(*child, all);
}

}  // namespace

// Defers immediate destruction within a tree while that tree's hooks are running.
class Lifecycle::Walk {
public:
    explicit Walk(const SceneObject& root) { The().walks.push_back(&root); }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;
    ~Walk() {
        std::vector<Ref<Object>>& waiting = The().afterWalks;
        The().walks.pop_back();
        // Dead entries count as free too, so that they leave the list.
        const auto isFree = [](const Ref<Object>& object) { return !object || !IsBeingSwitched(*object); };
        for (auto next = std::ranges::find_if(waiting, isFree); next != waiting.end();
             next = std::ranges::find_if(waiting, isFree)) {
            const Ref<Object> object = *next;
            // Removed before the call, because DestroyNow opens walks of its own that search and
            // change this list when they end. For the same reason the search starts over each
            // time.
            waiting.erase(next);
            if (object) object->DestroyNow();
        }
    }
};

// Requires a scene object or a component that has an object.
bool Lifecycle::IsBeingSwitched(Object& object) {
    const auto* component = Type::Cast<Component>(&object);
    return IsBeingSwitched(component != nullptr ? *component->object : *Type::Cast<SceneObject>(&object));
}

bool Lifecycle::IsBeingSwitched(const SceneObject& object) {
    return std::ranges::any_of(The().walks, [&](const SceneObject* root) {
        // Ancestors of a walked root count as well, since destroying one would take the walked
        // tree along. Siblings don't.
        return root == &object || object.IsBelow(*root) || root->IsBelow(object);
    });
}

void Lifecycle::SetActiveFlags(SceneObject& object, bool parentIsActive, std::vector<Component*>& changed) {
    const bool isActive = parentIsActive && object.active && !object.dying;
    // A child's flag depends on this one and its own state, so if this one is unchanged, the
    // descent can end here.
    if (object.activeInScene == isActive) return;
    object.activeInScene = isActive;
    changed.insert(changed.end(), object.components.begin(), object.components.end());
    for (SceneObject* child : object.children) SetActiveFlags(*child, isActive, changed);
}

void Lifecycle::Refresh(SceneObject& root) {
    // An object without a parent counts as having an active one if it is in a scene.
    const bool parentIsActive = root.parent != nullptr ? root.parent->activeInScene : root.scene != nullptr;
    ReusedList<Component*> changed;
    SetActiveFlags(root, parentIsActive, changed);
    if (changed.empty()) return;
    const Walk walk(root);
    if (root.activeInScene) {
        SwitchOnInOrder(changed);
    } else {
        for (Component* component : changed) SwitchOff(*component);
    }
}

// Flags the trees of all roots before the first hook runs, and keeps every walk open until the
// last hook has returned.
void Lifecycle::Activate(Scene& scene) {
    ReusedList<Component*> components;
    // A Walk can't be copied or moved; a deque builds its elements in place and leaves them there.
    std::deque<Walk> walks;
    for (SceneObject* root : scene.roots) {
        SetActiveFlags(*root, true, components);
        walks.emplace_back(*root);
    }
    SwitchOnInOrder(components);
}

void Lifecycle::SwitchOnInOrder(std::vector<Component*>& components) {
    const auto order = [](const Component* component) { return component->GetType().Order(); };
    // The sort is stable, so components of equal order stay in tree order, parents before
    // children.
    if (!std::ranges::is_sorted(components, {}, order)) std::ranges::stable_sort(components, {}, order);  // allocates
    for (Component* component : components) SwitchOn(*component);
}

void Lifecycle::Refresh(Component& component) {
    const Walk walk(*component.object);
    // SwitchOff does nothing to a component that should be on, and SwitchOn enables none that
    // should be off, so calling both settles either case.
    SwitchOff(component);
    SwitchOn(component);
}

void Lifecycle::AddLiving(Component& component) {
    component.livingIndex = static_cast<int>(component.GetType().Living().size());
    component.GetType().AddLiving(&component);
}

void Lifecycle::SwitchOn(Component& component) {
    const auto isDue = [&] { return !component.IsDead() && !component.dying && component.object->activeInScene; };
    if (!isDue()) return;
    // Read before OnCreate, so a component that marks itself there is still enabled and works
    // until the end of the frame.
    const bool isMarked = component.marked || component.object->IsMarkedForDestruction();
    State& state = The();
    if (!component.created) {
        // Without `created`, OnDestroy is skipped later too, so such a component sees no hooks at
        // all.
        if (isMarked) return;
        component.created = true;
        component.startNumber = ++state.number;
        Guard(&component, [&] { component.OnCreate(); });
        if (!component.IsActiveAndEnabled()) component.StopAll();
    }
    // OnCreate may have deactivated the component or already switched it on through a nested call.
    // An enableNumber of 0 means that it was never on; if it is also marked, it stays off.
    if (!isDue() || component.isOn || !component.enabled || (isMarked && component.enableNumber == 0)) return;
    component.isOn = true;
    component.enableNumber = ++state.number;
    const unsigned hooks = component.GetType().Hooks();
    if (hooks & Component::Update) state.updates.Add(component);
    if (hooks & Component::LateUpdate) state.lateUpdates.Add(component);
    if (hooks & Component::ViewUpdate) state.viewUpdates.Add(component);
    // Switching off and on again before RunStarts must not queue a second start.
    if (!component.started && !component.waitsForStart) {
        component.waitsForStart = true;
        state.starts.push({component.GetType().Order(), component.startNumber, &component});
    }
    // Comes last, so that a hook which disables the component again finds `isOn` set and the lists
    // filled.
    Guard(&component, [&] { component.OnEnable(); });
}

void Lifecycle::SwitchOff(Component& component) {
    if (component.IsActiveAndEnabled()) return;
    if (component.isOn) {
        component.isOn = false;
        const unsigned hooks = component.GetType().Hooks();
        if (hooks & Component::Update) The().updates.NoteOff();
        if (hooks & Component::LateUpdate) The().lateUpdates.NoteOff();
        if (hooks & Component::ViewUpdate) The().viewUpdates.NoteOff();
        Guard(&component, [&] { component.OnDisable(); });
    }
    // Tested again because OnDisable may have switched the component back on, and its new routines
    // must go on.
    if (!component.IsActiveAndEnabled()) component.StopAll();
}

void Lifecycle::RemoveLiving(Component& component) {
    if (component.livingIndex < 0) return;
    std::vector<Component*>& living = component.GetType().living;
    // Fills the gap with the last entry: removing index 1 of 4 moves entry 3 to 1. If the
    // component is itself the last, the final -1 overrides this index.
    living.back()->livingIndex = component.livingIndex;
    living[static_cast<size_t>(component.livingIndex)] = living.back();
    living.pop_back();
    component.livingIndex = -1;
}

void Lifecycle::BuryComponent(Component& component) {
    if (component.IsDead()) return;
    RemoveLiving(component);
    // Calls the base version, because Component's own would lead back to Destroy.
    component.Object::DestroyNow();
}

void Lifecycle::BuryTree(SceneObject& object) {
    // Components that Destroy has buried are skipped. One added by an OnDestroy hook after the
    // collection is buried here without hooks.
    for (Component* component : object.components) BuryComponent(*component);
    for (SceneObject* child : object.children) {
        child->parent = nullptr;
        BuryTree(*child);
    }
    object.components.clear();
    object.children.clear();
    object.scene = nullptr;
    object.activeInScene = false;
    object.Object::DestroyNow();
}

void Lifecycle::Destroy(SceneObject& object) {
    if (object.IsDead()) return;
    object.marked = true;
    if (IsBeingSwitched(object)) {
        The().afterWalks.emplace_back(&object);
        return;
    }
    SceneObject* parent = nullptr;
    {
        const Walk walk(object);
        // Keeps the tree from becoming active again, whatever its hooks do.
        object.dying = true;
        ReusedList<Component*> components;
        SetActiveFlags(object, false, components);
        for (Component* component : components) SwitchOff(*component);
        components.clear();
        // Collect again, because objects that a hook has moved out of the tree survive.
        CollectComponents(object, components);
        for (Component* component : components) {
            // An earlier OnDestroy may have moved this component's object out of the tree.
            if (component->IsDead() || (component->object != &object && !component->object->IsBelow(object))) continue;
            if (component->created) Guard(component, [&] { component->OnDestroy(); });
            BuryComponent(*component);
        }
        // Read after the hooks, which may have given the object another parent.
        parent = object.parent;
        object.Detach();
        BuryTree(object);
    }
    // The end of the walk may have destroyed the parent, if that was waiting.
    if (parent != nullptr && !parent->IsDead()) parent->NoticeChildrenChanged();
}

void Lifecycle::Destroy(Component& component) {
    if (component.IsDead()) return;
    // Set even if destruction is deferred, so that RunStarts skips the component.
    component.marked = true;
    if (component.object == nullptr) return component.Object::DestroyNow();
    if (IsBeingSwitched(*component.object)) {
        The().afterWalks.emplace_back(&component);
        return;
    }
    const Walk walk(*component.object);
    component.dying = true;
    // SwitchOff acts only on a component that is not both active and enabled.
    component.enabled = false;
    SwitchOff(component);
    if (component.created) Guard(&component, [&] { component.OnDestroy(); });
    std::erase(component.object->components, &component);
    BuryComponent(component);
}

void Lifecycle::MarkForDestruction(Object& object) { The().marked.emplace_back(&object); }

void Lifecycle::DestroyLater(SceneObject& object, double seconds) {
    The().timed.push_back({&object, Time::Now() + seconds});
}

void Lifecycle::RunStarts() {
    State& state = The();
    // Runs until the queue is empty, so components that an OnStart hook enables start in the same
    // call.
    while (!state.starts.empty()) {
        const Ref<Component> component = state.starts.top().component;
        state.starts.pop();
        if (!component) continue;
        // Cleared even if the start is skipped below, so that the next SwitchOn can queue it
        // again.
        component->waitsForStart = false;
        // A disabled component starts once it is enabled again.
        if (!component->isOn || component->marked || component->object->IsMarkedForDestruction()) continue;
        component->started = true;
        Guard(component.Get(), [&] { component->OnStart(); });
    }
}

void Lifecycle::RunUpdates() {
    RunStarts();
    The().updates.Run(&Component::OnUpdate);
}

void Lifecycle::RunLateUpdates() {
    // Starts what was enabled since the updates, so that OnStart precedes its first late update.
    RunStarts();
    The().lateUpdates.Run(&Component::OnLateUpdate);
}

void Lifecycle::RunViewUpdates() {
    RunStarts();
    The().viewUpdates.Run(&Component::OnViewUpdate);
}

void Lifecycle::DestroyMarked() {
    State& state = The();
    std::erase_if(state.timed, [](const TimedDestruction& timed) {
        const bool isDue = timed.time <= Time::Now();
        if (isDue && timed.object) timed.object->Destroy();
        return isDue || !timed.object;
    });
    // Hooks may mark more objects and grow the list; going by index, with a copy of each entry,
    // reaches those in the same call.
    for (size_t i = 0; i < state.marked.size(); ++i) {
        const Ref<Object> next = state.marked[i];
        if (next) next->DestroyNow();
    }
    state.marked.clear();
}

void Lifecycle::TidyLists() {
    State& state = The();
    state.updates.Tidy();
    state.lateUpdates.Tidy();
    state.viewUpdates.Tidy();
}

// Drops all lists and queued work without calling hooks, and restarts the numbering.
void Lifecycle::Reset() { The() = {}; }

}  // namespace Engine
