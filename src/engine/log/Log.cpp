/*
 * Passes each message through an optional filter, prints it to standard error and then raises it;
 * the other logging calls all end in Write().
 */
#include "engine/log/Log.h"

#include <array>
#include <cstdio>

namespace Engine {

namespace {

std::function<bool(const LogMessage&)>& Filter() {
    static std::function<bool(const LogMessage&)> filter;
    return filter;
}

constinit bool raising = false;

}  // namespace

constinit StaticEvent<const LogMessage&> Log::OnMessage;

void Log::Exception(const Object* context, const std::exception_ptr& error) {
    Write({LogMessage::Kind::Exception, Describe(error), context});
}

void Log::Write(LogMessage message) {
    if (Filter() && !Filter()(message)) return;
    // Indexed by Kind, so the order must match the enum.
    static constexpr std::array Names{"info", "warning", "error", "exception"};
    const std::string about = message.context ? " [" + message.context->ToString() + "]" : "";
    fmt::print(stderr, "{}: {}{}\n", Names[static_cast<size_t>(message.kind)], message.text, about);
    // Without this, a handler that logs would set itself off again without end.
    if (raising) return;
    raising = true;
    OnMessage.TryExecute(message);
    raising = false;
}

void Log::SetFilter(std::function<bool(const LogMessage&)> filter) { Filter() = std::move(filter); }

void Log::Reset() { Filter() = nullptr; }

}  // namespace Engine
