#pragma once

#include "gui/sliders/UIValueSlider.h"

namespace Tolvar::SDK {

class Player;

/// The player's experience within the level. When a level is gained the bar runs up to full, shows the next level and
/// begins anew, level by level, and calls for the celebration at each.
class UIExpSlider final : public UIValueSlider {
public:
    static void Describe(TypeBuilder<UIExpSlider>& type);

    static bool IsMaxed() { return instance && instance->maxValue <= instance->valueCurrent; }
    /// Whether it still has to show something that has already happened.
    static bool IsUpdating();
    /// Goes on to the next level: for the window that celebrated the last one.
    static void Refresh();
    /// It shows what the player has.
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
    Ref<SceneObject> maxText;  // in place of the count while the bar is full
    int level = 0;
    int levelLoaded = -1;  // until it is shown first
};

}  // namespace Tolvar::SDK
