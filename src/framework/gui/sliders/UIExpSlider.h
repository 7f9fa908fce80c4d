#pragma once

#include "gui/sliders/UIValueSlider.h"

namespace Tolvar::SDK {

class Player;

/// Shows the player's experience within the current level. For each level gained, the bar fills up, triggers the
/// level-up celebration and restarts from empty.
class UIExpSlider final : public UIValueSlider {
public:
    static void Describe(TypeBuilder<UIExpSlider>& type);

    static bool IsMaxed() { return instance && instance->maxValue <= instance->valueCurrent; }
    /// Returns whether the bar is still catching up with the player's experience.
    static bool IsUpdating();
    /// Continues with the next level. Called by the level-up window.
    static void Refresh();
    /// Raised when the bar has caught up with the player's experience.
    static StaticEvent<> OnAnimationEnd;

    void Init(double experience) override;

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void SetTargetValue(double value) override;
    void SetValue(double value) override;
    void AnimationFinish() override;

private:
    void HandleLoaded(Player& player);
    void LevelUp();
    void RefreshMaxIndicator();

    static inline Ref<UIExpSlider> instance;

    Ref<Label> levelText;
    Ref<SceneObject> maxText;  // shown instead of the count while the bar is full
    int level = 0;
    int levelLoaded = -1;  // level at load; reset when the bar is first shown
};

}  // namespace Tolvar::SDK
