#pragma once

#include "core/data/StringHashed.h"
#include "entities/base/EntityBase.h"
#include "player/conditions/VCReactor.h"

// Migrations that repair the entities of a profile after the designers have changed the map.

namespace Engine {
class BoxShape;
}

namespace Tolvar::SDK {

/// Clears a rectangle of the map. Its entities are put into storage, except for those of `CategoriesToDestroy`.
class VCFreeArea final : public VCReactor {
public:
    static void Describe(TypeBuilder<VCFreeArea>& type);

    /// The edges count as inside, and the height is ignored. Without a collider nothing is inside.
    bool IsInside(Vec3 position) const;

private:
    void OnVersionChanged(Player& player) override;

    Ref<BoxShape> collider;
    std::vector<uint16_t> entitiesToIgnore;  // packed ids
    std::vector<StringHashed> categoriesToDestroy;
};

/// A pack that selects entities by record or by category.
struct VCEntityPack : VCPackBase {
    static void Describe(TypeBuilder<VCEntityPack>& type);

    /// Selects by `Entities` if set, and otherwise by `Categories`.
    bool mode = true;
    std::vector<StringHashed> Categories{{}};
    std::vector<Ref<EntityData>> Entities;

    std::vector<Ref<EntityBase>> Select(Player& player) const { return mode ? ByRecord(player) : ByCategory(player); }
    std::vector<Ref<EntityBase>> ByRecord(Player& player) const;
    std::vector<Ref<EntityBase>> ByCategory(Player& player) const;
};

/// Puts placed entities back where the designer has put them.
class VCResetEntities final : public VCReactorOf<VCEntityPack> {
public:
    static void Describe(TypeBuilder<VCResetEntities>& type) { type.Base<VCReactorOf>(); }
    static void ResetEnt(EntityBase& entity);

private:
    void ApplyPack(Player& player, const VCEntityPack& pack) override;
};

struct VCStatePack : VCEntityPack {
    static void Describe(TypeBuilder<VCStatePack>& type);

    int minLevel = 0;
    EntityState stateFrom = EntityState::NONE, stateTo = EntityState::NONE;
};

/// Changes entities from one state to another.
class VCResetStates final : public VCReactorOf<VCStatePack> {
public:
    static void Describe(TypeBuilder<VCResetStates>& type) { type.Base<VCReactorOf>(); }

private:
    void ApplyPack(Player& player, const VCStatePack& pack) override;
};

/// Moves placed entities that overlap something to the nearest free place, once the entities are shown. It takes both
/// the categories and the records of a pack.
class VCRepositionEntities final : public VCReactorOf<VCEntityPack> {
public:
    static void Describe(TypeBuilder<VCRepositionEntities>& type) { type.Base<VCReactorOf>(); }

private:
    void ApplyPack(Player& player, const VCEntityPack& pack) override;
    void OnEntitiesLoaded();
    static void Reposition(EntityBase& entity);

    Ref<Player> currentPlayer;
    std::vector<VCEntityPack> pendingPacks;
};

}  // namespace Tolvar::SDK
