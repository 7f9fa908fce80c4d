/*
 * Brings life to areas that are locked or being opened. The spawner spreads animals over areas
 * that can be opened and sends them elsewhere when work begins on theirs. An animal loops through
 * MoveStart, WalkOnOrRest, OnStop and Rest, one cell at a time. Animals and mowers share a base
 * that runs a single activity and lets them vanish once their area is unlocked. Taps on workers
 * are passed on as taps on the area, while locked objects answer with a message.
 */
#include "land/creatures/AreaCreatures.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "core/runtime/Effects.h"
#include "core/runtime/Messages.h"
#include "engine/chance/Random.h"
#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "items/experience/PlayerExperience.h"
#include "land/areas/AreaManager.h"
#include "land/creatures/CellRoutes.h"
#include "player/profile/Player.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

namespace {

/// Plays a random idle state. Returns false if there is no appearance or it has no such states.
bool PlayRandomIdleState(const Ref<UnitAppearance>& appearance) {
    if (!appearance || appearance->IdleAnimationStates().empty()) return false;
    appearance->TriggerState(Random::Shared().Pick(appearance->IdleAnimationStates()).name.Hash());
    return true;
}

/// Answers a tap on a creature that works on `area`.
bool SelectWorkedArea(const Ref<Area>& area, bool isCurrentPlayer) {
    // Returns true for the current player even if there is no area to select.
    if (isCurrentPlayer && area) AreaManager::SelectArea(*area);
    return isCurrentPlayer;
}

}  // namespace

// What animals and mowers share ---------------------------------------------------------------------------------------

void EntityAreaCreature::Describe(TypeBuilder<EntityAreaCreature>& type) {
    type.Name("EntityAreaCreature").Base<EntityTemporary>();
}

void EntityAreaCreature::Init() {
    EntityTemporary::Init();
    // Looked up once from the starting position. Walking does not change it; a new area has to be
    // assigned.
    Area = AreaManager::FindArea(Position());
    const auto mapData = GetData<ComponentMapObjectData>();
    mapData->SetDraggable(false);
    mapData->IsDynamic = true;
}

void EntityAreaCreature::OnViewEnable() {
    EntityTemporary::OnViewEnable();
    subscriptions.Add<&EntityAreaCreature::Check>(SDK::Area::OnGlobalUnlocked, this);
    // The area may have been unlocked while there was no view to receive the event, so the state
    // is checked at once.
    Check();
}

void EntityAreaCreature::OnViewDisable() {
    subscriptions.Clear();
    EntityTemporary::OnViewDisable();
}

void EntityAreaCreature::Do(Routine<> routine) {
    // Replaces the activity that is running. Once the creature is vanishing, nothing new may
    // start.
    if (ViewObject() && !vanishing.IsRunning()) ViewObject()->Restart(activity, std::move(routine));
}

// Runs on the unlocking of any area, so it looks at its own. The test of vanishing keeps a second
// event from starting the routine, and with it Destroy, twice.
void EntityAreaCreature::Check() {
    if (!Area || !Area->Unlocked() || !ViewObject() || vanishing.IsRunning()) return;
    StopDoing();
    vanishing = ViewObject()->Start(WaitAndDestroy());
}

Routine<> EntityAreaCreature::WaitAndDestroy() {
    Effects::PlayPuff(Position());
    co_await Seconds(0.5);
    Destroy();
}

// Animals -------------------------------------------------------------------------------------------------------------

void EntityAreaAnimal::Describe(TypeBuilder<EntityAreaAnimal>& type) {
    type.Name("EntityAreaAnimal").Base<EntityAreaCreature>();
}

void EntityAreaAnimal::Init() {
    EntityAreaCreature::Init();
    GetData<ComponentMapObjectData>()->IsClickableSet(this, false, 10);
}

void EntityAreaAnimal::OnViewEnable() {
    EntityAreaCreature::OnViewEnable();
    unit = GetViewComponentInChildren<Unit>();
    // A view without a unit leaves the animal standing, as there is nothing to move.
    if (!unit) return;
    subscriptions.Add<&EntityAreaAnimal::OnStop>(unit->OnStop, this);
    MoveStart(WalkSpeed);
}

void EntityAreaAnimal::ChangeArea(SDK::Area& newArea) {
    MoveStop();
    // Assigned between stop and start, so that MoveStart already looks for a goal on the new area.
    Area = &newArea;
    MoveStart(RunSpeed);
}

