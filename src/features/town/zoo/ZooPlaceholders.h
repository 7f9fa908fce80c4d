#pragma once

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

/// A sign that shows at which level the zoo opens. It disappears once the player has that level.
class EntityZoo final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityZoo>& type);

    void Start() override;

private:
    void Init() override;
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;
    bool IsZooOpen() const;
    bool OnTap(bool isOwn);

    int zooLevel = 8;
};

/// An animal that waits for the airport. While it is `BROKEN`, a tap shows the level that the airport needs.
class EntityZebra final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityZebra>& type);

private:
    void Init() override;
    void OnViewEnable() override;
    void OnAfterStateChanged(EntityState, EntityState) override;
    bool OnTap();

    Ref<SDK::EntityData> parentData;
};

}  // namespace Tolvar::SDK
