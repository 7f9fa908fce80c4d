/*
 * Turns the progress of areas into things the player notices, such as creatures, hidden entities,
 * tints, sounds and bubbles, and into statistics. The classes are independent of one another: each
 * subscribes to events of Area and reacts in its own handlers. AreaEntitiesHider and AreaShadow
 * also read the present state of an area when they start, because an event tells only of a change.
 * Handlers that create or attach something first check for or remove what an earlier report left,
 * so a repeated report does no harm to their bookkeeping.
 */
#include "land/areas/AreaFollowers.h"

#include <algorithm>

#include "core/config/IconManager.h"
#include "core/facades/StatEvent.h"
#include "core/facades/Statistics.h"
#include "core/runtime/AudioController.h"
#include "core/runtime/Effects.h"
#include "engine/chance/Random.h"
#include "engine/drawing/SpriteView.h"
#include "engine/scene/Scene.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaManager.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

// AreaMobGenerator ----------------------------------------------------------------------------------------------------

void AreaMobGenerator::Describe(TypeBuilder<AreaMobGenerator>& type) {
    type.Name("AreaMobGenerator").Base<Component>().Field("cleanerData", &AreaMobGenerator::cleanerData);
}

void AreaMobGenerator::OnCreate() {
    Area::OnTimerBegin.Add<&AreaMobGenerator::OnTimerBegin>(this);
    Area::OnTimerEnd.Add<&AreaMobGenerator::OnTimerEnd>(this);
}

void AreaMobGenerator::OnTimerBegin(Area& area) {
    // The look-up leaves a null entry for an area seen for the first time, which counts as having
    // no creature. A creature that still exists is kept, so a repeated start of the timer doesn't
    // add a second one.
    if (const Ref<EntityBase>& present = cleaners[&area]; present && !present->IsDestroyed()) return;
    const std::vector<Node*> cells = area.FreeNodes();
    // Pick needs at least one cell. On this path the entry may stay null, which OnTimerEnd
    // accepts.
    if (cells.empty() || !cleanerData) return;
    const Ref<EntityBase> cleaner = EntityBase::Create(cleanerData, Random::Shared().Pick(cells)->WorldPosition());
    cleaners[&area] = cleaner;
    Effects::Play(cleaner->Position());
}

void AreaMobGenerator::OnTimerEnd(Area& area) {
    // Emptying the entry first leaves it ready for the area's next timer. The creature may be
    // missing because no cell was free at the start, or may have been destroyed in the meantime.
    const Ref<EntityBase> cleaner = std::exchange(cleaners[&area], nullptr);
    if (!cleaner || cleaner->IsDestroyed()) return;
    Effects::Play(cleaner->Position());
    cleaner->Destroy();
}

// AreaEntitiesHider ---------------------------------------------------------------------------------------------------

void AreaEntitiesHider::Describe(TypeBuilder<AreaEntitiesHider>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaEntitiesHider")
        .Base<Component>()
        .Field("exceptions", &AreaEntitiesHider::exceptions)
        .Field("categories", &AreaEntitiesHider::categories);
}

void AreaEntitiesHider::OnCreate() {
    Area::OnGlobalUnlocked.Add<&AreaEntitiesHider::UpdateUnlockStatus>(this);
    if (!AreaManager::Instance()) return;
    // Applies the state that each area already has; the subscription above covers later changes.
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) UpdateUnlockStatus(*area, area->Unlocked());
}

bool AreaEntitiesHider::Hides(const EntityData& record) const {
    // An exception wins even if its category is listed. Records are compared by address, and
    // categories by their hash.
    return std::ranges::count(exceptions, &record, &Ref<EntityData>::Get) == 0 &&
           (categories.empty() || std::ranges::count(categories, record.Category(), &StringHashed::Hash) > 0);
}

void AreaEntitiesHider::UpdateUnlockStatus(Area& area, bool isUnlocked) {
    for (const Ref<EntityBase>& entity : area.GetOwnedEntities()) {
        if (!entity || !Hides(entity->EntityData())) continue;
        // Removing the handler first means that an area reported as locked twice still has it only
        // once per entity. For an open area, it must be gone before the view is created below, or
        // it would go on answering false.
        entity->OnThisVisibilityConfirm.Remove<&AreaEntitiesHider::LockVisibility>();
        if (!isUnlocked) {
            entity->OnThisVisibilityConfirm.Add<&AreaEntitiesHider::LockVisibility>();
            entity->ViewObjectDestroy();
        } else if (entity->Player()->IsLoaded()) {  // During a load, the registry creates the views gradually.
            entity->ViewObjectCreate();
        }
    }
}

// ModeSwitcherArea ----------------------------------------------------------------------------------------------------

void ModeSwitcherArea::Describe(TypeBuilder<ModeSwitcherArea>& type) {
    type.Name("Tolvar.SDK.World.Areas.ModeSwitcherArea")
        .Base<Component>()
        .Field("Switcher", &ModeSwitcherArea::switcher)
        .Field("Area", &ModeSwitcherArea::area);
}

void ModeSwitcherArea::OnEnable() {
    if (area) area->OnUnlocked.Add<&ModeSwitcherArea::OnUnlocked>(this);
}

void ModeSwitcherArea::OnDisable() {
    // Undoes OnEnable, so that enabling the component again doesn't leave it subscribed twice.
    if (area) area->OnUnlocked.Remove<&ModeSwitcherArea::OnUnlocked>(this);
}

void ModeSwitcherArea::OnUnlocked(bool isUnlocked) { switcher->SetMode(isUnlocked ? 1 : 0); }

