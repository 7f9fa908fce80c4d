/*
 * Drives two windows for received rewards. In the first, Show() stores the list and ad tag,
 * OnOpen() binds the buttons, and Refresh() draws the list. Closing plays the effects for whatever
 * is left in currentReward, so the video path empties that list before it closes. The second
 * window fills its widgets in Show() before opening, and on closing plays each effect from the
 * widget of its item.
 */
#include "itemgui/rewards/UIDoubleReward.h"

#include <algorithm>

#include "core/facades/AdsTolvar.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefabCustom.h"
#include "items/inventory/PlayerItems.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UIDoubleReward::Describe(TypeBuilder<UIDoubleReward>& type) {
    type.Name("UIDoubleReward")
        .Base<WindowBase>()
        .Field("takeReward", &UIDoubleReward::takeReward)
        .Field("increaseReward", &UIDoubleReward::increaseReward)
        .Field("increaseText", &UIDoubleReward::increaseText)
        .Field("doubleLocalTag", &UIDoubleReward::doubleLocalTag)
        .Field("rewards", &UIDoubleReward::rewards)
        .Field("increaseCoefficient", &UIDoubleReward::increaseCoefficient)
        .Field("modeSwitcher", &UIDoubleReward::modeSwitcher);
}

void UIDoubleReward::Show(const ItemList& items, const std::string& adTag, const std::string& mode) {
    currentReward = items;
    doubleRewardTag = adTag;
    if (modeSwitcher) modeSwitcher->SetMode(mode);
    // When Open() reports false for a window that is already open, the new list is drawn here
    // instead of in OnOpen().
    if (!Open() && IsOpened()) Refresh();
}

void UIDoubleReward::OnOpen() {
    subscriptions.Add(takeReward->OnClick, this, [this] { Close(); });
    subscriptions.Add<&UIDoubleReward::DoubleReward>(increaseReward->OnClick, this);
    Refresh();
}

void UIDoubleReward::Refresh() {
    if (increaseText) {
        // The localised text fits only a coefficient of exactly 2. A coefficient of 3 gives "x3",
        // and 2 without a translation gives "x2".
        const bool hasText = increaseCoefficient == 2 && Language::Has(doubleLocalTag);
        increaseText->SetText(hasText ? Language::Get(doubleLocalTag) : fmt::format("x{}", increaseCoefficient));
    }
    rewards->Clear();
    for (const Shared<Item>& item : currentReward) rewards->GetItem<ItemPrefab>()->Init(item);
    increaseReward->GetObject().SetActive(AdsTolvar::RewardVideoReady(doubleRewardTag));
}

// The counters wait for these effects, also if the player closes the window with the back key.
void UIDoubleReward::OnClose() {
    // The exchange empties the list first, so closing again plays nothing twice.
    for (const Shared<Item>& item : std::exchange(currentReward, {})) {
        PlayerItems::Current()->EffectPlay(item->ID(), item->Count(), &GetObject(), DisplayType::Normal, false);
    }
}

// The rewards are captured now, so that the player gets what was on show even if the window changes during the video.
void UIDoubleReward::DoubleReward() {
    const auto onComplete = [this, items = currentReward, factor = increaseCoefficient](bool isWatched) {
        if (!isWatched) return;
        PlayerItems& inventory = *PlayerItems::Current();
        for (const Shared<Item>& item : items) {
            const double count = item->Count();
            // The single amount is already in the inventory, so only the surplus is added, while
            // the effect shows the total. For 5 items and a factor of 3, this adds 10 and plays
            // the effect for 15.
            inventory.AddItem(item->ID(), count * (factor - 1), &GetObject(), ProcessMethod::NoCheck,
                              DisplayType::Hidden);
            inventory.EffectPlay(item->ID(), count * factor, &GetObject(), DisplayType::Normal, false);
        }
        // If Show() has replaced the list during the video, the new list is kept and Close() plays
        // its effects.
        if (currentReward == items) currentReward.clear();
        Close();
    };
    AdsTolvar::ShowRewardVideo(Action<bool>(this, onComplete), doubleRewardTag);
}

// UIDoubleRewardByItem ------------------------------------------------------------------------------------------------

void UIDoubleRewardByItem::Describe(TypeBuilder<UIDoubleRewardByItem>& type) {
    type.Name("UIDoubleRewardByItem")
        .Base<WindowBase>()
        .Field("uiMode", &UIDoubleRewardByItem::uiMode)
        .Field("adTag", &UIDoubleRewardByItem::adTag)
        .Field("modeSwitcher", &UIDoubleRewardByItem::modeSwitcher)
        .Field("rewardsList", &UIDoubleRewardByItem::rewardsList)
        .Field("collectButton", &UIDoubleRewardByItem::collectButton)
        .Field("displayType", &UIDoubleRewardByItem::displayType);
}

void UIDoubleRewardByItem::Show(const ItemList& items, const std::string& mode) {
    reward = items;
    if (modeSwitcher) {
        modeSwitcher->ResetMode();
        // A negative index is raised to 0, which selects the first mode.
        modeSwitcher->SetMode(std::max(modeSwitcher->ModeIndex(mode), 0));
    }
    rewardsList->Clear();
    for (const Shared<Item>& item : reward) {
        rewardsList->GetItem<ItemPrefabCustom>()->Init(item->Data(), fmt::format("{}", item->Count()), mode);
    }
    subscriptions.Add<&UIDoubleRewardByItem::OnCollect>(collectButton->OnClick, this);
    Open();
}

void UIDoubleRewardByItem::OnClose() {
    int index = 0;
    for (const Shared<Item>& item : std::exchange(reward, {})) {
        // Pairs items with widgets by position. This relies on rewardsList keeping the order in
        // which Show() filled it.
        SceneObject& widget = (*rewardsList)[index++]->GetObject();
        PlayerItems::Current()->EffectPlay(item->ID(), item->Count(), &widget, displayType, false);
    }
}

}  // namespace Tolvar::SDK
