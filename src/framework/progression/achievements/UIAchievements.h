#pragma once

#include "gui/windows/WindowBase.h"
#include "progression/achievements/UIAchievementItem.h"

namespace Tolvar::SDK {

class PooledScrollPanel;
class UIValueSlider;

/// The window that lists the player's achievements, with waiting rewards first. It refuses to open below the manager's
/// AppearLevel.
class UIAchievements final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIAchievements>& type);

    const std::vector<Shared<Achievement>>& Achievements() const;
    const Ref<PooledScrollPanel>& AchievementsPool() const { return achievementsPool; }

    /// Updates the totals now and the rows in the next frame.
    void LoadAll();
    enum class AutoScroll { No, Yes };
    /// Returns the row of the achievement with this record id. A row that is out of view is null unless the list may
    /// scroll to it.
    Ref<UIAchievementItem> GetItem(int id, AutoScroll autoScroll = AutoScroll::No) const;

    void OnCreate() override;
    void OnDestroy() override { sortedAchievements.clear(); }

private:
    bool TryOpen() override;
    void OnOpen() override { LoadAll(); }
    void OnClose() override;
    void LoadData();
    Routine<> FillList();

    Ref<Button> closeButton;            // optional
    Ref<UIValueSlider> progressSlider;  // optional
    Ref<Label> doneCount;
    Ref<PooledScrollPanel> achievementsPool;

    std::vector<Shared<UIAchievementItem::Info>> sortedAchievements;
    int unlocked = 0, total = 0;  // passed levels and all levels, without those of endless achievements
    RoutineRef<> filling;
};

}  // namespace Tolvar::SDK
