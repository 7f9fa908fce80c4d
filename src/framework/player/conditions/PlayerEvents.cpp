/*
 * Forwards player events to the statistics service as login, first start, level and day events.
 * SubscribeEvents attaches the handlers, and those that receive a player ignore all but the
 * current one and update Statistics::PlayerLevel before sending.
 */
#include "player/conditions/PlayerEvents.h"

#include "core/facades/Statistics.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

void TellSession() { Statistics::SetEvent(StatEvent::LOGIN); }

void TellDay(const Player& player) {
    Statistics::SetEvent(StatEvent::LOGIN, {{"day", std::to_string(player.DaysPlayed())}});
}

void TellLevel(Player& player) {
    if (!player.IsCurrent()) return;
    Statistics::PlayerLevel = player.Level();
    Statistics::SetEvent(StatEvent::LEVEL, {std::to_string(player.Level())});
}

void TellStart(Player& player, bool isFirstLoad) {
    if (!player.IsCurrent() || !isFirstLoad) return;
    Statistics::PlayerLevel = player.Level();
    // A new profile reports only its first start, without a day event.
    if (player.IsNewProfile()) return Statistics::SetEvent(StatEvent::FIRST);
    if (player.IsDateChanged()) TellDay(player);
}

void TellNewDay(Player& player) {
    // A day change before the profile is loaded is not sent here. TellStart checks for one itself
    // on the first load.
    if (!player.IsCurrent() || !player.IsLoaded()) return;
    Statistics::PlayerLevel = player.Level();
    TellDay(player);
}

}  // namespace

void PlayerEvents::SubscribeEvents() {
    Player::OnNewSession.Add<&TellSession>();
    Player::OnLevelUp.Add<&TellLevel>();
    Player::OnLoaded.Add<&TellStart>();
    Player::OnDaysPlayedChanged.Add<&TellNewDay>();
}

}  // namespace Tolvar::SDK
