/*
 * Moves a train's carriages along with its trips and matches their number to the requests of the
 * board that owns it. Carriages are copied from a template when more are needed and are afterwards
 * only switched on or off, so the list never shrinks. Trip callbacks and newly generated tasks
 * both end in SetCarriageCount, which applies the number at once or through a routine that goes
 * carriage by carriage.
 */
#include "town/transport/Train.h"

#include "core/runtime/Effects.h"
#include "engine/animation/StateAnimator.h"
#include "engine/physics/Shape.h"
#include "orders/boards/EntityDelivery.h"
#include "presentation/sound/Sound.h"
#include "town/transport/VehicleParts.h"

namespace Tolvar::SDK {

void Train::Describe(TypeBuilder<Train>& type) {
    type.Name("Train")
        .Base<Vehicle>()
        .Field("anim", &Train::anim)
        .Field("train", &Train::train)
        .Field("carriageParent", &Train::carriageParent)
        .Field("defaultCarriage", &Train::defaultCarriage)
        .Field("carriageFollowPoint", &Train::carriageFollowPoint)
        .Field("carriageSpacing", &Train::carriageSpacing);
}

void Train::OnCreate() {
    Vehicle::OnCreate();
    SetCarriageCount(0, Change::Instant);
}

void Train::Init(EntityBase& entity, const EntityData& data) {
    Vehicle::Init(entity, data);
    subscriptions.Clear();
    if (const Ref<EntityDelivery> board = TrainOwner()) {
        subscriptions.Add(board->OnGenerateTasks, this, [this] { InitCarriages(Change::Animated); });
    }
}

void Train::OnDestroy() {
    subscriptions.Clear();
    Vehicle::OnDestroy();
}

// Null if the owner isn't an EntityDelivery. The train then has no carriages and follows no task
// events.
Ref<EntityDelivery> Train::TrainOwner() const { return dynamic_cast<EntityDelivery*>(Owner().Get()); }

// Trips ---------------------------------------------------------------------------------------------------------------

void Train::OnPathBegin(const PathData& path) {
    // The train must be at the start of the path before ResetCarriagePositions runs, since the
    // carriages are lined up from the front.
    GetObject().SetPosition(path.GetAtPos(0));
    isMoving = true;
    // On the way out the carriages stay as they are. OnAway removes them at the end of the trip.
    if (!IsGoingOut()) InitCarriages(Change::Animated);
    ResetCarriagePositions();
    ShowMoving(true);
}

void Train::OnAway() {
    SetCarriageCount(0, Change::Animated);
    ShowMoving(false);
    OnAwayEvent.Raise();
}

void Train::OnReturn() {
    ShowMoving(false);
    if (!train.empty()) Sound::Play(train, {.parent = &GetObject()});
    Vehicle::OnReturn();
}

void Train::ShowMoving(bool isOn) const {
    if (anim) anim->SetBool("IsMoving", isOn);
}

// Carriages -----------------------------------------------------------------------------------------------------------

void Train::InitCarriages(Change change) {
    const Ref<EntityDelivery> board = TrainOwner();
    // One carriage for each entry in Requests, so 4 requests give 4 carriages. Without a board
    // there is nothing to animate.
    SetCarriageCount(board ? static_cast<int>(board->Requests.size()) : 0, board ? change : Change::Instant);
}

void Train::SetCarriageCount(int count, Change change) {
    // A negative count is treated as 0, as it would otherwise become a huge size_t.
    const auto wanted = static_cast<size_t>(std::max(count, 0));
    while (defaultCarriage && carriages.size() < wanted) AddCarriage();
    // A routine still working towards an earlier count would undo the new one, so it is stopped
    // even for an instant change.
    setCountRoutine.Stop();
    if (change == Change::Animated) return Restart(setCountRoutine, SetCarriageCountSmooth(wanted));
    for (size_t i = 0; i < carriages.size(); ++i) EnableCarriage(i, i < wanted, change);
}

void Train::AddCarriage() {
    SceneObject& copy = defaultCarriage->GetObject().Copy();
    copy.SetParent(carriageParent ? carriageParent.Get() : &GetObject(), SceneObject::Keep::LocalPlace);
    copy.SetLocalScale(defaultCarriage->GetObject().LocalScale());
    copy.SetLocalRotation({});
    // The copy's shapes and move reactors join the vehicle's own lists, so code that goes through
    // those lists reaches the carriages too.
    for (const Ref<Shape>& shape : copy.FindAllBelow<Shape>(Search::All)) Colliders.push_back(shape);
    for (const auto& reactor : copy.FindAllBelow<IVehicleMoveReactor>(Search::All)) Reactors.push_back(reactor);
    // PlaceCarriage finds the carriage by its index, so it must be in the list first.
    carriages.push_back(copy.Find<Carriage>());
    PlaceCarriage(carriages.size() - 1);
}

// Each position builds on the carriage before it, so carriages have to be placed in ascending
// order. With the front at 10 and a spacing of -2 along an axis, they stand at 10, 8 and 6.
void Train::PlaceCarriage(size_t index) {
    const SceneObject& front = carriageFollowPoint ? *carriageFollowPoint : GetObject();
    carriages[index]->GetObject().SetPosition(
        index == 0 ? front.Position() : carriages[index - 1]->GetObject().Position() + carriageSpacing);
}

void Train::ResetCarriagePositions() {
    for (size_t i = 0; i < carriages.size(); ++i) PlaceCarriage(i);
}

// Returns whether anything changed, which SetCarriageCountSmooth uses to decide whether to pause.
bool Train::EnableCarriage(size_t index, bool isOn, Change change) {
    SceneObject& carriage = carriages[index]->GetObject();
    if (carriage.IsActive() == isOn) return false;
    carriage.SetActive(isOn);
    // The carriages ahead may have moved while this one was off.
    if (isOn && index > 0) PlaceCarriage(index);
    if (const Ref<EntityDelivery> board = TrainOwner(); isOn && board) carriages[index]->Show(*board, index);
    if (change == Change::Animated) Effects::PlayPuff(carriage.Position());
    return true;
}

// Pauses only after a carriage that changed. Going from 5 to 2 skips the first two without delay
// and switches off the other three, 0.33 seconds apart.
Routine<> Train::SetCarriageCountSmooth(size_t count) {
    constexpr double SecondsPerCarriage = 0.33;
    for (size_t i = 0; i < carriages.size(); ++i) {
        if (EnableCarriage(i, i < count, Change::Animated)) co_await Seconds(SecondsPerCarriage);
    }
}

}  // namespace Tolvar::SDK
