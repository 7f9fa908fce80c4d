/*
 * Keeps a marker in step with the delivery requests of one board. Init finds the board's entity
 * once a player is loaded and subscribes to new tasks, item changes and quest changes, which all
 * lead to Refresh. Refresh picks the request to point at, sets the mode and shows or hides the
 * marker. OnTap then uses that request to preselect it in the opened window.
 */
#include "orders/boards/DeliveryBubble.h"

#include "core/extensions/ExList.h"
#include "engine/animation/StateAnimator.h"
#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/windows/EntityWindowBase.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void DeliveryBubble::Describe(TypeBuilder<DeliveryBubble>& type) {
    type.Name("DeliveryBubble")
        .Base<Component>()
        .Field("openInterface", &DeliveryBubble::openInterface)
        .Field("_owner", &DeliveryBubble::ownerId)
        .Field("moveOnTap", &DeliveryBubble::moveOnTap)
        .Field("keys", &DeliveryBubble::keys)
        .Field("_modeSwitcher", &DeliveryBubble::modeSwitcher)
        .Field("showHideAnimator", &DeliveryBubble::showHideAnimator)
        .Field("animatorKey", &DeliveryBubble::animatorKey);
}

// The switcher's mode is converted by its number, so the order of the enumerators matters: IsReady
// is 0 and NotReady is 1.
DeliveryBubble::Mode DeliveryBubble::mode() const { return static_cast<Mode>(modeSwitcher->Mode()); }

void DeliveryBubble::SetMode(Mode newMode) { modeSwitcher->SetMode(newMode); }

// A failed search is not remembered, so the next call searches again. An entity given to
// SetOwnerEntity is returned without a check of its ID until Init clears it.
const Ref<EntityBase>& DeliveryBubble::ownerEntity() {
    if (!cachedEntity) {
        cachedEntity = PlayerEntities::Current()->FindFirst(
            [this](const EntityBase& entity) { return entity.EntityData().ID() == ownerId; });
    }
    return cachedEntity;
}

void DeliveryBubble::Show(bool isVisible) {
    if (showHideAnimator && Player::IsAtHome()) showHideAnimator->SetBool(animatorKey, isVisible);
}

// Unlike Show, this works away from home too, so Init can clear the marker in whichever town is
// loaded.
void DeliveryBubble::Hide() {
    if (showHideAnimator) showHideAnimator->SetBool(animatorKey, false);
}

void DeliveryBubble::OnCreate() {
    Player::OnLoaded.Add<&DeliveryBubble::Init>(this);
    // A bubble on an entity's view may be created late in the load, after that event.
    const Ref<Player>& player = Player::Current();
    if (player && player->LoadingPhase() >= Player::LoadPhase::Load) Init(*player);
}

void DeliveryBubble::Init(Player& player) {
    Hide();
    if (!player.IsCurrent()) return;
    SetMode(Mode::NotReady);
    // Init may run more than once, so old subscriptions are cleared to avoid double refreshes, and
    // the cached entity is dropped to force a new search.
    subscriptions.Clear();
    cachedEntity = nullptr;
    owner = dynamic_cast<IHaveDeliveryTarget*>(ownerEntity().Get());
    if (!owner) return Log::Error("[DeliveryBubble: {}] Не найден родитель-доставка", Name());

    subscriptions.Add<&DeliveryBubble::Refresh>(owner->OnGenerateTasks, this);
    subscriptions.Add<&DeliveryBubble::Refresh>(PlayerItems::OnGlobalItemsUpdate, this);
    subscriptions.Add(QuestInfo::OnStateChange, this, [this](QuestInfo& changed) {
        if (owner && ExList::Contains(owner->GetTasks(), &changed)) Refresh();
    });
    Refresh();
}

void DeliveryBubble::Refresh() {
    if (!owner) return Hide();
    // A board that sends each request by itself takes no other until the reward has been collected.
    const auto* board = dynamic_cast<const EntityDelivery*>(owner.Get());
    const bool isBusy = board != nullptr && !board->NeedAllTaskComplete() && board->IsSomeRequestsComplete();

    bool isWanted = false, isReady = false;
    // The loop stops at the first request that can be filled; otherwise the last match stays
    // selected. If only the second of three matches is ready, the second is taken; if none is, or
    // the board is busy, the third.
    for (const Shared<QuestInfo>& request : owner->GetTasks()) {
        const DeliveryTarget* const target = owner->TargetOf(request);
        if (target == nullptr || request->State() != QuestState::Active) continue;
        if (!ExList::Contains(keys, target->Name.Tag())) continue;
        currentQuest = request;
        isWanted = true;
        isReady = !isBusy && request->Ready();
        if (isReady) break;
    }
    SetMode(isReady ? Mode::IsReady : Mode::NotReady);
    Show(isWanted);
}

void DeliveryBubble::OnTap() {
    if (!Player::IsAtHome() || !ownerEntity()) return;
    // A copy is held because ownerEntity returns a reference to the cache, which Init can clear.
    const Ref<EntityBase> board = ownerEntity();
    if (moveOnTap && GameCamera::Instance()) GameCamera::Instance()->Show(board->Position());

    const Ref<WindowBase> window = openInterface != nullptr ? GUIManager::GetWindow(*openInterface) : nullptr;
    if (auto* entityWindow = dynamic_cast<EntityWindowBase*>(window.Get())) {
        entityWindow->Open(board);
    } else if (window) {
        window->Open();
    }
    auto* const questBoard = dynamic_cast<IUIQuestBoard*>(window.Get());
    if (questBoard != nullptr && currentQuest) questBoard->SelectQuest(*currentQuest);
}

}  // namespace Tolvar::SDK
