#pragma once

#include "core/data/StringHashed.h"
#include "entities/base/EntityBase.h"
#include "world/navigation/MapObstacles.h"

namespace Tolvar::SDK {

class IMapObject;

/// Keeps a navigation obstacle on the view of every entity of the chosen categories. The obstacle is off while the
/// player drags the entity.
class EntityObstacleGenerator final : public MapObstacleGenerator<EntityBase> {
public:
    static void Describe(TypeBuilder<EntityObstacleGenerator>& type);

    void OnCreate() override;
    void Load(Player& player) override;
    void Unload(Player& player) override;

private:
    bool AllowObstacle(const EntityBase& entity) const override;
    Ref<NavObstacle> CreateObstacle(EntityBase& entity) override;

    void OnVisibility(EntityView& view, bool isVisible);
    Ref<NavObstacle> ObstacleOf(const IMapObject& object) const;
    void Lift(IMapObject& object);
    void PutDown(IMapObject& object);
    void Fit(IMapObject& object);

    std::vector<StringHashed> entityCategories;
    std::vector<Ref<EntityData>> entityExceptions;

    std::vector<bool> entitiesWithObstacles;  // Indexed by the id of the record.
};

}  // namespace Tolvar::SDK
