/*
 * Runs a scene change as a single routine, Switch, which every Load starts. It settles the target
 * scene, saves and unloads the player, shows the scene, loads the profile into it and raises
 * OnLoadEnd. The static activeProcess admits one change at a time, and `phase` tells other code
 * how far it has come. Awaiters and OnLoadBegin listeners can hold the change between these steps.
 */
#include "player/scenes/PlayerSceneManager.h"

#include <algorithm>

#include "core/extensions/ExDictionary.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneLoad.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// Written after a profile load and read by GetProfileScene. With another key, existing profiles
// would lose their remembered scene.
constexpr const char* SaveKey = "last_scn";

}  // namespace

constinit StaticEvent<RoutineRef<>(const std::string&, bool)> PlayerSceneManager::OnLoadBegin;
constinit StaticEvent<const std::string&> PlayerSceneManager::OnLoadEnd;
constinit StaticEvent<std::string&, const PlayerSceneManager::PreloadedProfileData*> PlayerSceneManager::OnBeforeLoad;
constinit Ref<PlayerSceneManager> PlayerSceneManager::instance;
RoutineRef<> PlayerSceneManager::activeProcess;
constinit PlayerSceneManager::LoadingPhase PlayerSceneManager::phase = LoadingPhase::None;

void PlayerSceneManager::Describe(TypeBuilder<PlayerSceneManager>& type) {
    type.Name("Tolvar.SDK.PlayerSceneManager")
        .Base<Component>()
        .Field("scenes", &PlayerSceneManager::scenes)
        .Field("rememberLastRoom", &PlayerSceneManager::rememberLastRoom)
        .Field("awaiters", &PlayerSceneManager::awaiters);
}

void PlayerSceneManager::SceneLoadData::Describe(TypeBuilder<SceneLoadData>& type) {
    type.Name("Tolvar.SDK.PlayerSceneManager.SceneLoadData")
        .Field("Name", &SceneLoadData::Name)
        .Field("Address", &SceneLoadData::Address);
}

void PlayerSceneManager::Awaiter::Describe(TypeBuilder<Awaiter>& type) {
    type.Name("Tolvar.SDK.PlayerSceneManager.Awaiter");
}

bool PlayerSceneManager::PreloadedProfileData::GetVersion(GameVersion& version) const {
    // The default for every failure below: a missing, empty, unreadable or undefined version
    // leaves it in place and returns false.
    version = GameVersion::Current();
    const auto found = FullProfile.find("ver");
    if (found == FullProfile.end() || found->second.empty()) return false;
    GameVersion stored;
    if (FromValue(stored, found->second) != nullptr) return false;
    if (stored.IsDefined()) version = stored;
    return stored.IsDefined();
}

void PlayerSceneManager::OnStart() {
    if (Player::LoadLock()) return;
    // Picks up scenes that are already open, so that Switch finds them loaded and doesn't load
    // them again.
    for (SceneLoadData& data : scenes) data.Scene = Scenes::Find(data.Name);
    Load(Main(), {.async = false, .useSceneFromProfile = true});
}

void PlayerSceneManager::OnDestroy() {
    // These are static and would outlive the manager. A process left here could make a later
    // manager's Load return the old change.
    activeProcess = {};
    phase = LoadingPhase::None;
}

RoutineRef<> PlayerSceneManager::Load(const std::string& sceneName, LoadOptions options) {
    if (!IsLoading()) {
        // Needs a manager whose OnCreate has run, since `instance` is dereferenced.
        activeProcess = instance->Start(instance->Switch(sceneName, std::nullopt, options));
    }
    return activeProcess;
}

RoutineRef<> PlayerSceneManager::Load(ProfileDictionary profile) {
    if (!IsLoading())
        activeProcess = instance->Start(instance->Switch("", std::move(profile), {.useSceneFromProfile = true}));
    return activeProcess;
}

