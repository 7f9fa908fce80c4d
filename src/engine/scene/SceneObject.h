#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/objects/Owned.h"
#include "engine/scene/Component.h"

namespace Engine {

class Copier;

/// Whether a search skips inactive objects.
enum class Search { Active, All };

/// A node of the scene tree, with a transform, a parent, children and components.
class SceneObject final : public Object {
public:
    static constexpr int DefaultLayer = 0;

    /// An empty, active object: in the active scene, or below a parent.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    /// An object that is part of no scene: hooks never run in it. Templates are made of these.
    static Owned<SceneObject> CreateTemplate(std::string name);
    /// Copies this object and its descendants into the active scene or under `newParent`. References within the tree
    /// are redirected to the copies (see Copier). The copy is inactive, so the caller can set it up first.
    SceneObject& Copy(SceneObject* newParent = nullptr) const;
    /// Like Copy, but the copy is active if this object's own flag is set.
    SceneObject& Spawn(SceneObject* newParent = nullptr) const;

    static void Describe(TypeBuilder<SceneObject>& type);

    // Lifetime --------------------------------------------------------------------------------------------------------

    bool IsActive() const { return active; }
    /// Returns whether the object is in a scene and it and all its ancestors are active.
    bool IsActiveInScene() const { return activeInScene; }
    void SetActive(bool newActive);
    /// Destroys the object at the end of the frame, or after `seconds` of game time. It keeps working until then.
    void Destroy();
    void Destroy(double seconds);
    /// Destroys the object immediately. If its tree is being activated or deactivated, that finishes first.
    void DestroyNow() override;
    bool IsMarkedForDestruction() const;

    // Components -----------------------------------------------------------------------------------------------------

    template<class T>
    T& Add() {
        return static_cast<T&>(Add(Type::Of<T>()));
    }
    Component& Add(const Type& type);
    template<class T>
    T& FindOrAdd() {
        const Ref<T> found = Find<T>();
        return found ? *found : Add<T>();
    }
    std::span<Component* const> Components() const { return components; }

    /// Returns the first component on this object that is a T, which may be a base class or an interface.
    template<class T>
    Ref<T> Find() const;
    template<class T>
    std::vector<Ref<T>> FindAll() const;
    /// Searches this object and then its descendants, depth first.
    template<class T>
    Ref<T> FindBelow(Search search = Search::Active) const;
    template<class T>
    std::vector<Ref<T>> FindAllBelow(Search search = Search::Active) const;
    /// Searches this object and then its ancestors.
    template<class T>
    Ref<T> FindAbove(Search search = Search::Active) const;

    // The tree -------------------------------------------------------------------------------------------------------

    /// Returns null for a template.
    Ref<Scene> GetScene() const;
    SceneObject* Parent() const { return parent; }
    enum class Keep { WorldPlace, LocalPlace };
    /// Makes the object the last child of `newParent`, or a root of its scene if that is null.
    void SetParent(SceneObject* newParent, Keep keep = Keep::WorldPlace);
    bool IsBelow(const SceneObject& other) const;
    /// Returns whether this object precedes `other` in a pre-order traversal of all scenes.
    bool IsBefore(const SceneObject& other) const;
    std::span<SceneObject* const> Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    Ref<SceneObject> Child(std::string_view childName) const;
    /// By a path of names below this object: "window/buttons/ok".
    Ref<SceneObject> Descendant(std::string_view path) const;
    /// Keeps the object alive when its scene is unloaded.
    void SurviveSceneLoads();

    int Layer() const { return layer; }
    void SetLayer(int newLayer);
    void SetLayerOfAll(int newLayer);
    const std::string& Tag() const { return tag; }
    void SetTag(std::string newTag) { tag = std::move(newTag); }

    // Transform -------------------------------------------------------------------------------------------------------

    Vec3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vec3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vec3 scale);

