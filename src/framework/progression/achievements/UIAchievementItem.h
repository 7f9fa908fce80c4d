#pragma once

#include "gui/lists/GUIItem.h"
#include "gui/lists/PooledScrollPanelItem.h"
#include "progression/achievements/Achievement.h"

namespace Engine {
class Button;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;
class Slider;
class UIVideoButton;

/// A row of the achievements window. The modes of its switcher are the values of AchievementState.
class UIAchievementItem final : public GUIItem, public IPooledScrollPanelItem {
public:
    static void Describe(TypeBuilder<UIAchievementItem>& type);

    /// The list's data for one row.
    struct Info final : Counted {
        Info(Shared<SDK::Achievement> achievement, Action<> checkDone)
            : Achievement(std::move(achievement)), CheckDone(std::move(checkDone)) {}

        /// Returns the key of the display order: waiting rewards first, then those nearest to their goal, and completed
        /// achievements last.
        float SortKey() const;

        Shared<SDK::Achievement> Achievement;
        Action<> CheckDone;
    };

    using GUIItem::Init;
    /// Fills the row. `onChanged` is called after the player has taken a reward through it.
    void Init(Shared<SDK::Achievement> shown, Action<> onChanged);
    const Shared<SDK::Achievement>& Achievement() const { return achievement; }
    AchievementState Mode() const;
    void SetMode(AchievementState mode);
    void TakeRewards();

    const Value& Data() const override { return data; }
    void SetData(const Value& newData) override { data = newData; }
    void OnShow() override;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void ShowTexts() const;
    void ShowSteps() const;
    void ShowReward() const;
    void ShowMedals() const;
    void OfferVideo();
    void NoteChanged();

    Ref<Label> title, description, stepsCount;
    bool useOnlyTitle = false;     // The title takes the goal, and the description is left alone.
    bool isLevelOriented = false;  // Each level has its own title and description.
    std::vector<Ref<Image>> medals = std::vector<Ref<Image>>(5);
    Ref<Slider> progressSlider;
    Ref<Button> takeRewardButton;
    Ref<GUIList> rewardList;
    Ref<ModeSwitcher> switcher;
    // These are optional.
    Ref<Image> icon;
    Ref<Label> levelText;
    Ref<ModeSwitcher> medalSwitcher;  // mode 1 for an endless achievement, else 0
    Ref<UIVideoButton> doubleRewardButton;
    int rewardIncreaseCoef = 2;

    Shared<SDK::Achievement> achievement;
    Action<> checkDone;
    Value data;
};

}  // namespace Tolvar::SDK
