/*
 * Turns taps and joystick swipes on the map into orders for avatars, and keeps the bubbles that
 * offer or mark those orders. Taps on objects lead to Show, which picks an avatar and its handle,
 * checks access, and then starts the interaction or opens an offer, held in shownGroup. Taps on
 * the ground or on closed areas go through OnMapClick. With moveBySwipe, the joystick's events
 * steer an avatar instead, and it works on what is near. Avatar events drive a second kind of
 * bubble, over queued targets. OnEnable makes the subscriptions and OnDisable drops them.
 */
#include "characters/avatar/UIEntityAvatar.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "characters/avatar/InteractionBubbles.h"
#include "characters/avatar/JoystickGUI.h"
#include "core/runtime/Messages.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/MapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "units/walking/Unit.h"
#include "world/bubbles/Bubbles.h"
#include "world/camera/GameCamera.h"
#include "world/map/IOpenLand.h"
#include "world/map/Map.h"
#include "world/map/SelectionHighlight.h"
#include "world/navigation/NavUtilities.h"

namespace Tolvar::SDK {

namespace {

/// Returns a place to stand beside a tapped object: at its door, or else on the side that faces the camera.
Vec3 PlaceBeside(SceneObject& object) {
    const Ref<MapObject> onMap = object.Find<MapObject>();
    const bool hasDoor = onMap && onMap->Data() && onMap->Data()->GotEntrance();
    const Vec3 from = hasDoor ? onMap->Data()->PreEntrancePosition() : GameCamera::Instance()->GetObject().Position();
    // If no side is free, the object's own position is used, and the caller then looks for the
    // nearest walkable point.
    return NavUtilities::GetFreeSide(object, from).value_or(object.Position());
}

void HideTargetHighlights() {
    if (SelectionHighlight::Instance()) SelectionHighlight::Instance()->Hide();
    OpenLand::ShowHighlight(nullptr);
}

}  // namespace

constinit StaticEvent<EntityAvatar&> UIEntityAvatar::OnAvatarMoved;
constinit StaticEvent<> UIEntityAvatar::OnSwipeMovementInProgress;

void UIEntityAvatar::Describe(TypeBuilder<UIEntityAvatar>& type) {
    type.Base<Component>()
        .Field("bubble", &UIEntityAvatar::bubble)
        .Field("links", &UIEntityAvatar::links)
        .Field("showCurrentBubble", &UIEntityAvatar::showCurrentBubble)
        .Field("bubbleFree", &UIEntityAvatar::bubbleFree)
        .Field("uiPartFlag", &UIEntityAvatar::uiPartFlag)
        .Field("quickShowNext", &UIEntityAvatar::quickShowNext)
        .Field("requirePath", &UIEntityAvatar::requirePath)
        .Field("notReachableTag", &UIEntityAvatar::notReachableTag)
        .Field("walkOnClick", &UIEntityAvatar::walkOnClick)
        .Field("handleAreaClick", &UIEntityAvatar::handleAreaClick)
        .Field("walkOnClickObject", &UIEntityAvatar::walkOnClickObject)
        .Field("useOtherAvatars", &UIEntityAvatar::useOtherAvatars)
        .Field("moveBySwipe", &UIEntityAvatar::moveBySwipe)
        .Field("joystick", &UIEntityAvatar::joystick)
        .Field("distanceDenominator", &UIEntityAvatar::distanceDenominator)
        .Field("interactionDistance", &UIEntityAvatar::interactionDistance)
        .Field("customInteractionDistances", &UIEntityAvatar::customInteractionDistances)
        .Field("bubbleQueuePriority", &UIEntityAvatar::bubbleQueuePriority)
        .Field("bubbleInteractPriority", &UIEntityAvatar::bubbleInteractPriority)
        .Field("cancelOnClick", &UIEntityAvatar::cancelOnClick);
}

void UIEntityAvatar::LinkHandler::Describe(TypeBuilder<LinkHandler>& type) {
    type.Field("handler", &LinkHandler::handler).Field("bubble", &LinkHandler::bubble);
}

void UIEntityAvatar::InteractionDistanceInfo::Describe(TypeBuilder<InteractionDistanceInfo>& type) {
    type.Field("handler", &InteractionDistanceInfo::handler)
        .Field("customDistance", &InteractionDistanceInfo::customDistance);
}

void UIEntityAvatar::OnEnable() {
    instance = this;
    subscriptions.Add(Player::OnUnload, this, [this] { Hide(); });
    if (cancelOnClick) subscriptions.Add<&UIEntityAvatar::OnMapClickCancel>(Map::OnClick, this);
    // Swipes replace the tap handlers rather than adding to them. Only the cancelling tap above
    // works in both setups.
    if (!moveBySwipe) {
        subscriptions.Add<&UIEntityAvatar::OnMapClick>(Map::OnClick, this);
        subscriptions.Add<&UIEntityAvatar::OnMapClickOthers>(Map::OnObjectClick, this);
        subscriptions.Add<&UIEntityAvatar::OnEntitySelect>(ComponentMapObjectData::OnSelectSecondGlobal, this);
    } else if (joystick) {
        // The joystick and the camera both react to a drag, so the camera's own movement is
        // blocked until OnSwipeEnded.
        subscriptions.Add(joystick->OnSwipeStarted, this, [this] { GameCamera::Block(this, Restrictions::Move); });
        subscriptions.Add<&UIEntityAvatar::OnSwipeInProgress>(joystick->OnSwipeInProgress, this);
        subscriptions.Add<&UIEntityAvatar::OnSwipeEnded>(joystick->OnSwipeEnded, this);
    }
    subscriptions.Add<&UIEntityAvatar::OnInteractionBegin>(EntityAvatar::OnInteractionBegin, this);
    subscriptions.Add<&UIEntityAvatar::OnSetAsTarget>(AvatarIntermediaryController::OnSetAsTarget, this);
    // Not every animator reports an arrival, so the end of an interaction removes the bubble too.
    const auto removeBubble = [](Tracked&, const InteractionTarget& target) { RemoveQueueBubble(target); };
    subscriptions.Add(AvatarIntermediaryController::OnComeInToTarget, this, removeBubble);
    subscriptions.Add(EntityAvatar::OnInteractionEnd, this, removeBubble);
    if (!uiPartFlag.empty()) GUIManager::UIShow(this, {uiPartFlag});
}

void UIEntityAvatar::OnDisable() {
    // Another instance may have been enabled since and taken the place; it must not be cleared
    // then.
    if (instance == this) instance = nullptr;
    subscriptions.Clear();
    // With the subscriptions gone, OnSwipeEnded no longer arrives here, so a block from a running
    // swipe has to be lifted now.
    GameCamera::Unblock(this);
    if (Player::IsQuitting()) return;
    if (!uiPartFlag.empty()) GUIManager::UIHide(this, {uiPartFlag});
    Hide();
}

// Taps ----------------------------------------------------------------------------------------------------------------

void UIEntityAvatar::OnMapClick(Ref<SceneObject> target, bool clicksAllowed) {
    if (!Player::IsAtHome()) return;
    // Areas come before the clicksAllowed test because OfferAreaUnderPointer makes its own, wider
    // check of whether the tap counts.
    if (handleAreaClick && !target && OfferAreaUnderPointer(clicksAllowed)) return;
    if (!clicksAllowed) return;
    if (handleAreaClick) OpenLand::ShowHighlight(nullptr);

    const Ref<EntityAvatar> main = EntityAvatar::Instance();
    // A busy main avatar ignores the tap, unless other avatars may walk in its place.
    if (!walkOnClick || (target && !walkOnClickObject) || !main || (!useOtherAvatars && main->IsBusy())) return;
    if (!target) Hide();

    constexpr float FarthestFromMesh = 30;
    const Vec3 point = target ? PlaceBeside(*target) : GameCamera::PointMouse();
    const std::optional<Vec3> destination = Navigation::Nearest(point, FarthestFromMesh);
    if (!destination) return;
    const Ref<EntityAvatar> avatar = ChooseWalker();
    OnAvatarMoved.Raise(*avatar);
    // Teleporting is the fallback when no walk can be started. Under RequiredFullPath the avatar
    // stays where it is.
    if (!avatar->MoveTo(*destination) && requirePath != RequirementType::RequiredFullPath)
        avatar->TeleportTo(*destination, point);
}

bool UIEntityAvatar::OfferAreaUnderPointer(bool clicksAllowed) {
    const Ref<Component> area = OpenLand::ClosedAreaAt(GameCamera::PointMouse());
    if (!area) return false;
    Ref<SceneObject> object = &area->GetObject();
    // Show runs only if the tap is allowed, since it may start an interaction. If it declines, the
    // caller handles the tap as an ordinary one.
    if (!(clicksAllowed || GameCamera::CheckClickAllowed(object, false)) || !Show(area)) return false;
    GameCamera::Instance()->Show(area->GetObject());
    OpenLand::ShowHighlight(area);
    return true;
}

Ref<EntityAvatar> UIEntityAvatar::ChooseWalker() {
    if (!useOtherAvatars) return EntityAvatar::Instance();
    // Avatars take turns. With A as the main one and B and C beside it, the taps go to A, B and C
    // if the list has that order; then all are used, and the round restarts with A alone in
    // usedAvatars.
    for (const Ref<EntityAvatar>& avatar : EntityAvatarManager::Avatars()) {
        if (std::ranges::count(usedAvatars, avatar) == 0) return usedAvatars.emplace_back(avatar);
    }
    usedAvatars = {EntityAvatar::Instance()};
    return usedAvatars.front();
}

void UIEntityAvatar::OnMapClickOthers(IMapObject& object) {
    // Objects of class MapObject are dropped here, while tapped entities are offered by
    // OnEntitySelect.
    if (dynamic_cast<MapObject*>(&object) == nullptr) Show(dynamic_cast<Tracked*>(&object));
}

void UIEntityAvatar::OnEntitySelect(ComponentMapObjectData& tapped, bool isOwn) {
    if (isOwn) Show(tapped.Entity());
}

void UIEntityAvatar::OnMapClickCancel(Ref<SceneObject> target, bool clicksAllowed) {
    if (target || !clicksAllowed) return;
    // The queue is read before the cancellations below can change it.
    for (const InteractionTarget& queued : EntityAvatar::QueueTargets()) RemoveQueueBubble(queued);
    // The loop runs over a copy, so it stays valid if a cancellation changes the list of avatars.
    for (const Ref<EntityAvatar>& avatar : std::vector(EntityAvatarManager::Avatars())) {
        if (avatar) avatar->CancelInteractAll();
    }
}

// The offer -----------------------------------------------------------------------------------------------------------

Ref<BubbleNode> UIEntityAvatar::GetBubbleNode(const InteractionTarget& target) {
    if (const Ref<IObjectGetter> shown = TargetAs<IObjectGetter>(target)) return Bubbles::GetBubbleNode(*shown);
    const Ref<Component> component = TargetAs<Component>(target);
    return component ? Bubbles::GetBubbleNode(component->GetObject()) : nullptr;
}

bool UIEntityAvatar::Show(const InteractionTarget& target) {
    const Ref<EntityAvatar> avatar = EntityAvatarManager::GetInteractionAvatar(target);
    const Ref<InteractionHandle> handle = avatar ? avatar->GetInteractionHandle(target) : nullptr;
    // The queue holds converted targets, such as the event that a tapped collider belongs to.
    if (!handle || (avatar->IsBusy() && !avatar->AllowQueue(handle->ConvertOrKeep(target))) ||
        !handle->CanInteract(target)) {
        // Listeners hear only of these refusals. An unreachable target gives a message instead,
        // and a target without a bubble node gives neither.
        OnShowCancelled.Raise(target);
        return false;
    }
    // This may teleport the avatar, so it has to follow the checks that can still refuse the
    // target.
    if (!EnsureReachable(*avatar, *handle, target)) {
        constexpr float ToastSeconds = 3;
        Hide();
        Messages::Show(notReachableTag.Text(), ToastSeconds);
        return false;
    }
    const Ref<BubbleNode> node = handle->SkipBubble() ? nullptr : GetBubbleNode(target);
    if (!node) return false;

    // A second tap on the same target counts as a tap on its open offer.
    if (shownGroup && shownGroup->Owner() == node && !shownGroup->IsRemoved()) {
        if (const Ref<BubbleInteract> offer = shownGroup->GetBubble<BubbleInteract>()) {
            offer->OnTap();
            // Hiding at once would be undone by OfferAreaUnderPointer, which highlights the area
            // after Show returns true.
            Delay::CallIn([] { HideTargetHighlights(); }, 0);
            return true;
        }
    }
    Hide();

    const InteractionPayment payment = handle->GetPaymentData(target);
    // There is nothing to confirm when the price is empty, no video is involved and free bubbles
    // are off, so the avatar is sent without an offer.
    if (payment.price.empty() && !payment.forAd && !bubbleFree) {
        avatar->InteractWith(handle, target);
        return true;
    }
    shownGroup = &node->GroupAdd(BubbleInteractTag, bubbleInteractPriority);
    shownGroup->AddPrefab(bubble)->Init(target, *handle);
    // The group can also vanish by itself, for example after a tap on its bubble. This keeps
    // shownGroup from pointing to a removed group.
    shownGroup->OnHide.Add<&UIEntityAvatar::OnHidden>(this);
    OnSelectEntity.Raise(target);
    return true;
}

bool UIEntityAvatar::EnsureReachable(EntityAvatar& avatar, InteractionHandle& handle, const InteractionTarget& target) {
    // NotRequired accepts every target, and RequiredFullPath accepts only what the handle can
    // reach. Under any other setting the avatar is teleported to a free side of the target, and
    // the result is false if there is none or the teleport fails.
    if (requirePath == RequirementType::NotRequired || handle.CanReach(target)) return true;
    if (requirePath == RequirementType::RequiredFullPath) return false;
    const std::optional<Vec3> side = NavUtilities::GetFreeSide(*target, avatar.ViewObjectPosition());
    return side && avatar.TeleportTo(*side, NavUtilities::TryGetPosition(*target));
}

void UIEntityAvatar::Hide() {
    if (shownGroup) OnHidden(*shownGroup);
}

void UIEntityAvatar::Hide(const InteractionTarget& target) {
    if (shownGroup && shownGroup->Owner() == GetBubbleNode(target)) Hide();
}

void UIEntityAvatar::OnHidden(BubbleGroup& group) {
    // Hide calls this directly and the group calls it through its event. Unsubscribing first and
    // clearing shownGroup before RemoveGroup keeps the removal from coming back here, so OnHide is
    // raised once.
    group.OnHide.Remove<&UIEntityAvatar::OnHidden>(this);
    // A group that has been replaced must not close the current offer.
    if (shownGroup != &group) return;
    shownGroup = nullptr;
    if (!group.IsRemoved()) group.RemoveGroup();
    OnHide.Raise();
}

// Bubbles over queued targets -----------------------------------------------------------------------------------------

void UIEntityAvatar::OnSetAsTarget(EntityBase& sender, const InteractionTarget& target) {
    EntityAvatarManager::CheckQueue();
    const auto* const avatar = dynamic_cast<EntityAvatar*>(&sender);
    if (avatar == nullptr || !GetBubbleNode(target)) return;
    // The old offer has to go before ShowNext, which gives up while an open group still holds
    // bubbles.
    Hide();
    const Ref<InteractionHandle> handle = avatar->GetInteractionHandle(target);
    if (!handle) return;
    ShowNext(*handle, target);
    if (EntityAvatar::IsQueued(target)) ShowQueueBubble(*handle, target);
}

void UIEntityAvatar::OnInteractionBegin(InteractionHandle& handle, const InteractionTarget& target) {
    Hide(target);
    // A target that is still queued brings up no further offer here; OnSetAsTarget also calls
    // ShowNext.
    if (!EntityAvatar::IsQueued(target)) ShowNext(handle, target);
    if (showCurrentBubble) ShowQueueBubble(handle, target);
}

void UIEntityAvatar::ShowNext(InteractionHandle& handle, const InteractionTarget& target) {
    if (!quickShowNext || !handle.Owner->ShowNextEntity() || (shownGroup && shownGroup->Count() > 0)) return;
    // Show applies all its rules again, so with bubbleFree off a free next target is started at
    // once and not merely offered.
    if (const Ref<EntityBase> next = handle.Owner->GetClosestTarget(handle, target)) Show(next);
}

void UIEntityAvatar::ShowQueueBubble(InteractionHandle& handle, const InteractionTarget& target) {
    // The search runs from the end, so if two links name the same handler, the later one supplies
    // the bubble.
    const auto link = std::ranges::find(links.rbegin(), links.rend(), &Type::Of(handle), &LinkHandler::handler);
    const Ref<BubbleNode> node = link != links.rend() ? GetBubbleNode(target) : nullptr;
    if (!node) return;
    // A target may come here both when it is queued and when work on it begins; it keeps the
    // bubble it has.
    if (const Ref<BubbleGroup> shown = node->GroupFind(BubbleQueueTag);
        shown && !shown->IsRemoved() && shown->Count() > 0)
        return;
    const Ref<Bubble> added = node->GroupAdd(BubbleQueueTag, bubbleQueuePriority).AddPrefab(link->bubble);
    // Only a cancelling bubble needs the target and the handle. Other prefabs are shown as they
    // are.
    if (const Ref<BubbleCancelInteract> cancel = Cast<BubbleCancelInteract>(added)) cancel->Init(target, handle);
}

void UIEntityAvatar::RemoveQueueBubble(const InteractionTarget& target) {
    if (const Ref<BubbleNode> node = GetBubbleNode(target)) node->GroupRemove(BubbleQueueTag);
}

// Swipes --------------------------------------------------------------------------------------------------------------

void UIEntityAvatar::OnSwipeInProgress(Vec2 direction) {
    const Ref<EntityAvatarView> view = EntityAvatar::View();
    if (!view) return;
    const Ref<EntityAvatar> avatar = view->Owner();
    const Vec3 position = view->GetObject().Position();
    GameCamera& camera = *GameCamera::Instance();
    if (!GameCamera::GotRestictions(&camera.GetObject())) camera.ShowInstant(position + Up * 0.5f);

    // The search goes through all the player's entities, so it is skipped while the avatar is busy
    // or a routine is already following a target.
    if (!avatar->IsBusy() && !interactionRoutine.IsRunning()) {
        const Ref<EntityBase> target =
            GetPossibleTarget(*avatar, interactionDistance, true, customInteractionDistances);
        if (target) interactionRoutine = Start(InteractWhileNear(avatar, target));
    }
    // The swipe's y becomes the map's z. With a direction of (0.5, 0), a speed of 4 and a
    // denominator of 20, the goal lies 0.5 * 4 / 20 = 0.1 along x from the avatar. In the dead
    // zone it is the avatar's own position.
    view->StepToward(position + Vec3{direction.x, 0, direction.y} * (view->Unit()->Speed / distanceDenominator));
    OnSwipeMovementInProgress.Raise();
}

void UIEntityAvatar::OnSwipeEnded() {
    // Stopping the avatar and releasing the camera both belong here, since the joystick raises
    // this event for every way a drag ends.
    if (EntityAvatar::Instance()) EntityAvatar::Instance()->Stop();
    GameCamera::Unblock(this);
}

Routine<> UIEntityAvatar::InteractWhileNear(Ref<EntityAvatar> avatar, Ref<EntityBase> target) {
    do {
        avatar->InteractWith(target);
        // The avatar may be gone after the wait, so the condition tests it before using it. The
        // search leaves out CanInteractWith, so the order is repeated until the target is out of
        // range or another entity is nearer.
        co_await Frame();
    } while (avatar && GetPossibleTarget(*avatar, interactionDistance, false, customInteractionDistances) == target);
}

Ref<EntityBase> UIEntityAvatar::GetPossibleTarget(EntityAvatar& avatar, float distance, bool checkCanInteract,
                                                  const std::vector<InteractionDistanceInfo>& distanceOverride) {
    const Vec3 position = avatar.ViewObjectWorldPosition();
    Ref<EntityBase> nearest;
    float least = std::numeric_limits<float>::max();
    for (const Shared<EntityBase>& entity : PlayerEntities::Current()->GetEntities()) {
        const auto footprint = entity->GetData<ComponentMapObjectData>();
        // Entities that aren't shown on the map have no box to measure, and those without a handle
        // can't be worked on; both are passed over.
        const Ref<InteractionHandle> handle =
            footprint && footprint->GetMapObject() ? avatar.GetInteractionHandle(entity.Get()) : nullptr;
        if (!handle) continue;

        const Bounds box = footprint->GetMapObject()->BoundingBox();
        const Vec3 low = box.Minimum(), high = box.Maximum();
        // Clamping gives the point of the box that is nearest to the avatar. At x = 5, beside a
        // box from x = 0 to 3, that point is x = 3 and the gap is 2. Inside the box the gap is 0,
        // so large objects aren't measured from their centre.
        const float gap = Distance(position, {Clamp(position.x, low.x, high.x), Clamp(position.y, low.y, high.y),
                                              Clamp(position.z, low.z, high.z)});
        const auto custom = std::ranges::find(distanceOverride, &Type::Of(*handle), &InteractionDistanceInfo::handler);
        // A custom distance replaces the general one, whether it is larger or smaller. With a
        // limit of 2 and a best gap of 1.5 so far, a gap of 1.8 is rejected. A gap equal to the
        // limit is also rejected, and of two equal gaps the first entity stays.
        if (gap >= std::min(least, custom != distanceOverride.end() ? custom->customDistance : distance)) continue;
        // This comes after the distance test, so the avatar is asked only about entities that
        // would become the nearest. One that is refused leaves `least` alone and can't hide a
        // usable one farther off.
        if (checkCanInteract && !avatar.CanInteractWith(entity.Get())) continue;
        nearest = entity;
        least = gap;
    }
    return nearest;
}

}  // namespace Tolvar::SDK
