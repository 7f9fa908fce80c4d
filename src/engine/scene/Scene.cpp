#include "engine/scene/Scene.h"

#include <algorithm>

namespace Engine {

namespace {

struct State {
    std::vector<Scene*> scenes;
    Ref<Scene> active;
    Owned<Scene> lasting;
};

State& The() {
    static auto* state = new State;
    return *state;
}

// The places of an object and its parents among their siblings, from the scene down.
std::vector<int> TreePath(const SceneObject& object) {
    std::vector<int> path;
    for (const SceneObject* step = &object; step != nullptr; step = step->Parent())
        path.push_back(step->SiblingIndex());
    const auto& scenes = The().scenes;
    path.push_back(static_cast<int>(std::ranges::find(scenes, object.GetScene().Get()) - scenes.begin()));
    std::ranges::reverse(path);
    return path;
}

}  // namespace

constinit StaticEvent<Scene&> Scenes::OnLoaded;
constinit StaticEvent<Scene&> Scenes::OnUnloaded;
constinit StaticEvent<Ref<Scene>, Ref<Scene>> Scenes::OnActiveChanged;

Scene& Scenes::Create(std::string name) {
    auto* scene = new Scene;
    scene->SetName(std::move(name));
    The().scenes.push_back(scene);
    if (!The().active) SetActive(*scene);
    return *scene;
}

void Scenes::Unload(Scene& scene) {
    if (!scene.loaded) return;
    scene.loaded = false;
    for (SceneObject* root : scene.roots) root->Destroy();
}

void Scenes::RemoveUnloaded() {
    std::vector<Scene*>& scenes = The().scenes;
    for (size_t i = 0; i < scenes.size();) {
        Scene* scene = scenes[i];
        if (scene->loaded) {
            ++i;
            continue;
        }
        while (!scene->roots.empty()) scene->roots.back()->DestroyNow();
        scenes.erase(scenes.begin() + static_cast<std::ptrdiff_t>(i));
        const bool wasActive = The().active == scene;
        OnUnloaded.Raise(*scene);
        scene->Object::DestroyNow();
        if (wasActive && !scenes.empty()) SetActive(*scenes.front());
    }
}

std::span<Scene* const> Scenes::All() { return The().scenes; }

Ref<Scene> Scenes::Find(std::string_view name) {
    for (Scene* scene : The().scenes) {
        if (scene->Name() == name) return scene;
    }
    return nullptr;
}

// A game without a scene may make objects too, as tests do.
Ref<Scene> Scenes::Active() { return The().active ? The().active : Ref<Scene>(&Lasting()); }

void Scenes::SetActive(Scene& scene) {
    const Ref<Scene> old = std::exchange(The().active, &scene);
    if (old != &scene) OnActiveChanged.Raise(old, &scene);
}

Scene& Scenes::Lasting() {
    Owned<Scene>& lasting = The().lasting;
    if (!lasting) {
        lasting = Owned<Scene>(new Scene);
        lasting->SetName("lasting");
    }
    return *lasting;
}

Ref<SceneObject> Scenes::FindObject(std::string_view path) {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    const auto search = [](const Scene& scene, std::string_view below) -> Ref<SceneObject> {
        const size_t end = below.find('/');
        for (SceneObject* root : scene.Roots()) {
            if (root->Name() != below.substr(0, end)) continue;
            if (end == std::string_view::npos) return root;
            if (const Ref<SceneObject> found = root->Descendant(below.substr(end + 1))) return found;
        }
        return nullptr;
    };
    if (const Ref<Scene> scene = Find(first); scene && slash != std::string_view::npos) {
        if (const Ref<SceneObject> found = search(*scene, path.substr(slash + 1))) return found;
    }
    for (const Scene* scene : The().scenes) {
        if (const Ref<SceneObject> found = search(*scene, path)) return found;
    }
    return search(Lasting(), path);
}

void Scenes::SortByTree(std::vector<Component*>& components) {
    std::vector<std::pair<std::vector<int>, Component*>> placed;
    for (Component* component : components) placed.emplace_back(TreePath(component->GetObject()), component);
    std::ranges::stable_sort(placed, {}, [](const auto& entry) -> const std::vector<int>& { return entry.first; });
    std::ranges::transform(placed, components.begin(), [](const auto& entry) { return entry.second; });
}

void Scenes::Reset() {
    for (Scene* scene : The().scenes) scene->loaded = false;
    RemoveUnloaded();
    if (The().lasting) {
        while (!The().lasting->roots.empty()) The().lasting->roots.back()->DestroyNow();
    }
    The() = {};
}

}  // namespace Engine
