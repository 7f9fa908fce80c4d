/*
 * Keeps the object tree consistent: parents, ordered child lists, the scene's roots and each
 * object's scene. Moves go through Detach and then Attach, which also carries a change of scene
 * down the tree. Create and SetParent follow this with Lifecycle::Refresh, which applies the
 * active flags, and then tell the affected components through their hooks. An object without
 * parent and scene is the root of a template, and its components stay out of scene-wide searches.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"

namespace Engine {

void SceneObject::Describe(TypeBuilder<SceneObject>& type) {
    type.Operation("SetActive", &SceneObject::SetActive)
        .Operation("Destroy", static_cast<void (SceneObject::*)()>(&SceneObject::Destroy))
        .Property("Name", &SceneObject::Name)
        .Property("Active", &SceneObject::IsActive)
        .Property("Parent", &SceneObject::Parent);
}

// Describes the class here, so that its operations are known without registration.
SceneObject::SceneObject() { Type::Of<SceneObject>(); }

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    auto* object = new SceneObject;
    object->SetName(std::move(name));
    object->Attach(parent, parent != nullptr ? parent->scene : Scenes::Active().Get());
    // Attach buries the object if the parent is already dead. The caller still gets a reference,
    // but to a dead object, and no hooks run.
    if (object->IsDead()) return *object;
    Lifecycle::Refresh(*object);
    if (parent != nullptr) parent->NoticeChildrenChanged();
    return *object;
}

Owned<SceneObject> SceneObject::CreateTemplate(std::string name) {
    // No Attach follows, so the object has no scene and its components aren't switched on here.
    Owned<SceneObject> object(new SceneObject);
    object->SetName(std::move(name));
    return object;
}

void SceneObject::SetActive(bool newActive) {
    if (active == newActive) return;
    active = newActive;
    Lifecycle::Refresh(*this);
}

void SceneObject::Destroy() {
    // The mark keeps a repeated call from handing the object over twice.
    if (marked) return;
    marked = true;
    Lifecycle::MarkForDestruction(*this);
}

void SceneObject::Destroy(double seconds) { Lifecycle::DestroyLater(*this, seconds); }

void SceneObject::DestroyNow() { Lifecycle::Destroy(*this); }

// A mark on an ancestor counts too, because destroying it takes the whole tree below along.
bool SceneObject::IsMarkedForDestruction() const {
    for (const SceneObject* object = this; object != nullptr; object = object->parent) {
        if (object->marked) return true;
    }
    return false;
}

Component& SceneObject::Add(const Type& type) {
    // Companions are added first and through this same function, so that they bring their own
    // companions and are switched on before the component that needs them.
    for (const Type* companion : type.Companions()) {
        const bool isThere = std::ranges::any_of(
            components, [&](const Component* component) { return component->GetType().Is(*companion); });
        if (!isThere) Add(*companion);
    }
    auto* component = Type::Cast<Component>(type.Make());
    if (component == nullptr) throw std::invalid_argument(type.Name() + " is no component that can be made");
    component->object = this;
    component->objectPin = Pin(this);
    components.push_back(component);
    // The object may have been dead before the call or have been destroyed by a companion's hooks.
    // The new component is then destroyed without being switched on.
    if (IsDead()) {
        component->Object::DestroyNow();
        return *component;
    }
    // In a template this is skipped. SetSceneOfAll makes up for it when the tree enters a scene.
    if (scene != nullptr) Lifecycle::AddLiving(*component);
    Lifecycle::Refresh(*component);
    return *component;
}

Ref<Scene> SceneObject::GetScene() const { return scene; }

// The tree ------------------------------------------------------------------------------------------------------------

void SceneObject::Attach(SceneObject* newParent, Scene* newScene) {
    ++changesOfAll;
    if (newParent != nullptr && newParent->IsDead()) return Lifecycle::BuryTree(*this);
    parent = newParent;
    auto& siblings = parent != nullptr ? parent->children : newScene->roots;
    siblingIndex = static_cast<int>(siblings.size());
    siblings.push_back(this);
    if (scene != newScene) SetSceneOfAll(newScene);
}

// Leaves the scene pointer as it was, because Attach compares it with the new scene to see whether
// the tree must be updated. The object is in no list until Attach follows.
void SceneObject::Detach() {
    if (parent != nullptr) {
        std::erase(parent->children, this);
    } else if (scene != nullptr) {
        std::erase(scene->roots, this);
    }
    parent = nullptr;
}

void SceneObject::SetSceneOfAll(Scene* newScene) {
    // Only a step between no scene and a scene changes whether searches find the components. A
    // move between two scenes leaves them registered.
    if ((scene == nullptr) != (newScene == nullptr)) {
        for (Component* component : components) {
            newScene != nullptr ? Lifecycle::AddLiving(*component) : Lifecycle::RemoveLiving(*component);
        }
    }
    scene = newScene;
    for (SceneObject* child : children) child->SetSceneOfAll(newScene);
}

void SceneObject::SetParent(SceneObject* newParent, Keep keep) {
    if (IsDead() || newParent == parent) return;
    // Without this check the tree would get a cycle, and the loops that climb to the root would
    // never end.
    if (newParent != nullptr && (newParent == this || newParent->IsBelow(*this))) {
        throw std::logic_error(Name() + " can't stand below itself");
    }
    if (newParent == nullptr && scene == nullptr) throw std::logic_error(Name() + " is a part of a template");
    // Unlike Attach, which buries a tree under a dead parent without hooks, this destroys the
    // object the regular way.
    if (newParent != nullptr && newParent->IsDead()) return DestroyNow();
    // Read before Detach, because these world values depend on the old parent.
    const Vec3 position = Position(), scale = Scale();
    const Quaternion rotation = Rotation();
    SceneObject* const oldParent = parent;
    // Without a new parent the object becomes a root of the scene it is already in.
    Scene* const newScene = newParent != nullptr ? newParent->scene : scene;
    Detach();
    Attach(newParent, newScene);
    MarkMoved();
    if (keep == Keep::WorldPlace) {
        const Vec3 above = newParent != nullptr ? newParent->Scale() : Vec3{1, 1, 1};
        // A world scale of 6 below a parent scale of 2 gives a local 3. Below a scale of 0 the
        // world value is used as it is, to avoid dividing by zero.
        const auto share = [](float whole, float part) { return part != 0 ? whole / part : whole; };
        SetLocalScale({share(scale.x, above.x), share(scale.y, above.y), share(scale.z, above.z)});
        SetRotation(rotation);
        SetPosition(position);
    }
    // Follows the placement, so that hooks run by the refresh see the object where it will stay.
    Lifecycle::Refresh(*this);
    NoticeParentChanged();
    if (oldParent != nullptr) oldParent->NoticeChildrenChanged();
    if (newParent != nullptr) newParent->NoticeChildrenChanged();
}

void SceneObject::NoticeParentChanged() {
    // Uses an index and reads the size anew each time, because a hook may add components, which
    // would invalidate iterators.
    for (size_t i = 0; i < components.size(); ++i) {
        Component* component = components[i];
        if (component->GetType().Hooks() & Component::ParentChanged) {
            Guard(component, [&] { component->OnParentChanged(); });
        }
    }
    for (size_t i = 0; i < children.size(); ++i) children[i]->NoticeParentChanged();
}

void SceneObject::NoticeChildrenChanged() {
    for (size_t i = 0; i < components.size(); ++i) {
        Component* component = components[i];
        if (component->GetType().Hooks() & Component::ChildrenChanged) {
            Guard(component, [&] { component->OnChildrenChanged(); });
        }
    }
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = parent; object != nullptr; object = object->parent) {
        if (object == &other) return true;
    }
    return false;
}

// Orders objects as a walk of the tree meets them: ancestors before descendants, siblings by
// index, and separate trees by root or scene. An object isn't before itself, as sorting requires.
bool SceneObject::IsBefore(const SceneObject& other) const {
    const auto depth = [](const SceneObject* object) {
        int above = 0;
        while ((object = object->parent) != nullptr) ++above;
        return above;
    };
    const SceneObject *a = this, *b = &other;
    const int difference = depth(a) - depth(b);
    // Lifts the deeper object to the depth of the other. With depths 3 and 1 the difference is 2,
    // so a climbs two steps and b none.
    for (int i = 0; i < difference; ++i) a = a->parent;
    for (int i = 0; i < -difference; ++i) b = b->parent;
    // One is the ancestor of the other, or they are the same. The one that started higher comes
    // first, and a difference of 0 gives false.
    if (a == b) return difference < 0;
    // Both climb together until they are siblings. Two roots also end the loop, since both parents
    // are null.
    while (a->parent != b->parent) {
        a = a->parent;
        b = b->parent;
    }
    if (a->scene == b->scene) return a->SiblingIndex() < b->SiblingIndex();
    const auto scenes = Scenes::All();
    // The lasting scene isn't in the list, so its search gives the end and its objects come after
    // the others.
    return std::ranges::find(scenes, a->scene) < std::ranges::find(scenes, b->scene);
}

// The search starts at the cached index, because an object rarely moves far among its siblings.
int SceneObject::SiblingIndex() const {
    if (parent == nullptr && scene == nullptr) return 0;
    const auto& siblings = parent != nullptr ? parent->children : scene->roots;
    const int count = static_cast<int>(siblings.size());
    // The list may have shrunk since the index was cached. With 5 cached and 4 siblings, the
    // search starts at 3 and then tries 2, 1 and 0.
    const int start = std::min(siblingIndex, count - 1);
    const auto isHere = [&](int index) {
        return index >= 0 && index < count && siblings[static_cast<size_t>(index)] == this;
    };
    for (int distance = 0; distance < count; ++distance) {
        if (isHere(start - distance)) return siblingIndex = start - distance;
        if (isHere(start + distance)) return siblingIndex = start + distance;
    }
    // Reached when the object is in no list, as between Detach and Attach.
    return count;
}

void SceneObject::SetSiblingIndex(int index) {
    if (parent == nullptr && scene == nullptr) return;
    ++changesOfAll;
    auto& siblings = parent != nullptr ? parent->children : scene->roots;
    std::erase(siblings, this);
    // The index counts without the object itself, so it is the final position: moving A to 2 in A,
    // B, C gives B, C, A. Values out of range go to the nearest end.
    siblings.insert(siblings.begin() + std::clamp<std::ptrdiff_t>(index, 0, std::ssize(siblings)), this);
    if (parent != nullptr) parent->NoticeChildrenChanged();
}

Ref<SceneObject> SceneObject::Child(std::string_view childName) const {
    for (SceneObject* child : children) {
        if (child->Name() == childName) return child;
    }
    return nullptr;
}

// Follows the first child of each name and doesn't go back to a later one of the same name if the
// rest of the path is absent there.
Ref<SceneObject> SceneObject::Descendant(std::string_view path) const {
    const size_t slash = path.find('/');
    const Ref<SceneObject> child = Child(path.substr(0, slash));
    return slash == std::string_view::npos || !child ? child : child->Descendant(path.substr(slash + 1));
}

void SceneObject::SurviveSceneLoads() {
    Scene& lasting = Scenes::Lasting();
    if (scene == &lasting) return;
    // Makes it a root of its present scene, which the next two steps then exchange for the lasting
    // one. For an object that is already a root this does nothing.
    SetParent(nullptr);
    // Takes it off the old scene's roots, so that unloading that scene doesn't destroy it.
    Detach();
    Attach(nullptr, &lasting);
}

void SceneObject::SetLayer(int newLayer) {
    layer = newLayer;
    ++changesOfAll;
}

// Overwrites the layers of all descendants, including those that were set separately.
void SceneObject::SetLayerOfAll(int newLayer) {
    SetLayer(newLayer);
    for (SceneObject* child : children) child->SetLayerOfAll(newLayer);
}

}  // namespace Engine
