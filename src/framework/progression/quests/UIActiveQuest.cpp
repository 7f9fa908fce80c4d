/*
 * Keeps the on-screen list of running quests in step with QuestManager. Its events lead either to
 * ResetList, which rebuilds the list from the manager's current state, or for a finished quest to
 * Dismiss, which lets the quest's button play its hide animation first. While a button is hiding
 * the list is frozen, and the clip's event, a tap or a time limit ends that state and rebuilds it.
 * The set newQuests links the two classes: HandleBegin fills it, and a button removes its quest
 * when it shows progress or is tapped.
 */
#include "progression/quests/UIActiveQuest.h"

#include <algorithm>

#include "core/runtime/Effects.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/scene/Scene.h"
#include "gui/indicators/ResourceIndicator.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestLogic.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestsInterface.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

// ForcedHidden, a completed order or a missing active act rules the quest out. Otherwise
// ForcedVisible lists it whatever its stage, and with another status only a conditional stage
// does.
bool IsListed(const QuestActionsOrder& order) {
    using Status = QuestActions::QuestWindowStatus;
    const Ref<QuestActions>& act = order.Active();
    if (!act || order.IsComplete || act->WindowStatus == Status::ForcedHidden) return false;
    return act->WindowStatus == Status::ForcedVisible || act->IsConditionalStage();
}

}  // namespace

void UIActiveQuest::Describe(TypeBuilder<UIActiveQuest>& type) {
    type.Base<Component>().Field("questGuiList", &UIActiveQuest::questGuiList);
}

void UIActiveQuest::OnCreate() {
    instance = this;
    Player::OnBeforeLoad.Add(this, [this] { newQuests.clear(); });
    Player::OnAfterLoaded.Add(this, [this](Player& player) {
        questGuiList->Clear();
        if (!player.IsCurrent()) return;
        // Cleared a second time, because quests that began during the load may have been added as
        // new. This must come before ResetList, which reads the set for the badges.
        newQuests.clear();
        ResetList();
    });
    QuestManager::OnQuestPending.Add(this, [] { ResetList(); });
    QuestManager::OnQuestStage.Add(this, [] { ResetList(); });
    QuestManager::OnQuestBegin.Add<&UIActiveQuest::HandleBegin>(this);
    QuestManager::OnQuestComplete.Add(this, [this](QuestActionsOrder& order) { Dismiss(order.OwnerQuest); });
    QuestManager::OnQuestClaimed.Add(this, [this](QuestData& quest) {
        const Ref<QuestActionsOrder> order = QuestManager::Current()->GetActive(&quest);
        // A claim can also come from a quest that still goes on, and its button has to stay.
        if (order && order->IsComplete) Dismiss(&quest);
    });
}

void UIActiveQuest::HandleBegin(QuestActionsOrder& order, bool isNew) {
    constexpr double QuietSecondsAfterLoad = 5;
    if (isNew) newQuests.insert(order.OwnerQuest);
    // Soon after a scene load the quest is only noted: at 3 seconds the list stays as it is, at 5
    // it is rebuilt. The next ResetList still finds the quest in newQuests.
    if (Scenes::SecondsSinceLoad() >= QuietSecondsAfterLoad) ResetList();
}

void UIActiveQuest::Dismiss(const Ref<QuestData>& quest) {
    for (const Ref<UiActiveQuestButton>& button : questGuiList->Items<UiActiveQuestButton>()) {
        const Ref<QuestActionsOrder>& order = button->QuestActionsOrder();
        if (order && order->OwnerQuest == quest && button->HideAnim()) return;
    }
    ResetList();
}

void UIActiveQuest::ResetList() {
    if (!instance || !QuestManager::Current()) return;
    GUIList& list = *instance->questGuiList;
    // Clearing the list now would cut the hide animation short. Changes skipped here aren't lost,
    // since FinishHiding calls this again and the list is then built from what the manager holds
    // at that time.
    if (std::ranges::any_of(list.Items<UiActiveQuestButton>(), [](const auto& each) { return each->IsHiding(); }))
        return;
    list.Clear();
    for (const Shared<QuestList>& group : QuestManager::Current()->AllQuests) {
        if (!group) continue;
        for (const Ref<QuestActionsOrder>& order : group->GetCurrents()) {
            if (!IsListed(*order)) continue;
            list.GetItem<UiActiveQuestButton>()->Init(*order, instance->newQuests.contains(order->OwnerQuest));
        }
    }
}

void UIActiveQuest::RemoveFromNew(const Ref<QuestData>& quest) {
    if (instance) instance->newQuests.erase(quest);
}

// UiActiveQuestButton -------------------------------------------------------------------------------------------------

void UiActiveQuestButton::Describe(TypeBuilder<UiActiveQuestButton>& type) {
    type.Base<GUIItem>()
        .Field("image", &UiActiveQuestButton::image)
        .Field("button", &UiActiveQuestButton::button)
        .Field("indicatorNew", &UiActiveQuestButton::indicatorNew)
        .Field("indicatorUpdate", &UiActiveQuestButton::indicatorUpdate)
        .Field("indicatorDone", &UiActiveQuestButton::indicatorDone)
        .Field("shineAnimation", &UiActiveQuestButton::shineAnimation)
        .Field("anim", &UiActiveQuestButton::anim)
        .Operation("HideAnimEnd", &UiActiveQuestButton::HideAnimEnd);
}

