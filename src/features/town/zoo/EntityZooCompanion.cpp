/*
 * Turns the care for a pet into presents and finally into an animal for the zoo. Each filled need
 * is noted once; when all of them are noted, the pet takes a step, gives the present of that step
 * if there is one, and leaves at the last step. Leaving queues the zoo's animal for transfer and
 * destroys the pet. The progress is saved as a number, while the needs noted since the last step
 * are worked out again from their fill state after a load.
 */
#include "town/zoo/EntityZooCompanion.h"

#include <algorithm>

#include "characters/pets/MetricsState.h"
#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Effects.h"
#include "entities/base/EntityAction.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/EntitiesTransfer.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/rewards/UIDoubleEntitiesDrop.h"
#include "items/inventory/PlayerItems.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityZooCompanion&> EntityZooCompanion::OnMetricChanged;

void PetPresent::Describe(TypeBuilder<PetPresent>& type) {
    type.Field("progress", &PetPresent::progress).Field("rewards", &PetPresent::rewards);
}

void EntityZooCompanion::Describe(TypeBuilder<EntityZooCompanion>& type) {
    type.Name("EntityZooCompanion")
        .Base<EntityCompanion>()
        .Field("presentRewards", &EntityZooCompanion::presentRewards)
        .Field("zooEntity", &EntityZooCompanion::zooEntity)
        .Field("presentAdTag", &EntityZooCompanion::presentAdTag);
}

void EntityZooCompanion::Init() {
    EntityCompanion::Init();
    MetricSettings::OnFilled.Add<&EntityZooCompanion::NoteFilled>(this);
    map()->IsDynamic = false;
}

void EntityZooCompanion::Deinit() {
    MetricSettings::OnFilled.Remove<&EntityZooCompanion::NoteFilled>(this);
    EntityCompanion::Deinit();
}

// The profile may have been saved between the last step and the departure.
void EntityZooCompanion::Start() {
    EntityCompanion::Start();
    // A pet without presents has a last step of 0. Without the second condition it would leave as
    // soon as it started.
    if (ActiveState() && LastStep() > 0 && PresentProgressCurrent >= LastStep()) AddToZoo();
}

// Progress ------------------------------------------------------------------------------------------------------------

int EntityZooCompanion::LastStep() const {
    // The highest step is searched for, so the presents in the data file need no order.
    return presentRewards.empty() ? 0 : std::ranges::max_element(presentRewards, {}, &PetPresent::progress)->progress;
}

const PetPresent* EntityZooCompanion::GetCurrentPresent() const {
    // Only an exact match counts. With presents at steps 3 and 6, steps 4 and 5 give null.
    const auto found = std::ranges::find(presentRewards, PresentProgressCurrent, &PetPresent::progress);
    return found != presentRewards.end() ? &*found : nullptr;
}

float EntityZooCompanion::GetPresentProgress() const {
    // Step 3 of 6 gives 0.5. Without presents the result is 0, which avoids a division by zero.
    return LastStep() > 0 ? static_cast<float>(PresentProgressCurrent) / static_cast<float>(LastStep()) : 0;
}

void EntityZooCompanion::NoteFilled(MetricSettings& need) {
    const Ref<MetricsState> needs = GetState<MetricsState>();
    // The event reports the needs of other pets as well, so one that isn't among this pet's
    // metrics is ignored.
    if (!needs || std::ranges::count(needs->Metrics(), &need, &Shared<MetricSettings>::Get) == 0) return;
    PlayState("Feed");
    // A need that is filled twice within a step counts once. With three needs, filling the same
    // one three times doesn't complete the step.
    if (std::ranges::count(completedMetrics, Ref(&need)) == 0) completedMetrics.emplace_back(&need);
    if (completedMetrics.size() == needs->Metrics().size()) TakeStep();
    // Raised after the step was taken, so listeners already see the new progress.
    OnMetricChanged.Raise(*this);
}

void EntityZooCompanion::TakeStep() {
    completedMetrics.clear();
    ++PresentProgressCurrent;
    if (const PetPresent* const present = GetCurrentPresent()) GivePresent(*present);
    PlayState("IsReady");
    // The state that is being fed still uses the pet, so the departure waits for the next frame.
    if (PresentProgressCurrent == LastStep()) Delay::Call(EntityAction(*this, [this](EntityBase&) { AddToZoo(); }));
}

void EntityZooCompanion::GivePresent(const PetPresent& present) {
    constexpr double SecondsBeforeWindow = 1.5;
    const ItemList items = ItemDynamic::AsItems(present.rewards, {});
    // The items are added at once and without display, so the player has them even if there is no
    // window to present them.
    PlayerItems::Current()->AddItems(items, ViewGameObject().Get(), ProcessMethod::NoCheck, DisplayType::Hidden);
    // The window owns the call, because the pet is gone by the time its last present is shown.
    const Ref<UIDoubleRewardPresent> window = GUIManager::GetWindow<UIDoubleRewardPresent>();
    if (!window) return;
    const auto show = [window, items, tag = presentAdTag] {
        // Windows opened during the delay are closed, so the present isn't shown among them.
        GUIManager::CloseAllWindows();
        window->Show(items, tag, "Default");
    };
    Delay::CallIn(Action<>(window.Get(), show), SecondsBeforeWindow);
}

void EntityZooCompanion::PlayState(const char* name) const {
    if (const auto appearance = GetViewComponentInChildren<UnitAppearance>()) appearance->TriggerState(name);
}

void EntityZooCompanion::AddToZoo() {
    // Without a zooEntity nothing is queued, but the pet still leaves.
    if (zooEntity) EntitiesTransfer::Instance()->Add(*zooEntity);
    Effects::PlayPuff(Position());
    Destroy();
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityZooCompanion::Serialize() {
    const Shared<JsonObject> saved = EntityCompanion::Serialize();
    saved->Set("ppc", PresentProgressCurrent);
    return saved;
}

void EntityZooCompanion::Deserialize(const Shared<JsonObject>& saved) {
    EntityCompanion::Deserialize(saved);
    PresentProgressCurrent = JSONHelper::Get(saved, "ppc", 0);
    completedMetrics.clear();
    // The base class has been read by now, so the needs are checked with their loaded values. If
    // two of three are full, those two are noted and the third completes the step.
    const Ref<MetricsState> needs = GetState<MetricsState>();
    if (!needs) return;
    for (const Shared<MetricSettings>& need : needs->Metrics()) {
        if (need->IsFull()) completedMetrics.emplace_back(need.Get());
    }
    // If all are full, their step has been counted already.
    if (completedMetrics.size() == needs->Metrics().size()) completedMetrics.clear();
}

}  // namespace Tolvar::SDK
