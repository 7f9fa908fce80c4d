#pragma once

#include <span>

#include "engine/events/Subscriptions.h"
#include "land/areas/Area.h"
#include "land/areas/AreaInfoController.h"

namespace Tolvar::SDK {

class IMapObject;

/// The registry of a scene's areas. It knows the area of each cell and turns taps on locked ground into selections.
/// Without a `CustomController` it also provides the rules, under which land is free and opens at once.
///
/// The areas are the `Area` components below its object, unless `allAreas` lists them.
class AreaManager final : public AreaInfoController {
public:
    static void Describe(TypeBuilder<AreaManager>& type);
    /// Start-up hook, before the first scene.
    static void SubscribeEvents();

    static const Ref<AreaManager>& Instance() { return instance; }
    /// Returns the rules in force, or null in a scene without areas.
    static Ref<AreaInfoController> Controller();
    static void SetController(const Ref<AreaInfoController>& replacement) { controller = replacement; }

    struct AreaIndexChange {
        Node& node;
        int previous, current;
    };
    static StaticEvent<const AreaIndexChange&> OnAreaIndexChanged;
    /// Raised when the player taps a locked area.
    static StaticEvent<Area&> OnAreaSelected;
    /// Raised after each profile load, once all areas have reported their state.
    static StaticEvent<> OnAreasApplied;

    // Lists -----------------------------------------------------------------------------------------------------------

    const std::vector<Ref<Area>>& AllAreas() const { return allAreas; }
    /// Returns the areas that are saved and refreshed, which are all but the blockers.
    const std::vector<Ref<Area>>& Areas() const { return areas; }
    const std::vector<Ref<Area>>& Blockers() const { return blockers; }
    /// Returns the unlocked areas of the mode `Normal`.
    const std::vector<Ref<Area>>& AreasUnlocked() const { return areasUnlocked; }
    /// Returns the areas that have been paid for but are still locked, with a running or an ended timer.
    std::vector<Ref<Area>> AreasInProgress() const;
    int UnlockedByDefaultCount() const;
    int AreaCount() const { return static_cast<int>(allAreas.size()); }
    int MaxID() const { return maxID; }
    int GetFreeID() { return ++maxID; }
    /// Returns the area with this index, or null.
    Ref<Area> operator[](int index) const;

    // Look-ups. They also work in a scene without a manager, where they find nothing. ---------------------------------

    static Ref<Area> GetArea(int index);
    static Ref<Area> FindArea(Vec3 worldPosition) { return GetArea(AreaGet(worldPosition)); }
    /// Returns whether the area exists, is unlocked and has the mode `Normal`.
    static bool GetAvailable(int index);
    /// Returns whether the area is unlocked or doesn't exist.
    static bool GetUnlocked(int index);
    /// These return the index of the area that covers a cell, or -1.
    static int AreaGet(const Node* node);
    static int AreaGet(Vec3 worldPosition);
    static void AreaSet(std::span<Node* const> nodes, int index);
    static void AreaSet(const Bounds& box, int index);
    /// Returns a random free cell of a random unlocked area, or zero if there is no such area.
    static Vec3 GetVisiblePoint();
    /// Returns a random free cell of `area`, or any point of it if no cell is free.
    static Vec3 GetVisiblePoint(const Ref<Area>& area);

    static void SelectArea(Area& area) { OnAreaSelected.Raise(area); }
    /// Highlights an area. Null hides the highlight.
    static void ShowHighlight(const Ref<Area>& area);

    /// These open areas at once, without a price or a reward. They serve scripts and designer events.
    void Open(int index);
    void OpenAll();

    std::optional<std::string> GetAreaUnlockable(Area& area) override;
    ItemList GetAreaPrice(Area&, const ItemList& customPrice) override { return customPrice; }
    ItemList GetAreaReward(Area&, const ItemList& customReward) override { return customReward; }
    int GetAreaUnlockTime(Area&, int customTime) override { return customTime; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class Area;

    void ListAreas();
    void FindNeighbours() const;
    void FindOwnedEntities() const;
    void InitMap();
    void NoteStatus(Area& area);
    void OnEmptyClick(const Ref<SceneObject>& target, bool areTapsAllowed);
    void IsDragAllowed(IMapObject& dragged, bool& isAllowed);
    /// Returns the free cells of an area, or null if it isn't of the mode `Normal`.
    std::vector<Node*>* VisibleNodes(int index);
    void RemoveVisible(Node& node, int index);
    void AddVisible(Node& node, int index);

    static constinit Ref<AreaManager> instance;
    static constinit Ref<AreaInfoController> controller;

    Ref<AreaInfoController> customController;
    std::vector<std::string> groups{"Default"};  // for design tools
    bool disableDragFromLockedAreas = false;
    std::vector<Ref<Area>> allAreas;

    int maxID = -1;
    std::vector<Ref<Area>> areas, blockers, areasUnlocked;
    std::map<int, Ref<Area>> areasOrdered;
    std::map<int, std::vector<Node*>> visibleNodes;  // the free cells, by area index
    std::vector<int> areaIndexes;                    // by grid index
    Subscriptions subscriptions;
};

namespace ExAreas {
inline int AreaIndex(const Node& node) { return AreaManager::AreaGet(&node); }
}  // namespace ExAreas

}  // namespace Tolvar::SDK
