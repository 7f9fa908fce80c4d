/*
 * Turns caught exceptions into log text and keeps an intrusive list of the static events in use,
 * which Link fills and ClearAll empties.
 */
#include "engine/events/Event.h"

#include "engine/log/Log.h"
#include "engine/objects/TypeName.h"

namespace Engine {

namespace {

constinit StaticEventLink* first = nullptr;

}  // namespace

std::string Describe(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        return ReadableName(typeid(exception).name()) + ": " + exception.what();
    } catch (...) {
        return "unknown exception";
    }
}

void Detail::LogHandlerErrors(std::string_view prefix, const std::string& errors) {
    if (!errors.empty()) Log::Error("{}{}", prefix, errors);
}

void StaticEventLink::Link() {
    if (linked) return;
    linked = true;
    next = first;
    first = this;
}

void StaticEventLink::ClearAll() {
    while (first != nullptr) {
        // Unhooked and unmarked before Forget, so that an event linked again while its handlers
        // are destroyed is cleared by a later pass.
        StaticEventLink* link = first;
        first = link->next;
        link->linked = false;
        link->Forget();
    }
}

}  // namespace Engine