void UiActiveQuestButton::Init(SDK::QuestActionsOrder& shownOrder, bool isNew) {
    Init();
    order = &shownOrder;
    isPlayAnim = false;
    anim->Stop();
    anim->GetObject().SetLocalScale({1, 1, 1});
    image->SetSprite(order->OwnerQuest->Icon());
    shineAnimation->SetActive(false);
    // ShowBadge and ShineIfReady only ever turn the shine on, so it has to be switched off before
    // them.
    ShowBadge(IsDone() ? Badge::Done : isNew ? Badge::New : Badge::None);
    ShineIfReady();

    // Init may run again on the same button, and leftover subscriptions would handle one tap
    // twice.
    subscriptions.Clear();
    subscriptions.Add<&UiActiveQuestButton::HandleTap>(button->OnClick, this);
    subscriptions.Add(QuestManager::OnQuestUpdateProgress, this, [this](Ref<QuestActions> act) {
        if (order && !order->IsComplete && act == order->Active()) ShowBadge(IsDone() ? Badge::Done : Badge::Update);
    });
    subscriptions.Add(QuestManager::OnQuestProgressReady, this, [this](const QuestManager::ProgressReady& change) {
        if (order && change.act == order->Active()) ShineIfReady();
    });
}

void UiActiveQuestButton::Deinit() {
    subscriptions.Clear();
    order = nullptr;
    GUIItem::Deinit();
}

// Needs a non-null order. One without acts counts as done, as all_of is true for an empty range.
bool UiActiveQuestButton::IsDone() const {
    return std::ranges::all_of(order->Acts, [](const Ref<QuestActions>& act) { return act->IsComplete(); });
}

void UiActiveQuestButton::ShowBadge(Badge badge) {
    constexpr float PulseSeconds = 0.5f;
    indicatorNew->SetActive(badge == Badge::New);
    indicatorUpdate->GetObject().SetActive(badge == Badge::Update);
    indicatorDone->GetObject().SetActive(badge == Badge::Done);
    if (badge == Badge::New || badge == Badge::Done) shineAnimation->SetActive(true);
    if (badge != Badge::Update && badge != Badge::Done) return;
    // Progress counts as having been noticed, so the next rebuild won't show the New badge for
    // this quest again.
    UIActiveQuest::RemoveFromNew(order->OwnerQuest);
    (badge == Badge::Done ? indicatorDone : indicatorUpdate)->FinalPulse(PulseSeconds);
}

void UiActiveQuestButton::ShineIfReady() {
    for (const Ref<QuestActions>& act : order->Acts) {
        for (const Ref<QuestLogic>& logic : act->logic) {
            if (logic->IsProgressReady()) shineAnimation->SetActive(true);
        }
    }
}

void UiActiveQuestButton::HandleTap() {
    // A tap during the hide animation ends it early and rebuilds the list, and doesn't open the
    // quest. indicatorDone isn't switched off below, since looking at a finished quest doesn't
    // claim it.
    if (isPlayAnim || !order) return FinishHiding();
    indicatorNew->SetActive(false);
    indicatorUpdate->GetObject().SetActive(false);
    shineAnimation->SetActive(false);
    UIActiveQuest::RemoveFromNew(order->OwnerQuest);
    GUIManager::CloseAllWindows();  // The quest's window would wait until the others are closed.
    // It doesn't wait for the end of a building's move, since the player has asked for it.
    using enum QueueConditions;
    QuestsInterface::Show(order, IQuestWindow::Mode::Claim, Events | UIClickable | Windows);
}

bool UiActiveQuestButton::HideAnim() {
    if (!IsActiveAndEnabled()) return false;
    // A second call during the animation, such as a claim right after completion, reports success
    // without starting it again, so Dismiss doesn't fall back to a rebuild.
    if (std::exchange(isPlayAnim, true)) return true;
    Start(FinishHidingLate());
    anim->Play("HideAnimation");
    return true;
}

// The list stays frozen during the animation, so it must not depend on the clip's event alone.
Routine<> UiActiveQuestButton::FinishHidingLate() {
    constexpr double LongestAnimation = 3;
    co_await Seconds(LongestAnimation);
    // If the clip's event or a tap has already ended the animation, the flag is down and no second
    // rebuild follows.
    if (isPlayAnim) FinishHiding();
}

void UiActiveQuestButton::HideAnimEnd() {
    if (GameCamera::Instance()) {
        // The position is read before FinishHiding, because the rebuild clears the list this
        // button belongs to.
        const Vec3 point = GUIManager::PositionConvert(&GetObject(), CoordSpace::ScreenSpace);
        Effects::PlayPuff(GameCamera::PointScreen2World({point.x, point.y}), "WhitePuff");
    }
    FinishHiding();
}

void UiActiveQuestButton::FinishHiding() {
    // The flag must go down first, or ResetList would still see this button as hiding and return
    // without rebuilding.
    isPlayAnim = false;
    UIActiveQuest::ResetList();
}

}  // namespace Tolvar::SDK
