#pragma once

#include <map>

#include "core/Interfaces.h"
#include "engine/events/Subscriptions.h"
#include "engine/types/DesignerEvent.h"
#include "player/content/AssetReferences.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

/// Loads the delivered atlases of its scene when it is enabled, and releases them as `unloadFlags` says. List each
/// atlas in one loader only. The names of atlases are their asset ids, such as "atlas/island".
class SceneAtlasLoader final : public Component, public IAssetReferenceContainer {
public:
    static void Describe(TypeBuilder<SceneAtlasLoader>& type);
    /// Start-up hook, before the first scene.
    static void SubscribeEvents();
    /// Forgets the loaded atlases and the waiting requests.
    static void CleanUp();

    enum class UnloadFlags {
        /// One clock second after the loader is disabled, unless it is enabled again before that.
        WhenDisabled = 1,
        WhenDestroyed = 2,
        WhenDisabledOrDestroyed = WhenDisabled | WhenDestroyed,
        /// At the end of every scene load after the one that brought the loader in.
        OnSceneChanged = 4
    };

    /// Returns the loaded atlas with this name, or none.
    static Ref<Atlas> GetLoaded(const std::string& name);
    /// Passes the atlas to `callback`, now or when it has loaded. Only the first request for a missing atlas is kept.
    static void OnAtlasRequested(const std::string& name, Action<Atlas&> callback);
    static void OnAtlasRegistered(Atlas& atlas);
    static bool AssetIsLoaded(const AssetReferenceSpriteAtlas& reference);

    bool AssetsAreLoaded() const;
    bool IsLoading() const { return loadingRoutine.IsRunning(); }
    void LoadAssets();
    /// Releases the loaded atlases and stops loading. A load that is in flight is kept for the next LoadAssets.
    void UnloadAssets();
    std::vector<std::string> GetAssetReferences() const override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    static void RegisterIfAtlas(Asset& asset);
    bool Unloads(UnloadFlags when) const;
    void WatchSceneChanges();
    Routine<> Load();

    static inline std::map<std::string, Ref<Atlas>> loadedAtlases;
    static inline std::map<std::string, Action<Atlas&>> bindingRequests;
    static inline std::map<std::string, Shared<Delivery>> keptLoads;  // of destroyed loaders, by key

    std::vector<AssetReferenceSpriteAtlas> atlases;
    UnloadFlags unloadFlags = UnloadFlags::WhenDisabledOrDestroyed;
    DesignerEvent onLoadBegin, onLoadComplete, onLoadSkipped;

    RoutineRef<> loadingRoutine;
    Subscriptions subscriptions;
};

/// Holds a scene load until the atlases of the new scene have loaded or failed.
class SceneAtlasLoaderAwaiter final : public PlayerSceneManager::Awaiter {
public:
    static void Describe(TypeBuilder<SceneAtlasLoaderAwaiter>& type);

    RoutineRef<> AfterProfileLoad() override;

private:
    Routine<> WaitForLoaders();

    bool loadedSceneOnly = true;
};

}  // namespace Tolvar::SDK
