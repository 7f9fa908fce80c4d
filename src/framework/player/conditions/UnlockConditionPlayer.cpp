/*
 * Gives unlock conditions a player to test and combines several conditions into one.
 * UnlockConditionPlayer settles on a player in Init and holds it until Unsubscribe. The list
 * passes its owner on to its members, listens to their unlock events and evaluates itself again
 * through TryUnlock.
 */
#include "player/conditions/UnlockConditionPlayer.h"

#include <algorithm>

#include "player/profile/Player.h"

namespace Tolvar::SDK {

void UnlockConditionPlayer::Describe(TypeBuilder<UnlockConditionPlayer>& type) { type.Base<UnlockCondition>(); }

bool UnlockConditionPlayer::Init(Ref<Tracked> newOwner) {
    // The cast gives null both for a missing owner and for one that is not a player, so either
    // case falls back to the current player.
    player = dynamic_cast<Player*>(newOwner.Get());
    if (!player) player = Player::Current();
    return UnlockCondition::Init(player);
}

void UnlockConditionPlayer::Unsubscribe() {
    UnlockCondition::Unsubscribe();
    player = nullptr;
}

void UnlockConditionList::Describe(TypeBuilder<UnlockConditionList>& type) {
    type.Name("Tolvar.SDK.UnlockConditionList")
        .Base<UnlockConditionPlayer>()
        .Field("conditions", &UnlockConditionList::conditions)
        .Field("any", &UnlockConditionList::any);
}

bool UnlockConditionList::Init(Ref<Tracked> newOwner) {
    UnlockConditionPlayer::Init(newOwner);
    for (const Shared<IUnlockCondition>& condition : conditions) {
        condition->Init(newOwner);
        // Removing first keeps one subscription per condition when Init is repeated.
        condition->OnUnlocked().Remove<&UnlockConditionList::TryUnlock>(this);
        condition->OnUnlocked().Add<&UnlockConditionList::TryUnlock>(this);
    }
    // Locking first keeps an unlock from an earlier Init from deciding the result of this one.
    Lock();
    TryUnlock();
    return IsUnlocked();
}

void UnlockConditionList::Unsubscribe() {
    for (const Shared<IUnlockCondition>& condition : conditions) {
        condition->OnUnlocked().Remove<&UnlockConditionList::TryUnlock>(this);
        condition->Unsubscribe();
    }
    UnlockConditionPlayer::Unsubscribe();
}

// Evaluation stops at the deciding condition, so at most one lock message is shown.
bool UnlockConditionList::CheckUnlocked(bool showLockMessage) {
    const auto isUnlocked = [&](const Shared<IUnlockCondition>& condition) {
        return condition->IsUnlocked(showLockMessage);
    };
    // An empty list counts as unlocked by default but as locked with `any`, because all_of is true
    // and any_of is false for no elements.
    return any ? std::ranges::any_of(conditions, isUnlocked) : std::ranges::all_of(conditions, isUnlocked);
}

}  // namespace Tolvar::SDK
