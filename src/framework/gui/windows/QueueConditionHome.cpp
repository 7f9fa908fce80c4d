#include "gui/windows/QueueConditionHome.h"

#include "player/profile/Player.h"

namespace Tolvar::SDK {

bool QueueConditionHome::IsValid() const {
    const Ref<Player>& player = Player::Current();
    const bool isLoading = player && !player->IsLoaded() && player->LoadingPhase() != Player::LoadPhase::NotLoaded;
    return Player::IsAtHome() && !isLoading;
}

void QueueConditionHome::Subscribe() { Player::OnLoadFinished.Add<&QueueConditionHome::CheckHome>(this); }

void QueueConditionHome::Unsubscribe() { Player::OnLoadFinished.Remove<&QueueConditionHome::CheckHome>(this); }

}  // namespace Tolvar::SDK
