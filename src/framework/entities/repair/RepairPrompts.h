#pragma once

#include "core/data/TypeSerialized.h"
#include "core/runtime/Deadline.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

class EntityBase;

/// The dialogs that both kinds of repair share.
namespace RepairPrompts {

/// Returns the elements of a dialog that lists `price`, offers the missing items and has a confirm button.
GUIController::Elements Price(const ItemList& price, const std::string& paymentTag, Action<> confirm);
/// Opens the entity window of class `window` in place of a dialog. Returns false if there is no such window.
bool OpenWindow(TypeSerialized window, EntityBase& owner, const Value& data);

}  // namespace RepairPrompts

}  // namespace Tolvar::SDK
