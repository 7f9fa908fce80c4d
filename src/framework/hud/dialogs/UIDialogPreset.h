#pragma once

#include "core/localisation/StringLocale.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

/// Answers one kind of request with a dialog: a list and a button that says yes.
class UIDialogPreset : public Component {
public:
    static void Describe(TypeBuilder<UIDialogPreset>& type);

protected:
    /// Adds the caption as a text where it is to stand by itself, and gives what is left of it for the list.
    std::string AddCaption(GUIController::Elements& elements, const std::string& caption) const;
    /// Adds the button, with a price if there is one, and who speaks to the player.
    void AddAnswer(GUIController::Elements& elements, const Action<>& accept, const Shared<Item>& price = {}) const;

    StringLocale titleText = "naw_title";
    std::string videoButtonActionID = "item";  // what adverts for missing items are counted as

private:
    bool useLabel = false, useConfirmButton = false, useMob = false;
    StringLocale buttonDefaultText = "naw_button", mobText = "naw_mob_text";
};

}  // namespace Tolvar::SDK
