#pragma once

#include "core/localisation/StringLocale.h"
#include "core/runtime/UnlockCondition.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class Player;
class WindowBase;

/// Keeps a window from opening until a condition is met. It doesn't block while the player visits someone else.
class WindowBlocker final : public Component {
public:
    static void Describe(TypeBuilder<WindowBlocker>& type);

    void OnStart() override;
    void OnDestroy() override { Deinit(); }

private:
    void Init();
    void Deinit();
    bool TryOpen();
    void OnPlayerLoaded(Player& player);

    Shared<UnlockCondition> condition;
    const Type* windowType = nullptr;
    bool useCustomMessage = false;  // otherwise the condition shows its own message
    StringLocale messageTag;

    Ref<WindowBase> window;
};

}  // namespace Tolvar::SDK
