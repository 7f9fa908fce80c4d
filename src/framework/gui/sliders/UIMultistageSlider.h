#pragma once

#include <vector>

#include "gui/sliders/UIValueSlider.h"

namespace Tolvar::SDK {

class GUIList;
class UIMultistageItem;

/// A bar with marks at the stages where something is to be had.
class UIMultistageSlider final : public UIValueSlider {
public:
    static void Describe(TypeBuilder<UIMultistageSlider>& type);

    /// What lies beyond the maximum, or below 0, stands at 0.
    void SetStages(std::vector<double> values);
    /// As shares of the maximum.
    void SetStageShares(const std::vector<float>& shares);

    /// With the object of the mark and its stage, as a share of the maximum or as a value.
    Event<SceneObject&, float> OnDelimiterClick;
    Event<SceneObject&, double> OnDelimiterClicked;

    void OnEnable() override;

protected:
    /// The marks light up when the count has arrived.
    void AnimationFinish() override;

private:
    void PlaceMarks();
    float ShareOf(double stage) const;
    void HandleClick(UIMultistageItem& mark);

    bool isSliderInverted = false;  // marks are counted from the right end
    Ref<GUIList> delimiterList;
    std::vector<double> stages;
};

}  // namespace Tolvar::SDK
