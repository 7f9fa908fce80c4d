/*
 * Manages the lifetime of Player objects and the basic values of a profile. The first Player
 * created becomes both the current and the active one; further ones hold other users' profiles and
 * become active through SetActivePlayer. This state is static and shared by all players, so
 * methods that start loading, autosave or raise change events check IsCurrent first. The current
 * player also picks the profile store that suits the platform.
 */
#include "player/profile/Player.h"

#include <ranges>

#include "core/config/CurrentBundle.h"
#include "core/extensions/NativeTools.h"
#include "core/runtime/Delay.h"
#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

// With constinit these are initialised before any code runs, so other static objects can use them
// whatever the order of initialisation.
constinit Ref<Player> Player::current, Player::active;
constinit Ref<SceneObject> Player::group;
constinit bool Player::isQuitting = false;
ProfileDictionary Player::param;

constinit StaticEvent<RoutineRef<>(Player&, const ProfileDictionary&)> Player::OnPreload;
constinit StaticEvent<Player&, bool> Player::OnBeforeLoad, Player::OnLoaded, Player::OnAfterLoaded,
    Player::OnLoadFinished;
constinit StaticEvent<Player&, GameVersion> Player::OnVersionChanged;
constinit StaticEvent<Player&> Player::OnUnload, Player::OnActiveChanged, Player::OnDaysPlayedChanged;
constinit StaticEvent<std::string(bool&)> Player::CanSave;
constinit StaticEvent<Player&> Player::OnSaving, Player::OnSaved, Player::OnNewSession, Player::OnLevelUp;
constinit StaticEvent<Player::Problem> Player::OnProblem;
constinit StaticEvent<Player&, int> Player::OnLevelUpAnimation;
constinit StaticEvent<Player&, const std::string&> Player::OnNicknameChanged, Player::OnAvatarChanged;
constinit StaticEvent<bool()> Player::OutLockOnStartLoading;
constinit StaticEvent<std::string(Player&)> Player::GetSocialID;
constinit StaticEvent<int(Player&)> Player::GetGamerID, Player::GetGamingID;
constinit StaticEvent<Shared<JsonObject>(PlayerStoredBase&, const Shared<JsonObject>&)> Player::legacyParser;
constinit StaticEvent<const Player::SavedSections&> Player::SerializationConverter;

void Player::Describe(TypeBuilder<Player>& type) {
    type.Name("Tolvar.SDK.Player")
        .Base<Component>()
        .Order(-800)  // other components look up profile components when they are created
        .Field("fbLevel", &Player::fbLevel)
        .Field("LevelDefault", &Player::levelDefault)
        .Field("PlayerPrefab", &Player::playerPrefab)
        .Field("profileLoaderDefault", &Player::profileLoaderDefault)
        .Field("profileLoaderOverrides", &Player::profileLoaderOverrides)
        .Field("ProfiledResetLevel", &Player::resetLevel)
        .Property("Level", &Player::Level)
        .Property("Nickname", &Player::Nickname)
        .Property("Avatar", &Player::Avatar)
        .Property("DaysPlayed", &Player::DaysPlayed)
        .Property("SessionNumber", &Player::SessionNumber)
        .Operation("Save", &Player::Save)
        .Operation("SetLevel", &Player::SetLevel)
        .Operation("SetNickname", &Player::SetNickname)
        .Operation("SetAvatar", &Player::SetAvatar);
}

void Player::ProfileLoaderOverride::Describe(TypeBuilder<ProfileLoaderOverride>& type) {
    type.Name("Tolvar.SDK.Player.ProfileLoaderOverride")
        .Field("Platforms", &ProfileLoaderOverride::Platforms)
        .Field("ProfilerLoader", &ProfileLoaderOverride::ProfilerLoader);
}

// Statics live as long as the process, so a new start within it would otherwise find the old quit
// flag and profile.
void Player::ResetQuitFlag() {
    isQuitting = false;
    param.clear();
}

void Player::OnCreate() {
    if (!current) current = this;
    if (!active) active = this;
    // The first player's parent becomes the common parent. Later players are moved under it at the
    // end of this method.
    if (!group) group = GetObject().Parent();
    CheckComponents();
    Delay::OnPaused.Add<&Player::HandlePause>(this);
    Application::OnQuit.Add<&Player::HandleQuit>(this);
    if (GetObject().Parent() != group.Get()) GetObject().SetParent(group.Get());
}

void Player::OnEnable() {
    if (IsCurrent()) Restart(autosaveRoutine, Autosave());
}

void Player::OnStart() {
    // Loads by itself only if nothing else is in charge: there is no scene manager and LoadLock
    // doesn't hold the load back. The lock is asked last, so its listeners aren't called for other
    // players.
    const bool isAlone = IsCurrent() && !PlayerSceneManager::Instance() && !LoadLock();
    if (isAlone && loadingPhase == LoadPhase::NotLoaded) Load();
}

