#pragma once

#include "core/data/ISerializable.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

class EntityBase;

/// Something that single entities have for a time: a building site, a lock, a reward. At most one of each class. It is
/// saved with its entity, under the name of its class.
class CustomComponent : public Counted, public ISerializable<> {
public:
    static void Describe(TypeBuilder<CustomComponent>& type);

    bool IsInitialized() const { return isInitialized; }
    const Ref<EntityBase>& Owner() const { return owner; }

    /// Heirs call the base, here and below.
    virtual void Init(EntityBase& entity);
    virtual void DeInit();
    virtual void OnRemove();
    /// Its described fields.
    Shared<JsonObject> Serialize() const override;
    /// Into a new one, before its Init, or into the one that the entity has already.
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    Ref<EntityBase> owner;
    bool isInitialized = false;
};

}  // namespace Tolvar::SDK
