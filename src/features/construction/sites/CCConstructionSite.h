#pragma once

#include "construction/sites/IConstructionSite.h"
#include "core/facades/PushNotifications.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

struct EntityBuildData;

/// The construction site of an entity. The first build erects the building, on the terms of the record or of the shop
/// pack that it was bought with. Each later build adds the entity's next upgrade.
class CCConstructionSite final : public CustomComponent, public IConstructionSite, public PushNotifications::ISender {
public:
    static void Describe(TypeBuilder<CCConstructionSite>& type);
    /// Returns null if the entity has no site.
    static Ref<CCConstructionSite> Of(const EntityBase& entity);

    Ref<Sprite> Icon() const override { return Owner()->EntityData().Icon(); }
    Ref<SceneObject> ViewGameObject() const override { return Owner() ? Owner()->ViewGameObject() : nullptr; }
    std::string Title() const override { return Owner()->EntityData().Title(); }
    std::string Description() const override;
    /// A producer can't be built before its first recipe is unlocked.
    int NeededPlayerLevel() const override;
    int UpgradeLevel() const override;
    bool CanBuildMore() const override;
    Ref<ComponentUpgradesData> UpgradesData() const override;

    /// Sets the index of the shop pack whose terms apply to the first build.
    void SetShopPack(int index);
    /// Takes the terms of the next build from the shop pack or the next upgrade pack, if there is one.
    void UpdateData();
    PushNotifications::Messages PushMessage() const override;

    void Init(EntityBase& entity) override;
    void DeInit() override;
    void OnRemove() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void OnFilled() override { UseDesignedItems(); }

private:
    friend class ConstructionSiteBuildingController;

    void OnEndTimeChanged() override;
    std::string SpeedUpTag() const override { return Owner()->EntityData().Settings().PaymentTag; }
    void OnBuildComplete(EntityBase& entity);
    void Detach();

    int shopPackID = -1;
    bool isCompleting = false;
};

/// Starts, watches and completes the builds of entities that have a `CCConstructionSite`.
class ConstructionSiteBuildingController {
public:
    /// `OnStartBuild` is raised when a bought site has been placed, and `OnReadyForComplete` when a build's time is
    /// over.
    static StaticEvent<EntityBase&> OnStartBuild, OnReadyForComplete;
    static constexpr StaticEvent<EntityBase&>& OnComplete = EntityBase::OnComplete;

    /// Makes a placed entity permanent, as a site that waits for deliveries. `pack` is null or one of the shop packs of
    /// the entity's record.
    static void BuildStart(EntityBase& owner, const EntityBuildData* pack);
    /// Calls `SelectCompleteType` if the build's time is over; otherwise schedules another check for the end time.
    static void CheckTime(EntityBase& owner);
    /// Completes a build that has no duration. Any other build is reported as ready and waits for a tap.
    static void SelectCompleteType(EntityBase& owner, const CCConstructionSite& site);
    /// Completes the build a moment later. Repeated calls do nothing.
    static void Complete(EntityBase& owner);
    static void FreeSpeedUp(EntityBase& owner);

private:
    static void Finish(EntityBase& owner);
};

}  // namespace Tolvar::SDK
