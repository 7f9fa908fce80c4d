#include "entities/repair/RepairPrompts.h"

#include "entities/windows/EntityWindowBase.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

GUIController::Elements RepairPrompts::Price(const ItemList& price, const std::string& paymentTag, std::string verb,
                                             Action<> confirm) {
    return {GUIController::AddItemsListBuy({}, price, paymentTag),
            GUIController::AddButtonConfirm(std::move(verb), std::move(confirm))};
}

bool RepairPrompts::OpenWindow(TypeSerialized window, EntityBase& owner, const Value& data) {
    auto* found = window != nullptr ? dynamic_cast<EntityWindowBase*>(GUIManager::GetWindow(*window).Get()) : nullptr;
    if (found != nullptr) found->Open(&owner, data);
    return found != nullptr;
}

void RepairPrompts::PaySpeedUp(const Deadline& finishTime, SceneObject& object, Action<> paid) {
    const double gems = GamePricing::SpeedUpPrice(finishTime.SecondsLeft());
    Payment::Pay(Item(Item::Gem(), gems), std::move(paid), {}, "speedup_repair", &object);
}

}  // namespace Tolvar::SDK
