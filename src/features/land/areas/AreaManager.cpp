/*
 * Registers the areas of a scene and answers which area a cell, position or index belongs to. On
 * creation it lists the areas and finds their neighbours; once the map grid exists, InitMap sizes
 * the table of cell indices, initialises the areas and assigns entities to them. From then on
 * AreaSet keeps that table and the sorted lists of free cells together, and map events update the
 * lists as objects come and go. The manager is also the fallback for the selling rules when no
 * other controller is set. Most static look-ups accept a missing manager and return a neutral
 * answer.
 */
#include "land/areas/AreaManager.h"

#include <algorithm>
#include <cmath>

#include "core/config/SceneData.h"
#include "core/localisation/Language.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "entities/registry/EntitiesData.h"
#include "land/areas/AreaMeshes.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"
#include "world/navigation/MapNavigation.h"

namespace Tolvar::SDK {

namespace {

/// Returns whether two boxes overlap or share a stretch of their edges. A shared corner isn't enough.
bool AreAdjacent(const Bounds& a, const Bounds& b) {
    constexpr float Tolerance = 0.01f;
    // This is the length by which the boxes overlap along x, negative for a gap. Two 10 by 10
    // boxes with centres 10 apart on x alone give 0 and 10 and are adjacent. Centres 10 apart on
    // both axes give 0 and 0, a mere corner, and fail the second test.
    const float acrossX = (a.size.x + b.size.x) / 2 - std::abs(a.center.x - b.center.x);
    const float acrossZ = (a.size.z + b.size.z) / 2 - std::abs(a.center.z - b.center.z);
    return std::min(acrossX, acrossZ) > -Tolerance && std::max(acrossX, acrossZ) > Tolerance;
}

void RaiseAreasApplied() { AreaManager::OnAreasApplied.Raise(); }

}  // namespace

constinit Ref<AreaManager> AreaManager::instance;
constinit Ref<AreaInfoController> AreaManager::controller;
constinit StaticEvent<const AreaManager::AreaIndexChange&> AreaManager::OnAreaIndexChanged;
constinit StaticEvent<Area&> AreaManager::OnAreaSelected;
constinit StaticEvent<> AreaManager::OnAreasApplied;

void AreaInfoController::Describe(TypeBuilder<AreaInfoController>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaInfoController").Base<Component>();
}

void AreaManager::Describe(TypeBuilder<AreaManager>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaManager")
        .Base<AreaInfoController>()
        .Order(-450)  // Other components look for the manager when they are created.
        .Field("CustomController", &AreaManager::customController)
        .Field("Groups", &AreaManager::groups)
        .Field("disableDragFromLockedAreas", &AreaManager::disableDragFromLockedAreas)
        .Field("allAreas", &AreaManager::allAreas)
        .Operation("Open", &AreaManager::Open)
        .Operation("OpenAll", &AreaManager::OpenAll);
}

void AreaManager::SubscribeEvents() { Player::OnAfterLoaded.Add<&RaiseAreasApplied>(); }

void AreaManager::OnCreate() {
    instance = this;
    // The controller is static, so one set before this manager was created would otherwise stay in
    // force.
    controller = nullptr;
    // FindNeighbours goes through the list that ListAreas fills, so the order matters.
    ListAreas();
    FindNeighbours();

    subscriptions.Add<&AreaManager::OnEmptyClick>(Map::OnClick, this);
    subscriptions.Add<&AreaManager::InitMap>(Map::OnGridInitialized, this);
    if (disableDragFromLockedAreas) subscriptions.Add<&AreaManager::IsDragAllowed>(Map::IsDragAllowed, this);
    // A cell leaves its area's list of free cells when something is placed on it. When something
    // is removed, AddVisible checks the count, so a cell that still holds another object stays off
    // the list.
    subscriptions.Add(Map::OnNodeAdd, this, [this](Node& node) { RemoveVisible(node, AreaGet(&node)); });
    subscriptions.Add(Map::OnNodeRemove, this, [this](Node& node) { AddVisible(node, AreaGet(&node)); });
    subscriptions.Add(MapNavigation::OnFindAreas, this, [this](std::vector<Bounds>& boxes) {
        for (const Ref<Area>& area : areas) boxes.push_back(area->ZoneBorder());
    });
    if (Map::IsInitialized()) InitMap();
}

void AreaManager::OnDestroy() {
    subscriptions.Clear();
    // Another manager may have taken over the static reference already, and it must not be cleared
    // then.
    if (instance == this) instance = nullptr;
}

Ref<AreaInfoController> AreaManager::Controller() {
    // An explicitly set controller comes first, then the one chosen in the scene, then the manager
    // itself.
    if (controller) return controller;
    return instance && instance->customController ? instance->customController : Ref<AreaInfoController>(instance);
}

// What designers leave out --------------------------------------------------------------------------------------------

void AreaManager::ListAreas() {
    if (allAreas.empty()) allAreas = GetObject().FindAllBelow<Area>(Search::All);
    // This pass ends before Index() is first called below, so maxID already covers the indices set
    // on all the areas.
    for (const Ref<Area>& area : allAreas) maxID = std::max(maxID, area->index);
    for (const Ref<Area>& area : allAreas) {
        (area->Mode == Area::AreaMode::Blocker ? blockers : areas).push_back(area);
        // When two areas share an index, the first keeps it. The second stays in the lists but
        // can't be found by index.
        if (!areasOrdered.emplace(area->Index(), area).second) Log::Error("Two areas have the index {}", area->index);
    }
}

void AreaManager::FindNeighbours() const {
    const auto names = [](const Ref<Area>& a, const Ref<Area>& b) {
        return std::ranges::count(a->CustomNeighbours, b) > 0;
    };
    for (const Ref<Area>& area : areas) {
        // A list that is already filled is taken as complete; neither touching boxes nor the
        // custom neighbours of other areas add to it.
        if (!area->Neighbours.empty()) continue;
        for (const Ref<Area>& other : areas) {
            if (other == area) continue;
            // It is enough that one of the two areas names the other, so a designer has to enter a
            // link between distant areas on one side only.
            if (AreAdjacent(area->ZoneBorder(), other->ZoneBorder()) || names(area, other) || names(other, area)) {
                area->Neighbours.push_back(other);
            }
        }
    }
}

// Ordinary land that is open from the start has nothing to lock, so it owns nothing.
void AreaManager::FindOwnedEntities() const {
    const auto placed = SceneData::Get<Shared<EntitiesData>>("en");
    if (!placed) return;
    for (const Ref<Area>& area : areas) {
        if (!area->OwnedEntities.empty() || (area->UnlockedByDefault && area->Mode == Area::AreaMode::Normal)) continue;
        for (const EntityDefaultCache& entity : placed->Entities) {
            // Ownership follows the cell under the entity's position, not the box of the area, so
            // the cell indices must be in place by now.
            if (AreaGet(entity.Position) == area->index) area->OwnedEntities.push_back(entity.id.GetValue());
        }
    }
}

void AreaManager::InitMap() {
    // The table gets its size before the areas are initialised because AreaSet does nothing while
    // it is empty. The free-cell lists are dropped since they point to nodes, and entities come
    // last because their areas are looked up in the table.
    areaIndexes.assign(Map::Instance()->GetNodes().size(), -1);
    visibleNodes.clear();
    for (const Ref<Area>& area : allAreas) area->Init();
    FindOwnedEntities();
}

// Lists ---------------------------------------------------------------------------------------------------------------

void AreaManager::NoteStatus(Area& area) {
    // Safe to call repeatedly with the same state: an open area is listed once, and erasing one
    // that isn't listed changes nothing.
    if (!area.Unlocked()) {
        std::erase(areasUnlocked, Ref(&area));
    } else if (std::ranges::count(areasUnlocked, Ref(&area)) == 0) {
        areasUnlocked.emplace_back(&area);
    }
}

std::vector<Ref<Area>> AreaManager::AreasInProgress() const {
    std::vector<Ref<Area>> found = allAreas;
    // The test is for a finish time, not for a running timer, so an area that has finished waiting
    // but still has the time set is included.
    std::erase_if(found, [](const Ref<Area>& area) { return !area || !area->UnlockFinishTime().IsSet(); });
    return found;
}

int AreaManager::UnlockedByDefaultCount() const {
    return static_cast<int>(std::ranges::count_if(
        areas, [](const Ref<Area>& area) { return area->UnlockedByDefault && area->Mode == Area::AreaMode::Normal; }));
}

// Look-ups ------------------------------------------------------------------------------------------------------------

Ref<Area> AreaManager::operator[](int index) const {
    const auto found = areasOrdered.find(index);
    return found != areasOrdered.end() ? found->second : nullptr;
}

Ref<Area> AreaManager::GetArea(int index) { return instance ? (*instance)[index] : nullptr; }

bool AreaManager::GetAvailable(int index) {
    const Ref<Area> area = GetArea(index);
    return area && area->Unlocked() && area->Mode == Area::AreaMode::Normal;
}

bool AreaManager::GetUnlocked(int index) {
    const Ref<Area> area = GetArea(index);
    // An unknown index counts as unlocked, so land without an area, which has the index -1, isn't
    // held back. GetAvailable answers false for the same index.
    return !area || area->Unlocked();
}

int AreaManager::AreaGet(const Node* node) {
    // The answer is -1 until InitMap has sized the table, as well as for a missing node.
    if (node == nullptr || !instance || instance->areaIndexes.empty() || !Map::Instance()) return -1;
    return instance->areaIndexes[static_cast<size_t>(node->NodeInGridIndex())];
}

int AreaManager::AreaGet(Vec3 worldPosition) {
    return Map::Instance() ? AreaGet(Map::Instance()->At(worldPosition)) : -1;
}

void AreaManager::AreaSet(std::span<Node* const> nodes, int index) {
    if (!instance || instance->areaIndexes.empty()) return;
    for (Node* node : nodes) {
        // For a cell that passes from area 3 to area 5, previous is 3. The cell leaves the free
        // list of 3, joins that of 5 if nothing stands on it, and only then is the change
        // announced, so handlers find the lists up to date.
        const int previous = std::exchange(instance->areaIndexes[static_cast<size_t>(node->NodeInGridIndex())], index);
        if (previous == index) continue;
        instance->RemoveVisible(*node, previous);
        instance->AddVisible(*node, index);
        OnAreaIndexChanged.Raise({*node, previous, index});
    }
}

void AreaManager::AreaSet(const Bounds& box, int index) { AreaSet(Map::Instance()->GetNodesInArea(box), index); }

// Free cells ----------------------------------------------------------------------------------------------------------

std::vector<Node*>* AreaManager::VisibleNodes(int index) {
    const Ref<Area> area = GetArea(index);
    // Free cells are tracked for ordinary areas only. For a blocker or the index -1 the result is
    // null, and the callers then do nothing or fall back.
    return area && area->Mode == Area::AreaMode::Normal ? &visibleNodes[index] : nullptr;
}

// The lists are sorted, so that a cell is found by bisection.
void AreaManager::RemoveVisible(Node& node, int index) {
    std::vector<Node*>* const cells = VisibleNodes(index);
    if (cells == nullptr) return;
    const auto place = std::ranges::lower_bound(*cells, &node);
    // The bisection gives the place where the node would be, so the node found there must be
    // compared. An occupied cell is normally absent already.
    if (place != cells->end() && *place == &node) cells->erase(place);
}

void AreaManager::AddVisible(Node& node, int index) {
    std::vector<Node*>* const cells = VisibleNodes(index);
    // The lists hold only empty cells. They are ordered by the address of the node, so their order
    // says nothing about positions on the map.
    if (cells == nullptr || node.Count() > 0) return;
    const auto place = std::ranges::lower_bound(*cells, &node);
    if (place == cells->end() || *place != &node) cells->insert(place, &node);
}

Vec3 AreaManager::GetVisiblePoint() {
    if (!instance || instance->areasUnlocked.empty()) return {};
    return GetVisiblePoint(Random::Shared().Pick(instance->areasUnlocked));
}

Vec3 AreaManager::GetVisiblePoint(const Ref<Area>& area) {
    if (!area) return {};
    const std::vector<Node*>* const cells = instance ? instance->VisibleNodes(area->index) : nullptr;
    if (cells != nullptr && !cells->empty()) return Random::Shared().Pick(*cells)->WorldPosition();
    // With no free cell known, any point in the area's flat box will do, even one where something
    // stands.
    return Random::Shared().InBox({area->Center(), {area->size.x, 0, area->size.z}});
}

// The player's actions ------------------------------------------------------------------------------------------------

void AreaManager::OnEmptyClick(const Ref<SceneObject>& target, bool areTapsAllowed) {
    const bool isCarrying = Map::CurrentMode() == MapControlMode::Drag;
    // These cases leave the highlight as it is. Only a real tap on empty ground gets further, and
    // it either selects a locked area or removes the highlight.
    if (target || !areTapsAllowed || !Player::IsAtHome() || isCarrying) return;
    const Ref<Area> area = FindArea(GameCamera::PointMouse());
    if (area && area->Mode == Area::AreaMode::Normal && !area->Unlocked()) {
        SelectArea(*area);
    } else {
        ShowHighlight(nullptr);
    }
}

void AreaManager::IsDragAllowed(IMapObject& dragged, bool& isAllowed) {
    const Ref<Area> area = FindArea(dragged.GetObject().Position());
    // The flag is only ever lowered, so a refusal by another handler stands. An object outside all
    // areas can't be dragged either.
    if (!area || !area->Unlocked()) isAllowed = false;
}

void AreaManager::ShowHighlight(const Ref<Area>& area) {
    if (AreaSelection::Instance()) AreaSelection::Instance()->ShowHighlight(area);
}

void AreaManager::Open(int index) {
    const Ref<Area> area = GetArea(index);
    if (!area) return Log::Warning("There is no area {}", index);
    // Opens the area directly; neither the level, the neighbours nor the price is looked at here.
    area->SetUnlocked(true);
}

void AreaManager::OpenAll() {
    // Blockers are kept in a list of their own and so are not opened.
    for (const Ref<Area>& area : areas) Open(area->index);
}

std::optional<std::string> AreaManager::GetAreaUnlockable(Area& area) {
    // The level is tested first, so a player who lacks both the level and the neighbours is told
    // about the level. For an area of level 5, a player at level 4 gets the text with 5 in it, and
    // one at level 5 goes on to the next test.
    if (Player::Current()->Level() < area.Level) return Language::Get("Level_needed", {std::to_string(area.Level)});
    if (!area.EnabledForOpen()) return Language::Get("NeighboursFirst");
    return std::nullopt;
}

}  // namespace Tolvar::SDK
