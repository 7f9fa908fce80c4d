#pragma once

#include <fmt/format.h>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/Core.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// Named texts and numbers for an outside service, in order.
using SdkValues = std::vector<std::pair<std::string, Value>>;

/// Holds the client library of one outside service. The stand-in serves unless a platform installs a real one.
template<class Interface, class StandIn>
class Sdk {
public:
    static Interface& Get() { return current ? *current : Install(); }
    template<class T = StandIn>
    static T& Install() {
        current = std::make_unique<T>();
        return static_cast<T&>(*current);
    }
    static void Reset() { current.reset(); }

private:
    static inline std::unique_ptr<Interface> current;
};

/// The base of the stand-ins. They send nothing anywhere, and record their calls only after StartRecording.
class SdkStandIn {
public:
    void StartRecording() { isRecording = true; }
    /// Returns the calls recorded since the last time, such as "LogEvent LEVEL text='7' number=7".
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

protected:
    template<class... A>
    void Record(fmt::format_string<A...> call, A&&... arguments) {
        if (isRecording) calls.push_back(fmt::format(call, std::forward<A>(arguments)...));
    }
    /// Formats `values` for Record. Returns an empty string while nothing is recorded.
    std::string Listed(const SdkValues& values) const;

private:
    bool isRecording = false;
    std::vector<std::string> calls;
};

}  // namespace Tolvar::SDK
