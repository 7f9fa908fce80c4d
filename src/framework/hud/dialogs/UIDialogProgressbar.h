#pragma once

#include "hud/dialogs/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

class UIValueSlider;

/// A count against a maximum, the size of a storage before its next upgrade, or a countdown that can be sped up.
class UIDialogProgressbar final : public UIDialogPart {
public:
    static void Describe(TypeBuilder<UIDialogProgressbar>& type);

    void Init(UIDialog& dialog, const GUIController::DialogElement& element) override;
    void OnDisable() override;

private:
    void Tick();

    Ref<UIValueSlider> slider;
    Ref<Label> fillText;
    Ref<Image> icon;
    Ref<Button> speedUpButton;
    Ref<Label> speedUpPrice;          // these three may be missing
    std::string pattern = "{0}+{1}";  // of a storage: its size, and what it gains

    Shared<const GUIController::TimerProgressbar> currentTimer;
    Ref<UIDialog> shownIn;
};

}  // namespace Tolvar::SDK
