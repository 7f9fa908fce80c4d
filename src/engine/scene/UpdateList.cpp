/*
 * Calls a hook on components in class order. Add only queues a component and Run merges the queue
 * before its loop, so one added by a hook waits for the next Run.
 */
#include "engine/scene/UpdateList.h"

#include <algorithm>

#include "engine/log/Log.h"

namespace Engine {

void UpdateList::Add(Component& component) {
    added.push_back({&component, component.enableNumber, component.GetType().Order()});
}

void UpdateList::Run(void (Component::*hook)()) {
    if (!added.empty()) {
        const auto old = std::ssize(entries);
        entries.insert(entries.end(), added.begin(), added.end());
        added.clear();
        const auto byOrder = [](const Entry& a, const Entry& b) { return a.order < b.order; };
        // Both steps are stable, so older entries precede new ones of equal order.
        std::stable_sort(entries.begin() + old, entries.end(), byOrder);
        std::inplace_merge(entries.begin(), entries.begin() + old, entries.end(), byOrder);
    }
    for (size_t i = 0; i < entries.size(); ++i) {
        // The copy and the index stay usable if a hook clears the list.
        const Entry entry = entries[i];
        if (entry.IsDue()) Guard(entry.component, [&] { (entry.component->*hook)(); });
    }
}

void UpdateList::Tidy() {
    if (!someWentOff) return;
    someWentOff = false;
    const auto isOver = [](const Entry& entry) { return !entry.IsDue(); };
    std::erase_if(entries, isOver);
    std::erase_if(added, isOver);
}

void UpdateList::Clear() {
    entries.clear();
    added.clear();
}

}  // namespace Engine
