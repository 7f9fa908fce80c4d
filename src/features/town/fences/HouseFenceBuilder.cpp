/*
 * Owns the list of fences and keeps their pieces in step with the map. Loading fills the list
 * without pieces, and the rebuild on PlayerEntities::OnLoaded can lay them once the houses exist.
 * Later events from entities, drags, roads and unlocked areas lead to ReBuild, which clears and
 * lays one fence after another through BuildFence and FenceLayout. A preview sits in the same list
 * and remembers the kind it replaced, which saving, storing and undoing rely on. Pieces must be
 * cleared before a fence is built again, because BuildFence overwrites their list.
 */
#include "town/fences/HouseFenceBuilder.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "engine/assets/Template.h"
#include "engine/math/Rounding.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/MapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "land/areas/AreaManager.h"
#include "player/profile/PlayerData.h"
#include "town/fences/FenceLayout.h"
#include "town/roads/RoadBase.h"
#include "world/map/Map.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* FenceSaveKey = "fence";

Ref<EntityBase> HouseOf(const HouseFence& fence) {
    return PlayerEntities::Active() ? PlayerEntities::Active()->GetEntityByID(EntityID(fence.HouseId)) : nullptr;
}

const Ref<EntityData>& FenceKind(int id) { return EntityDatabase::Instance()->Get(id); }

}  // namespace

void HouseFenceBuilder::Describe(TypeBuilder<HouseFenceBuilder>& type) {
    type.Name("Tolvar.SDK.Fences.HouseFenceBuilder")
        .Base<Component>()
        .Field("decorationCategory", &HouseFenceBuilder::decorationCategory)
        .Field("initFences", &HouseFenceBuilder::initFences);
}

void HouseFenceBuilder::OnCreate() {
    instance = this;
    subscriptions.Add(EntityBase::OnEntityVisibility, this, [this](EntityView& view) {
        const auto footprint = view.Entity() ? view.Entity()->GetData<ComponentMapObjectData>() : nullptr;
        if (footprint && !footprint->IsDynamic) ReBuildSoon();
    });
    subscriptions.Add(EntityBase::OnEntityDestroy, this, [this](EntityBase& entity, bool isClearing) {
        // Entities destroyed in a clearing pass leave their fences alone; otherwise those fences
        // would land in storage.
        if (!isClearing) StoreFenceOf(entity);
    });
    subscriptions.Add(Map::OnDragCellProgress, this,
                      [this](const Map::DragProgress& drag) { FollowDrag(drag.object); });
    subscriptions.Add(Map::OnDragFinalize, this, [this] { ReBuild(); });
    subscriptions.Add(PlayerEntities::OnLoaded, this, [this] { ReBuild(); });
    subscriptions.Add(RoadBase::OnChanged, this, [this] { ReBuild(); });
    subscriptions.Add<&HouseFenceBuilder::ReBuildSoon>(Area::OnZoneUnlock, this);

    // The result is kept so that OnDestroy gives up the save key only if this builder holds it.
    ownsSaveKey =
        PlayerData::SerializationSubscribe(FenceSaveKey, {this, [this](Player&) { return Serialize(); }},
                                           {this, [this](Player&, const Value& section) { Deserialize(section); }});
}

void HouseFenceBuilder::OnDestroy() {
    subscriptions.Clear();
    if (ownsSaveKey) PlayerData::SerializationUnsubscribe(FenceSaveKey);
}

// Look-ups ------------------------------------------------------------------------------------------------------------

Ref<EntityBase> HouseFenceBuilder::EntityOf(const IMapObject* object) {
    const auto* mapObject = dynamic_cast<const MapObject*>(object);
    return mapObject != nullptr && mapObject->View() ? mapObject->View()->Entity() : nullptr;
}

bool HouseFenceBuilder::IsDecoration(const EntityBase& entity) const {
    return entity.EntityData().Category() == decorationCategory.Hash();
}

Shared<HouseFence> HouseFenceBuilder::GetFenceByHouseID(int houseId) const {
    const auto found = std::ranges::find_if(fences, [&](const auto& fence) { return fence->HouseId == houseId; });
    return found != fences.end() ? *found : nullptr;
}

