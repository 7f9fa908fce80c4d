#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

/// The components whose classes override one per-frame hook, by class order, equal ones in order of enabling.
class UpdateList {
public:
    void Add(Component& component);
    /// Those that are in now take part; whoever is switched off meanwhile is passed over.
    void Run(void (Component::*hook)());
    /// Forgets those that went off; due before the memory of dead ones is freed.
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
