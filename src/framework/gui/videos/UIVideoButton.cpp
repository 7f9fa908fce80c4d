/*
 * Offers rewards for watching a video. The Init overloads all end in the one that stores the tag,
 * owner and callback and calls Refresh, which redraws the rewards and derives the mode from the
 * state of the ads. Ad events trigger the same Refresh. A click leads to RunVideo, which grants
 * the rewards and runs the callback after the video.
 */
#include "gui/videos/UIVideoButton.h"

#include "core/facades/AdsTolvar.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/text/Format.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "gui/videos/WatchVideo.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UIVideoButton::Describe(TypeBuilder<UIVideoButton>& type) {
    type.Base<Component>()
        .Field("actionId", &UIVideoButton::actionId)
        .Field("rewards", &UIVideoButton::initialRewards)
        .Field("button", &UIVideoButton::button)
        .Field("rewardList", &UIVideoButton::rewardList)
        .Field("pattern", &UIVideoButton::pattern)
        .Field("displayType", &UIVideoButton::displayType)
        .Field("useAsBlackList", &UIVideoButton::useAsBlackList)
        .Field("whiteListInRewardList", &UIVideoButton::whiteListInRewardList)
        .Field("filterList", &UIVideoButton::filterList)
        .Field("modeSwitcher", &UIVideoButton::modeSwitcher)
        .Field("owner", &UIVideoButton::owner)
        .Operation("RunVideo", &UIVideoButton::RunVideo);
}

// Sets the list that ShowRewards and RunVideo dereference, so it must run before them.
void UIVideoButton::OnFilled() { rewards = std::make_shared<ItemList>(ItemLight::AsItems(initialRewards)); }

void UIVideoButton::OnCreate() {
    AdsTolvar::OnVideoReady.Add<&UIVideoButton::Refresh>(this);
    AdsTolvar::OnVideoShown.Add<&UIVideoButton::Refresh>(this);
    if (button) button->OnClick.Add<&UIVideoButton::RunVideo>(this);
}

void UIVideoButton::Init(Action<> onWatch, const std::string& actionID, Ref<SceneObject> newOwner) {
    // An empty ID or a null owner keeps the previous value, whereas the callback is replaced even
    // by an empty one.
    if (!actionID.empty()) actionId = actionID;
    if (newOwner) owner = newOwner;
    onWatchVideo = std::move(onWatch);
    Refresh();
}

void UIVideoButton::Init(const Shared<Item>& reward, Action<> onWatch, const std::string& actionID,
                         Ref<SceneObject> newOwner) {
    // Without a reward, the current list stays in use.
    Init(reward ? std::make_shared<ItemList>(1, reward) : rewards, std::move(onWatch), actionID, newOwner);
}

void UIVideoButton::Init(std::shared_ptr<ItemList> sharedRewards, Action<> onWatch, const std::string& actionID,
                         Ref<SceneObject> newOwner) {
    // Null becomes an empty list, so the pointer stays valid to dereference. The list is shared
    // with the caller, whose later changes appear at the next Refresh.
    rewards = sharedRewards ? std::move(sharedRewards) : std::make_shared<ItemList>();
    Init(std::move(onWatch), actionID, newOwner);
}

void UIVideoButton::SetMode(Modes newMode) {
    mode = newMode;
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

void UIVideoButton::Refresh() {
    if (rewardList) ShowRewards();
    // The remaining count decides first: with none left, even a loaded ad doesn't make the button
    // ready. Loading means that views are left but no ad is ready yet.
    if (actionId.empty() || AdsTolvar::GetLeftCount(actionId) < 1) {
        SetMode(Modes::HasNotVideo);
    } else {
        SetMode(AdsTolvar::RewardVideoReady(actionId) ? Modes::Ready : Modes::Loading);
    }
}

bool UIVideoButton::IsListed(const Item& item) const { return std::ranges::count(filterList, item.Data()) > 0; }

void UIVideoButton::ShowRewards() const {
    rewardList->Clear();
    int index = 0;
    for (const Shared<Item>& item : *rewards) {
        if (whiteListInRewardList && !filterList.empty() && !IsListed(*item)) continue;
        // The index counts only the rewards that are shown, so skipped ones leave no gaps in the
        // row.
        rewardList->GetItem<IconPrefab>(index++)->Init(item->Icon(), Format(pattern, {item->Count()}));
    }
}

// The rewards and the callback are captured now, so that they are granted even if the button is reused or destroyed
// while the video plays.
void UIVideoButton::RunVideo() {
    ItemList granted = *rewards;
    if (!filterList.empty()) {
        // Works on the copy, so the offer itself stays whole. With gold in the filter and rewards
        // of gold and wood, a black list leaves wood and a white list leaves gold.
        std::erase_if(granted, [this](const Shared<Item>& item) { return IsListed(*item) == useAsBlackList; });
    }
    const auto onWatched = [granted, source = owner, display = displayType, onWatch = onWatchVideo] {
        if (!granted.empty()) PlayerItems::Current()->AddItems(granted, source.Get(), ProcessMethod::NoCheck, display);
        // The callback's target may be gone by now. The items are added before this and don't
        // depend on it, and the callback also runs if the filter left no items.
        if (onWatch.IsLiving()) onWatch();
    };
    // The action is tied to the player's items and not to this button, which may not outlast the
    // video.
    WatchVideo(actionId, Action<>(PlayerItems::Current().Get(), onWatched));
}

}  // namespace Tolvar::SDK
