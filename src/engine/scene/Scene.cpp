/*
 * Keeps one process-wide list of scenes and takes them from creation to removal. Unloading has two
 * steps: Leave changes the state and marks the root objects, and RemoveUnloaded later takes out
 * the scenes whose objects are gone and raises OnUnloaded. Enter does that removal first, then
 * fills the new scene from a copied template and switches it on. The lasting scene is held apart
 * from the list, so code that walks the list doesn't meet it.
 */
#include "engine/scene/Scene.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/SceneLoad.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

struct SceneList {
    std::vector<Scene*> scenes;
    Ref<Scene> active;
    Owned<Scene> lasting;
    double loadTime = 0;
};

// The list is never deleted, so it can still be used while static objects are destroyed at exit.
SceneList& TheScenes() {
    static auto* state = new SceneList;
    return *state;
}

// Is over once RemoveUnloaded has destroyed the scene, which empties the reference.
class Unloading final : public Pending {
public:
    explicit Unloading(Scene& unloaded) : scene(&unloaded) {}
    bool IsOver() const override { return !scene; }

private:
    Ref<Scene> scene;
};

}  // namespace

constinit StaticEvent<Scene&> Scenes::OnLoaded;
constinit StaticEvent<Scene&> Scenes::OnUnloaded;
constinit StaticEvent<Ref<Scene>, Ref<Scene>> Scenes::OnActiveChanged;

Scene& Scenes::Create(std::string name) {
    auto* scene = new Scene;
    scene->SetName(std::move(name));
    TheScenes().scenes.push_back(scene);
    if (!TheScenes().active) SetActive(*scene);
    return *scene;
}

Ref<Scene> Scenes::Load(std::string_view name) {
    const auto load = MakeShared<SceneLoad>(name, Others::Stay);
    load->Finish();
    return load->GetScene();
}

Shared<SceneLoad> Scenes::LoadInBackground(std::string_view name, Others others) {
    auto load = MakeShared<SceneLoad>(name, others);
    load->Begin();
    return load;
}

double Scenes::SecondsSinceLoad() { return Time::Now() - TheScenes().loadTime; }

// The old scenes' destroy hooks run before the new scene's create hooks.
void Scenes::Enter(Scene& scene, const SceneObject& content) {
    RemoveUnloaded();
    scene.state = Scene::State::Loaded;
    TheScenes().scenes.push_back(&scene);
    TheScenes().loadTime = Time::Now();
    // Without an active scene, the new one takes over before its create hooks run, so that
    // parentless objects they create land in it.
    if (!TheScenes().active) SetActive(scene);

    // The template's root stands for the scene itself, so its children become the scene's roots
    // and the copied root is destroyed.
    SceneObject& copy = content.Copy();
    // Walks a copy of the list, because Detach erases from the original.
    for (SceneObject* root : std::vector(copy.children)) {
        root->Detach();
        root->Attach(nullptr, &scene);
    }
    copy.DestroyNow();
    // Comes after all roots are attached, so that a create hook finds the whole scene in place.
    Lifecycle::Activate(scene);
    Guard(&scene, [&] { OnLoaded.Raise(scene); });
}

Shared<Pending> Scenes::Unload(Scene& scene) {
    Leave(scene);
    return MakeShared<Unloading>(scene);
}

void Scenes::Leave(Scene& scene) {
    if (!scene.IsLoaded()) return;
    scene.state = Scene::State::Unloading;
    // Destroy only marks the roots here, so the list doesn't change while it is walked.
    for (SceneObject* root : scene.roots) root->Destroy();
}

