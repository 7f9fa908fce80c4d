#pragma once

#include "entities/production/EntityProducer.h"

namespace Tolvar::SDK {

/// A reward that an entity may add when its product is collected.
struct ExtraDrop {
    using Mode = EntityProducer::ExtraDropMode;

    Mode mode = Mode::Task;
    int id = -1;  // An item id or a task id, depending on `mode`.
    float chance = 1;

    /// Draws the chance and adds the reward to the inventory of `source`'s player, ignoring its capacity.
    void Give(const EntityBase& source) const;
};

}  // namespace Tolvar::SDK
