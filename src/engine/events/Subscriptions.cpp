#include "engine/events/Subscriptions.h"

#include <algorithm>

namespace Engine {

Subscriptions& Subscriptions::operator=(Subscriptions&& other) noexcept {
    if (this != &other) {
        Clear();
        entries = std::exchange(other.entries, {});
    }
    return *this;
}

void Subscriptions::Clear() {
    // Ending a token may free a lambda, whose captures may use this holder in their destructors.
    for (Entry& entry : std::exchange(entries, {})) entry.token.End();
}

void Subscriptions::End(const Key& key) {
    const auto found = std::ranges::find(entries, key, &Entry::key);
    if (found == entries.end()) return;
    found->token.End();
    entries.erase(found);
}

}  // namespace Engine
