#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

/// Makes a button open a window, a page of the bank, or the window of the player's entity of some record.
class ShowUIController final : public Component {
public:
    static void Describe(TypeBuilder<ShowUIController>& type);

    void ShowInterface();

    void OnCreate() override;

private:
    Ref<Button> button;
    bool closeAllWindows = false;
    const Type* target = nullptr;
    bool bankPage = false;
    int itemId = 0;     // the page of the bank
    int entityId = -1;  // the record, if the target is an entity window
};

}  // namespace Tolvar::SDK
