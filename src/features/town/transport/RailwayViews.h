#pragma once

#include <vector>

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"
#include "orders/boards/TaskChest.h"

namespace Tolvar::SDK {

class BubbleButton;
class EntityCitizen;
class EntityRailway;
class EntityTrain;

/// The controls of a train: the bubble that buys it, a chest for each request, and the bubble that collects the
/// rewards.
class EntityTrainView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityTrainView>& type);

    void Init(EntityBase& entity, const EntityData& data) override;
    void RefreshBubble();

private:
    void RefreshChests();
    void AskToBuy();
    void TapChest(const Shared<QuestInfo>& request);

    Ref<BubbleButton> buyButton, collectButton;
    std::vector<Ref<ITaskChest>> chests;

    Ref<EntityTrain> entityTrain;
    std::vector<Shared<QuestInfo>> shownRequests;  // one for each chest
    Subscriptions subscriptions;
};

/// Shows the driver at the railway's entrance while a train stands at the station.
class EntityRailwayView final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<EntityRailwayView>& type);

    const Ref<EntityCitizen>& Driver() const { return driverEntity; }

    void Init(EntityBase& entity, const EntityData& data) override;
    void RefreshDriver();
    void CreateDriverView();
    void DestroyDriverView();

    void OnDestroy() override;

private:
    void SaveDriver(EntityBase& entity);
    void RemoveDriver(const EntityBase& entity);
    /// Returns whether the driver may have a view.
    bool DisableDriver(EntityBase& entity);

    int driver = -1;  // the id of a citizen's record

    Ref<EntityRailway> owner;
    Ref<EntityData> DriverData;
    Ref<EntityCitizen> driverEntity;
    Subscriptions subscriptions;
};

/// Makes a tap on a complete building do what a tap on the railway does, such as telling when the train returns. When
/// that has nothing to offer, it says what the trains wait for.
class RailwayInformation final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<RailwayInformation>& type) { type.Base<Component>(); }

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    bool OnTap(bool isOwner);

    Ref<EntityBase> building;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