void EntityAreaAnimal::MoveStart(float speed) {
    if (!unit || !ViewObject() || !Area) return;
    StopDoing();
    unit->Speed = speed;
    route.clear();

    // An animal that is on its area stays there, even if a bridge elsewhere leads to another part of it.
    const Vec3 place = unit->GetObject().Position();
    const bool isAtHome = AreaManager::FindArea(place) == Area;
    const int home = Area->Index();
    // At home only cells of the same area may be crossed. An animal that is still elsewhere may
    // cross any node on its way.
    const CellRoutes routes(place, [&](const Node& node) { return !isAtHome || ExAreas::AreaIndex(node) == home; });
    const std::vector<Node*> free = Area->FreeNodes();
    std::vector<Node*> goals = free;
    // The current goal cell is left out so that the animal does go somewhere, as are cells that no
    // route reaches.
    std::erase_if(goals, [&](const Node* node) { return node == curNode || !routes.Reaches(*node); });
    if (!goals.empty()) {
        curNode = Random::Shared().Pick(goals);
        route = routes.To(*curNode);
    } else if (!isAtHome && !free.empty()) {
        // An animal away from its area that cannot walk there is put on a random free cell. One
        // that is at home but has no other goal simply rests. In both cases the route is empty, so
        // the call below starts a rest.
        LeapTo(*Random::Shared().Pick(free));
    }
    WalkOnOrRest();
}

void EntityAreaAnimal::MoveStop() {
    // Cleared before the unit stops, because OnStop would otherwise send it on to the next cell.
    // If the stop makes OnStop begin a rest, StopDoing ends that too, so it has to come last.
    route.clear();
    if (unit) unit->Stop();
    StopDoing();
}

void EntityAreaAnimal::WalkOnOrRest() {
    // The next cell is at the back of the route and is removed only once the unit has accepted the
    // move. After a refusal the animal rests, and MoveStart then plans a new route. A filled route
    // implies that there is a unit, since MoveStart returns early without one.
    if (route.empty() || !unit->Move(route.back())) return Do(Rest());
    route.pop_back();
}

void EntityAreaAnimal::LeapTo(const Node& cell) {
    Effects::PlayPuff(Position());
    SetViewObjectWorldPosition(cell.WorldPosition());
    Effects::PlayPuff(cell.WorldPosition());
}

void EntityAreaAnimal::OnStop() {
    // If the unit is already on the move again, the next step must not be taken yet.
    if (!unit->IsMoving()) WalkOnOrRest();
}

Routine<> EntityAreaAnimal::Rest() {
    co_await Seconds(RestSeconds);
    // Lets the current animation finish, so that it is not cut off by walking.
    if (unit && unit->Appearance()) co_await Seconds(unit->Appearance()->CurrentAnimationTimeLeft());
    MoveStart(WalkSpeed);
}

void EntityAreaAnimalSpawner::Describe(TypeBuilder<EntityAreaAnimalSpawner>& type) {
    type.Name("EntityAreaAnimalSpawner")
        .Base<Component>()
        .Field("AreaAnimal", &EntityAreaAnimalSpawner::areaAnimal)
        .Field("Count", &EntityAreaAnimalSpawner::count);
}

void EntityAreaAnimalSpawner::OnCreate() {
    Player::OnAfterLoaded.Add<&EntityAreaAnimalSpawner::StartAnimals>(this);
    Area::OnTimerBegin.Add<&EntityAreaAnimalSpawner::MoveAnimals>(this);
}

// Narrower than the name: locked areas that cannot be opened yet are left out as well.
std::vector<Ref<Area>> EntityAreaAnimalSpawner::GetLockedAreas() {
    if (!AreaManager::Instance()) return {};
    std::vector<Ref<Area>> areas = AreaManager::Instance()->AllAreas();
    std::erase_if(areas, [](const Ref<Area>& area) { return !area->EnabledForOpen(); });
    return areas;
}

std::vector<Ref<EntityAreaAnimal>> EntityAreaAnimalSpawner::Animals() const {
    if (!PlayerEntities::Current()) return {};
    return PlayerEntities::Current()->FindAll<EntityAreaAnimal>();
}

void EntityAreaAnimalSpawner::StartAnimals() {
    std::vector<Ref<Area>> areas = GetLockedAreas();
    if (areas.empty() || !areaAnimal || !Player::IsAtHome()) return;
    for (size_t i = 0; std::cmp_less(i, count); ++i) {
        // Shuffles at the start of each round, so no area gets a second animal before all have
        // one. With 3 areas and a count of 7, each gets two and a random one gets a third.
        if (i % areas.size() == 0) Random::Shared().Shuffle(areas);
        const Ref<Area>& area = areas[i % areas.size()];
        // The middle of an area may be water.
        const std::vector<Node*> cells = area->FreeNodes();
        const Vec3 place = cells.empty() ? area->Position() : Random::Shared().Pick(cells)->WorldPosition();
        // The area is assigned directly rather than left to the lookup by position. The cast to a
        // reference throws if areaAnimal creates another kind of entity.
        dynamic_cast<EntityAreaAnimal&>(*EntityBase::Create(areaAnimal, place)).Area = area;
    }
}

