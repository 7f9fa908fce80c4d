/*
 * Keeps something locked until the owner's level reaches RequiredLevel. Init either reports
 * success at once or subscribes to the static level-up event and locks. HandleLevelUp then waits
 * for the right player and level, drops the subscription and hands over to TryUnlock.
 * CheckUnlocked compares the levels afresh and can tell the player what is missing. Without an
 * owner, the level counts as reached.
 */
#include "items/experience/UnlockConditionLevel.h"

#include "core/runtime/Messages.h"
#include "items/experience/PlayerExperience.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void UnlockConditionLevel::Describe(TypeBuilder<UnlockConditionLevel>& type) {
    type.Name("Tolvar.SDK.UnlockConditionLevel")
        .Base<UnlockConditionPlayer>()
        .Field("requiredLevel", &UnlockConditionLevel::RequiredLevel)
        .Field("needLevelTag", &UnlockConditionLevel::needLevelTag)
        .Field("comingSoonTag", &UnlockConditionLevel::comingSoonTag);
}

bool UnlockConditionLevel::Init(Ref<Tracked> newOwner) {
    UnlockConditionPlayer::Init(newOwner);
    if (!Owner() || Owner()->Level() >= RequiredLevel) return true;
    // Removing the handler first keeps a repeated Init from leaving it subscribed twice.
    Player::OnLevelUp.Remove<&UnlockConditionLevel::HandleLevelUp>(this);
    Player::OnLevelUp.Add<&UnlockConditionLevel::HandleLevelUp>(this);
    Lock();
    return false;
}

void UnlockConditionLevel::Unsubscribe() {
    Player::OnLevelUp.Remove<&UnlockConditionLevel::HandleLevelUp>(this);
    UnlockConditionPlayer::Unsubscribe();
}

void UnlockConditionLevel::HandleLevelUp(Player& player) {
    // The event is shared by all players, so others are filtered out. With RequiredLevel 5,
    // reaching level 4 keeps the subscription, and a jump from 4 to 6 still unlocks.
    if (Owner() != &player || player.Level() < RequiredLevel) return;
    Player::OnLevelUp.Remove<&UnlockConditionLevel::HandleLevelUp>(this);
    TryUnlock();
}

bool UnlockConditionLevel::CheckUnlocked(bool showLockMessage) {
    if (!UnlockConditionPlayer::CheckUnlocked(showLockMessage)) return false;
    // A level above the maximum can't be reached, so naming it would mislead the player. Without
    // loaded experience settings Maxlevel is INT_MAX, and this branch is never taken.
    if (showLockMessage && RequiredLevel > PlayerExperience::Maxlevel()) {
        Messages::Show(comingSoonTag.Text());
        return false;
    }
    if (!Owner() || Owner()->Level() >= RequiredLevel) return true;
    if (showLockMessage) Messages::Show(needLevelTag.Get({std::to_string(RequiredLevel)}));
    return false;
}

int ExUnlockConditionLevel::GetUnlockLevel(const Shared<IUnlockCondition>& condition) {
    if (const auto* level = dynamic_cast<const UnlockConditionLevel*>(condition.Get())) return level->RequiredLevel;
    if (const auto* list = dynamic_cast<const IUnlockConditionList*>(condition.Get())) {
        for (const Shared<IUnlockCondition>& member : list->Conditions()) {
            // Searches depth-first through nested lists and passes over members that yield 0.
            // Members requiring 0, 7 and 9 give 7, the first positive level and not the highest.
            if (const int level = GetUnlockLevel(member); level > 0) return level;
        }
    }
    return 0;
}

}  // namespace Tolvar::SDK
