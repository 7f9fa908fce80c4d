/*
 * Draws one achievement in a reusable list row and lets the player take its reward. The list
 * stores an Info through SetData, and OnShow unpacks it into Init, which redraws the texts, mode,
 * steps, reward and medals. A taken reward or a watched video ends in NoteChanged, which redraws
 * the row and then calls the callback that came with the data. Init has to run before the other
 * drawing methods, as they read the achievement without testing it.
 */
#include "progression/achievements/UIAchievementItem.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/Slider.h"
#include "gui/videos/UIVideoButton.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "presentation/modes/ModeSwitcher.h"
#include "presentation/tweeners/TweenScale.h"

namespace Tolvar::SDK {

void UIAchievementItem::Describe(TypeBuilder<UIAchievementItem>& type) {
    type.Base<GUIItem>()
        .Field("title", &UIAchievementItem::title)
        .Field("useOnlyTitle", &UIAchievementItem::useOnlyTitle)
        .Field("description", &UIAchievementItem::description)
        .Field("isLevelOriented", &UIAchievementItem::isLevelOriented)
        .Field("icon", &UIAchievementItem::icon)
        .Field("medals", &UIAchievementItem::medals)
        .Field("medalSwitcher", &UIAchievementItem::medalSwitcher)
        .Field("progressSlider", &UIAchievementItem::progressSlider)
        .Field("stepsCount", &UIAchievementItem::stepsCount)
        .Field("levelText", &UIAchievementItem::levelText)
        .Field("takeRewardButton", &UIAchievementItem::takeRewardButton)
        .Field("doubleRewardButton", &UIAchievementItem::doubleRewardButton)
        .Field("rewardIncreaseCoef", &UIAchievementItem::rewardIncreaseCoef)
        .Field("rewardList", &UIAchievementItem::rewardList)
        .Field("switcher", &UIAchievementItem::switcher);
}

// Smaller keys come first. At progress 0.25 an achievement without a waiting reward gets 0.75, an
// unlocked one gets 1 - 0.25 - 1 = -0.25, and a completed one gets a fixed 5 - 1 = 4.
float UIAchievementItem::Info::SortKey() const {
    constexpr float ReadyBonus = 1, RewardedPenalty = 5;
    // The steps of a completed achievement may be far past its goal, which must not move it to the front.
    if (Achievement->IsCompleted()) return RewardedPenalty - ReadyBonus;
    return 1 - static_cast<float>(Achievement->Progress()) - (Achievement->IsUnlocked() ? ReadyBonus : 0) +
           (Achievement->IsRewarded() ? RewardedPenalty : 0);
}

void UIAchievementItem::OnEnable() {
    constexpr float AppearSeconds = 0.2f;
    TweenScaleMulti::Begin(GetObject(), AppearSeconds, {1, 1, 1}, {{0.1f, 0.1f, 0.1f}, {1.1f, 1.1f, 1.1f}, {1, 1, 1}});
    // Paired with the removal in OnDisable, so a row that is switched off and on again doesn't
    // handle one click twice.
    if (takeRewardButton) takeRewardButton->OnClick.Add<&UIAchievementItem::TakeRewards>(this);
}

void UIAchievementItem::OnDisable() {
    if (takeRewardButton) takeRewardButton->OnClick.Remove<&UIAchievementItem::TakeRewards>(this);
}

void UIAchievementItem::OnDestroy() {
    checkDone = {};
    data = {};
}

void UIAchievementItem::OnShow() {
    // Data of another type, or none, leaves the row as it was.
    if (const auto* info = dynamic_cast<const Info*>(data.Target())) Init(info->Achievement, info->CheckDone);
}

void UIAchievementItem::Init(Shared<SDK::Achievement> shown, Action<> onChanged) {
    GUIItem::Init();
    achievement = std::move(shown);
    checkDone = std::move(onChanged);
    ShowTexts();
    switcher->ResetMode();
    SetMode(achievement->State());
    ShowSteps();
    // The reward list isn't touched for a rewarded achievement.
    if (!achievement->IsRewarded()) ShowReward();
    ShowMedals();
    if (doubleRewardButton) OfferVideo();
}

AchievementState UIAchievementItem::Mode() const { return static_cast<AchievementState>(switcher->Mode()); }

void UIAchievementItem::SetMode(AchievementState mode) { switcher->SetMode(mode); }

void UIAchievementItem::ShowTexts() const {
    if (useOnlyTitle) {
        title->SetText(achievement->TitleWithNeedCount());
    } else {
        title->SetText(isLevelOriented ? achievement->LevelTitle() : achievement->Title());
        description->SetText(isLevelOriented ? achievement->LevelDescription() : achievement->Description());
    }
    if (levelText) levelText->SetText(std::to_string(achievement->LevelIndex()));
}

// Shows steps and goal with up to seven significant digits: 3 of 10 gives "3/10", while 12345678
// would turn into 1.234568E+07. A completed achievement shows the word for the maximum and a full
// bar, since its steps may exceed the goal.
void UIAchievementItem::ShowSteps() const {
    const bool isCompleted = achievement->IsCompleted();
    const auto steps = static_cast<float>(achievement->Steps()), goal = static_cast<float>(achievement->MaxSteps());
    stepsCount->SetText(isCompleted ? Language::Get("max") : fmt::format("{:.7G}/{:.7G}", steps, goal));
    progressSlider->SetValue(isCompleted ? 1 : static_cast<float>(achievement->Progress()));
}

void UIAchievementItem::ShowReward() const {
    const std::vector<ItemLight>& reward = achievement->Level().Reward;
    // The first entry decides for the whole reward: if its item has no data, the list is hidden.
    const bool hasReward = !reward.empty() && reward.front().data;
    rewardList->GetObject().SetActive(hasReward);
    if (!hasReward) return;
    rewardList->Clear();
    int position = 0;
    for (const ItemLight& item : reward) rewardList->GetItem<ItemPrefab>(position++)->Init(item.data, item.count);
}

void UIAchievementItem::ShowMedals() const {
    if (icon) icon->SetSprite(achievement->Icon());
    if (medalSwitcher) medalSwitcher->SetMode(achievement->IsUnlimited() ? 1 : 0);
    const std::vector<AchievementLevel>& levels = achievement->AllLevels();
    for (size_t i = 0; i < medals.size(); ++i) {
        // With goals of 10, 50 and 100 and 60 steps, the first two medals are on and the third is
        // off. Medals beyond the last level stay off.
        if (medals[i]) medals[i]->SetEnabled(i < levels.size() && achievement->Steps() >= levels[i].Goal);
    }
}

void UIAchievementItem::OfferVideo() {
    auto items = std::make_shared<ItemList>(ItemLight::AsItems(achievement->Level().Reward));
    // With the default factor of 2, a reward of 50 is offered as 100.
    for (const Shared<Item>& item : *items) item->SetCount(item->Count() * rewardIncreaseCoef);
    // The row may show another achievement by the time the video ends.
    const auto onWatched = [this, watched = achievement, levelIndex = achievement->LevelIndex()] {
        // The video counts only for the level it was offered for. If that level has passed or its
        // reward has been taken meanwhile, nothing happens.
        if (!watched->Data() || watched->LevelIndex() != levelIndex || watched->IsRewarded()) return;
        watched->TryUnlock(SDK::Achievement::Forced::Yes);
        NoteChanged();
    };
    doubleRewardButton->Init(std::move(items), Action<>(this, onWatched), {}, &doubleRewardButton->GetObject());
}

void UIAchievementItem::TakeRewards() {
    // The reward is given only in the Unlocked state. A click in another state just refreshes the
    // row and notifies the list.
    if (achievement->State() == AchievementState::Unlocked) achievement->GetReward(&takeRewardButton->GetObject());
    NoteChanged();
}

void UIAchievementItem::NoteChanged() {
    // Init takes both arguments by value, so the row can pass its own fields although Init
    // overwrites them.
    Init(achievement, checkDone);
    // Calls a copy, because the callback may refill the list and replace checkDone while it is
    // still running.
    if (const Action<> notify = checkDone) notify();
}

}  // namespace Tolvar::SDK
