#pragma once

#include "core/runtime/UnlockCondition.h"
#include "engine/scene/Component.h"
#include "engine/types/DesignerEvent.h"

namespace Tolvar::SDK {

class Player;

/// Hides its object at the start of each profile load until a condition is unlocked, then runs the configured actions.
class OnUnlockConditions final : public Component {
public:
    static void Describe(TypeBuilder<OnUnlockConditions>& type);

    void Activate();
    void Deactivate();

    void OnCreate() override;
    void OnDestroy() override { DeInit(); }

private:
    void Init(Player& player);
    void DeInit();
    void TryActivate();
    void SetActive(bool isActive);

    Shared<IUnlockCondition> condition;
    bool activate = true;
    DesignerEvent action;
};

}  // namespace Tolvar::SDK
