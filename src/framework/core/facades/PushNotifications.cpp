/*
 * Defines the static event; constinit makes it ready before dynamic initialisers run.
 */
#include "core/facades/PushNotifications.h"

namespace Tolvar::SDK {

constinit StaticEvent<PushNotifications::Messages()> PushNotifications::GetNotifications;

}  // namespace Tolvar::SDK