void Scenes::RemoveUnloaded() {
    std::vector<Scene*>& scenes = TheScenes().scenes;
    // Uses an index, because hooks and handlers may add scenes and reallocate the list. An erase
    // moves the next scene to i: with A unloading and B loaded, A goes at 0 and B is then checked
    // at 0 too.
    for (size_t i = 0; i < scenes.size();) {
        Scene* const scene = scenes[i];
        // Objects can't be destroyed while one of the scene's hooks is running.
        while (!scene->IsLoaded() && !scene->roots.empty()) {
            SceneObject* const first = scene->roots.front();
            first->DestroyNow();
            if (!first->IsDead()) break;
        }
        // A scene with roots left stays in the list, and a later call tries again.
        if (scene->IsLoaded() || !scene->roots.empty()) {
            ++i;
            continue;
        }
        scenes.erase(scenes.begin() + static_cast<std::ptrdiff_t>(i));
        const bool wasActive = TheScenes().active == scene;
        if (wasActive) TheScenes().active = nullptr;  // so that handlers create nothing in it
        Guard(scene, [&] { OnUnloaded.Raise(*scene); });
        scene->content = {};
        scene->Object::DestroyNow();
        // Searched after the handlers ran, for they may have changed the list.
        const auto next = std::ranges::find_if(scenes, &Scene::IsLoaded);
        if (wasActive && next != scenes.end()) SetActive(**next);
    }
}

std::span<Scene* const> Scenes::All() { return TheScenes().scenes; }

Ref<Scene> Scenes::Find(std::string_view name) {
    for (Scene* scene : TheScenes().scenes) {
        if (scene->Name() == name) return scene;
    }
    return nullptr;
}

// Falls back to the persistent scene, so that objects can be created without loading one, as tests do.
Ref<Scene> Scenes::Active() { return TheScenes().active ? TheScenes().active : Ref<Scene>(&Lasting()); }

void Scenes::SetActive(Scene& scene) {
    // The new scene is set before the event, so handlers that ask for the active scene already get
    // it.
    const Ref<Scene> old = std::exchange(TheScenes().active, &scene);
    if (old != &scene) Guard(&scene, [&] { OnActiveChanged.Raise(old, &scene); });
}

Scene& Scenes::Lasting() {
    Owned<Scene>& lasting = TheScenes().lasting;
    if (!lasting) {
        lasting = Owned<Scene>(new Scene);
        lasting->SetName("lasting");
    }
    return *lasting;
}

// For "town/market/stall", first looks for market/stall in a scene called town. If that fails,
// "town" is taken as the name of a root object in each scene, the lasting one last.
Ref<SceneObject> Scenes::FindObject(std::string_view path) {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    const auto search = [](const Scene& scene, std::string_view below) -> Ref<SceneObject> {
        const size_t end = below.find('/');
        for (SceneObject* root : scene.Roots()) {
            if (root->Name() != below.substr(0, end)) continue;
            if (end == std::string_view::npos) return root;
            // Goes on to the next root of the same name if this one lacks the rest of the path.
            if (const Ref<SceneObject> found = root->Descendant(below.substr(end + 1))) return found;
        }
        return nullptr;
    };
    if (const Ref<Scene> scene = Find(first); scene && slash != std::string_view::npos) {
        if (const Ref<SceneObject> found = search(*scene, path.substr(slash + 1))) return found;
    }
    for (const Scene* scene : TheScenes().scenes) {
        if (const Ref<SceneObject> found = search(*scene, path)) return found;
    }
    return search(Lasting(), path);
}

void Scenes::SortByTree(std::vector<Component*>& components) {
    // Components of one object compare as equal, and the stable sort keeps them in the order they
    // came in.
    std::ranges::stable_sort(
        components, [](const Component* a, const Component* b) { return a->GetObject().IsBefore(b->GetObject()); });
}

void Scenes::Reset() {
    // Sets the state without Leave, since nothing needs to be marked: RemoveUnloaded destroys the
    // roots at once.
    for (Scene* scene : TheScenes().scenes) scene->state = Scene::State::Unloading;
    RemoveUnloaded();
    if (TheScenes().lasting) {
        while (!TheScenes().lasting->roots.empty()) TheScenes().lasting->roots.back()->DestroyNow();
    }
    TheScenes() = {};
}

}  // namespace Engine
