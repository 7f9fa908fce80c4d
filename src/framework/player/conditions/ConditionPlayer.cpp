/*
 * Ties conditions to the loading and unloading of the current player's profile. ConditionPlayer
 * filters the player events and passes them to OnLoaded and OnUnloaded, where subclasses set the
 * result. ConditionLevel also follows level-ups between those two calls, while ConditionSession
 * decides once per load.
 */
#include "player/conditions/ConditionPlayer.h"

#include "player/profile/Player.h"

namespace Tolvar::SDK {

void ConditionPlayer::Describe(TypeBuilder<ConditionPlayer>& type) { type.Base<Condition>(); }

void ConditionPlayer::OnInit() {
    Player::OnLoaded.Add<&ConditionPlayer::PlayerLoad>(this);
    Player::OnUnload.Add<&ConditionPlayer::PlayerUnload>(this);
    const Ref<Player>& player = Player::Current();
    // A condition initialised this late may have missed the load event, so it is evaluated at
    // once.
    if (player && player->LoadingPhase() >= Player::LoadPhase::Load) PlayerLoad(*player);
}

void ConditionPlayer::OnDeInit() {
    Player::OnLoaded.Remove<&ConditionPlayer::PlayerLoad>(this);
    Player::OnUnload.Remove<&ConditionPlayer::PlayerUnload>(this);
}

void ConditionPlayer::PlayerLoad(Player& player) {
    if (player.IsCurrent()) OnLoaded(player);
}

void ConditionPlayer::PlayerUnload(Player& player) {
    if (!player.IsCurrent()) return;
    OnUnloaded(player);
    // This follows the subclass's hook, so the condition ends up false whatever the hook has set.
    SetTrue(false);
}

void ConditionLevel::Describe(TypeBuilder<ConditionLevel>& type) {
    type.Name("Tolvar.SDK.ConditionLevel").Base<ConditionPlayer>().Field("Level", &ConditionLevel::level);
}

void ConditionLevel::OnDeInit() {
    // A condition can be shut down while a profile is still loaded, so the level subscription is
    // dropped here as well as in OnUnloaded.
    ConditionPlayer::OnDeInit();
    Player::OnLevelUp.Remove<&ConditionLevel::CheckLevel>(this);
}

void ConditionLevel::OnLoaded(Player& player) {
    // Removing first keeps a single subscription when profiles load repeatedly without an unload
    // between them.
    Player::OnLevelUp.Remove<&ConditionLevel::CheckLevel>(this);
    Player::OnLevelUp.Add<&ConditionLevel::CheckLevel>(this);
    CheckLevel(player);
}

void ConditionLevel::OnUnloaded(Player&) { Player::OnLevelUp.Remove<&ConditionLevel::CheckLevel>(this); }

void ConditionLevel::CheckLevel(Player& player) {
    if (player.IsCurrent()) SetTrue(player.Level() >= level);
}

void ConditionSession::Describe(TypeBuilder<ConditionSession>& type) {
    type.Name("Tolvar.SDK.ConditionSession").Base<ConditionPlayer>().Field("minSession", &ConditionSession::minSession);
}

void ConditionSession::OnLoaded(Player& player) { SetTrue(player.SessionNumber() >= minSession); }

}  // namespace Tolvar::SDK
