/*
 * Drives the animations of two kinds of building from game events. The workshop view listens to
 * its entity's job queue and switches between a working routine and a closing routine that share
 * one slot. Both routines pace themselves by asking an animator how long its current state still
 * has to run, so the lengths of most pauses come from the animations. The storage view hears about
 * storage updates in general and picks out its own by name.
 */
#include "town/buildings/BuildingViews.h"

#include <array>
#include <cmath>

#include "core/runtime/Effects.h"
#include "engine/animation/StateAnimator.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/views/ComponentAnimator.h"
#include "items/inventory/Storage.h"

namespace Tolvar::SDK {

namespace {

/// Returns the seconds until the animator's current state ends or loops.
double RemainingTime(const StateAnimator& animator) {
    const StateAnimator::StateInfo state = animator.Current();
    // `share` can pass 1 in a looping state, so only its fraction counts: with a length of 2 and a
    // share of 3.25, 1.5 seconds remain.
    return state.length * (1 - (state.share - std::floor(state.share)));
}

}  // namespace

// The workshop --------------------------------------------------------------------------------------------------------

void UfoAnimatorManager::Describe(TypeBuilder<UfoAnimatorManager>& type) {
    type.Base<Component>()
        .Field("boxAnimator", &UfoAnimatorManager::boxAnimator)
        .Field("ufoAnimator", &UfoAnimatorManager::ufoAnimator)
        .Field("floorAnimator", &UfoAnimatorManager::floorAnimator);
}

void UfoAnimatorManager::Init(EntityBase& entity, const EntityData&) {
    // For other entities `jobs` stays null and nothing is subscribed, so the animators keep the
    // state they have.
    if (dynamic_cast<EntityBusiness*>(&entity) == nullptr) return;
    jobs = entity.GetData<ComponentJobQueueData>();
    subscriptions.Add<&UfoAnimatorManager::BeginWork>(jobs->OnProduceBegin, this);
    subscriptions.Add<&UfoAnimatorManager::EndWork>(jobs->OnProduceFinish, this);
    // A job may have begun before this view subscribed, so the queue itself is asked instead of
    // waiting for an event.
    if (jobs->GotJob()) return BeginWork();
    TurnOff();
}

// Only one sequence runs, so that the end of one job doesn't turn the workshop off during the next.
void UfoAnimatorManager::BeginWork() { Restart(sequence, BeginSequence()); }
void UfoAnimatorManager::EndWork() { Restart(sequence, EndSequence()); }

void UfoAnimatorManager::TurnOff() {
    boxAnimator->GetObject().SetActive(false);
    ufoAnimator->Play("off");
}

Routine<> UfoAnimatorManager::BeginSequence() {
    static constexpr std::array Flights{"right_down", "left_up", "right_up", "left_down"};
    ufoAnimator->Play("korob");
    co_await Seconds(4);
    boxAnimator->GetObject().SetActive(true);
    boxAnimator->Play("start");
    // The frame lets the animator enter the requested state, so that RemainingTime doesn't measure
    // the previous one.
    co_await Frame();
    co_await Seconds(RemainingTime(*boxAnimator));

    // The queue is checked only between rounds of four flights. A job that ends in mid-round is
    // handled by EndWork, which replaces this routine.
    for (bool isFirst = true; jobs && jobs->GotJob();) {
        for (size_t step = 0; step < Flights.size(); ++step) {
            // State names count hatches from 1: step 0 uses `start_1`, `on_1` and `end_1` with the
            // flight `right_down`.
            const std::string hatch = std::to_string(step + 1);
            floorAnimator->Play("start_" + hatch);
            co_await Frame();
            co_await Seconds(RemainingTime(*floorAnimator));
            floorAnimator->Play("on_" + hatch);
            ufoAnimator->Play(Flights[step]);
            co_await Seconds(1.5);
            floorAnimator->Play("end_" + hatch);
            co_await Seconds(2);
            // `std::exchange` gives true once per sequence, so `in` plays for the first part and
            // `in2` for the later ones. The time 0 asks for the state from its beginning, as `in2`
            // is requested again and again from the third part on.
            boxAnimator->Play(std::exchange(isFirst, false) ? "in" : "in2", StateAnimator::AnyLayer, 0.0f);
            co_await Seconds(RemainingTime(*boxAnimator));
        }
    }
}

Routine<> UfoAnimatorManager::EndSequence() {
    floorAnimator->Play("off");
    // A flight in progress may finish before the saucer settles.
    if (ufoAnimator->Current().name != "stay") co_await Seconds(RemainingTime(*ufoAnimator));
    ufoAnimator->Play("stay");
    boxAnimator->Play("end");
    co_await Frame();
    co_await Seconds(RemainingTime(*boxAnimator));
    // This must follow the wait, because it deactivates the box's object and would cut the `end`
    // animation short.
    TurnOff();
}

// The storage ---------------------------------------------------------------------------------------------------------

void StorageView::Describe(TypeBuilder<StorageView>& type) {
    type.Base<Component>().Field("storageName", &StorageView::storageName);
}

void StorageView::OnCreate() {
    subscriptions.Add(Storage::OnStorageUpdate, this, [this](Storage& storage) {
        // Updates that arrive before Init has set `owner` are dropped too.
        if (!owner || storage.StorageName() != storageName) return;
        if (const Ref<ComponentAnimatorData> animator = owner->GetData<ComponentAnimatorData>()) {
            animator->SwitchToState("level_up");
        }
        Effects::Play(owner->ViewObjectWorldPosition());
    });
}

}  // namespace Tolvar::SDK
