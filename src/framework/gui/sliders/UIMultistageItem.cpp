/*
 * Holds a stage and the bar's count, and derives from the two whether the marker is shown as
 * completed. The mode is computed again whenever either number is set, and a click passes the
 * marker itself to the listeners.
 */
#include "gui/sliders/UIMultistageItem.h"

#include <cmath>

#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/text/Format.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UIMultistageItem::Describe(TypeBuilder<UIMultistageItem>& type) {
    type.Name("UIMultistageItem")
        .Base<GUIItem>()
        .Field("count", &UIMultistageItem::text)
        .Field("pattern", &UIMultistageItem::pattern)
        .Field("actionButton", &UIMultistageItem::actionButton)
        .Field("modeSwitcher", &UIMultistageItem::modeSwitcher);
}

void UIMultistageItem::Init(double stage, double count) {
    value = stage;
    sliderValue = count;
    if (text) text->SetText(Format(pattern, {stage}));
    ShowMode();
    GUIItem::Init();
}

void UIMultistageItem::SetValue(double stage) {
    value = stage;
    ShowMode();
}

void UIMultistageItem::SetSliderValue(double count) {
    // Compares the old count with the new one, so it must come before the assignment. With a stage
    // of 50, a change from 60 to 50 raises the event, but one from 50 to 40 doesn't.
    const bool isCompleted = sliderValue > value && count <= value;
    sliderValue = count;
    ShowMode();
    // Raised last, so that listeners see the new count and mode.
    if (isCompleted) OnStageCompleted.Raise();
}

UIMultistageItem::ItemMode UIMultistageItem::Mode() const {
    // A stage of 12.5 is completed from a count of 12 on.
    return sliderValue >= std::trunc(value) ? ItemMode::Completed : ItemMode::Default;
}

void UIMultistageItem::ShowMode() {
    if (modeSwitcher) modeSwitcher->SetMode(Mode());
}

void UIMultistageItem::OnEnable() {
    if (actionButton) actionButton->OnClick.Add<&UIMultistageItem::HandleClick>(this);
}

void UIMultistageItem::OnDisable() {
    if (actionButton) actionButton->OnClick.Remove<&UIMultistageItem::HandleClick>(this);
}

}  // namespace Tolvar::SDK