void EntityAreaAnimalSpawner::MoveAnimals(Area& area) {
    const std::vector<Ref<Area>> areas = GetLockedAreas();
    // With no area left to flee to, all animals go, not just those on this area.
    if (areas.empty()) return DestroyAnimals();
    // Prefers the first neighbour that can be opened and falls back on a random area. The choice
    // is made once, so all animals of the area flee to the same place.
    const auto neighbour = std::ranges::find_first_of(area.Neighbours, areas);
    const Ref<Area> refuge = neighbour != area.Neighbours.end() ? *neighbour : Random::Shared().Pick(areas);
    for (const Ref<EntityAreaAnimal>& animal : Animals()) {
        if (animal->Area == &area) animal->ChangeArea(*refuge);
    }
}

void EntityAreaAnimalSpawner::DestroyAnimals() {
    for (const Ref<EntityAreaAnimal>& animal : Animals()) animal->Destroy();
}

// Workers -------------------------------------------------------------------------------------------------------------

void EntityAreaCleaner::Describe(TypeBuilder<EntityAreaCleaner>& type) {
    type.Name("EntityAreaCleaner").Base<EntityTemporary>();
}

void EntityAreaCleaner::Init() {
    EntityTemporary::Init();
    GetData<ComponentMapObjectData>()->OnSelectFirst.Add<&EntityAreaCleaner::OnSelect>(this);
}

bool EntityAreaCleaner::OnSelect(bool isCurrentPlayer) {
    // A cleaner stores no area, so the one below it is looked up at each tap.
    return SelectWorkedArea(AreaManager::FindArea(Position()), isCurrentPlayer);
}

void EntityAreaCleaner::OnViewEnable() {
    EntityTemporary::OnViewEnable();
    ViewObject()->Start(PlayAnimations(GetViewComponentInChildren<UnitAppearance>()));
}

Routine<> EntityAreaCleaner::PlayAnimations(Ref<UnitAppearance> appearance) {
    // Ends by itself when the appearance is gone or has no idle states.
    while (PlayRandomIdleState(appearance)) {
        // The triggered state becomes the current one only later, so a frame passes before its
        // length is read. A state of 2 seconds then plays for 6.
        co_await Frame();
        if (appearance) co_await Seconds(appearance->CurrentAnimationTime() * 3);
    }
}

void EntityMower::Describe(TypeBuilder<EntityMower>& type) {
    type.Name("EntityMower").Base<EntityAreaCreature>().Field("loopCount", &EntityMower::loopCount);
}

void EntityMower::Init() {
    EntityAreaCreature::Init();
    const auto mapData = GetData<ComponentMapObjectData>();
    mapData->IsClickableSet(this, true, 5);
    mapData->OnSelectFirst.Add<&EntityMower::OnSelect>(this);
}

void EntityMower::OnViewEnable() {
    EntityAreaCreature::OnViewEnable();
    subscriptions.Add<&EntityMower::OnTimerEnd>(SDK::Area::OnTimerEnd, this);
    unitAppearence = GetViewComponentInChildren<UnitAppearance>();
    // If the area is already unlocked, the base call has begun the vanishing and Do starts
    // nothing.
    Do(UpdateAnimations());
}

bool EntityMower::OnSelect(bool isCurrentPlayer) { return SelectWorkedArea(Area, isCurrentPlayer); }

void EntityMower::OnTimerEnd(SDK::Area& area) {
    if (Area != &area) return;
    // The routine is stopped first, or it would soon trigger another idle state. The mower stays
    // in its "off" state until the area is unlocked.
    StopDoing();
    if (unitAppearence) unitAppearence->TriggerState("off");
}

Routine<> EntityMower::UpdateAnimations() {
    while (PlayRandomIdleState(unitAppearence)) {
        co_await Frame();
        // Works for a random number of loops and then pauses for two lengths of the "off" state.
        // With a state of 1.5 seconds and 4 loops, it mows for 6 seconds.
        co_await Seconds(unitAppearence->CurrentAnimationTime() * static_cast<float>(loopCount.GetRandom()));
        unitAppearence->TriggerState("off");
        co_await Frame();
        co_await Seconds(unitAppearence->CurrentAnimationTime() * 2);
    }
}

// Locked objects ------------------------------------------------------------------------------------------------------

void EntityLocked::Describe(TypeBuilder<EntityLocked>& type) { type.Name("EntityLocked").Base<EntityBase>(); }

void EntityLocked::Init() {
    EntityBase::Init();
    const auto mapData = GetData<ComponentMapObjectData>();
    mapData->SetDraggable(false);
    mapData->OnSelectFirst.Add<&EntityLocked::BlockIt>(this);
}

bool EntityLocked::BlockIt() {
    // Names a level one above the highest: with a maximum of 50 the message asks for 51. The sum
    // is made in 64 bits, so that a maximum at the limit of int does not overflow.
    Messages::Show(Language::Get("Level_needed", {std::to_string(int64_t{PlayerExperience::Maxlevel()} + 1)}), 1);
    return true;
}

}  // namespace Tolvar::SDK
