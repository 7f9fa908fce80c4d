/*
 * Builds the price part of a repair dialog and opens a custom window in its place, reporting
 * failure so that the caller can fall back to the dialog.
 */
#include "entities/repair/RepairPrompts.h"

#include "entities/windows/EntityWindowBase.h"

namespace Tolvar::SDK {

GUIController::Elements RepairPrompts::Price(const ItemList& price, const std::string& paymentTag, Action<> confirm) {
    return {GUIController::AddItemsListBuy({}, price, paymentTag), GUIController::AddButtonConfirm(std::move(confirm))};
}

bool RepairPrompts::OpenWindow(TypeSerialized window, EntityBase& owner, const Value& data) {
    // A null class and a window of another type both count as not found.
    auto* found = window != nullptr ? dynamic_cast<EntityWindowBase*>(GUIManager::GetWindow(*window).Get()) : nullptr;
    if (found != nullptr) found->Open(&owner, data);
    return found != nullptr;
}

}  // namespace Tolvar::SDK
