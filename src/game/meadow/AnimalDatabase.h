#pragma once

#include "core/database/Database.h"

namespace Game {

using namespace Tolvar::SDK;

/// One kind of animal; its icon is its picture in the meadow.
class AnimalData final : public DatabaseEntryOf<> {
public:
    static void Describe(TypeBuilder<AnimalData>& type);

    /// How far it strolls, and how fast, in units per second.
    float reach = 1.5f, speed = 0.6f;
};

/// The animals of the meadow.
class AnimalDatabase final : public DatabaseOf<AnimalDatabase, AnimalData> {
public:
    static void Describe(TypeBuilder<AnimalDatabase>& type);
};

}  // namespace Game