bool HouseFenceBuilder::FenceExists(int houseId, int kindId) const {
    return std::ranges::any_of(fences, [&](const Shared<HouseFence>& fence) {
        // A fence can be listed without pieces, for example after loading or when BuildFence gave
        // up, and then it doesn't count.
        return fence->HouseId == houseId && (kindId == AnyKind || fence->FenceID == kindId) &&
               !fence->FenceTiles.empty();
    });
}

std::optional<int> HouseFenceBuilder::CheckNodeHasFence(const Node& node) const {
    for (const Shared<HouseFence>& fence : fences) {
        if (std::ranges::find(fence->FenceTiles, &node, &FenceTile::Node) != fence->FenceTiles.end())
            return fence->HouseId;
    }
    return std::nullopt;
}

// Accepts a node with the tag Normal or Path in an unlocked area. The house itself and decorations
// may stand there; FenceLayout deals with the decorations afterwards.
bool HouseFenceBuilder::FenceAvailible(const Node& node, int houseId) const {
    const int area = AreaManager::AreaGet(&node);
    if (node.Tags() != Node::Tag::Normal && node.Tags() != Node::Tag::Path) return false;
    if (area == -1 || !AreaManager::GetUnlocked(area)) return false;
    const Ref<EntityBase> occupant = EntityOn(&node);
    if (occupant && occupant->ID() != houseId && !IsDecoration(*occupant)) return false;
    const std::optional<int> fenced = CheckNodeHasFence(node);
    // A laid piece blocks the node, unless the occupant is the house whose fence it is. The fence
    // being laid has no pieces in the list at this point, so it can't block itself.
    return !fenced || (occupant && occupant->ID() == *fenced);
}

float HouseFenceBuilder::GetCoinBonus(int houseId) const {
    const Shared<HouseFence> fence = GetFenceByHouseID(houseId);
    const Ref<EntityData> kind = fence ? FenceKind(fence->FenceID) : nullptr;
    const auto* behaviour = kind ? dynamic_cast<const EntityFence*>(kind->SerializedBahaviour().Get()) : nullptr;
    // A Coins value of 15 gives 0.15.
    return behaviour != nullptr ? static_cast<float>(behaviour->Coins) / 100 : 0;
}

// Laying --------------------------------------------------------------------------------------------------------------

Shared<HouseFence> HouseFenceBuilder::AddFence(const EntityData& kind, const EntityBase& house) {
    if (FenceExists(house.ID())) DeleteFence(house.ID());
    const auto fence = MakeShared<HouseFence>(static_cast<uint16_t>(house.ID()), kind.ID());
    BuildFence(*fence);
    fences.push_back(fence);
    return fence;
}

Shared<HouseFence> HouseFenceBuilder::AddPreview(const EntityData& kind, const EntityBase& house) {
    // This is read before AddFence deletes the old fence. Previewing kind 8 and then 9 over an
    // owned 7 keeps 7 both times, because the OwnedID of a preview is its ReplacedID.
    const std::optional<int> replaced =
        FenceExists(house.ID()) ? GetFenceByHouseID(house.ID())->OwnedID() : std::nullopt;
    const Shared<HouseFence> preview = AddFence(kind, house);
    preview->IsPreview = true;
    preview->ReplacedID = replaced;
    return preview;
}

void HouseFenceBuilder::UndoPreview(HouseFence& preview) {
    if (!std::exchange(preview.IsPreview, false)) return;
    ClearPieces(preview);
    if (preview.ReplacedID) {
        preview.FenceID = *preview.ReplacedID;
        BuildFence(preview);
    } else {
        // This may release the last share in `preview`, so nothing here may use it afterwards.
        std::erase_if(fences, [&](const Shared<HouseFence>& fence) { return fence.Get() == &preview; });
    }
}

void HouseFenceBuilder::ReBuild(const Ref<EntityBase>& house) {
    // The loop walks a copy, so changes to `fences` can't invalidate it. Fences are cleared one at
    // a time, so each is laid around the pieces that the others still have.
    for (const Shared<HouseFence>& fence : std::vector(fences)) {
        if ((house && fence->HouseId != house->ID()) || !HouseOf(*fence)) continue;
        ClearPieces(*fence);
        BuildFence(*fence);
        // Forgetting the position makes the next drag begin with a lift again.
        draggedPosition.reset();
    }
}

