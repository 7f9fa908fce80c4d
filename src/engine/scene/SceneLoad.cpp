/*
 * Loads a scene in steps: Advance starts the content load, then continues it once per call, and at
 * last passes the finished template to Scenes::Enter. Until then the scene is in no list, so this
 * object has to destroy it if the load fails or is dropped.
 */
#include "engine/scene/SceneLoad.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/log/Log.h"

namespace Engine {

SceneLoad::SceneLoad(std::string_view name, Scenes::Others whatOthersDo) : scene(new Scene), others(whatOthersDo) {
    // "town" becomes scenes/town, while a name with a slash stays as it is. The scene is named
    // after the last part.
    scene->path = name.find('/') == std::string_view::npos ? fmt::format("scenes/{}", name) : name;
    scene->SetName(scene->path.substr(scene->path.rfind('/') + 1));
    scene->state = Scene::State::Loading;
}

SceneLoad::~SceneLoad() {
    // After Enter the scene is no longer Loading and belongs to the list, so it is left alone.
    if (scene && scene->IsLoading()) scene->DestroyNow();
}

BackgroundLoad::State SceneLoad::Advance() {
    if (!isStarted) {
        isStarted = true;
        asset = load.Start(scene->path, ContentLoad::Source::Delivered);
        if (asset != nullptr) scene->content.Add(*asset);
        return State::Working;
    }
    if (load.Step()) {
        // Keeps the highest value so far, so that the reported progress doesn't fall.
        progress = std::max(progress, load.Progress());
        return State::Working;
    }
    const auto* const content = asset != nullptr ? Type::Cast<Template>(asset->asset.Get()) : nullptr;
    if (content == nullptr) {
        Log::Error("There is no scene called {}", scene->path);
        scene->DestroyNow();
        return State::Over;
    }
    if (others == Scenes::Others::Go) {
        // The new scene isn't in the list yet, so it isn't marked along with the others.
        for (Scene* old : Scenes::All()) Scenes::Leave(*old);
    }
    if (!content->Root().Components().empty()) {
        Assets::Report(fmt::format("{}: object.components: expected none, for this object is the scene", scene->path));
    }
    Scenes::Enter(*scene, content->Root());
    return State::Over;
}

}  // namespace Engine
