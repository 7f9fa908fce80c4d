/*
 * Forwards purchase events to the statistics service, with listeners that hold no state and are
 * never removed here. SubscribeEvents should run once, as each further call would add another set
 * of listeners and repeat the reports.
 */
#include "items/goods/BillingEvents.h"

#include <fmt/format.h>

#include "core/facades/Statistics.h"
#include "items/goods/PlayerValue.h"

namespace Tolvar::SDK {

namespace {

void ReportMilestone(const std::string& name) { Statistics::SetEvent(StatEvent::EVENT, {name}); }

}  // namespace

void BillingEvents::SubscribeEvents() {
    PlayerValue::OnPurchaseValidated.Add([](const PlayerValue::PurchaseData& purchase) {
        Statistics::SetEvent(StatEvent::PAYMENT, {purchase.packageId});
        Statistics::SetEventPayment(StatPurchaseEvent::inapp_valid, purchase.isoCurrencyCode, purchase.localizedPrice);
    });
    // The number becomes part of the event name, so a sum of 50 is reported as PURCHASE50.
    PlayerValue::OnValueReached.Add([](int sum) { ReportMilestone(fmt::format("PURCHASE{}", sum)); });
    PlayerValue::OnFirstPurchaseInDays.Add([](int day) { ReportMilestone(fmt::format("FIRST_PAYMENT_DAY_{}", day)); });
}

}  // namespace Tolvar::SDK
