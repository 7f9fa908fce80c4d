#pragma once

#include <optional>

#include "core/data/GameVersion.h"
#include "engine/assets/Delivery.h"
#include "engine/scene/Scene.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

/// Switches between content scenes. Each switch saves, unloads and reloads the profile, so that every component gets
/// its data for the new scene.
class PlayerSceneManager final : public Component {
public:
    static void Describe(TypeBuilder<PlayerSceneManager>& type);

    enum class LoadingPhase { None, BeforeSceneLoad, SceneLoad, ProfileLoad, AfterProfileLoad, Loaded };

    struct LoadOptions {
        /// Loads the scene in the background, over several frames.
        bool async = true;
        /// Prefers the scene in which the profile was last saved, if the manager remembers it.
        bool useSceneFromProfile = false;
    };
    struct SceneLoadData {
        std::string Name;
        std::string Address;  // set for scenes that come from a delivery
        Ref<Engine::Scene> Scene;
        Shared<Delivery> Content;  // held while the scene is loaded

        static void Describe(TypeBuilder<SceneLoadData>& type);
        bool IsLoaded() const { return Scene && Scene->IsLoaded(); }
    };
    /// Can delay a scene change at three points; the change waits for the returned routines.
    class Awaiter : public Counted {
    public:
        static void Describe(TypeBuilder<Awaiter>& type);
        virtual RoutineRef<> BeforeSceneLoad() { return {}; }
        virtual RoutineRef<> BeforeProfileLoad() { return {}; }
        virtual RoutineRef<> AfterProfileLoad() { return {}; }
    };
    /// A profile that was read before its scene was loaded.
    struct PreloadedProfileData {
        std::string SceneName;
        const ProfileDictionary& FullProfile;

        /// If the profile has no version, sets `version` to the current one and returns false.
        bool GetVersion(GameVersion& version) const;
    };

    /// Raised with the scene's name and whether it differs from the previous scene. The change waits for the returned
    /// routine.
    static StaticEvent<RoutineRef<>(const std::string&, bool)> OnLoadBegin;
    static StaticEvent<const std::string&> OnLoadEnd;
    /// Listeners may replace the scene name. The data pointer is null if no profile was preloaded.
    static StaticEvent<std::string&, const PreloadedProfileData*> OnBeforeLoad;

    static const Ref<PlayerSceneManager>& Instance() { return instance; }
    /// Starts a scene change. If one is already in progress, returns that one instead.
    static RoutineRef<> Load(const std::string& sceneName) { return Load(sceneName, {}); }
    static RoutineRef<> Load(const std::string& sceneName, LoadOptions options);
    static RoutineRef<> Load(ProfileDictionary profile);
    static bool IsLoading() { return activeProcess.IsRunning(); }
    static LoadingPhase Phase() { return phase; }

    static Ref<Engine::Scene> ActiveScene();
    static const SceneLoadData* ActiveSceneData();
    static const SceneLoadData* PreviousSceneData();
    static std::string PreviousScene();
    /// Returns true for every scene if there is no manager.
    static bool IsMainScene(const Ref<Engine::Scene>& scene = ActiveScene());
    static std::string GetProfileScene(const ProfileDictionary& profile);

    /// Returns the name of the main scene, which is the first in the list.
    std::string Main() const { return scenes.empty() ? "" : scenes.front().Name; }
    const std::vector<SceneLoadData>& Scenes() const { return scenes; }
    /// Finds a scene by name or address. Falls back to the first scene.
    const SceneLoadData* GetSceneData(std::string_view name) const;

    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnDestroy() override;

private:
    using Hook = RoutineRef<> (Awaiter::*)();

    Routine<> Switch(std::string sceneName, std::optional<ProfileDictionary> profile, LoadOptions options);
    Routine<> Show(SceneLoadData* scene, bool async);
    Routine<> Await(Hook hook);
    Routine<> WaitFor(RoutineRef<> step);

    static constinit Ref<PlayerSceneManager> instance;
    static RoutineRef<> activeProcess;
    static constinit LoadingPhase phase;

    std::vector<SceneLoadData> scenes;
    bool rememberLastRoom = false;
    std::vector<Shared<Awaiter>> awaiters;
    SceneLoadData *active = nullptr, *previous = nullptr;  // point into `scenes`
};

}  // namespace Tolvar::SDK
