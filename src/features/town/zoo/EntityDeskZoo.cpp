/*
 * Rewards the player with a lootbox after a number of completed tourist requests, and shows the
 * progress towards it. Each finished tourist request raises the desk's counter and schedules a
 * delayed attempt to open a box, which spends the counted requests. The indicator reads the same
 * counter whenever a window opens for a tourist.
 */
#include "town/zoo/EntityDeskZoo.h"

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/sliders/UIValueSlider.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "town/visitors/EntityTourist.h"

namespace Tolvar::SDK {

void EntityDeskZoo::Describe(TypeBuilder<EntityDeskZoo>& type) {
    type.Name("EntityDeskZoo")
        .Base<EntityBase>()
        .Field("zooLootbox", &EntityDeskZoo::zooLootbox)
        .Field("TasksToBonus", &EntityDeskZoo::TasksToBonus);
}

void EntityDeskZoo::Init() {
    EntityBase::Init();
    EntityNPC::OnGlobalQuestComplete.Add<&EntityDeskZoo::UpdateBonus>(this);
}

void EntityDeskZoo::Deinit() { EntityNPC::OnGlobalQuestComplete.Remove<&EntityDeskZoo::UpdateBonus>(this); }

void EntityDeskZoo::UpdateBonus(const EntityNPC::QuestEnd& end) {
    constexpr double SecondsBeforeBonus = 1;
    if (dynamic_cast<EntityTourist*>(&end.npc) == nullptr) return;
    // The counter stops at 255, because one more would wrap it to 0 and lose the progress.
    if (end.isCompleted && TasksCurrent < UINT8_MAX) ++TasksCurrent;
    // The attempt is also made after a request that wasn't completed, so a box that couldn't be
    // opened earlier gets another chance.
    Delay::CallIn(Bind<&EntityDeskZoo::TryGetBonus>(this), SecondsBeforeBonus);
}

// The requests are spent before the box gives its items, because a level-up may save the profile.
void EntityDeskZoo::TryGetBonus() {
    if (IsDestroyed() || TasksCurrent < TasksToBonus) return;
    // With 7 requests counted and 5 needed, 2 remain. If the box doesn't open, the 5 are added
    // again and the counter is back at 7.
    TasksCurrent -= TasksToBonus;
    if (!LootboxController::TryOpen(zooLootbox, {.level = LootboxLevel::Normal})) TasksCurrent += TasksToBonus;
}

Shared<JsonObject> EntityDeskZoo::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    // A zero is left out of the save, and Deserialize reads the missing key as 0.
    if (TasksCurrent != 0) saved->Set("tpr", int{TasksCurrent});
    return saved;
}

void EntityDeskZoo::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    TasksCurrent = JSONHelper::Get<uint8_t>(saved, "tpr", 0);
}

// ZooIndicator --------------------------------------------------------------------------------------------------------

void ZooIndicator::Describe(TypeBuilder<ZooIndicator>& type) {
    type.Name("ZooIndicator").Base<Component>().Field("slider", &ZooIndicator::slider);
}

void ZooIndicator::OnCreate() { EntityWindowBase::OnOpenTarget.Add<&ZooIndicator::OnOpenTarget>(this); }

void ZooIndicator::OnOpenTarget(const Ref<EntityBase>& target) {
    const bool isTourist = dynamic_cast<EntityTourist*>(target.Get()) != nullptr;
    // The values are set before the object becomes active, so it doesn't appear with those of an
    // earlier window.
    if (isTourist) SetValues();
    GetObject().SetActive(isTourist);
}

void ZooIndicator::SetValues() {
    const Ref<EntityDeskZoo> desk = PlayerEntities::Current()->FindFirst<EntityDeskZoo>();
    if (!desk) return;
    if (desk->TasksCurrent == 0) return slider->SetInstant(0, desk->TasksToBonus);
    slider->Set(desk->TasksCurrent, desk->TasksToBonus);
}

}  // namespace Tolvar::SDK
