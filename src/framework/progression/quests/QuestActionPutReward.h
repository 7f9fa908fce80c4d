#pragma once

#include "progression/quests/QuestActions.h"

namespace Tolvar::SDK {

class WindowBase;

/// A window that shows a running quest.
class IQuestWindow {
public:
    virtual ~IQuestWindow() = default;
    /// Whether the player can claim the reward in the window.
    enum class Mode { ViewOnly, Claim };
    virtual void Open(const Ref<QuestActionsOrder>& order, Mode mode) = 0;
};

/// The last stage of an act with objectives. It makes the reward available and waits for the claim. It then completes
/// once the experience bar has caught up and the windows are closed.
class QuestActionPutReward final : public QuestActions::QuestRewardReciever {
public:
    static void Describe(TypeBuilder<QuestActionPutReward>& type);

private:
    void Begin() override;
    void End() override;

    /// Claims the reward or opens the quest window, if the objectives are met and the reward fits the storages.
    void TryCollect();
    void Claim();
    void HandleExperienceShown();
    void StartWaiting();
    Routine<> WaitAndComplete();

    Ref<QuestActions> quest;
    bool gotExp = false;
    Ref<WindowBase> windowSubsribed;
    RoutineRef<> waiting;
};

}  // namespace Tolvar::SDK
