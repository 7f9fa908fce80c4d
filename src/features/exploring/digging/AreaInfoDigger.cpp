/*
 * Decides whether an area can be bought, and works out its price and reward. GetAreaUnlockable
 * asks the area manager first and then FindObstacle, whose garbage it shows to the player. Prices
 * and rewards share EvaluateItems, which counts the area's contents, gets its distance from
 * FindShortestPath and feeds these to the designer's formulas.
 */
#include "exploring/digging/AreaInfoDigger.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/MapObject.h"
#include "exploring/finds/EntityCollectableAnimal.h"
#include "land/areas/Area.h"
#include "land/areas/AreaManager.h"
#include "world/camera/GameCamera.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

namespace {

Ref<EntityBase> FirstGarbageIn(const Area& area) {
    for (const Ref<EntityBase>& entity : area.GetOwnedEntities()) {
        const auto* const piece = dynamic_cast<const EntityCollectable*>(entity.Get());
        // A piece without lives left no longer blocks the sale, even if the area still owns it.
        if (piece != nullptr && piece->Lives() > 0) return entity;
    }
    return nullptr;
}

void PointAtGarbage(const EntityBase& piece) {
    const Ref<MapObject> shown = piece.GetData<ComponentMapObjectData>()->GetMapObject();
    if (!shown) return;  // It lies under the fog.
    if (GameCamera::Instance()) GameCamera::Instance()->Show(shown->GetObject());
    if (SelectionHighlight::Instance()) SelectionHighlight::Instance()->ShowHighlight(*shown, false);
}

}  // namespace

void AreaInfoDigger::Describe(TypeBuilder<AreaInfoDigger>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaInfoDigger")
        .Base<AreaInfoController>()
        .Field("mustClearAllGarbageFirst", &AreaInfoDigger::mustClearAllGarbageFirst)
        .Field("clearGarbageErrorCode", &AreaInfoDigger::clearGarbageErrorCode)
        .Field("areaPrice", &AreaInfoDigger::areaPrice)
        .Field("areaReward", &AreaInfoDigger::areaReward);
}

std::optional<std::string> AreaInfoDigger::GetAreaUnlockable(Area& area) {
    // The manager's reasons come first, so the camera moves only when garbage is what remains in
    // the way.
    if (std::optional<std::string> reason = AreaManager::Instance()->GetAreaUnlockable(area)) return reason;
    const Ref<EntityBase> garbage = FindObstacle(area);
    if (!garbage) return std::nullopt;
    PointAtGarbage(*garbage);
    return clearGarbageErrorCode.Text();
}

// One open neighbour that is clear is enough.
Ref<EntityBase> AreaInfoDigger::FindObstacle(const Area& area) {
    Ref<EntityBase> garbage;
    for (const Ref<Area>& neighbour : area.Neighbours) {
        // Locked neighbours are passed over. With one littered and one clean open neighbour the
        // result is null; if all open ones are littered, it is a piece from the last of them.
        if (!mustClearAllGarbageFirst || !neighbour->Unlocked()) continue;
        garbage = FirstGarbageIn(*neighbour);
        if (!garbage) break;
    }
    return garbage;
}

ItemList AreaInfoDigger::GetAreaPrice(Area& area, const ItemList& customPrice) {
    return customPrice.empty() ? EvaluateItems(areaPrice, area) : customPrice;
}

ItemList AreaInfoDigger::GetAreaReward(Area& area, const ItemList& customReward) {
    return customReward.empty() ? EvaluateItems(areaReward, area) : customReward;
}

int AreaInfoDigger::FindShortestPath(Area& area) {
    struct Step {
        Ref<Area> area;
        int distance;
    };
    // A breadth-first search in which this list is both the queue and the record of visited areas.
    // Areas are reached in order of distance, so the first start area found is the nearest: a
    // start area itself gives 0, its direct neighbour 1.
    std::vector<Step> reached{{&area, 0}};
    for (size_t next = 0; next < reached.size(); ++next) {
        // Copied, because push_back below may move the list's elements.
        const Step step = reached[next];
        if (step.area->UnlockedByDefault) return step.distance;
        for (const Ref<Area>& neighbour : step.area->Neighbours) {
            if (std::ranges::count(reached, neighbour, &Step::area) == 0)
                reached.push_back({neighbour, step.distance + 1});
        }
    }
    return -1;
}

ItemList AreaInfoDigger::EvaluateItems(const std::vector<ItemDynamic>& entries, Area& area) {
    if (entries.empty()) return {};
    double animals = 0, garbage = 0;
    for (const Ref<EntityBase>& entity : area.GetOwnedEntities()) {
        // Animals are tested first so that they never count as garbage too. Unlike the search for
        // obstacles, this count ignores lives.
        if (dynamic_cast<EntityCollectableAnimal*>(entity.Get()) != nullptr) {
            ++animals;
        } else if (dynamic_cast<EntityCollectable*>(entity.Get()) != nullptr) {
            ++garbage;
        }
    }
    const Expression::Arg arguments[] = {{AreaIndexTag, static_cast<double>(FindShortestPath(area))},
                                         {AnimalCountTag, animals},
                                         {GarbageCountTag, garbage}};
    ItemList items = ItemDynamic::AsItems(entries, arguments);
    // Written as a negation so that a formula yielding NaN is dropped along with zero and negative
    // counts.
    std::erase_if(items, [](const Shared<Item>& item) { return !(item->Count() > 0); });
    return items;
}

}  // namespace Tolvar::SDK
