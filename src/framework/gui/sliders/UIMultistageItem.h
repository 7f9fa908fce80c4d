#pragma once

#include "gui/lists/GUIItem.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

class ModeSwitcher;

/// A stage marker on a bar, which lights up when the count reaches it.
class UIMultistageItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<UIMultistageItem>& type);

    enum class ItemMode { Default, Completed };

    using GUIItem::Init;
    void Init(double stage, double count);
    double Value() const { return value; }
    void SetValue(double stage);
    /// Returns the bar's current count.
    double SliderValue() const { return sliderValue; }
    void SetSliderValue(double count);
    ItemMode Mode() const;

    /// Raised when the count drops from above the stage to the stage or below it.
    Event<> OnStageCompleted;
    Event<UIMultistageItem&> OnClicked;

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowMode();
    void HandleClick() { OnClicked.Raise(*this); }

    Ref<Label> text;
    std::string pattern = "{0:N0}";
    Ref<Button> actionButton;
    Ref<ModeSwitcher> modeSwitcher;
    double value = 0, sliderValue = 0;
};

}  // namespace Tolvar::SDK
