/*
 * Loads the atlases listed in a loader one by one and passes them to the callbacks that asked for
 * them by name. Each arriving atlas goes through OnAtlasRegistered, which enters it in a map
 * shared by all loaders and answers the waiting request. Depending on the flags, UnloadAssets runs
 * some time after disabling, on destruction or at the end of a scene change. The awaiter polls the
 * loaders' IsLoading to hold back the end of a scene change.
 */
#include "player/scenes/SceneAtlasLoader.h"

#include <algorithm>

#include "core/enums/ExEnum.h"
#include "core/runtime/Delay.h"
#include "engine/assets/Assets.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

void SceneAtlasLoader::Describe(TypeBuilder<SceneAtlasLoader>& type) {
    type.Name("Tolvar.SDK.SceneAtlasLoader")
        .Base<Component>()
        .Field("atlases", &SceneAtlasLoader::atlases)
        .Field("unloadFlags", &SceneAtlasLoader::unloadFlags)
        .Field("onLoadBegin", &SceneAtlasLoader::onLoadBegin)
        .Field("onLoadComplete", &SceneAtlasLoader::onLoadComplete)
        .Field("onLoadSkipped", &SceneAtlasLoader::onLoadSkipped)
        .Property("AssetsAreLoaded", &SceneAtlasLoader::AssetsAreLoaded);
}

// Assets::OnMissing needs no answer: the engine fills the waiting sprites by itself when their atlas arrives.
void SceneAtlasLoader::SubscribeEvents() { Assets::OnLoaded.Add<&SceneAtlasLoader::RegisterIfAtlas>(); }

void SceneAtlasLoader::CleanUp() {
    loadedAtlases.clear();
    bindingRequests.clear();
    keptLoads.clear();
}

Ref<Atlas> SceneAtlasLoader::GetLoaded(const std::string& name) {
    const auto found = loadedAtlases.find(name);
    if (found == loadedAtlases.end()) return nullptr;
    if (found->second) return found->second;
    // The entry can outlive its atlas. It has to go, because the emplace in OnAtlasRegistered
    // wouldn't replace it.
    loadedAtlases.erase(found);
    return nullptr;
}

void SceneAtlasLoader::OnAtlasRequested(const std::string& name, Action<Atlas&> callback) {
    if (const Ref<Atlas> atlas = GetLoaded(name)) {
        if (callback.IsLiving()) callback(*atlas);
    } else {
        bindingRequests.emplace(name, std::move(callback));
    }
}

void SceneAtlasLoader::OnAtlasRegistered(Atlas& atlas) {
    if (!GetLoaded(atlas.AssetId())) loadedAtlases.emplace(atlas.AssetId(), &atlas);
    // An atlas can arrive twice, through Assets::OnLoaded and through Load. The request is taken
    // out before the call, so it is answered once, and the callback can make a new request under
    // the same name.
    const auto request = bindingRequests.extract(atlas.AssetId());
    if (request && request.mapped().IsLiving()) request.mapped()(atlas);
}

void SceneAtlasLoader::RegisterIfAtlas(Asset& asset) {
    if (Atlas* const atlas = Type::Cast<Atlas>(&asset)) OnAtlasRegistered(*atlas);
}

bool SceneAtlasLoader::AssetIsLoaded(const AssetReferenceSpriteAtlas& reference) {
    // An atlas that has arrived but isn't registered counts as not loaded, so that Load goes
    // through it and registers it.
    return reference.Get() && !reference.IsLoading() && GetLoaded(reference.Get()->AssetId());
}

bool SceneAtlasLoader::AssetsAreLoaded() const { return std::ranges::all_of(atlases, AssetIsLoaded); }

std::vector<std::string> SceneAtlasLoader::GetAssetReferences() const {
    std::vector<std::string> keys;
    for (const AssetReferenceSpriteAtlas& reference : atlases) keys.push_back(reference.Key());
    return keys;
}

bool SceneAtlasLoader::Unloads(UnloadFlags when) const { return ExEnum::HasAllFlags(unloadFlags, when); }

void SceneAtlasLoader::OnCreate() {
    if (Unloads(UnloadFlags::OnSceneChanged)) {
        // While a scene load is running, or before the first one, the next OnLoadEnd belongs to
        // the load that brought the loader in. It must not release the atlases, so it only starts
        // the watch. In a scene that is already settled, the next OnLoadEnd releases them.
        if (PlayerSceneManager::IsLoading() || PlayerSceneManager::ActiveSceneData() == nullptr) {
            subscriptions.Add<&SceneAtlasLoader::WatchSceneChanges>(PlayerSceneManager::OnLoadEnd, this);
        } else {
            WatchSceneChanges();
        }
    }
    if (!Delay::Queue()) Log::Error("Delay is not initialized yet.");
}

