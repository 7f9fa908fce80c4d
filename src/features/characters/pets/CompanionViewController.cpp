/*
 * Wakes and puts to sleep a view component that follows one state of a pet. Init binds it to the
 * pet and listens for state changes and repairs, and each of these leads to Refresh, which
 * compares the pet with the wanted state. While awake, the component also follows windows opening
 * and closing, to hide its bubble.
 */
#include "characters/pets/CompanionViewController.h"

#include "engine/animation/StateAnimator.h"
#include "entities/repair/ComponentRepairable.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void CompanionViewControllerBase::Describe(TypeBuilder<CompanionViewControllerBase>& type) {
    type.Base<Component>().Field("animator", &CompanionViewControllerBase::animator);
}

void CompanionViewControllerBase::Init(EntityBase& entity, const EntityData&) {
    // A pooled view can be bound again, so the previous pet is let go first.
    Release();
    if (Player::IsAtHome()) owner = dynamic_cast<EntityCompanion*>(&entity);
    if (!owner) return;
    // Both events are static and are raised for other entities too, so the handler lets only this
    // pet through.
    const auto refresh = [this](const EntityBase& changed) {
        if (owner.Get() == &changed) Refresh();
    };
    petSubscriptions.Add(EntityCompanion::OnCompanionStateChanged, this, refresh);
    petSubscriptions.Add(ComponentRepairable::OnRepaired, this, refresh);
    Refresh();
}

void CompanionViewControllerBase::Release() {
    // Deactivate runs while `owner` is still set, because overrides and the bubble code may need
    // the pet.
    if (isActive) Deactivate();
    petSubscriptions.Clear();
    owner = nullptr;
}

void CompanionViewControllerBase::Refresh() {
    const bool isInState = owner->ActiveState() && Type::Of(*owner->ActiveState()).Is(StateType());
    // At most one of these two steps runs, since they need opposite values of isInState.
    if (isActive && !isInState) Deactivate();
    if (!isActive && isInState && owner->IsRepaired()) Activate();
}

void CompanionViewControllerBase::Activate() {
    isActive = true;
    // These go into `subscriptions`, which Deactivate clears. The ones in petSubscriptions must
    // outlast sleep, or nothing would wake the controller again.
    subscriptions.Add(GUIManager::OnWindowOpened, this, [this] { OnWindowOpened(); });
    subscriptions.Add(GUIManager::OnWindowClosed, this, [this] { OnWindowClosed(); });
}

void CompanionViewControllerBase::Deactivate() {
    isActive = false;
    subscriptions.Clear();
    HideBubble();
}

void CompanionViewControllerBase::PlayAnimation(const std::string& trigger) const {
    if (animator) animator->SetTrigger(trigger);
}

// The bubble ----------------------------------------------------------------------------------------------------------

Ref<BubbleNode> CompanionViewControllerBase::BubbleNode() const {
    return owner ? Bubbles::GetBubbleNode(*owner) : nullptr;
}

void CompanionViewControllerBase::OnWindowOpened() {
    if (const auto node = BubbleNode()) node->SetHidden(true);
}

void CompanionViewControllerBase::OnWindowClosed() {
    if (const auto node = BubbleNode()) node->UpdateHidden();
}

void CompanionViewControllerBase::InitBubble(const OwnerKey& key, BubbleType type, const Ref<Sprite>& icon) {
    const auto node = BubbleNode();
    if (!node) return;
    bubble = ExBubbleIcon::Icon(node->GroupAdd(key), icon, type);
    node->UpdateHidden();
}

void CompanionViewControllerBase::HideBubble() {
    // The member is emptied before the removal, so hiding twice does nothing.
    if (const Ref<BubbleIcon> shown = std::exchange(bubble, {})) shown->Remove();
}

}  // namespace Tolvar::SDK
