#pragma once

namespace Tolvar::SDK::BillingEvents {

/// Start-up hook, run after the first scene. Reports purchases to the statistics service.
void SubscribeEvents();

}  // namespace Tolvar::SDK::BillingEvents
