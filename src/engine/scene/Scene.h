#pragma once

#include "engine/assets/ContentHold.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class SceneLoad;

/// A place of the game with its root objects, loaded and unloaded as a whole.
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
    /// The old one, which may be gone already, and the new one.
    static StaticEvent<Ref<Scene>, Ref<Scene>> OnActiveChanged;

    /// An empty scene, beside the others. The first one becomes the active one.
    static Scene& Create(std::string name);
    /// Reads scenes/town.json for "town", or whatever path is given. When it returns, all objects are created and
    /// enabled, and none has started. None, and a line in the log, when there is no such scene.
    static Ref<Scene> Load(std::string_view name);
    enum class Others { Stay, Go };
    /// The same bit by bit, while the game goes on. The others go when it is ready, before anything in it is created.
    static Shared<SceneLoad> LoadInBackground(std::string_view name, Others others = Others::Stay);
    /// Its objects work on until the end of the frame; then they and the scene are gone. Routines can wait for that.
    static Shared<Pending> Unload(Scene& scene);
    /// Game time since a scene came last.
    static double SecondsSinceLoad();

    /// In order of loading.
    static std::span<Scene* const> All();
    static Ref<Scene> Find(std::string_view name);
    /// Where new objects without a parent go.
    static Ref<Scene> Active();
    static void SetActive(Scene& scene);
    /// The one that is never unloaded, for what survives scene loads.
    static Scene& Lasting();

    /// The first component of a class, an heir or an interface in all scenes, in the order of the tree.
    template<class T>
    static Ref<T> FindFirst(Search search = Search::Active) {
        const std::vector<Ref<T>> all = FindAll<T>(search);
        return all.empty() ? Ref<T>() : all.front();
    }
    template<class T>
    static std::vector<Ref<T>> FindAll(Search search = Search::Active);
    /// By "scene/ancestor/name", or "ancestor/name" in any scene; closed windows included.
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
