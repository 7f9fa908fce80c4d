#pragma once

#include "gui/windows/GUIController.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

class UIDialog;

/// Shows one element of a dialog after the other. This one just stands there.
class UIDialogPart : public Component {
public:
    static void Describe(TypeBuilder<UIDialogPart>& type) { type.Name("UIDialogPart").Base<Component>(); }

    /// With an element of the kind for which the dialog has it. The dialog is open by now.
    virtual void Init(UIDialog&, const GUIController::DialogElement&) {}
};

}  // namespace Tolvar::SDK
