#pragma once

#include "core/localisation/StringLocale.h"
#include "player/conditions/UnlockConditionPlayer.h"

namespace Tolvar::SDK {

/// Unlocked from a level of the player on.
class UnlockConditionLevel : public UnlockConditionPlayer {
public:
    static void Describe(TypeBuilder<UnlockConditionLevel>& type);

    int RequiredLevel = 1;

    bool Init(Ref<Tracked> newOwner) override;
    void Unsubscribe() override;

protected:
    bool CheckUnlocked(bool showLockMessage) override;

private:
    void HandleLevelUp(Player& player);

    StringLocale needLevelTag = "level_needed", comingSoonTag = "coming_soon";
};

namespace ExUnlockConditionLevel {

/// The level that a condition asks for, or the first one in a list of them; 0 when none does.
int GetUnlockLevel(const Shared<IUnlockCondition>& condition);

}  // namespace ExUnlockConditionLevel

}  // namespace Tolvar::SDK
