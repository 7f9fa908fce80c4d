#pragma once

#include "gui/videos/IAdActionIdProvider.h"
#include "gui/windows/WindowBase.h"
#include "items/inventory/DisplayType.h"
#include "items/stacks/Item.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;

/// Shows rewards that the caller has already added to the inventory, and offers a video that multiplies them.
class UIDoubleReward : public WindowBase {
public:
    static void Describe(TypeBuilder<UIDoubleReward>& type);

    void Show(const ItemList& items, const std::string& adTag, const std::string& mode);
    void Show(const Shared<Item>& item, const std::string& adTag, const std::string& mode) {
        Show(ItemList{item}, adTag, mode);
    }

protected:
    // Overrides must call the base.
    void OnOpen() override;
    void OnClose() override;

    float increaseCoefficient = 2;

private:
    void Refresh();
    void DoubleReward();

    Ref<Button> takeReward, increaseReward;
    Ref<Label> increaseText;
    std::string doubleLocalTag = "double_reward";
    Ref<GUIList> rewards;
    Ref<ModeSwitcher> modeSwitcher;

    ItemList currentReward;
    std::string doubleRewardTag;
};

/// The base of windows that show received rewards as ItemPrefabCustom widgets, each of which may have a DoubleButton.
class UIDoubleRewardByItem : public WindowBase, public IAdActionIdProvider {
public:
    static void Describe(TypeBuilder<UIDoubleRewardByItem>& type);

    /// `mode` applies to the window and to each widget.
    void Show(const ItemList& items, const std::string& mode);
    std::string AdActionId() const override { return adTag; }

protected:
    UIDoubleRewardByItem() = default;

    virtual void OnCollect() { Close(); }
    /// Lets the rewards fly to their counters. Overrides must call the base.
    void OnClose() override;

    std::string uiMode;
    ItemList reward;

private:
    std::string adTag = "double_reward";
    Ref<ModeSwitcher> modeSwitcher;
    Ref<GUIList> rewardsList;
    Ref<Button> collectButton;
    DisplayType displayType = DisplayType::Normal;
};

}  // namespace Tolvar::SDK
