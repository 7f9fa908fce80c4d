/*
 * Builds the achievements window in two phases. LoadAll collects and sorts the data and shows the
 * totals at once, while the FillList routine hands the rows to the pool a frame later. Each row
 * carries LoadAll as its callback, so taking a reward rebuilds the whole list.
 */
#include "progression/achievements/UIAchievements.h"

#include <algorithm>

#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/PooledScrollPanel.h"
#include "gui/sliders/UIValueSlider.h"
#include "gui/toasts/SoaringText.h"
#include "progression/achievements/AchievementManager.h"

namespace Tolvar::SDK {

void UIAchievements::Describe(TypeBuilder<UIAchievements>& type) {
    type.Base<WindowBase>()
        .Field("closeButton", &UIAchievements::closeButton)
        .Field("doneCount", &UIAchievements::doneCount)
        .Field("progressSlider", &UIAchievements::progressSlider)
        .Field("achievementsPool", &UIAchievements::achievementsPool);
}

void UIAchievements::OnCreate() {
    if (closeButton) closeButton->OnClick.Add(this, [this] { Close(); });
}

const std::vector<Shared<Achievement>>& UIAchievements::Achievements() const {
    return AchievementManager::Current()->Achievements();
}

// A refused opening shows a toast based on the level from which the window is available.
bool UIAchievements::TryOpen() {
    constexpr float ToastSeconds = 1;
    const AchievementManager& manager = *AchievementManager::Current();
    if (!manager.IsAvailable()) SoaringText::Show(manager.AppearLevel(), ToastSeconds);
    return manager.IsAvailable();
}

void UIAchievements::OnClose() {
    filling.Stop();
    // A stopped routine doesn't reach its own last line, so the flag is cleared here.
    isLoading = false;
}

void UIAchievements::LoadAll() {
    if (!IsOpened()) return;  // A video may end after the window has closed.
    isLoading = true;
    LoadData();
    doneCount->SetText(fmt::format("{}/{}", unlocked, total));
    if (progressSlider) {
        progressSlider->SetInstant(0, total);
        progressSlider->Set(unlocked, total);
    }
    Restart(filling, FillList());
}

void UIAchievements::LoadData() {
    using Info = UIAchievementItem::Info;
    sortedAchievements.clear();
    unlocked = total = 0;
    for (const Shared<Achievement>& achievement : Achievements()) {
        sortedAchievements.push_back(MakeShared<Info>(achievement, Bind<&UIAchievements::LoadAll>(this)));
        // Endless achievements are listed but left out of the totals.
        if (achievement->IsUnlimited()) continue;
        // LevelIndex equals the number of passed levels until the last one is done. With a highest
        // index of 4, index 2 counts as 2 of 5, and a completed achievement as 4 + 1 = 5 of 5.
        unlocked += achievement->LevelIndex() + (achievement->IsCompleted() ? 1 : 0);
        total += achievement->MaxLevelIndex() + 1;
    }
    // The sort is stable, so achievements with equal keys keep the manager's order.
    std::ranges::stable_sort(sortedAchievements, {}, [](const Shared<Info>& info) { return info->SortKey(); });
}

Routine<> UIAchievements::FillList() {
    co_await Frame();
    achievementsPool->Set(sortedAchievements);
    co_await Frame();
    isLoading = false;
}

Ref<UIAchievementItem> UIAchievements::GetItem(int id, AutoScroll autoScroll) const {
    using Info = UIAchievementItem::Info;
    using Scrolls = PooledScrollPanel::Forced;
    // Searches the list's data by record id, then casts the row found. No row gives null.
    const auto hasId = [id](const Info& info) { return info.Achievement->ID() == id; };
    const Scrolls scrolls = autoScroll == AutoScroll::Yes ? Scrolls::Yes : Scrolls::No;
    return dynamic_cast<UIAchievementItem*>(achievementsPool->Find<Info>(hasId, scrolls).Get());
}

}  // namespace Tolvar::SDK
