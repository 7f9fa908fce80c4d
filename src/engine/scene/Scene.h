#pragma once

#include "engine/assets/ContentHold.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class SceneLoad;

/// A set of root objects that is loaded and unloaded as a whole.
class Scene final : public Object {
public:
    bool IsLoaded() const { return state == State::Loaded; }
    bool IsLoading() const { return state == State::Loading; }
    /// The id of its file in content; empty for one made in code.
    const std::string& Path() const { return path; }
    std::span<SceneObject* const> Roots() const { return roots; }

private:
    friend class Lifecycle;
    friend class SceneObject;
    friend class SceneLoad;
    friend class Scenes;

    enum class State { Loading, Loaded, Unloading };

    std::vector<SceneObject*> roots;
    std::string path;
    State state = State::Loaded;
    ContentHold content;
};

/// All loaded scenes.
class Scenes {
public:
    static StaticEvent<Scene&> OnLoaded;
    static StaticEvent<Scene&> OnUnloaded;
    /// Raised with the previous scene, which may already be destroyed, and the new one.
    static StaticEvent<Ref<Scene>, Ref<Scene>> OnActiveChanged;

    /// Creates an additional empty scene. The first scene becomes the active one.
    static Scene& Create(std::string name);
    /// Loads a scene by name ("town" is scenes/town.json) or path. On return its objects are created and enabled but
    /// not started. Logs and returns none if the scene doesn't exist.
    static Ref<Scene> Load(std::string_view name);
    enum class Others { Stay, Go };
    /// Loads a scene over several frames. With Others::Go, the other scenes are unloaded just before its create hooks
    /// run.
    static Shared<SceneLoad> LoadInBackground(std::string_view name, Others others = Others::Stay);
    /// Unloads the scene at the end of the frame. Routines can await the result.
    static Shared<Pending> Unload(Scene& scene);
    /// Returns the game time since the last scene was loaded.
    static double SecondsSinceLoad();

    /// Returns the scenes in order of loading.
    static std::span<Scene* const> All();
    static Ref<Scene> Find(std::string_view name);
    /// Returns the scene that receives new objects without a parent.
    static Ref<Scene> Active();
    static void SetActive(Scene& scene);
    /// Returns the scene that is never unloaded, which holds objects that survive scene loads.
    static Scene& Lasting();

    /// Returns the first component that is a T in any scene, in tree order.
    template<class T>
    static Ref<T> FindFirst(Search search = Search::Active) {
        const std::vector<Ref<T>> all = FindAll<T>(search);
        return all.empty() ? Ref<T>() : all.front();
    }
    template<class T>
    static std::vector<Ref<T>> FindAll(Search search = Search::Active);
    /// Finds an object by "scene/ancestor/name", or by "ancestor/name" in any scene. Inactive objects are included.
    static Ref<SceneObject> FindObject(std::string_view path);

private:
    friend class FrameLoop;
    friend class SceneLoad;

    static void Enter(Scene& scene, const SceneObject& content);
    static void Leave(Scene& scene);
    static void RemoveUnloaded();
    static void SortByTree(std::vector<Component*>& components);
    static void Reset();
};

template<class T>
std::vector<Ref<T>> Scenes::FindAll(Search search) {
    std::vector<Component*> found;
    for (const Type* type : Type::WithComponents()) {
        const std::vector<Component*>& living = type->Living();
        if (living.empty() || Type::Cast<T>(living.front()) == nullptr) continue;
        for (Component* component : living) {
            if (search == Search::All || component->GetObject().IsActiveInScene()) found.push_back(component);
        }
    }
    if (found.size() > 1) SortByTree(found);
    std::vector<Ref<T>> all;
    for (Component* component : found) all.emplace_back(Type::Cast<T>(component));
    return all;
}

}  // namespace Engine
