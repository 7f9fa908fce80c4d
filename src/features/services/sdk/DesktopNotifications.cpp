/*
 * Shows local notifications over D-Bus and keeps their schedule in memory. Schedule queues an
 * entry with its due time and starts a routine that wakes every second while entries wait. Due
 * entries go to NotificationBus::Notify, and the ids it returns are kept so that CancelAll can
 * close them. The first Notify opens the bus connection and later calls reuse it, while Close
 * never opens one.
 */
#include "services/sdk/DesktopNotifications.h"

#include <dbus/dbus.h>
#include <cstdlib>

#include "core/config/CurrentBundle.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

namespace {

using BusMessage = std::unique_ptr<DBusMessage, decltype(&dbus_message_unref)>;

// The result holds null if the library runs out of memory, so callers test it before use.
BusMessage NotificationCall(const char* method) {
    constexpr const char* Service = "org.freedesktop.Notifications";
    return {dbus_message_new_method_call(Service, "/org/freedesktop/Notifications", Service, method),
            dbus_message_unref};
}

/// The library aborts the process on invalid UTF-8, so such a text is sent as an empty one.
void AppendBusText(DBusMessageIter& arguments, const std::string& text) {
    const char* characters = dbus_validate_utf8(text.c_str(), nullptr) ? text.c_str() : "";
    // For a string the library expects the address of the pointer, not the pointer itself.
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &characters);
}

// Even an empty array carries its element type in the message's signature: "s" makes an array of
// strings, "{sv}" a dictionary from strings to variants.
void AppendEmptyBusArray(DBusMessageIter& arguments, const char* elementType) {
    DBusMessageIter array;
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, elementType, &array);
    dbus_message_iter_close_container(&arguments, &array);
}

/// The service reads the body of a notification as markup.
std::string EscapeNotificationBody(const std::string& text) {
    std::string escaped;
    // Each source character is replaced once, so the ampersand of an inserted entity isn't escaped
    // again: "a<b&c" becomes "a&lt;b&amp;c".
    for (const char c : text) escaped += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
    return escaped;
}

}  // namespace

NotificationBus::~NotificationBus() {
    if (connection == nullptr) return;
    // A private connection must be closed before its last reference is dropped.
    dbus_connection_close(connection);
    dbus_connection_unref(connection);
}

// The address is opened directly, because the library's own lookup would start a new bus where there is none.
bool NotificationBus::Connect() {
    if (connection != nullptr) return true;
    const char *address = std::getenv("DBUS_SESSION_BUS_ADDRESS"), *folder = std::getenv("XDG_RUNTIME_DIR");
    if (address == nullptr && folder == nullptr) return false;
    // The explicit address wins over the folder. With only a folder of /run/x, the result is
    // unix:path=/run/x/bus.
    const std::string chosen = address != nullptr ? address : fmt::format("unix:path={}/bus", folder);
    DBusConnection* opened = dbus_connection_open_private(chosen.c_str(), nullptr);
    if (opened == nullptr) return false;
    // A connection opened directly must register before the bus accepts other messages from it.
    // The field is set only after that succeeds, so a failed attempt leaves it null and the next
    // Notify tries again.
    if (dbus_bus_register(opened, nullptr)) {
        connection = opened;
        return true;
    }
    dbus_connection_close(opened);
    dbus_connection_unref(opened);
    return false;
}

std::optional<uint32_t> NotificationBus::Notify(const std::string& title, const std::string& text) {
    constexpr int TimeoutMilliseconds = 1000;
    const BusMessage call = NotificationCall("Notify");
    if (!call || !Connect()) return {};

    // Zero means that no earlier notification is replaced, and the -1 below leaves the duration to
    // the service.
    const dbus_uint32_t replacedId = 0;
    const dbus_int32_t defaultDuration = -1;
    DBusMessageIter arguments;
    // The arguments must follow in exactly this order and with these types, since they form the
    // signature susssasa{sv}i of the service's Notify method.
    dbus_message_iter_init_append(call.get(), &arguments);
    AppendBusText(arguments, CurrentBundle::name());
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &replacedId);
    AppendBusText(arguments, "");  // the icon
    AppendBusText(arguments, title);
    AppendBusText(arguments, EscapeNotificationBody(text));
    AppendEmptyBusArray(arguments, "s");     // the actions
    AppendEmptyBusArray(arguments, "{sv}");  // the hints
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &defaultDuration);

    // This blocks the calling thread until the answer or the timeout. An error answer also comes
    // back as null.
    const BusMessage reply(
        dbus_connection_send_with_reply_and_block(connection, call.get(), TimeoutMilliseconds, nullptr),
        dbus_message_unref);
    dbus_uint32_t id = 0;
    if (!reply || !dbus_message_get_args(reply.get(), nullptr, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID)) return {};
    return id;
}

void NotificationBus::Close(uint32_t id) {
    const BusMessage call = NotificationCall("CloseNotification");
    if (!call || connection == nullptr) return;
    dbus_message_append_args(call.get(), DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
    dbus_message_set_no_reply(call.get(), TRUE);
    dbus_connection_send(connection, call.get(), nullptr);
    // Nothing in this class runs a loop that dispatches the connection, so the queued message is
    // written out here.
    dbus_connection_flush(connection);
}

DesktopNotifications::~DesktopNotifications() { Delay::StopCoroutineNow(timer); }

void DesktopNotifications::Schedule(const Notification& notification) {
    // The due time is fixed here: a delay of 60 at time 1000 gives 1060. A negative delay lies in
    // the past, so the entry is shown at the next tick.
    waiting.push_back({Clocks::UnixTime() + notification.delay, notification.title, notification.text});
    // One routine serves all entries and ends once none wait, so a later entry has to start it
    // again.
    if (!timer.IsRunning()) timer = Delay::Coroutine(RunTimer(this));
}

void DesktopNotifications::CancelAll() {
    waiting.clear();
    for (const uint32_t id : std::exchange(shown, {})) bus->Close(id);
}

// The owner stops this routine in its destructor.
Routine<> DesktopNotifications::RunTimer(DesktopNotifications* owner) {
    while (!owner->waiting.empty()) {
        co_await RealSeconds(1);
        owner->ShowDue();
    }
}

// This compares with the wall clock, which goes on while the computer sleeps.
void DesktopNotifications::ShowDue() {
    // The list is taken out first, so entries that aren't due can be put back in their order
    // without disturbing the loop. An entry for which Notify returns no id is not queued again.
    for (Waiting& next : std::exchange(waiting, {})) {
        if (next.unixTime > Clocks::UnixTime()) {
            waiting.push_back(std::move(next));
        } else if (const std::optional<uint32_t> id = bus->Notify(next.title, next.text)) {
            shown.push_back(*id);
        }
    }
}

}  // namespace Tolvar::SDK
