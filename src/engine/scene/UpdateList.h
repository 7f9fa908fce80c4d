#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

/// The components whose classes override one per-frame hook, by class order, equal ones in order of enabling.
class UpdateList {
public:
    void Add(Component& component);
    /// Calls `hook` on the components listed at the start of the call, skipping any that are disabled meanwhile.
    void Run(void (Component::*hook)());
    /// Removes disabled components. It must run before dead components are freed.
    void Tidy();
    void NoteOff() { someWentOff = true; }
    void Clear();

private:
    struct Entry {
        Component* component;
        uint64_t enableNumber;
        int order;

        bool IsDue() const { return component->isOn && component->enableNumber == enableNumber; }
    };

    std::vector<Entry> entries, added;
    bool someWentOff = false;
};

}  // namespace Engine