void SceneAtlasLoader::WatchSceneChanges() {
    // Also removes the subscription that led here, so this step happens once.
    subscriptions.Clear();
    subscriptions.Add<&SceneAtlasLoader::UnloadAssets>(PlayerSceneManager::OnLoadEnd, this);
}

void SceneAtlasLoader::OnEnable() {
    // Cancels a release still waiting from OnDisable. Otherwise LoadAssets could find the atlases
    // loaded and skip them, and they would be released a moment later.
    Delay::RemoveQueue(this);
    LoadAssets();
}

void SceneAtlasLoader::OnDisable() {
    if (Unloads(UnloadFlags::WhenDisabled))
        Delay::CallInQueueLate(Bind<&SceneAtlasLoader::UnloadAssets>(this), this, 1);
}

void SceneAtlasLoader::OnDestroy() {
    subscriptions.Clear();
    // Destruction also disables the loader, and cancels the release that would follow a second later.
    if (ExEnum::HasAnyFlags(unloadFlags, UnloadFlags::WhenDisabledOrDestroyed)) return UnloadAssets();
    // No loader will release these atlases, so they stay for the rest of the run.
    std::exchange(loadingRoutine, {}).Stop();
    // The map shares ownership of the deliveries, so they outlive this loader's references until
    // CleanUp. It holds one per key, however often such a loader is destroyed.
    for (AssetReferenceSpriteAtlas& reference : atlases) {
        if (reference.IsValid()) keptLoads.emplace(reference.Key(), reference.Load());
    }
}

void SceneAtlasLoader::LoadAssets() {
    if (IsLoading()) return;
    // An empty list counts as loaded and ends here too, without onLoadBegin or onLoadComplete.
    if (AssetsAreLoaded()) return onLoadSkipped.Raise();
    loadingRoutine = Delay::Coroutine(Load());  // the scheduler keeps it running while the loader is disabled
}

Routine<> SceneAtlasLoader::Load() {
    // After this frame LoadAssets has stored the routine, so listeners of onLoadBegin find
    // IsLoading() true.
    co_await Frame();
    onLoadBegin.Raise();
    for (AssetReferenceSpriteAtlas& reference : atlases) {
        // Each atlas is awaited before the next is started, and a failure doesn't stop the rest.
        // onLoadComplete therefore means that all were tried, not that all were loaded.
        if (AssetIsLoaded(reference)) continue;
        const Shared<Delivery> load = reference.Load();
        co_await load;
        if (const Ref<Atlas> atlas = reference.Get()) {
            OnAtlasRegistered(*atlas);
        } else {
            Log::Error("The atlas {} can't be loaded: {}", reference.Key(), load->Error());
            reference.Release();  // so that the next load tries again
        }
    }
    // Cleared before the event, so that a listener's LoadAssets call isn't ignored as a repeat.
    loadingRoutine = {};
    onLoadComplete.Raise();
}

void SceneAtlasLoader::UnloadAssets() {
    for (AssetReferenceSpriteAtlas& reference : atlases) {
        if (!AssetIsLoaded(reference)) continue;
        // The id is read through the reference, so the entry is erased before the release.
        loadedAtlases.erase(reference.Get()->AssetId());
        reference.Release();
    }
    // The release may have come from a scene change or from destruction while the one from
    // OnDisable was still queued.
    Delay::RemoveQueue(this);
    std::exchange(loadingRoutine, {}).Stop();
}

void SceneAtlasLoaderAwaiter::Describe(TypeBuilder<SceneAtlasLoaderAwaiter>& type) {
    type.Name("Tolvar.SDK.SceneAtlasLoaderAwaiter")
        .Base<PlayerSceneManager::Awaiter>()
        .Field("loadedSceneOnly", &SceneAtlasLoaderAwaiter::loadedSceneOnly);
}

// The awaiter isn't a Component, so the scheduler runs the routine.
RoutineRef<> SceneAtlasLoaderAwaiter::AfterProfileLoad() { return Delay::Coroutine(WaitForLoaders()); }

Routine<> SceneAtlasLoaderAwaiter::WaitForLoaders() {
    // The loaders are looked up once; those created during the wait aren't included. They load
    // side by side, so waiting for them in turn takes only as long as the slowest.
    for (const Ref<SceneAtlasLoader>& loader : Scenes::FindAll<SceneAtlasLoader>()) {
        // The scene change has already set the new scene as active when this hook runs. A loader
        // can be destroyed during the wait, so it is tested again in each frame.
        if (!loader || (loadedSceneOnly && loader->GetObject().GetScene() != PlayerSceneManager::ActiveScene()))
            continue;
        while (loader && loader->IsLoading()) co_await Frame();
    }
}

}  // namespace Tolvar::SDK
