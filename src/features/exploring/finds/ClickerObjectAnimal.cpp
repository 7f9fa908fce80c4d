/*
 * Runs a clickable animal from wandering to its drop. SetUp finds the unit and its animator,
 * OnInit sets the unit walking, and OnCollected stops it and starts a routine that plays the
 * animation, gives the drop and then lets the base class finish. Unit and animator are both
 * optional; without an animator the drop comes with no delay.
 */
#include "exploring/finds/ClickerObjectAnimal.h"

#include <algorithm>

#include "engine/animation/StateAnimator.h"
#include "engine/types/TypeBuilder.h"
#include "items/inventory/PlayerItems.h"
#include "land/areas/Area.h"
#include "land/areas/AreaManager.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {

namespace {

/// Returns whether `point` is the centre of any area, or lies in one of the mode `Normal`.
bool BelongsToArea(Vec3 point) {
    if (!AreaManager::Instance()) return false;
    // A squared length below 1e-10 means a distance below 0.00001, so the centres must coincide
    // but for rounding.
    const auto isCentred = [&](const Ref<Area>& area) { return (area->Position() - point).SquaredLength() < 1e-10f; };
    const Ref<Area> around = AreaManager::FindArea(point);
    return std::ranges::any_of(AreaManager::Instance()->AllAreas(), isCentred) ||
           (around && around->Mode == Area::AreaMode::Normal);
}

}  // namespace

void ClickerObjectAnimal::Describe(TypeBuilder<ClickerObjectAnimal>& type) {
    type.Base<ClickerObject>()
        .Field("AnimationName", &ClickerObjectAnimal::animationName)
        .Field("animal", &ClickerObjectAnimal::animal)
        .Field("drop", &ClickerObjectAnimal::drop);
}

void ClickerObjectAnimal::SetUp() {
    ClickerObject::SetUp();
    if (!animal) animal = GetObject().FindBelow<Unit>(Search::All);
    // The search starts from the unit, so the unit has to be settled first.
    if (animal) animator = animal->GetObject().FindBelow<StateAnimator>(Search::All);
}

void ClickerObjectAnimal::OnInit() {
    ClickerObject::OnInit();
    if (animator) {
        animator->SetBool("IsHungry", false);
        animator->SetBool("MoveAlways", true);
    }
    if (!animal) return;
    const Bounds& box = SpawnArea();
    if (BelongsToArea(box.center)) {
        animal->MoveAround(std::optional<int>());
    } else {
        // Outside such areas the walk is tied to the spawn box. Only its ground size counts: a box
        // of 4 by 1 by 6 passes {4, 6}.
        animal->MoveAround(box.center, {box.size.x, box.size.z});
    }
}

void ClickerObjectAnimal::OnCollected() {
    // The object stays for about a second while the animation plays, and another tap in that time
    // would start a second drop.
    SetClickable(false);
    if (animal) {
        animal->Stop();
        animal->StopAll();
    }
    Start(DropAndVanish());
}

Routine<> ClickerObjectAnimal::DropAndVanish() {
    if (animator) {
        animator->SetBool("MoveAlways", false);
        // A "Move" trigger that is still pending could otherwise lead the animator out of the
        // animation.
        animator->ResetTrigger("Move");
        animator->Play(animationName);
        co_await Seconds(1);
    }
    CollectDrop();
    // The class name is needed: an unqualified call would reach the override and start this
    // routine again.
    ClickerObject::OnCollected();
}

void ClickerObjectAnimal::CollectDrop() {
    if (drop.data)
        PlayerItems::Current()->AddItem(drop.ID(), drop.count, &GetObject(), ProcessMethod::Reject, DisplayType::Drop);
}

}  // namespace Tolvar::SDK
