#pragma once

#include "core/data/ISerializable.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

class EntityBase;

/// An optional component added to an individual entity at run time, such as a construction site or a lock. An entity
/// has at most one of each class. It is saved with the entity under its class name.
class CustomComponent : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<CustomComponent>& type);

    bool IsInitialized() const { return isInitialized; }
    const Ref<EntityBase>& Owner() const { return owner; }

    /// Overrides of `Init`, `DeInit` and `OnRemove` must call the base.
    virtual void Init(EntityBase& entity);
    virtual void DeInit();
    virtual void OnRemove();
    /// Saves the fields listed in `Describe`.
    Shared<JsonObject> Serialize() const override;
    /// Always followed by `Init`. A component that the entity already has is deinitialised first.
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    Ref<EntityBase> owner;
    bool isInitialized = false;
};

}  // namespace Tolvar::SDK
