#include "items/payment/ItemEvents.h"

#include "core/facades/Statistics.h"
#include "engine/input/PressGuard.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK::ItemEvents {

void SubscribeEvents() {
    Payment::OnSuccessfulPayment.Add(nullptr, [](const std::string& tag, const Item&) {
        Statistics::SetEvent(StatEvent::GEM, {tag});
        PressGuard::EndTaps();  // A double click must not buy twice.
    });
}

}  // namespace Tolvar::SDK::ItemEvents
