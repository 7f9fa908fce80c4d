/*
 * Presents one quest in a window and lets the player claim its reward where the mode permits. The
 * static Show queues the opening; once it runs, Open checks the order, and LoadData fills the
 * window and decides whether a claim is possible. Both reward buttons lead to GetReward, which
 * uses up that permission and then closes the window. QuestLine draws a single objective, and
 * QuestActionQuestWindow opens the same window from within a quest stage, after a running
 * experience slider animation has ended.
 */
#include "progression/quests/QuestsInterface.h"

#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "entities/base/EntityData.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/UIExpSlider.h"
#include "gui/videos/UIVideoButton.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/QueueConditionHome.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "progression/quests/QuestManager.h"
#include "units/appearance/MobPrefabPool.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void QuestsInterface::Describe(TypeBuilder<QuestsInterface>& type) {
    type.Base<WindowBase>()
        .Field("titleText", &QuestsInterface::titleText)
        .Field("descText", &QuestsInterface::descText)
        .Field("rewardsItem", &QuestsInterface::rewardsItem)
        .Field("questItem", &QuestsInterface::questItem)
        .Field("takeRewardButton", &QuestsInterface::takeRewardButton)
        .Field("doubleRewardButton", &QuestsInterface::doubleRewardButton)
        .Field("closeButton", &QuestsInterface::closeButton)
        .Field("mob", &QuestsInterface::mob)
        .Field("picture", &QuestsInterface::picture);
}

void QuestsInterface::Show(const Ref<QuestActionsOrder>& order, Mode mode, QueueConditions conditions) {
    const Ref<QuestsInterface> window = GUIManager::GetWindow<QuestsInterface>();
    if (!window) return;
    const Action<> open(window.Get(), [window, order, mode] { window->Open(order, mode); });
    QueueConditionHome::CallInQueue(window, open, ExQueueConditions::GetElements(conditions));
}

void QuestsInterface::Open(const Ref<QuestActionsOrder>& order, Mode mode) {
    if (!order || !order->OwnerQuest) return;
    Open();
    if (IsOpened()) LoadData(order, mode);
}

void QuestsInterface::OnOpen() {
    if (closeButton) subscriptions.Add(closeButton->OnClick, this, [this] { Close(); });
    subscriptions.Add(takeRewardButton->OnClick, this, [this] { GetReward(Payment::Single); });
}

void QuestsInterface::LoadData(const Ref<QuestActionsOrder>& order, Mode mode) {
    shown = order;
    const QuestData& quest = *order->OwnerQuest;
    titleText->SetText(quest.Title.Text());
    descText->SetText(quest.Description.Text());
    if (picture) picture->SetSprite(quest.Icon());
    if (mob) {
        mob->Deinit();
        if (quest.GiverPrefab) mob->Init(quest.GiverPrefab->ViewTemplate());
    }

    const bool isDone = ListObjectives();
    // With all objectives met in ViewOnly mode canClaim stays false, and takeRewardButton then
    // only closes the window.
    canClaim = isDone && mode == Mode::Claim;
    takeRewardButton->GetObject().FindBelow<Label>()->SetText(isDone ? Language::Get("take_reward")
                                                                     : Language::Get("quest_ok"));
    if (doubleRewardButton) {
        doubleRewardButton->GetObject().SetActive(canClaim && QuestManager::Current()->WouldPay(order));
        doubleRewardButton->Init(Action<>(this, [this, order] {
            // The window may show another quest by the time this action runs, and the doubled
            // claim must not fall on that one.
            if (shown == order) GetReward(Payment::Double);
        }));
    }
    SetRewardItems(order->Active() ? order->Active()->GetReward() : ItemList());
}

bool QuestsInterface::ListObjectives() {
    questItem->Clear();
    // A quest without objectives counts as done, because nothing turns this to false.
    bool isDone = true;
    Ref<QuestLine> line;
    for (const Ref<QuestActions>& act : shown->Acts) {
        for (const QuestActions::Objective& objective : act->GetObjectives()) {
            line = questItem->GetItem<QuestLine>();
            line->Init(objective);
            isDone = isDone && objective.IsComplete();
        }
    }
    // line is now the last one, so of three lines only the first two keep a divider. It is null if
    // there were no objectives.
    if (line) line->SetActiveDivider(false);
    return isDone;
}

