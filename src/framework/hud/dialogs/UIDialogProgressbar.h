#pragma once

#include "hud/dialogs/UIDialogPart.h"

namespace Engine {
class Button;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

class UIValueSlider;

/// A progress bar that shows a count against a maximum, a storage's size before an upgrade, or a countdown that can be
/// sped up.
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
    Ref<Label> speedUpPrice;          // This field and the two above are optional.
    std::string pattern = "{0}+{1}";  // Formats a storage's current size and its increase.

    Shared<const GUIController::TimerProgressbar> currentTimer;
    Ref<UIDialog> shownIn;
};

}  // namespace Tolvar::SDK
