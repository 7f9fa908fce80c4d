#pragma once

#include <map>

#include "core/runtime/Messages.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/widgets/Button.h"
#include "hud/dialogs/UIDialogPart.h"

namespace Tolvar::SDK {

/// The game's single dialog window. It handles `GUIController::ShowDialog` and `Messages::ShowDialog` by showing one
/// `UIDialogPart` per element, from top to bottom. A new dialog replaces the current one.
class UIDialog final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIDialog>& type);

    using Elements = GUIController::Elements;
    /// Shows the dialog as soon as no other window is open.
    static void ShowQueued(const std::string& title, const Elements& elements, const Action<>& onCancel = {});

    /// Closes the dialog and runs `action`, without running the cancel callbacks. Used by the dialog's buttons.
    void ExecuteAndClose(Action<> action);
    /// The last button that isn't red. Enter presses it.
    Ref<Button> MainButton;
    /// Adds a callback that runs when the dialog is closed other than by `ExecuteAndClose`.
    void CallOnClose(const Action<>& action) { onClose.push_back(action); }

    /// Sets a callback that runs if another dialog replaces the current one. Replacement doesn't run the cancel
    /// callbacks.
    void CallOnReplace(const Action<>& action) { onReplace = action; }

    void OnCreate() override;
    void OnDestroy() override;
    /// A dialog can always be answered, also while a lesson restricts the taps.
    void OnEnable() override;
    void OnDisable() override;

protected:
    void OnClose() override;

private:
    struct Part {
        std::string kind;
        Ref<UIDialogPart> part;
    };

    void ShowDialogNew(const GUIController::DialogRequest& request);
    void ShowMessage(const Messages::Dialog& message, bool isQueued);
    Ref<UIDialogPart> GetPart(const GUIController::DialogElement& element);
    SceneObject& PanelFor(const GUIController::DialogElement& element) const;
    void Refresh();

    Ref<SceneObject> titleObject;  // Defaults to the object of `titleText`.
    Ref<Label> titleText;
    Ref<Image> picture;          // Optional. Shows what the dialog is about.
    Ref<Sprite> defaultPicture;  // For a dialog that names no item, entity or storage.
    Ref<SceneObject> elementPanel, buttonPanel, backgroundPanel;
    std::map<std::string, Ref<UIDialogPart>> links;  // Part templates by element kind, such as "ButtonDefault".

    std::vector<Part> parts;  // Inactive parts are available for reuse.
    int shown = 0;            // Incremented for each dialog, to detect replacement.
    std::vector<Action<>> onClose;
    Action<> onReplace;
    Action<> onRefresh;  // Runs whenever the player's inventory changes.
};

}  // namespace Tolvar::SDK