// Each call postpones the work, so that a load or a festival that shows many entities lays the fences once.
void HouseFenceBuilder::ReBuildSoon() {
    Delay::CallIn(Action<>(this, [this] { ReBuild(); }), 0.1, this);
}

void HouseFenceBuilder::ClearPieces(HouseFence& fence) {
    // The list is emptied before the views are destroyed, so no tile is left pointing at a
    // destroyed piece.
    for (const FenceTile& tile : std::exchange(fence.FenceTiles, {})) {
        if (tile.View) tile.View->GetObject().Destroy();
    }
}

void HouseFenceBuilder::BuildFence(HouseFence& fence) {
    const Ref<EntityBase> house = HouseOf(fence);
    const Ref<ComponentMapObjectData> footprint = house ? house->GetData<ComponentMapObjectData>() : nullptr;
    const Ref<EntityData> kind = FenceKind(fence.FenceID);
    // Without a placed house, a known kind with a template or a map, the fence gets no pieces, and
    // a later ReBuild can try again.
    if (!footprint || !footprint->GetMapObject() || !kind || !kind->ViewTemplate() || !Map::IsInitialized()) return;

    const FenceLayout::Ground ground{
        .isAvailable = [&](const Node& node) { return FenceAvailible(node, fence.HouseId); },
        .decorationOn = [this](const Node& node) -> std::optional<Bounds> {
            const Ref<EntityBase> occupant = EntityOn(&node);
            if (!occupant || !IsDecoration(*occupant)) return std::nullopt;
            return Map::GetBoundingBox(*node.GetObject());
        }};
    Map& map = *Map::Instance();
    const Vec3 size = footprint->MapSize();
    const Bounds box{footprint->GetMapObject()->GetObject().Position(), {RoundEven(size.x), 0, RoundEven(size.z)}};
    fence.FenceTiles = FenceLayout::Lay(map, box, ground);

    const Node* entrance = map.At(footprint->EntrancePosition());
    // If a side had to move inward, its door is on the straight line that leads inward from the entrance.
    const auto isAtEntrance = [entrance](const FenceTile& tile) {
        if (entrance == nullptr) return false;
        const Cell way = tile.Node->Position - entrance->Position, inward = tile.Direction;
        // The first comparison tests for the same line, and the dot product for the inward
        // direction. With the entrance at (5, 2) and inward (0, 1), a node at (5, 4) gives way (0,
        // 2), products 0 and 0 and a dot product of 2, so it gets the door. At (6, 4) the products
        // are 1 and 0, so it fails the test.
        return way.x * inward.y == way.y * inward.x && way.x * inward.x + way.y * inward.y >= 0;
    };
    for (FenceTile& tile : fence.FenceTiles) {
        tile.View = &PlacePiece(*kind->ViewTemplate(), tile);
        tile.View->Owner = &fence;
        if (isAtEntrance(tile) || FenceLayout::IsEntrace(map, tile)) {
            tile.View->SetDoor();
        } else {
            tile.View->SetFence();
        }
        tile.View->PutOnMap();
    }
}

// A piece stands on the edge of its node that faces away from the house.
FenceView& HouseFenceBuilder::PlacePiece(const Template& look, const FenceTile& tile) {
    const Vec3 inward{static_cast<float>(tile.Direction.x), 0, static_cast<float>(tile.Direction.y)};
    const Quaternion turn = Quaternion::Euler({0, tile.Direction.x == 0 ? 180.0f : 90.0f, 0});
    // With the node at x = 4 and an inward step of (1, 0), the piece stands at x = 3.5 plus the
    // template's own offset. A template without a FenceView gets one.
    return look
        .Spawn({.parent = &GetObject(),
                .position = look.Root().LocalPosition() + tile.Node->WorldPosition() - inward * 0.5f,
                .rotation = turn * look.Root().LocalRotation()})
        .FindOrAdd<FenceView>();
}

