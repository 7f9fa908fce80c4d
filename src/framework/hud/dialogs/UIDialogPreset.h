#pragma once

#include "core/localisation/StringLocale.h"
#include "gui/windows/GUIController.h"
#include "items/payment/PaymentTag.h"

namespace Tolvar::SDK {

/// Base class for components that handle one kind of request by showing a dialog with a list and a confirm button.
class UIDialogPreset : public Component {
public:
    static void Describe(TypeBuilder<UIDialogPreset>& type);

protected:
    /// Adds `caption` as a separate text element if the preset is configured for that. Returns the caption that the
    /// list should display instead.
    std::string AddCaption(GUIController::Elements& elements, const std::string& caption) const;
    /// Adds the confirm button, with `price` if given, and the character who addresses the player.
    void AddAnswer(GUIController::Elements& elements, const Action<>& accept, const Shared<Item>& price = {}) const;

    /// Returns the ad tag of a video that helps with a payment.
    std::string VideoTag(const PaymentTag& payment) const;

    StringLocale titleText = "naw_title";
    std::string videoButtonActionID = "item";  // The action id under which adverts for missing items are counted.

private:
    bool useLabel = false, useConfirmButton = false, useMob = false;
    StringLocale buttonDefaultText = "naw_button", mobText = "naw_mob_text";
};

}  // namespace Tolvar::SDK
