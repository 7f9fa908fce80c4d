/*
 * Places a marker on the bar for each stage and passes clicks on the markers to its own listeners.
 * Stages are stored as values and checked against the maximum, so the maximum must be set before
 * them. PlaceMarks gives the markers the target count, not the one displayed, and AnimationFinish
 * does so again when counting ends.
 */
#include "gui/sliders/UIMultistageSlider.h"

#include "engine/canvas/Rect.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/UIMultistageItem.h"

namespace Tolvar::SDK {

void UIMultistageSlider::Describe(TypeBuilder<UIMultistageSlider>& type) {
    type.Name("UIMultistageSlider")
        .Base<UIValueSlider>()
        .Field("isSliderInverted", &UIMultistageSlider::isSliderInverted)
        .Field("delimiterList", &UIMultistageSlider::delimiterList);
}

void UIMultistageSlider::SetStages(std::vector<double> values) {
    stages = std::move(values);
    for (double& stage : stages) {
        // The negated test also catches NaN. The stage itself is overwritten, so raising the
        // maximum later doesn't bring it back.
        if (!(stage >= 0 && stage <= maxValue)) stage = 0;
    }
    PlaceMarks();
}

void UIMultistageSlider::SetStageShares(const std::vector<float>& shares) {
    std::vector<double> values;
    for (const float share : shares) values.push_back(share * maxValue);
    SetStages(std::move(values));
}

void UIMultistageSlider::OnEnable() {
    UIValueSlider::OnEnable();
    PlaceMarks();
}

float UIMultistageSlider::ShareOf(double stage) const {
    return maxValue > 0 ? static_cast<float>(stage / maxValue) : 0;
}

void UIMultistageSlider::PlaceMarks() {
    if (!delimiterList) return;
    delimiterList->Clear();
    for (int i = 0; i < static_cast<int>(stages.size()); ++i) {
        const double stage = stages[static_cast<size_t>(i)];
        const Ref<UIMultistageItem> mark = delimiterList->GetItem<UIMultistageItem>(i);
        // Anchor the marker's edge at the stage, so that it stays there when the bar is resized.
        Rect& rect = *mark->Find<Rect>();
        // With a maximum of 120, a stage of 30 sits at 0.25, or at 0.75 on an inverted bar, where
        // the marker's right edge is placed instead of its left.
        const float place = isSliderInverted ? 1 - ShareOf(stage) : ShareOf(stage);
        rect.SetPivot({isSliderInverted ? 1.0f : 0.0f, rect.Pivot().y});
        rect.SetAnchors({place, rect.LowerAnchor().y}, {place, rect.UpperAnchor().y});
        rect.SetAnchoredPosition({0, rect.AnchoredPosition().y});
        mark->Init(stage, valueTarget);
        // A marker that the list hands out again may still be subscribed; removing the handler
        // first keeps one click from being reported twice.
        mark->OnClicked.Remove<&UIMultistageSlider::HandleClick>(this);
        mark->OnClicked.Add<&UIMultistageSlider::HandleClick>(this);
    }
}

void UIMultistageSlider::HandleClick(UIMultistageItem& mark) {
    OnDelimiterClick.Raise(mark.GetObject(), ShareOf(mark.Value()));
    OnDelimiterClicked.Raise(mark.GetObject(), mark.Value());
}

void UIMultistageSlider::AnimationFinish() {
    // Raises OnAnimationFinish, so its listeners run before the markers get the new count.
    UIValueSlider::AnimationFinish();
    if (!delimiterList) return;
    for (const Ref<UIMultistageItem>& mark : delimiterList->Items<UIMultistageItem>())
        mark->SetSliderValue(valueTarget);
}

}  // namespace Tolvar::SDK
