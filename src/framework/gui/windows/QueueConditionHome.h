#pragma once

#include "core/runtime/Delay.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

/// Blocks queued calls during a visit to another town, and while the own one is loading.
class QueueConditionHome final : public Delay::Condition {
public:
    /// Queues a call that concerns the player's present town. It waits until the player is at home, and is dropped if
    /// another town takes the place of this one.
    static void CallInQueue(const OwnerKey& owner, Action<> action, Delay::Conditions conditions,
                            Delay::Priority priority = {});

    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void CheckHome() const { CallConditionModified(); }
    void NoteLoad(std::string& sceneName, const PlayerSceneManager::PreloadedProfileData* otherTown);

    bool isTownReplaced = false;
};

}  // namespace Tolvar::SDK
