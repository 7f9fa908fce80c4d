#pragma once

#include <optional>

#include "core/data/GameVersion.h"
#include "engine/assets/Delivery.h"
#include "engine/scene/Scene.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

/// Takes the player from one content scene to another. Each time the profile is saved, unloaded and read again, so that
/// every part gets what it stored for the new scene.
class PlayerSceneManager final : public Component {
public:
    static void Describe(TypeBuilder<PlayerSceneManager>& type);

    enum class LoadingPhase { None, BeforeSceneLoad, SceneLoad, ProfileLoad, AfterProfileLoad, Loaded };

    struct SceneLoadData {
        std::string Name;
        std::string Address;  // of one that is delivered
        Ref<Engine::Scene> Scene;
        Shared<Delivery> Content;  // held while it is loaded

        static void Describe(TypeBuilder<SceneLoadData>& type);
        bool IsLoaded() const { return Scene && Scene->IsLoaded(); }
    };
    /// Holds a change of scene at three moments, as long as its routines run.
    class Awaiter : public Counted {
    public:
        static void Describe(TypeBuilder<Awaiter>& type);
        virtual RoutineRef<> BeforeSceneLoad() { return {}; }
        virtual RoutineRef<> BeforeProfileLoad() { return {}; }
        virtual RoutineRef<> AfterProfileLoad() { return {}; }
    };
    /// A profile that was read before the scene it wants.
    struct PreloadedProfileData {
        std::string SceneName;
        const ProfileDictionary& FullProfile;

        /// Today's version, and false, when the profile tells none.
        bool GetVersion(GameVersion& version) const;
    };

    /// The name of the scene, and whether it is another one than before. The change waits for the routine.
    static StaticEvent<RoutineRef<>(const std::string&, bool)> OnLoadBegin;
    static StaticEvent<const std::string&> OnLoadEnd;
    /// May replace the name. The data are null when no profile was read ahead.
    static StaticEvent<std::string&, const PreloadedProfileData*> OnBeforeLoad;

    static const Ref<PlayerSceneManager>& Instance() { return instance; }
    /// The one under way, if there is one.
    static RoutineRef<> Load(const std::string& sceneName, bool async = true, bool useSceneFromProfile = false);
    static RoutineRef<> Load(ProfileDictionary profile);
    static bool IsLoading() { return activeProcess.IsRunning(); }
    static LoadingPhase Phase() { return phase; }

    static Ref<Engine::Scene> ActiveScene();
    static const SceneLoadData* ActiveSceneData();
    static const SceneLoadData* PreviousSceneData();
    static std::string PreviousScene();
    /// Every scene is the main one when there is no manager.
    static bool IsMainScene(const Ref<Engine::Scene>& scene = ActiveScene());
    static std::string GetProfileScene(const ProfileDictionary& profile);

    /// The first one listed.
    std::string Main() const { return scenes.empty() ? "" : scenes.front().Name; }
    const std::vector<SceneLoadData>& Scenes() const { return scenes; }
    /// By name or address; the first one for any other text.
    const SceneLoadData* GetSceneData(std::string_view name) const;

    void OnCreate() override { instance = this; }
    void OnStart() override;
    void OnDestroy() override;

private:
    using Hook = RoutineRef<> (Awaiter::*)();

    Routine<> Switch(std::string sceneName, std::optional<ProfileDictionary> profile, bool async,
                     bool useSceneFromProfile);
    Routine<> Show(SceneLoadData* scene, bool async);
    Routine<> Await(Hook hook);
    Routine<> WaitFor(RoutineRef<> step);

    static constinit Ref<PlayerSceneManager> instance;
    static RoutineRef<> activeProcess;
    static constinit LoadingPhase phase;

    std::vector<SceneLoadData> scenes;
    bool rememberLastRoom = false;
    std::vector<Shared<Awaiter>> awaiters;
    SceneLoadData *active = nullptr, *previous = nullptr;  // among the above
};

}  // namespace Tolvar::SDK
