#pragma once

#include "core/runtime/UnlockCondition.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class Player;

/// Base of unlock conditions that test a player: the one it was initialised with, or else the local player.
class UnlockConditionPlayer : public UnlockCondition {
public:
    static void Describe(TypeBuilder<UnlockConditionPlayer>& type);

    bool Init(Ref<Tracked> newOwner) override;
    void Unsubscribe() override;
    const Ref<Player>& Owner() const { return player; }

protected:
    bool CheckUnlocked(bool) override { return true; }

private:
    Ref<Player> player;
};

/// Unlocked when all of its conditions are, or with `any` when one is.
class UnlockConditionList final : public UnlockConditionPlayer, public IUnlockConditionList {
public:
    static void Describe(TypeBuilder<UnlockConditionList>& type);

    bool Init(Ref<Tracked> newOwner) override;
    void Unsubscribe() override;
    std::vector<Shared<IUnlockCondition>> Conditions() const override { return conditions; }

protected:
    bool CheckUnlocked(bool showLockMessage) override;

private:
    std::vector<Shared<IUnlockCondition>> conditions;
    bool any = false;
};

}  // namespace Tolvar::SDK
