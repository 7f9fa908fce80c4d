#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>

#include "engine/events/Event.h"
#include "engine/objects/Object.h"

namespace Engine {

/// One line of the log.
struct LogMessage {
    /// Exception: thrown by a handler, a hook or a routine, and caught by the engine, which goes on.
    enum class Kind { Info, Warning, Error, Exception };

    Kind kind;
    std::string text;
    Ref<const Object> context;
};

/// Writes to the standard error and tells who listens. A line may name the object that it is about.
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

    /// Raised for each line. What handlers log themselves is written, but not raised again.
    static StaticEvent<const LogMessage&> OnMessage;
    /// When set, a line for which it answers false is neither written nor raised.
    static void SetFilter(std::function<bool(const LogMessage&)> filter);
    static void Reset();
};

/// Runs one step that may fail: what it throws is logged with the object concerned, and the caller goes on.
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
