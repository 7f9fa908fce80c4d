#pragma once

#include "core/localisation/StringLocale.h"
#include "player/conditions/UnlockConditionPlayer.h"

namespace Tolvar::SDK {

/// Unlocked once the player has reached a given level.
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

/// Returns the level that `condition` requires (for a list, the first one found), or 0 if it requires none.
int GetUnlockLevel(const Shared<IUnlockCondition>& condition);

}  // namespace ExUnlockConditionLevel

}  // namespace Tolvar::SDK