    Vec3 Position() const;
    Quaternion Rotation() const;
    /// Returns the world scale. It is exact unless an ancestor is both rotated and scaled non-uniformly.
    Vec3 Scale() const;
    void SetPosition(Vec3 position);
    void SetRotation(Quaternion rotation);
    void Turn(Vec3 degrees) { SetLocalRotation(localRotation * Quaternion::Euler(degrees)); }
    void LookAt(Vec3 point, Vec3 up = Engine::Up) { SetRotation(Quaternion::Look(point - Position(), up)); }

    const Matrix4& ToWorld() const;
    Matrix4 ToLocal() const { return ToWorld().Inverse(); }
    Vec3 RightAxis() const { return Rotation() * Engine::Right; }
    Vec3 UpAxis() const { return Rotation() * Engine::Up; }
    Vec3 ForwardAxis() const { return Rotation() * Engine::Forward; }
    /// Returns a counter that increases whenever the world transform changes.
    unsigned PlaceVersion() const { return placeVersion; }
    /// Returns a counter that increases whenever the local position is set, even to the same value.
    unsigned LocalPositionVersion() const { return localPositionVersion; }
    /// Returns a counter that increases when any object moves or changes its layer or place in the tree, for caches.
    static uint64_t ChangesOfAll() { return changesOfAll; }

private:
    friend class Component;
    friend class Lifecycle;
    friend class Scene;
    friend class Scenes;

    SceneObject();
    struct CopiedComponent {
        const Component* original;
        Component* copy;
    };
    SceneObject& CopyTree(Copier& copier, std::vector<CopiedComponent>& copied) const;
    template<class T, class F>
    static bool Visit(const SceneObject& from, Search search, F&& visit);
    void Attach(SceneObject* newParent, Scene* newScene);
    void Detach();
    void SetSceneOfAll(Scene* newScene);
    void MarkMoved();
    void NoticeParentChanged();
    void NoticeChildrenChanged();

    static inline uint64_t changesOfAll = 0;

    SceneObject* parent = nullptr;
    Scene* scene = nullptr;
    mutable int siblingIndex = 0;  // cached from the last query
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    std::string tag;
    int layer = DefaultLayer;
    bool active = true;
    bool activeInScene = false;
    bool marked = false, dying = false;

    Vec3 localPosition;
    Quaternion localRotation;
    Vec3 localScale{1, 1, 1};
    mutable Matrix4 world;
    mutable bool worldIsOld = true;
    unsigned placeVersion = 0, localPositionVersion = 0;
};

template<class T>
Ref<T> SceneObject::Find() const {
    for (Component* component : components) {
        if (T* found = Type::Cast<T>(component)) return found;
    }
    return nullptr;
}

template<class T>
std::vector<Ref<T>> SceneObject::FindAll() const {
    std::vector<Ref<T>> found;
    for (Component* component : components) {
        if (T* cast = Type::Cast<T>(component)) found.emplace_back(cast);
    }
    return found;
}

// Depth first; stops when the visitor answers true.
template<class T, class F>
bool SceneObject::Visit(const SceneObject& from, Search search, F&& visit) {
    if (search == Search::Active && !from.activeInScene) return false;
    for (Component* component : from.components) {
        if (T* found = Type::Cast<T>(component); found != nullptr && visit(found)) return true;
    }
    for (const SceneObject* child : from.children) {
        if (Visit<T>(*child, search, visit)) return true;
    }
    return false;
}

template<class T>
Ref<T> SceneObject::FindBelow(Search search) const {
    Ref<T> first;
    Visit<T>(*this, search, [&](T* found) {
        first = found;
        return true;
    });
    return first;
}

template<class T>
std::vector<Ref<T>> SceneObject::FindAllBelow(Search search) const {
    std::vector<Ref<T>> all;
    Visit<T>(*this, search, [&](T* found) {
        all.emplace_back(found);
        return false;
    });
    return all;
}

template<class T>
Ref<T> SceneObject::FindAbove(Search search) const {
    for (const SceneObject* object = this; object != nullptr; object = object->parent) {
        if (search == Search::Active && !object->activeInScene) continue;
        if (const Ref<T> found = object->Find<T>()) return found;
    }
    return nullptr;
}

template<class T>
Ref<T> Component::Find() const {
    return object->Find<T>();
}

}  // namespace Engine
