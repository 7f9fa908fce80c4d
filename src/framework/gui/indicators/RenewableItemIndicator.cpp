/*
 * Connects the indicator to a renewable item of the current scene. The object stays hidden until a
 * profile has loaded; UpdateVisibility then activates it if the item is renewable, and OnEnable
 * looks up `info` and subscribes to its changes. From there UpdateValues refreshes the number,
 * slider and timer, and the clock's tick refreshes the time alone. Purchases go to the bank or to
 * the shortage dialogue, depending on the item.
 */
#include "gui/indicators/RenewableItemIndicator.h"

#include <fmt/format.h>

#include <cmath>

#include "core/localisation/Language.h"
#include "core/localisation/LanguageReciever.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Label.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "gui/sliders/UIValueSlider.h"
#include "items/payment/Payment.h"
#include "items/regeneration/RenewableItem.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void RenewableItemIndicator::Describe(TypeBuilder<RenewableItemIndicator>& type) {
    type.Name("Tolvar.SDK.RenewableItemIndicator")
        .Base<ResourceIndicator>()
        .Field("item", &RenewableItemIndicator::item)
        .Field("timeText", &RenewableItemIndicator::timeText)
        .Field("allowOverCapPurchase", &RenewableItemIndicator::allowOverCapPurchase)
        .Field("buyMethodTag", &RenewableItemIndicator::buyMethodTag)
        .Operation("Buy", &RenewableItemIndicator::Buy);
}

void RenewableItemIndicator::OnStart() {
    GetObject().SetActive(false);
    Player::OnLoadFinished.Add<&RenewableItemIndicator::UpdateVisibility>(this);
    if (Player::Current() && Player::Current()->IsLoaded()) UpdateVisibility(*Player::Current());
}

void RenewableItemIndicator::UpdateVisibility(Player& player) {
    // Enabling it again looks the item up again, as the new scene may have another manager.
    GetObject().SetActive(false);
    GetObject().SetActive(player.IsCurrent() && item && RenewableItemBase::GetItemInfo(item->ID()));
}

void RenewableItemIndicator::OnEnable() {
    ResourceIndicator::OnEnable();
    info = item ? RenewableItemBase::GetItemInfo(item->ID()) : nullptr;
    // UpdateValues uses `info` without a check, so it must not be subscribed or called before this
    // test.
    if (!info) return;
    info->OnTimerValidate.Add<&RenewableItemIndicator::UpdateValues>(this);
    LanguageReciever::OnLanguageChanged.Add<&RenewableItemIndicator::UpdateValues>(this);
    UpdateValues();
}

void RenewableItemIndicator::OnDisable() {
    ResourceIndicator::OnDisable();
    Clocks::OnTick.Remove<&RenewableItemIndicator::UpdateTimeText>(this);
    LanguageReciever::OnLanguageChanged.Remove<&RenewableItemIndicator::UpdateValues>(this);
    if (info) info->OnTimerValidate.Remove<&RenewableItemIndicator::UpdateValues>(this);
}

void RenewableItemIndicator::UpdateValues() {
    if (timeText) {
        // Removing before adding leaves a single subscription however often this runs, and none
        // once the timer has stopped. UpdateTimeText relies on `timeText` being set, which is why
        // it is subscribed only in here.
        Clocks::OnTick.Remove<&RenewableItemIndicator::UpdateTimeText>(this);
        if (info->IsTimerActive()) Clocks::OnTick.Add<&RenewableItemIndicator::UpdateTimeText>(this);
        UpdateTimeText();
    }
    SetValue(info->CurrentCount(), Target::Replace);  // Items that fly in later are added to this.
    if (slider) slider->SetInstant(info->CurrentCount(), info->MaxCount());
    // Replaces the text that SetValue has just written, which may be in short form, with the plain
    // count.
    if (label) label->SetText(fmt::format("{}", info->CurrentCount()));
}

void RenewableItemIndicator::UpdateTimeText() {
    if (!info || !info->IsTimerActive()) return timeText->SetText(Language::Get("max"));
    timeText->SetText(Clocks::SecToTimeWithoutLetters(static_cast<float>(info->TimerNext().SecondsLeft())));
}

void RenewableItemIndicator::BuyMissing(const PaymentTag& tag) {
    if (!info || info->MaxCount() <= 0) return;
    const double held = info->CurrentCount(), maximum = info->MaxCount();
    // With a maximum of 5 and 7 held, the remainder is 2, so 3 are offered, up to 10. With exactly
    // 5 held, the remainder is 0 and a full 5 are offered. Below the maximum both branches give
    // the same amount.
    BuyAmount(maximum - (allowOverCapPurchase ? std::fmod(held, maximum) : held), tag);
}

void RenewableItemIndicator::BuyAmount(double amount, const PaymentTag& tag) {
    if (!info) return;
    if (tag.GetTag().empty()) Log::Warning("[RenewableItemIndicator]: buyMethodTag is null or empty.");
    if (item->Settings().IsCurrency) return Payment::ShowBank(item->ID(), amount, &GetObject(), tag);
    // The item carries the total to be reached, not the amount to add: 3 held and 2 missing make
    // 5.
    Payment::PurchaseShortage({MakeShared<Item>(item, info->CurrentCount() + amount)}, {}, {}, tag, &GetObject());
}

}  // namespace Tolvar::SDK
