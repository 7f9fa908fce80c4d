#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/routines/Routine.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

class EntityBase;

/// Creates the views of new entities, a few in each frame. Subclasses choose the order.
class EntitiesShowHandler : public Counted {
public:
    static void Describe(TypeBuilder<EntitiesShowHandler>& type);

    void RegisterShow(EntityBase& entity) { entitiesToShow.emplace_back(&entity); }
    bool IsEmpty() const { return entitiesToShow.empty(); }
    void Clear() { entitiesToShow.clear(); }
    /// Runs until all registered entities have a view.
    Routine<> ShowRoutine();

protected:
    virtual void Sort(std::vector<Ref<EntityBase>>& entities) const = 0;

private:
    int viewCreationPerFrame = 5;
    std::vector<Ref<EntityBase>> entitiesToShow;
};

/// Creates views in the order in which the entities were created.
class EntitiesShowDefault final : public EntitiesShowHandler {
public:
    static void Describe(TypeBuilder<EntitiesShowDefault>& type);

private:
    void Sort(std::vector<Ref<EntityBase>>&) const override {}
};

/// Creates the views nearest to the centre of the viewport first.
class EntitiesShowFromViewport final : public EntitiesShowHandler {
public:
    static void Describe(TypeBuilder<EntitiesShowFromViewport>& type);

private:
    void Sort(std::vector<Ref<EntityBase>>& entities) const override;
};

}  // namespace Tolvar::SDK
