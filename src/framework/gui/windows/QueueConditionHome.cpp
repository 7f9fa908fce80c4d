#include "gui/windows/QueueConditionHome.h"

#include "player/profile/Player.h"

namespace Tolvar::SDK {

bool QueueConditionHome::IsValid() const {
    return Player::IsAtHome() && (!Player::Current() || Player::Current()->IsLoaded());
}

void QueueConditionHome::Subscribe() { Player::OnLoadFinished.Add<&QueueConditionHome::CheckHome>(this); }

void QueueConditionHome::Unsubscribe() { Player::OnLoadFinished.Remove<&QueueConditionHome::CheckHome>(this); }

}  // namespace Tolvar::SDK