// If no profile is given, the player's own is read from its store after the scene has loaded.
Routine<> PlayerSceneManager::Switch(std::string sceneName, std::optional<ProfileDictionary> profile,
                                     LoadOptions options) {
    phase = LoadingPhase::BeforeSceneLoad;
    const Ref<Player> player = Player::Current();
    const bool isGiven = profile.has_value();
    if (!isGiven && options.useSceneFromProfile && rememberLastRoom) {
        profile = co_await player->CurrentProfileLoader()->Load();
    }
    if (profile) {
        const PreloadedProfileData data{GetProfileScene(*profile), *profile};
        // A profile of the player's own that names no scene leaves the requested one in place,
        // such as Main() from OnStart. A given profile replaces the name in any case.
        if (isGiven || !data.SceneName.empty()) sceneName = data.SceneName;
        // `data` ends with this block and only refers to the profile, so listeners must not keep
        // the pointer.
        OnBeforeLoad.Raise(sceneName, &data);
    } else {
        OnBeforeLoad.Raise(sceneName, nullptr);
    }

    // Null only if the scene list is empty, because GetSceneData falls back to the first entry.
    // The cast is allowed because `scenes` isn't const here; Show has to fill in the entry.
    auto* target = const_cast<SceneLoadData*>(GetSceneData(sceneName));
    if (target == nullptr) {
        Log::Error("Unable to find scene with name {}", sceneName);
        co_return;
    }
    // A given profile may hold an address or no scene at all, so the listeners get the name of the
    // entry that was found.
    if (isGiven) sceneName = target->Name;
    // False on the first load, when no scene is active, and when the target is already loaded and
    // only the profile is reloaded.
    const bool isChangingScene = ActiveScene() && !target->IsLoaded();
    for (const auto& begin : OnLoadBegin.Take()) co_await WaitFor(begin(sceneName, isChangingScene));
    co_await Await(&Awaiter::BeforeSceneLoad);

    while (player->IsLoading()) co_await Frame();
    // On the first load there is nothing to save, and a preloaded profile is still up to date.
    // Otherwise Save must come before Unload, which clears the state to be saved.
    if (player->LoadingPhase() != Player::LoadPhase::NotLoaded) {
        player->Save();
        player->Unload();
        player->SetPartsEnabled(false);
        if (!isGiven) profile.reset();  // the preloaded profile is older than the one just saved
    }
    phase = LoadingPhase::SceneLoad;
    // `active` stays on the old entry until Show is done, because Show finds the scene to unload
    // and its content through it.
    previous = active;
    if (!target->IsLoaded()) co_await Show(target, options.async);
    // The first entry is the fallback itself, so it isn't tried a second time.
    if (!target->IsLoaded() && target != &scenes.front()) {
        Log::Error("The scene {} failed to load; returning to {}", target->Name, Main());
        target->Content = {};
        target = &scenes.front();
        sceneName = target->Name;
        co_await Show(target, options.async);
    }
    active = target;

    phase = LoadingPhase::ProfileLoad;
    co_await Await(&Awaiter::BeforeProfileLoad);
    // `profile` is still set if it was given, or if it was preloaded and nothing has been saved
    // since. Otherwise the player reads its store now.
    co_await WaitFor(profile ? player->LoadProfile(*std::move(profile)) : player->Load());
    // `sceneName` may be an address or an unknown name at this point; `active` is the entry that
    // was chosen in the end.
    if (rememberLastRoom) Player::SetParam(SaveKey, active->Name);

    phase = LoadingPhase::AfterProfileLoad;
    co_await Await(&Awaiter::AfterProfileLoad);
    // Cleared before the event, so that a listener that calls Load starts a new change instead of
    // getting this one back.
    activeProcess = {};
    OnLoadEnd.RaiseAndLog("error while OnLoadEnd ", sceneName);  // the loading window must always be notified
    phase = LoadingPhase::Loaded;
}

Routine<> PlayerSceneManager::Show(SceneLoadData* scene, bool async) {
    // The old scene is unloaded before its content is let go, since it may use that content until
    // then.
    if (const Ref<Engine::Scene> old = ActiveScene()) co_await Scenes::Unload(*old);
    if (active != nullptr) active->Content = {};
    if (!scene->Address.empty()) {
        scene->Content = Delivery::Load({scene->Address});
        // A failed delivery isn't handled here. Switch notices it when the scene isn't loaded
        // afterwards.
        co_await Shared<Pending>(scene->Content);
    }
    const std::string& id = scene->Address.empty() ? scene->Name : scene->Address;
    if (async) {
        const Shared<SceneLoad> load = Scenes::LoadInBackground(id);
        co_await Shared<Pending>(load);
        scene->Scene = load->GetScene();
    } else {
        scene->Scene = Scenes::Load(id);
    }
    if (scene->Scene) Scenes::SetActive(*scene->Scene);
}

Routine<> PlayerSceneManager::Await(Hook hook) {
    // The hooks run one after another, so their delays add up.
    for (const Shared<Awaiter>& awaiter : awaiters) {
        if (awaiter) co_await WaitFor((awaiter.Get()->*hook)());
    }
}

// Logs a failed step and continues, so that the player isn't stuck between two scenes.
Routine<> PlayerSceneManager::WaitFor(RoutineRef<> step) {
    // A hook that isn't overridden returns an empty routine, which isn't running and is passed
    // over.
    if (step.IsRunning() && co_await step == RoutineEnd::Failed) Log::Exception(this, step.State()->Error());
}

Ref<Engine::Scene> PlayerSceneManager::ActiveScene() {
    const SceneLoadData* const data = ActiveSceneData();
    return data != nullptr ? data->Scene : nullptr;
}

const PlayerSceneManager::SceneLoadData* PlayerSceneManager::ActiveSceneData() {
    return instance ? instance->active : nullptr;
}

const PlayerSceneManager::SceneLoadData* PlayerSceneManager::PreviousSceneData() {
    return instance ? instance->previous : nullptr;
}

std::string PlayerSceneManager::PreviousScene() {
    const SceneLoadData* const data = PreviousSceneData();
    return data != nullptr ? data->Name : "";
}

bool PlayerSceneManager::IsMainScene(const Ref<Engine::Scene>& scene) {
    // With a manager, a null scene is not the main one, so the default argument gives false until
    // a scene is active.
    return !instance || (scene && scene->Name() == instance->Main());
}

std::string PlayerSceneManager::GetProfileScene(const ProfileDictionary& profile) {
    return ExDictionary::GetOrDefault(profile, SaveKey);
}

const PlayerSceneManager::SceneLoadData* PlayerSceneManager::GetSceneData(std::string_view name) const {
    const auto found = std::ranges::find_if(
        scenes, [name](const SceneLoadData& scene) { return scene.Name == name || scene.Address == name; });
    // The pointer leads into `scenes`. Switch stores it in `active` and `previous`, so the list
    // must not be resized after that.
    if (found != scenes.end()) return &*found;
    return scenes.empty() ? nullptr : &scenes.front();
}

}  // namespace Tolvar::SDK
