#pragma once

#include "entities/base/EntityBase.h"
#include "items/experience/UnlockConditionLevel.h"

namespace Tolvar::SDK {

/// A map object that takes the player to `targetScene` when it is tapped.
class EntitySceneTeleport final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntitySceneTeleport>& type);

    /// Travels without checking the level.
    void SwapScene() const;

private:
    void Init() override;
    void Deinit() override;
    bool OnOnSelectFirst(bool isCurrentPlayer);

    std::string targetScene;
    Shared<UnlockConditionLevel> conditionLevel;  // optional
};

}  // namespace Tolvar::SDK
