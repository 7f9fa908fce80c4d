/*
 * Offers a quest's reward and holds the quest until the reward is claimed and its display has had
 * time to finish. Begin puts the reward up; a manual claim, or TryCollect in the automatic modes,
 * leads through OnQuestClaimed to StartWaiting, whose routine completes the stage. `gotExp`
 * records that an experience animation is still expected, and `windowSubsribed` that a window
 * opened here has yet to close.
 */
#include "progression/quests/QuestActionPutReward.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "gui/sliders/UIExpSlider.h"
#include "gui/windows/GUIManager.h"
#include "items/inventory/PlayerItems.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

void QuestActionPutReward::Describe(TypeBuilder<QuestActionPutReward>& type) {
    type.Base<QuestActions::QuestRewardReciever>()
        .Constant("Name", "Quests/Internal/Quest Collect Reward")
        .Constant("Description",
                  "Выкладывает награду за квест в меню где игрок вручную должен её забрать. После действия игрока "
                  "квест продолжается с этого момента.");
}

void QuestActionPutReward::Begin() {
    quest = dynamic_cast<QuestActions*>(Root());
    if (!quest || !quest->Orders) {
        Log::Warning("Can be used in quests only!");
        return Complete();
    }
    gotExp =
        std::ranges::count(quest->GetReward(), Item::ExperienceID(), [](const auto& item) { return item->ID(); }) > 0;
    Listen(QuestManager::OnQuestClaimed, [this](QuestData& claimed) {
        if (quest->OwnerQuest == &claimed) StartWaiting();
    });
    if (gotExp) Listen(UIExpSlider::OnAnimationEnd, [this] { HandleExperienceShown(); });
    // The listeners are registered first, so a claim made during this call is noticed too.
    QuestManager::Current()->PutReward(quest->Orders);

    if (CollectMode == QuestActions::AutoCollectMode::Manual) return;
    Listen(QuestManager::OnQuestUpdateProgress, [this](Ref<QuestActions> act) {
        if (act == quest) TryCollect();
    });
    // A quest that is already complete may send no further progress update, so one attempt is made
    // right away.
    TryCollect();
}

void QuestActionPutReward::End() {
    StopAll();
    windowSubsribed = nullptr;
}

void QuestActionPutReward::TryCollect() {
    // The window check keeps further progress updates from opening the window again. If the
    // inventory has no room for the reward, the attempt is dropped and the next update retries it.
    if (quest->IsClaimed || windowSubsribed || !quest->IsComplete()) return;
    if (!PlayerItems::Current()->CanAddItems(quest->GetReward())) return;
    const std::vector<Ref<IQuestWindow>> windows = GUIManager::GetWindows<IQuestWindow>();
    // AutoOpen falls back to a direct claim if there is no quest window.
    if (CollectMode != QuestActions::AutoCollectMode::AutoOpen || windows.empty()) return Claim();

    windowSubsribed = dynamic_cast<WindowBase*>(windows.front().Get());
    subscriptions.Add<&QuestActionPutReward::Claim>(windowSubsribed->OnThisClosed, this);
    windows.front()->Open(quest->Orders, IQuestWindow::Mode::Claim);
}

void QuestActionPutReward::Claim() {
    // Clears the field before claiming. It is null when TryCollect claims directly, and then there
    // is no subscription to remove.
    if (const Ref<WindowBase> window = std::exchange(windowSubsribed, nullptr)) {
        subscriptions.Remove<&QuestActionPutReward::Claim>(window->OnThisClosed, this);
    }
    // A successful claim starts the wait through OnQuestClaimed.
    if (quest->Orders->IsComplete || !QuestManager::Current()->GetReward(quest->Orders)) StartWaiting();
}

void QuestActionPutReward::HandleExperienceShown() {
    // An animation that ends while this reward is still pending belongs to something else and is
    // ignored.
    if (!gotExp || std::ranges::count(QuestManager::Current()->GetRewardsPending(), quest->Orders) > 0) return;
    gotExp = false;
    // Replaces the running wait of up to 5 seconds with the short pause, which applies now that
    // `gotExp` is false.
    waiting.Stop();
    StartWaiting();
}

void QuestActionPutReward::StartWaiting() {
    subscriptions.Remove<&QuestActionPutReward::StartWaiting>(GUIManager::OnWindowClosed, this);
    if (!waiting.IsRunning()) waiting = Start(WaitAndComplete());
}

Routine<> QuestActionPutReward::WaitAndComplete() {
    constexpr double LongestExperienceAnimation = 5, Pause = 0.1;
    co_await Seconds(gotExp ? LongestExperienceAnimation : Pause);
    // If the animation never reported its end, the stage completes after the 5 seconds even with
    // windows open. After the short pause, an open window postpones completion: the next window to
    // close starts the wait again.
    if (!std::exchange(gotExp, false) && GUIManager::AnyWindowsOpened()) {
        subscriptions.Add<&QuestActionPutReward::StartWaiting>(GUIManager::OnWindowClosed, this);
    } else {
        Complete();
    }
}

}  // namespace Tolvar::SDK
