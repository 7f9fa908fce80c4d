#pragma once

#include <initializer_list>
#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// One named value of a reported event.
struct StatParameter {
    std::string Name, Value;
};

/// The names of events that are reported from several places.
namespace StatEvent {
inline constexpr const char* FIRST = "FIRST";
inline constexpr const char* LOGIN = "LOGIN";
inline constexpr const char* LEVEL = "LEVEL";
inline constexpr const char* GEM = "GEM";
inline constexpr const char* EVENT = "EVENT";
inline constexpr const char* PRELOAD = "PRELOAD_STARTED";
inline constexpr const char* PRELOAD_COMPLETED = "PRELOAD_COMPLETED";
}  // namespace StatEvent

/// Reports analytics events. They are only written to the log; nothing is sent.
class Statistics {
public:
    static void SetEvent(const std::string& name, std::initializer_list<StatParameter> parameters = {});
    /// Reports a payment of `price` in the currency with the code `currency`.
    static void SetEventPayment(std::string_view name, const std::string& currency, float price);

    /// The level of the player whom the events are about.
    static int PlayerLevel;
    /// Whether every load also runs the self-checks of all profile parts.
    static bool isFirstWaveLog;
};

}  // namespace Tolvar::SDK
