#pragma once

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/base/EntityBase.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class ComponentJobQueueData;

/// Animates the flying-saucer workshop: while a job runs, the saucer fetches parts from four hatches in the floor and
/// drops them into a box.
class UfoAnimatorManager final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<UfoAnimatorManager>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void BeginWork();
    void EndWork();
    void TurnOff();
    Routine<> BeginSequence();
    Routine<> EndSequence();

    Ref<StateAnimator> boxAnimator, ufoAnimator, floorAnimator;

    Ref<ComponentJobQueueData> jobs;
    RoutineRef<> sequence;
    Subscriptions subscriptions;
};

/// Celebrates the upgrade of a storage on its building.
class StorageView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<StorageView>& type);

    void Init(EntityBase& entity, const EntityData&) override { owner = &entity; }
    void OnCreate() override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    std::string storageName;
    Ref<EntityBase> owner;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
