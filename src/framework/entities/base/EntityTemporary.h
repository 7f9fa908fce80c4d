#pragma once

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

/// An entity that is never saved.
class EntityTemporary : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityTemporary>& type) {
        type.Name("Tolvar.SDK.EntityTemporary").Base<EntityBase>();
    }

protected:
    void Init() override {
        EntityBase::Init();
        SetTemporary(true);
    }
};

}  // namespace Tolvar::SDK
