/*
 * Changes the game directly, without touches, and throws a Failure where the game can't follow.
 * Travel, Visit and ChangeTowns only begin their work: the caller has to let frames pass until it
 * is done. Visit and ChangeTowns close the windows and save first, because they go on with the
 * profile as it is at that moment.
 */
#include "try/Shortcuts.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "game/boot/Preloader.h"
#include "gui/windows/GUIManager.h"
#include "items/experience/PlayerExperience.h"
#include "items/inventory/PlayerItems.h"
#include "items/records/ItemDatabase.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/profiles/TownHistory.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "try/Screenplay.h"
#include "world/camera/GameCamera.h"

namespace Try {

namespace SDK = Tolvar::SDK;

namespace {

Engine::Routine<> PlayNewTown() {
    SDK::GUIManager::CloseAllWindows();
    SDK::Player::Current()->Save();
    // Kept here across the first replacement, to be put back by the second.
    const SDK::ProfileDictionary own = SDK::Player::GetLastLoadedProfile();
    co_await SDK::Network::ProfileDispatcher::ReplaceOwnGame({});
    co_await Engine::Seconds(1);
    co_await SDK::Network::ProfileDispatcher::ReplaceOwnGame(own);
}

}  // namespace

bool Shortcuts::IsPlayable() {
    return SDK::Player::Current() && !IsTravelling() && Engine::Type::Of<SDK::Preloader>().Living().empty();
}

bool Shortcuts::RaiseLevel(int level) {
    SDK::Player& player = *SDK::Player::Current();
    // False means that nothing was changed or saved.
    if (player.Level() >= level) return false;
    while (player.Level() < level) {
        const int before = player.Level();
        SDK::PlayerExperienceHelper::LevelUp(player);
        // Without this check the loop would never end at a level that LevelUp can't pass.
        if (player.Level() == before) throw Failure(fmt::format("The player can't get beyond level {}", before));
    }
    SDK::Network::TownHistory::BeginState();  // A player would have pressed something.
    player.Save(true);  // a running lesson would refuse the save on quitting, and the restarts would never end
    return true;
}

void Shortcuts::Give(const std::string& item, double count) {
    const auto record = SDK::ItemDatabase::Instance()->Get(item);
    if (!record) throw Failure("There is no item " + item);
    SDK::PlayerItems& items = *SDK::PlayerItems::Current();
    // Takes away no more than there is: with 30 in stock, a count of -50 becomes max(-50, -30) =
    // -30. Positive counts pass unchanged.
    if (!items.AddItem(record->ID(), std::max(count, -items.ItemCount(record->ID())), nullptr,
                       SDK::ProcessMethod::NoCheck, SDK::DisplayType::DoNotShow)) {
        throw Failure("The inventory refused it");
    }
    SDK::Network::TownHistory::BeginState();  // A player would have pressed something.
}

void Shortcuts::Travel(const std::string& scene) {
    // Comparing the names also catches a lookup that answers an unknown name with another scene.
    if (SDK::PlayerSceneManager::Instance()->GetSceneData(scene)->Name != scene)
        throw Failure("There is no such scene");
    SDK::PlayerSceneManager::Load(scene);
}

bool Shortcuts::IsTravelling() { return SDK::PlayerSceneManager::IsLoading(); }

void Shortcuts::Visit() {
    constexpr int FriendId = 1'000'000;
    using Dispatcher = SDK::Network::ProfileDispatcher;
    if (!SDK::Player::IsAtHome()) throw Failure("The player is on a visit already");
    if (!Dispatcher::Get(FriendId)) {
        Dispatcher::AddData(*Engine::MakeShared<SDK::Network::ProfileInfo>(FriendId, "Friend", "", 1, "", "EN", 1));
    }
    // A reference to the entry's own field, so a host created below is stored with the friend's
    // data.
    Engine::Ref<SDK::Player>& host = Dispatcher::Get(FriendId)->instance;
    if (!host) {  // The host of the last visit ended with its scene.
        host = &SDK::Player::Create();
        host->ProfileId = FriendId;
    }
    SDK::GUIManager::CloseAllWindows();
    SDK::Player::Current()->Save();
    // The friend's town is a copy of the player's own, from the profile just saved.
    host->LoadProfile(SDK::Player::GetLastLoadedProfile());
}

Engine::RoutineRef<> Shortcuts::ChangeTowns() { return SDK::Delay::Coroutine(PlayNewTown()); }

void Shortcuts::LookAt(float x, float z) {
    if (!SDK::GameCamera::Instance()) throw Failure("There is no game camera");
    SDK::GameCamera::Instance()->ShowInstant({x, 0, z});
}

void Shortcuts::SwitchLanguage(const std::string& code) {
    const auto parsed = SDK::ParseLanguageCode(code);
    // An unknown code and a refused switch end in the same Failure; `parsed` is read only if it
    // holds a language.
    if (!parsed || !SDK::Language::SwitchLanguage(*parsed)) throw Failure("There is no language " + code);
}

}  // namespace Try
