#pragma once

#include "engine/scene/Component.h"
#include "gui/windows/HintData.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

/// Lets a button show a hint beside itself.
class ShowHintController final : public Component {
public:
    static void Describe(TypeBuilder<ShowHintController>& type);

    void OnCreate() override;

private:
    void ShowHint();

    HintData data;
    Ref<Button> button;
};

}  // namespace Tolvar::SDK
