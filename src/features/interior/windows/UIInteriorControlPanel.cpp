/*
 * Takes the player through one stage, from payment to the choice of a look. Init shows the swipe
 * for an unpaid stage or the looks for a paid one; OnSwap takes the price, applies a free look and
 * moves on to the looks. OnNeedClose asks the owning window to end the stage, and the window
 * answers with DeInit. Room and stage are set by Init, and the other steps rely on them.
 */
#include "interior/windows/UIInteriorControlPanel.h"

#include <algorithm>

#include "core/localisation/ExLocalization.h"
#include "core/runtime/Delay.h"
#include "gui/toasts/SoaringTextItems.h"
#include "interior/rooms/InteriorController.h"
#include "interior/windows/InteriorVariants.h"
#include "interior/windows/UISwapElement.h"
#include "items/inventory/PlayerItems.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void UIInteriorControlPanel::Describe(TypeBuilder<UIInteriorControlPanel>& type) {
    type.Base<Component>()
        .Field("variants", &UIInteriorControlPanel::variants)
        .Field("swapUIBuyElement", &UIInteriorControlPanel::swapUIBuyElement)
        .Field("modeSwitcher", &UIInteriorControlPanel::modeSwitcher)
        .Field("effectsModeSwitcher", &UIInteriorControlPanel::effectsModeSwitcher);
}

void UIInteriorControlPanel::Init(IRoom& room, const RoomStage& stage) {
    // Drops the subscriptions and the delayed swipe of the previous stage, so Init can be called
    // again without a DeInit in between.
    DeInit();
    currentRoom = Shared<IRoom>(&room);
    currentStage = &stage;
    subscriptions.Add(variants->OnPickVariant, this, [this] { OnNeedClose.Raise(); });
    subscriptions.Add(variants->OnBackPress, this, [this] { OnNeedClose.Raise(); });
    if (const Ref<EffectData> freeChoice = RoomDatabase::FreeChoiseEffect(); freeChoice && effectsModeSwitcher) {
        effectsModeSwitcher->SetMode(freeChoice->IsActive() ? 1 : 0);
        effectsModeSwitcher->Refresh();
    }
    // Without a swipe element an unpaid stage also goes straight to the looks, where its price is
    // part of what Confirm charges.
    if (room.StepPaid(stage) || !swapUIBuyElement) return ShowVariants();
    subscriptions.Add<&UIInteriorControlPanel::OnSwap>(swapUIBuyElement->OnDragEnd, this);
    // The view needs this time to move to the stage.
    Delay::CallIn(Bind<&UIInteriorControlPanel::ShowSwipe>(this), 0.4, this);
}

void UIInteriorControlPanel::DeInit() {
    // Otherwise a swipe still waiting from Init would appear after the panel was closed.
    Delay::CancelCallIn(this);
    SetMode(InteriorWindowMode::AllHide);
    if (swapUIBuyElement) swapUIBuyElement->Hide();
    subscriptions.Clear();
}

void UIInteriorControlPanel::SetMode(InteriorWindowMode mode) { modeSwitcher->SetMode(mode); }

void UIInteriorControlPanel::ShowSwipe() {
    SetMode(InteriorWindowMode::Swipe);
    swapUIBuyElement->Show(*currentRoom, *currentStage);
}

void UIInteriorControlPanel::ShowVariants() {
    SetMode(InteriorWindowMode::Variants);
    if (swapUIBuyElement) swapUIBuyElement->Hide();
    variants->OfferVariants(*currentRoom, *currentStage);
}

// An empty name and an empty optional differ: "" means that the stage upgrades no item and needs
// no look, while no value means that a look is needed but every one has a lock.
std::optional<std::string> UIInteriorControlPanel::FindFreeVariant() const {
    const RoomItemGroup& group = *currentRoom->Data()->GetGroup(currentStage->name);
    const auto& changes = group.levels.at(currentStage->level - 1).itemStates;
    if (std::ranges::count(changes, RoomItemGroup::ItemState::Upgraded, &RoomItemGroup::ItemUpgrade::change) == 0)
        return "";
    for (const ItemVariant* variant : InteriorVariants::SortVatiants(*currentRoom, *currentStage)) {
        if (group.ItemVariantUnlock(variant->name) == nullptr) return variant->name;
    }
    return {};
}

void UIInteriorControlPanel::OnSwap(bool isPurchase) {
    // A second swipe on a paid stage ends here, so the price isn't taken twice.
    if (!isPurchase || currentRoom->StepPaid(*currentStage)) return;
    const std::optional<std::string> variant = FindFreeVariant();
    if (!variant) return;
    PlayerItems& items = *PlayerItems::Current();
    // The whole price is checked before anything is removed, so a player who lacks one item keeps
    // the others.
    if (!items.CanRemoveItems(currentStage->price)) {
        InteriorController::OnNotEnoughMoney.Raise();
        return SoaringTextItems::Show(currentStage->price, ExLocalization::Localize("low_money2"), 2.5f);
    }
    items.RemoveItems(currentStage->price, &GetObject());
    // An empty name also completes a stage without looks.
    currentRoom->PickVariantInStage(*currentStage, *variant);
    variant->empty() ? OnNeedClose.Raise() : ShowVariants();  // Some stages, such as sweeping, have no looks to choose.
}

}  // namespace Tolvar::SDK