// The first step of a drag lifts the fence, and the later ones carry it along with the house.
void HouseFenceBuilder::FollowDrag(const IMapObject& dragged) {
    constexpr float Lift = 0.64f;
    const Ref<EntityBase> house = EntityOf(&dragged);
    const Shared<HouseFence> fence = house ? GetFenceByHouseID(house->ID()) : nullptr;
    if (!fence) return;
    const Vec3 position = house->ViewObjectPosition();
    // If the house goes from x = 3 to x = 4, each piece moves by 1 along x.
    const Vec3 step = draggedPosition ? position - *draggedPosition : Up * Lift;
    draggedPosition = position;
    for (const FenceTile& tile : fence->FenceTiles) {
        tile.View->GetObject().SetPosition(tile.View->GetObject().Position() + step);
    }
}

// Selecting and deleting ----------------------------------------------------------------------------------------------

void HouseFenceBuilder::SelectFence(HouseFence& fence) {
    selectedFence = &fence;
    if (fence.FenceTiles.empty() || !SelectionHighlight::Instance()) return;
    Bounds box{fence.FenceTiles.front().View->GetObject().Position(), {}};
    for (const FenceTile& tile : fence.FenceTiles) box = box.Including(tile.View->GetObject().Position());
    // Positions from x = 2 to x = 7 give a width of 5, shown as 6, so the area reaches half a unit
    // past the pieces on each side.
    SelectionHighlight::Instance()->ShowHighlight(box.center, {box.size.x + 1, 0, box.size.z + 1});
}

void HouseFenceBuilder::DeleteFence() {
    SelectionHighlight::HideArea();
    if (!selectedFence) return;
    // This share keeps the fence alive until the end, after it has left the list.
    const Shared<HouseFence> deleted(selectedFence.Get());
    // An UndoPreview that comes later then returns at once instead of laying the replaced fence.
    deleted->IsPreview = false;
    ClearPieces(*deleted);
    std::erase(fences, deleted);
}

void HouseFenceBuilder::DeleteFence(int houseId) {
    // The house's fence replaces any earlier selection, and a house without a fence leaves nothing
    // selected.
    selectedFence = GetFenceByHouseID(houseId).Get();
    DeleteFence();
}

void HouseFenceBuilder::StoreFenceOf(const EntityBase& house) {
    const Shared<HouseFence> fence = GetFenceByHouseID(house.ID());
    if (!fence || house.Controller() != PlayerEntities::Active()) return;
    // Storage gets the owned kind: if 9 is previewed over 7, the player gets 7 back.
    if (const Ref<EntityData> kind = FenceKind(fence->OwnedID().value_or(AnyKind))) {
        house.Controller()->AddEntityInStorage(*kind);
    }
    DeleteFence(house.ID());
}

// Saving --------------------------------------------------------------------------------------------------------------

Value HouseFenceBuilder::Serialize() const {
    const auto list = MakeShared<JsonArray>();
    for (const Shared<HouseFence>& fence : fences) {
        // A preview is saved as the kind it replaced, and left out if it replaced none.
        if (!fence->OwnedID()) continue;
        const auto saved = MakeShared<JsonObject>();
        saved->Set("eId", *fence->OwnedID());
        saved->Set("houseID", fence->HouseId);
        list->emplace_back(saved);
    }
    const auto section = MakeShared<JsonObject>();
    section->Set(FenceSaveKey, list);
    return section;
}

void HouseFenceBuilder::Deserialize(const Value& section) {
    for (const Shared<HouseFence>& fence : std::exchange(fences, {})) {
        fence->IsPreview = false;
        ClearPieces(*fence);
    }
    const Shared<JsonArray> list = JSONHelper::FindList(JSONHelper::GetRecord(section), FenceSaveKey);
    // Only a missing list brings the initial fences. An empty one means that the player has none,
    // and it stays empty. New objects are made so that the configured ones keep their values.
    if (!list) {
        for (const Shared<HouseFence>& fence : initFences)
            fences.push_back(MakeShared<HouseFence>(fence->HouseId, fence->FenceID));
        return;
    }
    for (const Value& element : *list) {
        const Shared<JsonObject> saved = JSONHelper::GetRecord(element);
        if (!saved) continue;
        fences.push_back(
            MakeShared<HouseFence>(JSONHelper::Get<uint16_t>(saved, "houseID"), JSONHelper::Get<int>(saved, "eId")));
    }
}

}  // namespace Tolvar::SDK
