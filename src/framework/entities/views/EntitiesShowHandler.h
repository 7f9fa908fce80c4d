#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/routines/Routine.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

class EntityBase;

/// Makes the views of new entities, as many in a frame as its time allows. Heirs say which come first.
class EntitiesShowHandler : public Counted {
public:
    static void Describe(TypeBuilder<EntitiesShowHandler>& type);

    void RegisterShow(EntityBase& entity) { entitiesToShow.emplace_back(&entity); }
    bool IsEmpty() const { return entitiesToShow.empty(); }
    void Clear() { entitiesToShow.clear(); }
    /// Ends when all have one.
    Routine<> ShowRoutine();

protected:
    virtual void Sort(std::vector<Ref<EntityBase>>& entities) const = 0;

private:
    double secondsPerFrame = 0.008;
    std::vector<Ref<EntityBase>> entitiesToShow;
};

/// In the order of their making.
class EntitiesShowDefault final : public EntitiesShowHandler {
public:
    static void Describe(TypeBuilder<EntitiesShowDefault>& type);

private:
    void Sort(std::vector<Ref<EntityBase>>&) const override {}
};

/// What is nearest to the middle of the picture comes first.
class EntitiesShowFromViewport final : public EntitiesShowHandler {
public:
    static void Describe(TypeBuilder<EntitiesShowFromViewport>& type);

private:
    void Sort(std::vector<Ref<EntityBase>>& entities) const override;
};

}  // namespace Tolvar::SDK
