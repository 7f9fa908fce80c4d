#pragma once

#include <optional>

#include "core/data/JsonObject.h"
#include "core/Interfaces.h"
#include "core/runtime/Deadline.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityID.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class AreaManager;
class EntityBase;
class Node;

/// One plot of land. It starts locked, is bought at the price that the scene's `AreaInfoController` names, may then
/// run a timer, and finally opens and gives a reward.
///
/// Designers give it a box and its rules. `AreaManager` derives the neighbours, cells and entities that they leave out.
class Area final : public Component, public IPositionDefine, public ISizeDefine {
public:
    /// Only `Normal` areas are for sale and can be built on. The entities of a `Frozen` one can never be dragged.
    enum class AreaMode { Normal, Frozen, Blocker };
    static constexpr const char* paymentTag = "area";

    static void Describe(TypeBuilder<Area>& type);
    /// Start-up hook, before the first scene. It must run before any other listener subscribes to the areas.
    static void SubscribeEvents();
    static void Reset() { validateUnlockList.reset(); }
    /// Returns the manager of the scene, or null.
    static const Ref<AreaManager>& Manager();

    AreaMode Mode = AreaMode::Normal;
    uint32_t GroupMask = 1;  // for design tools
    /// If set, the area counts as clickable, and so shows its entities, even while it can't be opened.
    bool EnabledForClick = false;
    bool UnlockedByDefault = false;
    uint8_t Level = 1;
    int16_t Population = 0;  // for design tools
    /// The index of the area that this one was split from. A save that has bought that area opens this one.
    int OwnerIndex = -1;
    /// Neighbours in addition to those whose boxes touch this one.
    std::vector<Ref<Area>> CustomNeighbours;
    std::vector<Ref<Area>> Neighbours;
    /// The packed ids of the placed entities that can't be tapped while the area is locked.
    std::vector<uint16_t> OwnedEntities;

    /// The length of the timer as it was started, in seconds.
    int UnlockTimeCashed = 0;
    /// Whether the locked area could be opened, or had `EnabledForClick`, at its last refresh.
    bool IsClickable = false;

    // Events ----------------------------------------------------------------------------------------------------------

    /// These report the state on every refresh, even if it hasn't changed. Each profile load refreshes all areas.
    Event<bool> OnUnlocked;
    static StaticEvent<Area&, bool> OnGlobalUnlocked;
    /// Raised with whether the timer is running.
    Event<bool> OnTimerStatus;
    /// OnTimerBegin is raised for every new finish time in the future, also during a load.
    static StaticEvent<Area&> OnTimerBegin, OnTimerEnd;
    static StaticEvent<Area&> OnTimerBeginAfterBuying;
    /// Raised when the player has opened an area.
    static StaticEvent<Area&> OnZoneUnlock;
    /// Lets listeners veto `TryUnlock`.
    static StaticEvent<bool(Area&)> OnTryZoneUnlock;

    // Place -----------------------------------------------------------------------------------------------------------

    /// Returns the index that identifies the area in saves. An area without one takes the next free index.
    int Index();
    Vec3 Position() const override { return GetObject().Position(); }
    Vec3 Size() const override { return size; }
    Vec3 Center() const { return Position(); }
    void SetCenter(Vec3 center) { GetObject().SetPosition(center); }
    Bounds ZoneBorder() const { return {Position(), size}; }
    void SetZoneBorder(const Bounds& box);
    float Space() const { return size.x * size.z; }
    /// Ignores the height. The edges count as inside.
    bool IsInside(Vec3 point) const;
    /// Returns whether `box` overlaps the area by more than its edge.
    bool IsInside(const Bounds& box) const;
    /// These are empty until the map has built its cells.
    const std::vector<Node*>& Nodes() const { return nodes; }
    std::vector<int> NodeIndices() const;
    /// Describes the cells for design tools, as in "16 nodes".
    std::string NodesLabel() const;
    /// Returns the walkable cells on which nothing stands.
    std::vector<Node*> FreeNodes() const;
    /// Returns the area that owns the placed entity `id`, or null.
    static Ref<Area> GetDefaultArea(EntityID id);
    /// Returns the owned entities that exist in the town being shown.
    std::vector<Ref<EntityBase>> GetOwnedEntities() const;

    // Buying ----------------------------------------------------------------------------------------------------------

    bool Unlocked() const { return unlocked.value_or(false); }
    /// Changes the state without a price or a reward, and refreshes the area and its neighbours.
    void SetUnlocked(bool value);
    /// A state always takes effect when it is set, so `Set` ignores its second argument and `Apply` has nothing to do.
    void Set(bool isUnlocked, bool /*apply*/) { SetUnlocked(isUnlocked); }
    void Apply(bool /*recursive*/) {}
    /// Returns whether the area is locked, has no timer, borders on open land and needs no higher level.
    bool EnabledForOpen() const;
    /// Returns whether the controller objects to the purchase. Asking may move the camera.
    bool HaveError();
    ItemList Price();
    ItemList ItemPrice() { return Price(); }
    /// Returns the sum of the basic prices of the items in `Price`.
    double BasicPrice();
    ItemList Reward();
    int UnlockTime();
    /// Starts the payment, or opens the area if its timer has elapsed. Returns whether it did either. Callers check
    /// `EnabledForOpen` and `HaveError` before they offer a purchase.
    bool TryUnlock();
    bool DoUnlock() { return TryUnlock(); }

    /// Between these calls, changed areas wait for their refresh, and their neighbours get none.
    static void UnlockingBegin();
    static void UnlockingEnd();

    // The timer -------------------------------------------------------------------------------------------------------

    /// Returns the end of the timer, which isn't set before the area has been bought.
    const Deadline& UnlockFinishTime() const { return unlockFinishTime; }
    void SetUnlockFinishTime(const Deadline& end);
    bool IsTimerRunning() const;
    /// Ends the running timer for gems, or opens the bank if the player has too few.
    void SpeedUp();
    /// Shortens the running timer by one tap, and returns the new finish time.
    Deadline SpeedUpTapTap();

    // Saving ----------------------------------------------------------------------------------------------------------

    /// Returns null if the area is in its default state.
    Shared<JsonObject> Serialize();
    void BeforeDeserialize();
    void Deserialize(const JsonObject& saved);
    /// Restores the area as bought and without a timer.
    void Deserialize();

    void OnStart() override;

private:
    friend class AreaManager;

    /// Finds the area's cells and registers them with the manager.
    void Init();
    void ApplyUnlockStatus();
    void OnPaid();
    void Open();
    void EndTimerEarly();
    void RaiseTimerEnd();
    static void ApplyToOwnedEntities(Area& area, bool isUnlocked);
    static void RefreshAll();

    /// The areas that changed in the open batch, if there is one.
    static std::optional<std::vector<Ref<Area>>> validateUnlockList;

    int index = -1;
    Vec3 size;
    std::vector<int> nodesSerialized;  // grid indices; by default, all cells of the box

    std::vector<Node*> nodes;
    std::optional<bool> unlocked;
    Deadline unlockFinishTime;
};

}  // namespace Tolvar::SDK
