#pragma once

#include "core/localisation/StringLocale.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

/// A buried animal, which is dug out through a construction site and then moves to the zoo.
class EntityDigAnimal final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityDigAnimal>& type);

private:
    void OnViewEnable() override;
    void AnimalCompleted(EntityBase& entity);
    void ShowReady() const;
    void AddToZoo() const;
    bool OnTap();

    Ref<SDK::EntityData> zooEntity;  // Its class must implement ITransferable.
    StringLocale localTag = "animal_thanks";
};

}  // namespace Tolvar::SDK