void QuestsInterface::SetRewardItems(const ItemList& items) {
    rewardsItem->Clear();
    for (int i = 0; i < std::ssize(items); ++i) rewardsItem->GetItem<ItemPrefab>(i)->Init(items[i]);
}

// The claim comes before closing, because a reward stage that opened the window claims as soon as it closes.
void QuestsInterface::GetReward(Payment payment) {
    // The permission is used up before the claim, so a repeated call only closes the window. For
    // Double, the items listed in paid are added once more: a claim that paid 10 of an item gives
    // 20 in all. If it paid nothing, nothing is doubled.
    if (std::exchange(canClaim, false)) {
        ItemList paid;
        QuestManager::Current()->GetReward(shown, &paid);
        if (payment == Payment::Double && !paid.empty()) {
            PlayerItems::Current()->AddItems(paid, nullptr, ProcessMethod::NoCheck);
        }
    }
    Close();
}

// QuestLine -----------------------------------------------------------------------------------------------------------

void QuestLine::Describe(TypeBuilder<QuestLine>& type) {
    type.Base<GUIItem>()
        .Field("itemImage", &QuestLine::itemImage)
        .Field("itemDescription", &QuestLine::itemDescription)
        .Field("itemProgress", &QuestLine::itemProgress)
        .Field("infoButton", &QuestLine::infoButton)
        .Field("okImage", &QuestLine::okImage)
        .Field("divider", &QuestLine::divider);
}

void QuestLine::Init(const QuestActions::Objective& objective) {
    Init();
    const bool isMet = objective.IsComplete();
    itemImage->SetSprite(objective.Icon());
    itemDescription->SetText(objective.Text);
    itemProgress->SetEnabled(objective.MaxProgress > 1);
    // Rounding down keeps unfinished progress from looking complete: 2.7 of 3 shows as "2 / 3",
    // where the format alone would round it to 3.
    itemProgress->SetText(fmt::format("{:.0f} / {:.0f}", std::floor(objective.Progress()), objective.MaxProgress));
    itemProgress->SetColor(isMet ? FontColorSettings::GoodColor() : FontColorSettings::StandartColor());
    okImage->SetActive(isMet);
    SetActiveDivider(true);

    infoButton->GetObject().SetActive(!isMet);
    // A line can be set up again for another objective, and without Clear a tap would also run the
    // earlier handler. The new handler holds its own copy of the objective, since the reference
    // may be gone by then.
    infoButton->OnClick.Clear();
    infoButton->OnClick.Add(this, [objective] {
        GUIManager::CloseAllWindows();
        objective.Show();
    });
}

void QuestLine::SetActiveDivider(bool isShown) {
    if (divider) divider->SetActive(isShown);
}

// QuestActionQuestWindow ----------------------------------------------------------------------------------------------

void QuestActionQuestWindow::Describe(TypeBuilder<QuestActionQuestWindow>& type) {
    type.Base<TutorialAction>().Constant("Name", "Windows/ShowQuestWindow");
}

void QuestActionQuestWindow::Begin() {
    // The window needs the Orders of a QuestActions root. Under another root the stage completes
    // at once, so the tutorial isn't held up.
    if (dynamic_cast<QuestActions*>(Root()) == nullptr) {
        Log::Warning("Cannot open quest window from normal tutorial.");
        return Complete();
    }
    if (!UIExpSlider::IsUpdating()) return OpenWindow();
    subscriptions.Add<&QuestActionQuestWindow::OpenWindow>(UIExpSlider::OnAnimationEnd, this);
}

void QuestActionQuestWindow::OpenWindow() {
    // Drops the wait for the slider, so that a later animation doesn't open the window again.
    subscriptions.Clear();
    const Ref<QuestsInterface> window = GUIManager::GetWindow<QuestsInterface>();
    if (!window) return Complete();
    GameCamera::Allow(this, Restrictions::UI);
    // The subscription is in place before Show, so that closing the window can't be missed. The
    // cast below relies on the check in Begin.
    CompleteOn(window->OnThisClosed);
    QuestsInterface::Show(dynamic_cast<QuestActions&>(*Root()).Orders, IQuestWindow::Mode::ViewOnly);
}

void QuestActionQuestWindow::End() { GameCamera::Disallow(this); }

}  // namespace Tolvar::SDK
