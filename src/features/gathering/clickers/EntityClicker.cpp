/*
 * Lets a map entity be tapped once for a reward and then vanish. Init routes the first selection
 * to OnTap, which asks ClickerManager whether the tap counts and only then calls Collect. If the
 * view contains a unit, it wanders through an open zone until it is collected.
 */
#include "gathering/clickers/EntityClicker.h"

#include "core/runtime/Effects.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "entities/map/ComponentMapObject.h"
#include "gathering/clickers/ClickerManager.h"
#include "items/inventory/ItemsHelpers.h"
#include "items/tasks/TaskData.h"
#include "units/walking/Unit.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

void EntityClicker::Describe(TypeBuilder<EntityClicker>& type) {
    type.Name("Tolvar.SDK.Entities.EntityClicker")
        .Base<EntityBase>()
        .Field("taskGenerator", &EntityClicker::taskGenerator);
}

void EntityClicker::Init() {
    EntityBase::Init();
    const Ref<ComponentMapObjectData> map = GetData<ComponentMapObjectData>();
    map->IsDynamic = true;
    map->FocusOnTap = false;
    map->SetDraggable(false);
    map->OnSelectFirst.Add<&EntityClicker::OnTap>(this);
}

void EntityClicker::OnViewEnable() {
    animal = GetViewComponentInChildren<Unit>();
    const std::vector<OpenZone> zones = OpenLand::OpenZones();
    if (!animal || zones.empty()) return;
    // One zone is picked at random each time the view is enabled. Only x and z of its size are
    // passed on, as the unit moves over the ground.
    const Bounds& zone = Random::Shared().Pick(zones).border;
    animal->MoveAround(zone.center, {zone.size.x, zone.size.z});
}

bool EntityClicker::OnTap(bool) {
    if (!ClickerManager::Instance() || !ClickerManager::Instance()->DoClick(*this)) return false;
    Collect();
    return true;
}

void EntityClicker::Collect() {
    constexpr uint8_t Priority = 5;
    // Tapping is switched off before the payout, so the entity can't be collected a second time on
    // its way out.
    GetData<ComponentMapObjectData>()->IsClickableSet(ViewGameObject(), false, Priority);
    if (animal) {
        animal->Stop();
        animal->StopAll();
    }
    ItemsHelpers::Items(Player())->AddItems(GetDrop(), ViewGameObject().Get(), ProcessMethod::NoCheck);
    Effects::PlayPuff(ViewObjectWorldPosition());
    // Comes last, because the payout and the puff still use the view and its position.
    Destroy();
}

// Each call generates a new task, so two calls may return different items. Without a generator or
// with an empty task it logs an error and falls back to one point of experience, so the tap still
// pays something.
ItemList EntityClicker::GetDrop() const {
    const Shared<QuestInfo> task = taskGenerator ? taskGenerator->Generate() : nullptr;
    if (task && !task->Tasks.empty()) return task->TaskItems();
    Log::Error("Empty tasks generated for {}", taskGenerator ? taskGenerator->Name() : Name());
    return {MakeShared<Item>(Item::Experience(), 1)};
}

}  // namespace Tolvar::SDK