// AreaShadow ----------------------------------------------------------------------------------------------------------

void AreaShadow::Describe(TypeBuilder<AreaShadow>& type) {
    type.Name("AreaShadow").Base<Component>().Field("Targets", &AreaShadow::targets);
}

void AreaShadow::Init(EntityBase& entity, const EntityData&) {
    // If an earlier Init left this component following an area, acting as though that area had
    // opened ends the subscription and removes the tint before the new position is judged.
    if (owner) OnUnlocked(true);
    const Ref<Area> area = AreaManager::FindArea(entity.Position());
    if (!area || area->Unlocked()) return;
    // The sprites are looked up only when a tint is first needed, and the list is then kept for
    // later calls. A list filled in by a designer is left as it is.
    if (targets.empty()) targets = GetObject().FindAllBelow<SpriteView>(Search::All);
    owner = area;
    owner->OnUnlocked.Add<&AreaShadow::OnUnlocked>(this);
    Paint(ColorShadow);
}

void AreaShadow::OnUnlocked(bool isUnlocked) {
    if (!isUnlocked) return;
    // The owner is set exactly as long as the subscription exists, so the two end together. This
    // line needs an owner: Init checks for one, and the event can only arrive while there is one.
    std::exchange(owner, nullptr)->OnUnlocked.Remove<&AreaShadow::OnUnlocked>(this);
    Paint(White);
}

void AreaShadow::Paint(Color color) const {
    for (const Ref<SpriteView>& target : targets) {
        if (target) target->SetColor(color);
    }
}

// AreaSounds ----------------------------------------------------------------------------------------------------------

void AreaSounds::Describe(TypeBuilder<AreaSounds>& type) {
    type.Name("AreaSounds")
        .Base<Component>()
        .Field("paid", &AreaSounds::paid)
        .Field("ready", &AreaSounds::ready)
        .Field("opened", &AreaSounds::opened);
}

void AreaSounds::OnEnable() {
    const auto playOn = [this](StaticEvent<Area&>& event, const std::string& sound) {
        // The lambda refers to the member string itself, not to a local copy, so the reference
        // stays valid after OnEnable returns. OnDisable clears the subscriptions. Whether a sound
        // is empty is decided here, so one left empty costs no subscription.
        if (!sound.empty()) subscriptions.Add(event, this, [&sound] { AudioController::Play(sound); });
    };
    playOn(Area::OnTimerBeginAfterBuying, paid);
    playOn(Area::OnTimerEnd, ready);
    playOn(Area::OnZoneUnlock, opened);
}

// AreaBubbleCreator ---------------------------------------------------------------------------------------------------

void AreaBubbleCreator::Init() {
    Player::OnBeforeLoad.Add<&AreaBubbleCreator::HideAll>();
    Area::OnTimerBegin.Add<&AreaBubbleCreator::PutTimer>();
    Area::OnTimerEnd.Add<&AreaBubbleCreator::PutFinishedIcon>();
    Area::OnGlobalUnlocked.Add<&AreaBubbleCreator::RefreshIcons>();
}

void AreaBubbleCreator::HideAll() {
    if (!AreaManager::Instance()) return;
    // Passing true whatever the area's real state selects the branch of RefreshIcons that only
    // removes bubbles.
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) RefreshIcons(*area, true);
}

// A locked area whose finish time is set but whose timer isn't running has finished waiting and
// still has to be opened, so it gets the icon again. A locked area with no finish time, or with a
// timer still running, is left alone here; the clock comes from PutTimer.
void AreaBubbleCreator::RefreshIcons(Area& area, bool isUnlocked) {
    if (isUnlocked) {
        Bubbles::HideAll(area.GetObject());
    } else if (area.UnlockFinishTime().IsSet() && !area.IsTimerRunning()) {
        PutFinishedIcon(area);
    }
}

void AreaBubbleCreator::PutTimer(Area& area) {
    if (const Ref<Bubble> clock = Bubbles::BPrefab(BubbleType::Clock)) {
        Bubbles::ShowCustom(area.GetObject(), "timer", {clock});
    }
}

void AreaBubbleCreator::PutFinishedIcon(Area& area) {
    const Ref<BubbleIcon> icon = Bubbles::BPrefab<BubbleIcon>(BubbleType::Icon);
    if (!icon) return;
    icon->Set(IconManager::Get(Icons::area));
    // The button is optional, and an icon without one is still shown. Where the player is gets
    // checked at the moment of the tap, so an icon made at home doesn't select its area while the
    // player is elsewhere.
    if (const Ref<BubbleButton> button = icon->Find<BubbleButton>()) {
        button->SetOnClick(Action<>(&area, [&area] {
            if (Player::IsAtHome()) AreaManager::SelectArea(area);
        }));
    }
    Bubbles::ShowCustom(area.GetObject(), "timer", {icon});
}

// EventManager --------------------------------------------------------------------------------------------------------

void EventManager::OnLoadApp() { Area::OnZoneUnlock.Add<&EventManager::AreaOnOnGlobalUnlocked>(); }

// Despite its name, this follows OnZoneUnlock and not OnGlobalUnlocked. The count is the size of
// the manager's list of unlocked areas at that moment, not the index of the area, and it needs a
// manager in the scene.
void EventManager::AreaOnOnGlobalUnlocked() {
    Statistics::SetEvent(StatEvent::AREA_BUY,
                         {{"count", std::to_string(AreaManager::Instance()->AreasUnlocked().size())},
                          {"scene", Scenes::Active()->Name()}});
}

}  // namespace Tolvar::SDK
