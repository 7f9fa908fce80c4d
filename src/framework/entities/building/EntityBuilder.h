#pragma once

#include <optional>

#include "core/facades/PushNotifications.h"
#include "entities/building/BuilderTentViewController.h"
#include "entities/building/PlacementDrag.h"
#include "entities/shop/ComponentShop.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;

/// An entity that stands in for a building while it is placed and built. It shows a tent and runs the construction time
/// as a job; the player's final tap replaces it by the real building. Its effective record is that of the building.
///
/// The shop and construction sites build without a builder, but raise the same global events with the building itself,
/// so that quests, achievements and statistics hear of every purchase.
class EntityBuilder final : public EntityBase,
                            public BuilderTentViewController::ITent,
                            public PushNotifications::ISender {
public:
    static void Describe(TypeBuilder<EntityBuilder>& type);

    static constexpr const char* paymentTag = "build";

    /// Raised when the new entity has been created and the player starts dragging it.
    static StaticEvent<EntityBase&> OnGlobalPlaced;
    /// Raised before payment. Construction is cancelled if any listener returns false.
    static StaticEvent<bool(const SDK::EntityData&, Vec3)> OnStartBuild;
    /// Raised when the entity is paid for, but not when it is taken from storage. It is still temporary, so its shop
    /// offer is the one that was paid.
    static StaticEvent<EntityBase&> OnGlobalPurchased;
    /// Raised with true when the entity is paid for and placed. Raised with false just before it is removed because the
    /// player cancelled or didn't pay.
    static StaticEvent<EntityBase&, bool> OnGlobalConfirm;
    /// Raised when the player opens a finished building.
    static StaticEvent<EntityBase&> OnGlobalUnpack;
    /// Raised with true when construction completes, or with false when a building without construction time is
    /// cancelled.
    static StaticEvent<EntityBase&, bool> OnGlobalBuilt;

    // The same events for this builder only.
    Event<> OnPlaced;
    Event<bool> OnBuilt;
    Event<bool>& OnConfirm() override { return confirmed; }
    Event<>& OnFinalClick() override { return finalClick; }

    enum class Source { Shop, Storage };
    enum class Snap { No, ToGrid };

    /// Returns the record from which all builders are created. Logs an error and returns null if there is none.
    static Ref<SDK::EntityData> DatabaseEntry();
    /// Creates a builder under the pointer for the player to drag. Returns null if the drag doesn't start.
    static Ref<EntityBuilder> CreateDraggable(const Ref<SDK::EntityData>& kind, Source source,
                                              PlacementDrag::Drop drop);
    /// Creates a finished tent that only waits for the final tap.
    static Ref<EntityBuilder> CreateStatic(const Ref<SDK::EntityData>& kind, Vec3 position, Snap snap);

    /// Returns the record of the building.
    const Ref<SDK::EntityData>& Entity() const { return kind; }
    const std::optional<EntityBuildData>& Pack() const { return pack; }
    /// Whether the place has been confirmed and paid for.
    bool IsSet() const { return !IsTemporary(); }
    /// Whether the construction time is over and the tent waits for the final tap.
    bool IsTimeOver() const { return isTimeOver; }

    /// Charges the price and starts the construction at the builder's position. A building from storage is free and
    /// appears at once.
    void BuildTimerStart(Source source);
    /// Skips the remaining construction time.
    void BuildTimerComplete();
    void Build() override { BuiltEntity(Tent::Stays); }
    PushNotifications::Messages PushMessage() const override;

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    enum class Tent { Goes, Stays };

    static Ref<EntityBuilder> CreateFor(const Ref<SDK::EntityData>& kind, Vec3 position);
    void ApplyEntity(const Ref<SDK::EntityData>& building);
    int BuildTime() const { return pack ? pack->time : 0; }
    void StartPaid(Source source);
    void PayDecline();
    void SetTimeOver(bool value);
    ItemList FinalizePrice() const;
    bool OnSelect(bool isOwn);
    void PayAndOpen();
    void DoOnSelect();
    void BuiltEntity(Tent tent);
    void ShowBubbles();

    void Init() override;
    EntityState OnStateChanged(EntityState newState) override;
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;
    void OnViewEnable() override;
    void OnViewDisable() override { tentView = nullptr; }

    std::string soundOnUnpack = "pop_2";
    float soundOnUnpackDelay = 0.8f;  // seconds

    Ref<SDK::EntityData> kind;
    std::optional<EntityBuildData> pack;
    Ref<ComponentJobQueueData> jobs;
    Ref<BuilderTentViewController> tentView;
    bool isTimeOver = false, isFinalizePaid = false, isOpening = false;
    Event<bool> confirmed;
    Event<> finalClick;
};

}  // namespace Tolvar::SDK
