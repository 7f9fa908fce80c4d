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

/// What players do, told to whoever counts it. Nothing leaves this machine: an event is a line in the log.
class Statistics {
public:
    static void SetEvent(const std::string& name, std::initializer_list<StatParameter> parameters = {});

    /// Of the player whom the events are about.
    static int PlayerLevel;
    /// Whether each load also lets all parts of the profile test themselves.
    static bool isFirstWaveLog;
};

}  // namespace Tolvar::SDK
