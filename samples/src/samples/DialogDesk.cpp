/*
 * Opens payment, storage and general dialogs through operations that are registered by name, so
 * that they can be called from outside although the methods are private. The two payment
 * operations are linked: confirming in ConfirmPay runs Pay, which makes the actual payment
 * request. Most outcomes end in Say, which wraps a message in an action for later.
 */
#include "samples/DialogDesk.h"

#include "core/config/IconManager.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Messages.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"

namespace Samples {

using namespace Tolvar::SDK;

namespace {

Action<> Say(const char* text) {
    // The lambda keeps only the pointer, so the text must outlive the action, as the string
    // literals passed here do. The translation is looked up when the action runs.
    return Action<>(nullptr, [text] { Messages::Show(Language::Get(text)); });
}

}  // namespace

void DialogDesk::Describe(TypeBuilder<DialogDesk>& type) {
    type.Base<Component>()
        .Field("price", &DialogDesk::price)
        .Operation("Pay", &DialogDesk::Pay)
        .Operation("ConfirmPay", &DialogDesk::ConfirmPay)
        .Operation("ExtendStorage", &DialogDesk::ExtendStorage)
        .Operation("Ask", &DialogDesk::Ask);
}

void DialogDesk::OnStart() { Player::Current()->LoadProfile({}); }

void DialogDesk::Pay() { Payment::Pay(ItemLight::AsItems(price), Say("dialogs_paid"), Say("dialogs_later"), "sample"); }

void DialogDesk::ConfirmPay() {
    Payment::ConfirmPay(ItemLight::AsItems(price), Action<>(this, [this] { Pay(); }), Say("dialogs_later"), "sample");
}

void DialogDesk::ExtendStorage() {
    // The object is passed beside the callback and handed back to it, so the lambda needs no
    // capture.
    GUIController::StorageUpgradeRequested(
        PlayerItems::Current()->GetStorage("barn"), {}, &GetObject(),
        [](Storage& storage, const Ref<SceneObject>& object) { storage.TryUpgrade(object.Get(), {}); });
}

void DialogDesk::Ask() {
    // The deadline is 90 / 2 = 45 seconds away, half of the full time given with it.
    constexpr int Seconds = 90;
    GUIController::ShowDialog(
        Language::Get("dialogs_title"),
        {GUIController::AddTextLabel(Language::Get("dialogs_text")),
         GUIController::AddTextInput(Language::Get("dialogs_name"), {}),
         GUIController::AddTimerProgressbar(Deadline::In(Seconds / 2), Seconds, {}, Say("dialogs_paid"),
                                            IconManager::Get(Icons::time)),
         GUIController::AddButtonRed(Language::Get("no"), Say("dialogs_later")),
         GUIController::AddButtonBlue(Language::Get("ok"), Say("dialogs_paid")), GUIController::AddButtonConfirm({})},
        Say("dialogs_later"));
}

}  // namespace Samples
