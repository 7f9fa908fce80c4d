#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>

#include "engine/events/Event.h"
#include "engine/objects/Object.h"

namespace Engine {

/// One line of the log.
struct LogMessage {
    /// Exception marks one that the engine caught from a handler, hook or routine.
    enum class Kind { Info, Warning, Error, Exception };

    Kind kind;
    std::string text;
    Ref<const Object> context;
};

/// Writes messages to standard error and notifies listeners. A message may name the object that it concerns.
class Log {
public:
    template<class... A>
    static void Info(fmt::format_string<A...> text, A&&... arguments) {
        Write({LogMessage::Kind::Info, fmt::format(text, std::forward<A>(arguments)...), {}});
    }
    template<class... A>
    static void Warning(fmt::format_string<A...> text, A&&... arguments) {
        Write({LogMessage::Kind::Warning, fmt::format(text, std::forward<A>(arguments)...), {}});
    }
    template<class... A>
    static void Error(fmt::format_string<A...> text, A&&... arguments) {
        Write({LogMessage::Kind::Error, fmt::format(text, std::forward<A>(arguments)...), {}});
    }
    static void Exception(const Object* context, const std::exception_ptr& error);
    static void Write(LogMessage message);

    /// Raised for each message, except for those that its own handlers log.
    static StaticEvent<const LogMessage&> OnMessage;
    /// Sets a filter. Messages for which it returns false are neither written nor raised.
    static void SetFilter(std::function<bool(const LogMessage&)> filter);
    static void Reset();
};

/// Runs `step`. If it throws, logs the exception with `context` and returns false.
template<class F>
bool Guard(const Object* context, F&& step) {
    try {
        step();
        return true;
    } catch (...) {
        Log::Exception(context, std::current_exception());
        return false;
    }
}

}  // namespace Engine
