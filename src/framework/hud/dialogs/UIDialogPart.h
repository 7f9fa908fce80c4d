#pragma once

#include "gui/windows/GUIController.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class UIDialog;

/// Displays one dialog element; parts are reused between dialogs. This base class displays only static content.
class UIDialogPart : public Component {
public:
    static void Describe(TypeBuilder<UIDialogPart>& type) { type.Name("UIDialogPart").Base<Component>(); }

    /// Called with an element of the kind that this part is linked to. The dialog is already open.
    virtual void Init(UIDialog&, const GUIController::DialogElement&) {}
};

}  // namespace Tolvar::SDK
