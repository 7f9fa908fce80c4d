/*
 * Wraps an action so that it runs from the delay queue under a condition of its own. The end of a
 * load prompts a new check of that condition. Before a scene load, NoteLoad records whether
 * another town is coming, and the wrapped call reads this when its turn comes.
 */
#include "gui/windows/QueueConditionHome.h"

#include "player/profile/Player.h"

namespace Tolvar::SDK {

void QueueConditionHome::CallInQueue(const OwnerKey& owner, Action<> action, Delay::Conditions conditions,
                                     Delay::Priority priority) {
    const Ref<Delay> queue = Delay::Queue();
    if (!queue) return;
    const auto home = MakeShared<QueueConditionHome>();
    conditions.push_back(home);
    // Shares ownership of the condition, so the flag read here is the one that NoteLoad sets.
    const auto call = [home, action = std::move(action)] {
        if (!home->isTownReplaced && action.IsLiving()) action();
    };
    queue->CallInQueue(owner, Action<>(nullptr, call), std::move(conditions), priority);
}

bool QueueConditionHome::IsValid() const {
    const Ref<Player>& player = Player::Current();
    const bool isLoading = player && !player->IsLoaded() && player->LoadingPhase() != Player::LoadPhase::NotLoaded;
    return Player::IsAtHome() && !isLoading;
}

void QueueConditionHome::Subscribe() {
    Player::OnLoadFinished.Add<&QueueConditionHome::CheckHome>(this);
    PlayerSceneManager::OnBeforeLoad.Add<&QueueConditionHome::NoteLoad>(this);
}

void QueueConditionHome::Unsubscribe() {
    Player::OnLoadFinished.Remove<&QueueConditionHome::CheckHome>(this);
    PlayerSceneManager::OnBeforeLoad.Remove<&QueueConditionHome::NoteLoad>(this);
}

// The profile is null if the player only travels to another scene of the same town.
void QueueConditionHome::NoteLoad(std::string&, const PlayerSceneManager::PreloadedProfileData* otherTown) {
    // Once set, the flag stays set: returning to the first town doesn't revive the call.
    isTownReplaced = isTownReplaced || otherTown != nullptr;
}

}  // namespace Tolvar::SDK
