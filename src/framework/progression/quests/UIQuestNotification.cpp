/*
 * Offers a pending quest on a panel that the player can tap to begin it. The member quest holds
 * the current offer apart from the panel's visibility: opened windows and starting tutorials only
 * hide the panel, and ShowAgain brings it back once CanShow permits. HideAll, run before a load
 * and on a tap, drops the offer itself.
 */
#include "progression/quests/UIQuestNotification.h"

#include "entities/base/EntityData.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestManager.h"
#include "units/appearance/MobPrefabPool.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void UIQuestNotification::Describe(TypeBuilder<UIQuestNotification>& type) {
    type.Base<Component>().Field("Panel", &UIQuestNotification::Panel).Operation("OnTap", &UIQuestNotification::OnTap);
}

void UIQuestNotification::OnCreate() {
    instance = this;
    HideAll();
    QuestManager::OnQuestPending.Add<&UIQuestNotification::HandlePending>(this);
    Player::OnBeforeLoad.Add<&UIQuestNotification::HideAll>(this);
    GUIManager::OnWindowOpened.Add(this, [this](WindowBase& window) {
        if (!window.Has(WindowSettings::Secondary)) SetPanelShown(false);
    });
    // An act with objectives runs for a long time and doesn't occupy the player, so it leaves the offer alone.
    TutorialBase::OnGlobalStartEvent.Add(this, [this](TutorialBase& root) {
        const auto* const act = Type::Cast<QuestActions>(&root);
        if (act == nullptr || !act->IsConditionalStage()) SetPanelShown(false);
    });
    GUIManager::OnWindowClosed.Add(this, [this] { ShowAgain(); });
    TutorialBase::OnGlobalStopEvent.Add(this, [this] { ShowAgain(); });
    GameCamera::OnUpdateRestrictions.Add(this, [this] { ShowAgain(); });
}

bool UIQuestNotification::CanShow() {
    return Player::IsAtHome() && !GameCamera::IsRestricted(Restrictions::Clicks) && WindowBase::Opened().empty();
}

void UIQuestNotification::HandlePending(QuestData& pending) {
    // Cancels an announcement that is still waiting, so the latest quest wins: with a second one
    // 0.5 seconds after the first, only the second appears, 1.5 seconds after the first was
    // raised. An offer already made is replaced without delay.
    StopAll();
    if (quest) {
        Announce(&pending);
    } else {
        Start(AnnounceSoon(&pending));
    }
}

Routine<> UIQuestNotification::AnnounceSoon(Ref<QuestData> pending) {
    co_await Seconds(1);
    Announce(pending);
}

void UIQuestNotification::Announce(const Ref<QuestData>& pending) {
    // Kept even if the panel can't be shown now, so that ShowAgain can show it later.
    quest = pending;
    SetPanelShown(CanShow());
    Panel->Deinit();
    if (quest->GiverPrefab) Panel->Init(quest->GiverPrefab->ViewTemplate());
}

void UIQuestNotification::SetPanelShown(bool isShown) const {
    if (Panel) Panel->GetObject().SetActive(isShown);
}

void UIQuestNotification::ShowAgain() const {
    if (quest && CanShow()) SetPanelShown(true);
}

void UIQuestNotification::HideAll() {
    StopAll();
    quest = nullptr;
    if (Panel) Panel->Deinit();
    SetPanelShown(false);
}

void UIQuestNotification::OnTap() {
    // Read before HideAll, which sets quest to null. Hiding in turn comes before
    // QuestPendingBegin, or it would wipe out an offer raised during that call.
    const bool wasAnnounced = static_cast<bool>(quest);
    HideAll();
    if (wasAnnounced) QuestManager::Current()->QuestPendingBegin();
}

}  // namespace Tolvar::SDK
