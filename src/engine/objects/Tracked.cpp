#include "engine/objects/Tracked.h"

#include <cassert>
#include <cstddef>
#include <deque>
#include <vector>

namespace Engine {

namespace {

struct Graveyard {
    std::deque<LifeSlot> slots;  // a deque never moves what it holds
    std::vector<LifeSlot*> freeSlots;
    std::vector<Tracked*> dead;
    uint64_t lastId = 0;
};

// Never destroyed: static objects may still die after it.
Graveyard& Yard() {
    static auto* yard = new Graveyard;
    return *yard;
}

}  // namespace

constinit int Tracked::count = 0;

Tracked::~Tracked() {
    assert(pins == 0 && "destroyed while something still pins it");
    if (!dead) Die();
    --count;
}

uint64_t Tracked::AssignId() const { return id = ++Yard().lastId; }

const LifeSlot* Tracked::AssignSlot() const {
    if (dead) return &NoLife;
    Graveyard& yard = Yard();
    if (yard.freeSlots.empty()) {
        slot = &yard.slots.emplace_back();
    } else {
        slot = yard.freeSlots.back();
        yard.freeSlots.pop_back();
    }
    slot->id = Id();
    return slot;
}

void Tracked::Die() {
    if (dead) return;
    dead = true;
    if (slot == nullptr) return;
    slot->id = LifeSlot::Free;
    Yard().freeSlots.push_back(slot);
    slot = nullptr;
}

void Tracked::FreeUnlessPinned() {
    if (pins > 0 || waitsToBeFreed) return;
    waitsToBeFreed = true;
    Yard().dead.push_back(this);
}

void Tracked::FreeTheDead() {
    std::vector<Tracked*>& dead = Yard().dead;
    // Freeing one may drop the last hold of another, which then joins the list. By index: the list may move.
    for (std::size_t i = 0; i < dead.size(); ++i) {
        Tracked* tracked = dead[i];
        tracked->waitsToBeFreed = false;
        if (tracked->pins == 0) delete tracked;
    }
    dead.clear();
}

}  // namespace Engine