void Player::OnDestroy() { Unload(); }

// Without a current player or a template, the result is a bare object with just a Player. The new
// player doesn't replace an existing active one; that takes SetActivePlayer.
Player& Player::Create() {
    if (!current || !current->playerPrefab) {
        return SceneObject::Create("player", group.Get()).Add<Player>();
    }
    SceneObject& object = current->playerPrefab->Build(group.Get());
    auto& player = object.FindOrAdd<Player>();
    object.SetActive(true);
    return player;
}

void Player::SelfDestroy() {
    SetPartsEnabled(false);
    GetObject().SetActive(false);
    // The current player is only disabled and hidden, because it is needed again after a visit. A
    // visited player is destroyed.
    if (!IsCurrent()) GetObject().Destroy();
}

void Player::SetActivePlayer() {
    if (active == this) return;
    // The old player is shut down while it is still the active one. Listeners of OnActiveChanged
    // already see the new one.
    if (active) active->SelfDestroy();
    active = this;
    OnActiveChanged.RaiseAndLog("error while OnActiveChanged ", *this);
}

void Player::Unload() {
    // Makes a second call harmless, such as the one from OnDestroy after an explicit Unload.
    if (loadingPhase == LoadPhase::NotLoaded) return;
    for (const Ref<PlayerStoredBase>& component : components) {
        if (component) Guard(component.Get(), [&] { component->Unload(); });
    }
    // Set before the event, so that listeners find the player in the NotLoaded phase.
    loadingPhase = LoadPhase::NotLoaded;
    OnUnload.RaiseAndLog("error while OnUnload ", *this);
}

Ref<PlayerProfile> Player::CurrentProfileLoader() {
    // The store is chosen once and then kept. Players other than the current one don't get a store
    // made for them.
    if (!IsCurrent() || currentProfileLoader) return currentProfileLoader;
    const auto isForThis = [](const ProfileLoaderOverride& choice) {
        return std::ranges::any_of(choice.Platforms, [](PlatformType platform) {
            return platform == CurrentBundle::platform() ||
                   (platform == PlatformType::WEB_OTHER && platform == CurrentBundle::GetCommonPlatformType());
        });
    };
    // The first match wins, so an override for one particular web platform must come before one
    // that lists WEB_OTHER.
    const auto choice = std::ranges::find_if(profileLoaderOverrides, isForThis);
    // A matching override without a loader doesn't fall back to the default, but leads to the
    // exception below.
    const Type* kind = choice != profileLoaderOverrides.end() ? choice->ProfilerLoader : profileLoaderDefault;
    if (kind == nullptr) throw std::logic_error("ProfileLoader is not specified.");
    // The static_cast below relies on this check of the base class.
    if (!kind->Is(Type::Of<PlayerProfile>()) || kind->IsAbstract()) {
        throw std::logic_error("ProfileLoader is missing from assembly: " + kind->Name());
    }
    currentProfileLoader = Owned(static_cast<PlayerProfile*>(kind->Make()));
    currentProfileLoader->Init(*this);
    return currentProfileLoader;
}

void Player::SetLevel(int newLevel) {
    // Stored before the event, so listeners read the new level. A jump from 3 to 6 raises
    // OnLevelUp once, and a decrease raises nothing.
    const int before = std::exchange(level, newLevel);
    if (newLevel <= before) return;
    OnLevelUp.RaiseAndLog("Error while OnLevelUp ", *this);
}

void Player::SetNickname(std::string name) {
    constexpr size_t Longest = 32;
    nickName = Utf8::Trim(name).empty() ? std::move(name) : Utf8::Cut16(name, 0, Longest);
    // While a profile is still loading, or for another user's player, the name changes without an
    // event.
    if (IsCurrent() && Loaded()) OnNicknameChanged.Raise(*this, nickName);
}

void Player::SetAvatar(std::string key) {
    constexpr size_t Longest = 512;
    // Unlike a long nickname, a long key is dropped whole, as a shortened one would no longer be
    // the same key. A length of 512 is kept, and 513 leaves the avatar empty.
    avatar = Utf8::Trim(key).empty() || Utf8::Length16(key) > Longest ? "" : std::move(key);
    if (IsCurrent() && Loaded()) OnAvatarChanged.Raise(*this, avatar);
}

std::string Player::SocialID() { return GetSocialID.Last("", *this); }

const std::string& Player::IMEI() {
    // Asks the platform on first use and then keeps the answer. A blank answer is asked for again
    // on the next call.
    if (Utf8::Trim(imei).empty()) imei = NativeTools::IMEI();
    return imei;
}

// Needs a current player, unlike FBAvailible, which returns false without one.
int Player::FBLevel() { return current->fbLevel; }

// Goes by the local player's level even during a visit. With the default fbLevel of 5, level 5 is
// enough and level 4 is not.
bool Player::FBAvailible() { return current && current->level >= current->fbLevel; }

}  // namespace Tolvar::SDK
