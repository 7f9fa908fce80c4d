#pragma once

#include "player/conditions/UnlockConditionPlayer.h"

namespace Tolvar::SDK::Network {

/// Unlocked once the server has answered that the player's account has a game profile. From then on, the player must be
/// able to reach the towns in it, also from a new town.
class UnlockConditionGameProfile final : public UnlockConditionPlayer {
public:
    static void Describe(TypeBuilder<UnlockConditionGameProfile>& type) { type.Base<UnlockConditionPlayer>(); }

    bool Init(Ref<Tracked> newOwner) override;
    void Unsubscribe() override;

protected:
    bool CheckUnlocked(bool) override;
};

}  // namespace Tolvar::SDK::Network
