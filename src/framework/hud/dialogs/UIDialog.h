#pragma once

#include <map>

#include "core/runtime/Messages.h"
#include "hud/dialogs/UIDialogPart.h"

namespace Tolvar::SDK {

/// The one dialog of the game. It answers GUIController::ShowDialog and Messages::ShowDialog with a part for each
/// element, from top to bottom. A new dialog takes the place of the old one.
class UIDialog final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIDialog>& type);

    using Elements = GUIController::Elements;
    /// Shows it as soon as no other window is open.
    static void ShowQueued(const std::string& title, const Elements& elements, const Action<>& onCancel = {});

    // For its parts.

    /// What a button does: the dialog closes, and that counts as no cancel.
    void ExecuteAndClose(Action<> action);
    /// Runs when the dialog is closed in any other way.
    void CallOnClose(const Action<>& action) { onClose.push_back(action); }

    /// For who waits for an answer to the dialog on the screen: runs when another one takes its place, which counts as
    /// no cancel.
    void CallOnReplace(const Action<>& action) { onReplace = action; }

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void OnClose() override;

private:
    struct Part {
        std::string kind;
        Ref<UIDialogPart> part;
    };

    void ShowDialogNew(const Elements& elements, const std::string& title, const Action<>& onCancel,
                       const Action<>& newOnRefresh);
    void ShowMessage(const Messages::Dialog& message, bool isQueued);
    Ref<UIDialogPart> GetPart(const GUIController::DialogElement& element);
    SceneObject& PanelFor(const GUIController::DialogElement& element) const;
    void Refresh();

    Ref<SceneObject> titleObject;  // none: the text itself
    Ref<Label> titleText;
    Ref<SceneObject> elementPanel, buttonPanel, backgroundPanel;
    std::map<std::string, Ref<UIDialogPart>> links;  // templates by the kinds of elements: "ButtonDefault"

    std::vector<Part> parts;  // those that are off are free
    int shown = 0;            // which dialog this is
    std::vector<Action<>> onClose;
    Action<> onReplace;
    Action<> onRefresh;  // whenever the player gets or loses something
};

}  // namespace Tolvar::SDK
