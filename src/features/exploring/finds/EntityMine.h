#pragma once

#include "entities/production/EntityProducer.h"

namespace Tolvar::SDK {

/// A producer that keeps its queue full of its first recipe once it is repaired. A tap collects one unit. The recipe
/// should need no ingredients.
class EntityMine final : public EntityProducer {
public:
    static void Describe(TypeBuilder<EntityMine>& type);

    /// Starts jobs until they and the waiting drops fill all slots, or until one can't start.
    void CheckJob();
    bool TryCollect(const Ref<EntityDrop>& drop = {}, bool one = false) override;

private:
    void PlayerOnLoaded() override;
    bool IsBroken() const;
    void OnRepaired(EntityBase& entity);
    bool OnTap(bool isCurrentPlayer);
};

}  // namespace Tolvar::SDK
