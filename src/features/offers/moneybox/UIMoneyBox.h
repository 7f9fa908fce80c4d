#pragma once

#include <string>

#include "gui/windows/WindowBase.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class IconPrefab;
class ItemData;
class ModeSwitcher;
class UITimeSlider;
class UIValueSlider;
class UIVideoButton;

/// The window in which the player sees the savings, withdraws some for a video and buys the money box out. It opens by
/// itself when the box unlocks, restarts, reaches its minimum or fills.
class UIMoneyBox final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIMoneyBox>& type);

    enum class WindowMode { Reached, Filled, Unreached };

    /// Starts the purchase and closes the window. Below the minimum amount, it only shows that minimum.
    void Buy();

    void OnCreate() override;

private:
    bool TryOpen() override;
    void OnOpen() override;
    void QueueOpening();
    void SetUpStages();
    void ShowStageHint(SceneObject& mark, double stageCount);
    void Redraw();
    void ShowRewards();
    void OnTick();

    Ref<IconPrefab> currencyIcon;
    Ref<Label> priceText, descriptionText;
    Ref<Button> purchaseButton;
    Ref<UIValueSlider> countSlider;  // A UIMultistageSlider also shows the reward stages.
    Ref<UITimeSlider> timeSlider;
    bool hintAllowed = false;
    std::string unreachedTag = "moneybox_unreached", descriptionTag = "moneybox_description";
    std::string hintTitle = "moneybox_hint_title", hintDescription = "moneybox_hint_decription";
    // These five are optional.
    Ref<ItemData> moneyBoxItem;  // the only currency that this window serves
    Ref<Button> closeButton;
    Ref<UIVideoButton> withdrawButton;
    Ref<GUIList> rewardList;
    Ref<ModeSwitcher> switcher;
};

/// A small window that explains the money box.
class UIMoneyBoxInfo final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIMoneyBoxInfo>& type);

    void OnCreate() override;

private:
    bool TryOpen() override;
    void OnOpen() override;

    Ref<Button> closeButton;  // optional
    Ref<Label> infoText;
    std::string infoTag = "moneybox_info";
};

}  // namespace Tolvar::SDK
