#pragma once

#include <vector>

#include "gui/sliders/UIValueSlider.h"

namespace Tolvar::SDK {

class GUIList;
class UIMultistageItem;

/// A progress bar with markers at its reward stages.
class UIMultistageSlider final : public UIValueSlider {
public:
    static void Describe(TypeBuilder<UIMultistageSlider>& type);

    /// Sets the stages. Values below 0 or above the maximum are placed at 0.
    void SetStages(std::vector<double> values);
    /// Sets the stages as fractions of the maximum.
    void SetStageShares(const std::vector<float>& shares);

    /// Raised with the clicked marker and its stage, as a fraction of the maximum or as a value, respectively.
    Event<SceneObject&, float> OnDelimiterClick;
    Event<SceneObject&, double> OnDelimiterClicked;

    void OnEnable() override;

protected:
    /// Updates the markers once the count has reached its target.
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
