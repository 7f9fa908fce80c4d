/*
 * Represents a piece of land that the player can buy, from its map nodes to its saved state.
 * TryUnlock starts the payment, OnPaid then opens the area or starts a timer, and Open unlocks it
 * and gives the reward. Lock changes pass through SetUnlocked, which informs the area and its
 * neighbours at once or, between UnlockingBegin and UnlockingEnd, puts the area on a shared list.
 * Deadlines pass through SetUnlockFinishTime, which also replaces the queued end call. For
 * loading, BeforeDeserialize restores the default state, on which Deserialize then builds.
 */
#include "land/areas/Area.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "core/runtime/Delay.h"
#include "core/runtime/Effects.h"
#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "land/areas/AreaManager.h"
#include "land/areas/AreaPrefabs.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

// With constinit, the events exist before any dynamic initialisation, so static objects elsewhere
// can subscribe in whatever order they are built.
constinit StaticEvent<Area&, bool> Area::OnGlobalUnlocked;
constinit StaticEvent<Area&> Area::OnTimerBegin, Area::OnTimerEnd, Area::OnTimerBeginAfterBuying, Area::OnZoneUnlock;
constinit StaticEvent<bool(Area&)> Area::OnTryZoneUnlock;
// No value means that changes apply at once. An empty list means that a batch is running but
// nothing has changed yet.
std::optional<std::vector<Ref<Area>>> Area::validateUnlockList;

void Area::Describe(TypeBuilder<Area>& type) {
    type.Name("Tolvar.SDK.World.Areas.Area")
        .Base<Component>()
        .Field("index", &Area::index)
        .Field("Size", &Area::size)
        .Field("Mode", &Area::Mode)
        .Field("GroupMask", &Area::GroupMask)
        .Field("EnabledForClick", &Area::EnabledForClick)
        .Field("UnlockedByDefault", &Area::UnlockedByDefault)
        .Field("Level", &Area::Level)
        .Field("Population", &Area::Population)
        .Field("OwnerIndex", &Area::OwnerIndex)
        .Field("CustomNeighbours", &Area::CustomNeighbours)
        .Field("Neighbours", &Area::Neighbours)
        .Field("OwnedEntities", &Area::OwnedEntities)
        .Field("nodesSerialized", &Area::nodesSerialized)
        .Property("Unlocked", &Area::Unlocked)
        .Property("BasicPrice", &Area::BasicPrice);
}

void Area::SubscribeEvents() {
    OnGlobalUnlocked.Add<&Area::ApplyToOwnedEntities>();
    Player::OnLoaded.Add<&Area::RefreshAll>();
}

const Ref<AreaManager>& Area::Manager() { return AreaManager::Instance(); }

void Area::OnStart() {
    for (const Ref<AreaPrefab>& prefab : GetObject().FindAllBelow<AreaPrefab>(Search::All)) prefab->Init(*this);
}

// Place ---------------------------------------------------------------------------------------------------------------

int Area::Index() {
    // An index of -1 means that no number has been assigned. Without a manager it stays -1, and
    // the next call tries again.
    if (index == -1 && AreaManager::Instance()) index = AreaManager::Instance()->GetFreeID();
    return index;
}

void Area::SetZoneBorder(const Bounds& box) {
    SetCenter(box.center);
    size = box.size;
}

bool Area::IsInside(Vec3 point) const {
    const Vec3 offset = point - Position();
    // The height is ignored and the edge belongs to the area: with a width of 10, an x offset of 5
    // is inside and 5.1 is not.
    return std::abs(offset.x) <= size.x / 2 && std::abs(offset.z) <= size.z / 2;
}

bool Area::IsInside(const Bounds& box) const {
    // Partial overlap is enough. The box is first shrunk by 0.05 in total along each axis, so a
    // neighbour that merely touches the border doesn't count.
    return ZoneBorder().Overlaps({box.center, box.size - Vec3{0.05f, 0.05f, 0.05f}});
}

void Area::Init() {
    Map& map = *Map::Instance();
    nodes.clear();
    for (const int listed : nodesSerialized) {
        // Listed nodes that the map doesn't have are skipped. The rectangle is used only for an
        // empty list, not for one whose entries were all skipped.
        if (Node* node = map.At(listed)) nodes.push_back(node);
    }
    if (nodesSerialized.empty()) {
        nodes = map.GetNodesInArea(ZoneBorder());
        std::ranges::sort(nodes);  // row by row, which gives the smallest meshes
    }
    AreaManager::AreaSet(nodes, index);
}

std::vector<int> Area::NodeIndices() const {
    std::vector<int> indices;
    for (const Node* node : nodes) indices.push_back(node->NodeInGridIndex());
    return indices;
}

std::string Area::NodesLabel() const {
    return fmt::format("{} nodes", nodesSerialized.empty() ? nodes.size() : nodesSerialized.size());
}

std::vector<Node*> Area::FreeNodes() const {
    std::vector<Node*> free = nodes;
    std::erase_if(free, [](const Node* node) { return !node->Walkable() || node->GetObject() != nullptr; });
    return free;
}

Ref<Area> Area::GetDefaultArea(EntityID id) {
    if (!AreaManager::Instance()) return nullptr;
    // The search runs backwards, so if several areas list the same entity, the last of them wins.
    for (const Ref<Area>& area : AreaManager::Instance()->AllAreas() | std::views::reverse) {
        if (std::ranges::count(area->OwnedEntities, id.GetValue()) > 0) return area;
    }
    return nullptr;
}

std::vector<Ref<EntityBase>> Area::GetOwnedEntities() const {
    std::vector<Ref<EntityBase>> entities;
    if (!PlayerEntities::Active()) return entities;
    for (const uint16_t id : OwnedEntities) {
        if (const Ref<EntityBase> entity = PlayerEntities::Active()->GetEntityByID(EntityID(id))) {
            entities.push_back(entity);
        }
    }
    return entities;
}

// The state -----------------------------------------------------------------------------------------------------------

void Area::SetUnlocked(bool value) {
    if (value) {
        // The end of a timer is reported a moment late, so the area may open before that.
        if (Delay::RemoveQueue(this)) EndTimerEarly();
        // Ending the timer leaves a deadline that is set but over. Clearing it keeps Serialize
        // from saving an open area as one that still waits.
        SetUnlockFinishTime({});
    }
    // The exchange stores the new value and yields the old one. If they are equal, no event is
    // raised.
    if (std::exchange(unlocked, value) == value) return;
    if (validateUnlockList) {
        // An area that changes twice in a batch is listed once. Its status is read at the end, so
        // the final value counts.
        if (std::ranges::count(*validateUnlockList, Ref(this)) == 0) validateUnlockList->emplace_back(this);
        return;
    }
    ApplyUnlockStatus();
    // Whether a neighbour can be bought depends on this area being open, so its clickability has
    // to be worked out again. ApplyUnlockStatus doesn't spread further.
    for (const Ref<Area>& neighbour : Neighbours) neighbour->ApplyUnlockStatus();
}

void Area::UnlockingBegin() {
    // A second call during a batch keeps the list. Batches don't nest, so the first UnlockingEnd
    // closes them all and a further one does nothing.
    if (!validateUnlockList) validateUnlockList.emplace();
}

void Area::UnlockingEnd() {
    // The list is taken away before the loop. A handler that unlocks another area then applies it
    // at once and can't alter the list being walked.
    const auto batch = std::exchange(validateUnlockList, std::nullopt);
    if (!batch) return;
    for (const Ref<Area>& area : *batch) {
        if (area) area->ApplyUnlockStatus();
    }
}

void Area::ApplyUnlockStatus() {
    // This is set before the events are raised, so handlers already see the new value.
    IsClickable = !Unlocked() && (EnabledForClick || EnabledForOpen());
    if (Mode == AreaMode::Normal && AreaManager::Instance()) AreaManager::Instance()->NoteStatus(*this);
    OnUnlocked.Raise(Unlocked());
    OnGlobalUnlocked.Raise(*this, Unlocked());
}

void Area::RefreshAll() {
    if (!AreaManager::Instance()) return;
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) area->ApplyUnlockStatus();
}

void Area::ApplyToOwnedEntities(Area& area, bool isUnlocked) {
    for (const Ref<EntityBase>& entity : area.GetOwnedEntities()) {
        const auto data = entity->GetData<ComponentMapObjectData>();
        if (!data) continue;
        data->IsClickableSet(&area, isUnlocked, 1);
        // Entities in a frozen area can't be dragged, even once the area is unlocked.
        if (area.Mode == AreaMode::Frozen) data->SetDraggable(false);
    }
}

// Buying --------------------------------------------------------------------------------------------------------------

bool Area::EnabledForOpen() const {
    // An area without neighbours can't be opened this way, since any_of is false for an empty
    // list. Reaching exactly the required level is enough.
    return !Unlocked() && !unlockFinishTime.IsSet() && Player::Current() && Player::Current()->Level() >= Level &&
           std::ranges::any_of(Neighbours, [](const Ref<Area>& neighbour) { return neighbour->Unlocked(); });
}

bool Area::HaveError() { return AreaManager::Controller()->GetAreaUnlockable(*this).has_value(); }

ItemList Area::Price() {
    const Ref<AreaInfoController> controller = AreaManager::Controller();
    return controller ? controller->GetAreaPrice(*this, {}) : ItemList();
}

double Area::BasicPrice() {
    double sum = 0;
    for (const Shared<Item>& item : Price()) {
        // Three items with a basic price of 20 and two with one of 5 give 70. Items without data
        // add nothing.
        if (item->Data()) sum += item->Data()->BasicPrice * item->Count();
    }
    return sum;
}

ItemList Area::Reward() { return AreaManager::Controller()->GetAreaReward(*this, {}); }

int Area::UnlockTime() { return AreaManager::Controller()->GetAreaUnlockTime(*this, -1); }

bool Area::TryUnlock() {
    if (!OnTryZoneUnlock.AllOr(true, *this) || Unlocked() || IsTimerRunning()) return false;
    // A running timer was ruled out above, so a deadline that is still set has passed. The area is
    // already paid for and opens without a second payment.
    if (unlockFinishTime.IsSet()) {
        Open();
        return true;
    }
    // The payment may wait for a dialog, so the area can be gone or bought by the time that it is accepted.
    const Action<> accepted(this, [area = Ref(this)] {
        if (area && !area->Unlocked() && !area->unlockFinishTime.IsSet()) area->OnPaid();
    });
    // The result true means that the payment was started. The area may still be locked when this
    // returns.
    Payment::Pay(Price(), accepted, {}, paymentTag, &GetObject());
    return true;
}

void Area::OnPaid() {
    const int seconds = UnlockTime();
    if (seconds < 1) return Open();
    OnTimerBeginAfterBuying.Raise(*this);
    // The deadline holds just the end, so the full duration is kept separately. It is stored
    // before the timer starts, because handlers of OnTimerBegin may read it.
    UnlockTimeCashed = seconds;
    SetUnlockFinishTime(Deadline::In(seconds));
}

void Area::Open() {
    // Unlocking comes first, so that the area is already open when the reward is added and
    // OnZoneUnlock is raised.
    SetUnlocked(true);
    PlayerItems::Current()->AddItems(Reward(), &GetObject(), ProcessMethod::NoCheck);
    OnZoneUnlock.Raise(*this);
    AreaManager::ShowHighlight(nullptr);
    Effects::Play(Position());
}

// The timer -----------------------------------------------------------------------------------------------------------

bool Area::IsTimerRunning() const { return unlockFinishTime.IsRunning(); }

void Area::SetUnlockFinishTime(const Deadline& end) {
    unlockFinishTime = end;
    // The end call of the previous deadline must go, or a shortened timer would report its end a
    // second time.
    Delay::RemoveQueue(this);
    // A cleared or past deadline is stored without raising an event. Callers that end a running
    // timer must report that themselves, as EndTimerEarly does.
    if (!IsTimerRunning()) return;
    OnTimerBegin.Raise(*this);
    OnTimerStatus.Raise(true);
    Delay::CallInQueueAt(unlockFinishTime, Bind<&Area::RaiseTimerEnd>(this), this);
}

void Area::RaiseTimerEnd() {
    OnTimerStatus.Raise(false);
    OnTimerEnd.Raise(*this);
}

void Area::EndTimerEarly() {
    // A deadline of zero seconds is over but still set, which marks the area as paid for. An empty
    // deadline would make TryUnlock charge again.
    SetUnlockFinishTime(Deadline::In(0));
    AreaManager::ShowHighlight(nullptr);
    RaiseTimerEnd();
}

void Area::SpeedUp() {
    Payment::PaySpeedUp(unlockFinishTime, Bind<&Area::EndTimerEarly>(this), paymentTag,
                        &AreaManager::Instance()->GetObject());
}

Deadline Area::SpeedUpTapTap() {
    if (!IsTimerRunning()) return unlockFinishTime;
    Deadline shortened = unlockFinishTime;
    shortened -= GamePricing::TapSpeedUpTime(unlockFinishTime.SecondsLeft());
    // With 100 seconds left and 30 taken off by a tap, the timer starts again with 70 and
    // OnTimerBegin is raised anew. If the tap takes off all that is left, the timer ends.
    shortened.IsOver() ? EndTimerEarly() : SetUnlockFinishTime(shortened);
    return unlockFinishTime;
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> Area::Serialize() {
    // Areas that are open by default or untouched need no entry, since BeforeDeserialize already
    // gives them that state.
    if (UnlockedByDefault || (!Unlocked() && !unlockFinishTime.IsSet())) return nullptr;
    auto saved = MakeShared<JsonObject>();
    saved->Set("i", Index());
    if (unlockFinishTime.IsSet()) {
        saved->Set("t", unlockFinishTime.End());
        saved->Set("tc", UnlockTimeCashed);
    }
    return saved;
}

void Area::BeforeDeserialize() {
    // The timer is cleared first. Otherwise unlocking an area that is open by default would find
    // the queued call and report the end of a timer.
    SetUnlockFinishTime({});
    SetUnlocked(UnlockedByDefault);
}

// This uses SetUnlocked instead of Open, so loading an open area doesn't give its reward again.
void Area::Deserialize() { SetUnlocked(true); }

void Area::Deserialize(const JsonObject& saved) {
    const Deadline finishTime(saved.Get("t").To<int64_t>());
    // Profiles without "ahead" are of versions in which an area that a load had opened could keep its timer.
    const ProfileDictionary* const profile = Player::GetCurrentlyLoadingProfile();
    const bool isOlder = profile != nullptr && !profile->contains("ahead");
    // In such a profile, an end at 1000 and a last save at 1500 mean that the area was open. In
    // other profiles, a passed deadline means that it still waits to be opened.
    const bool wasOpened = isOlder && finishTime < Deadline(Player::Active()->LastSave().Seconds());
    if (!finishTime.IsSet() || wasOpened) return Deserialize();
    UnlockTimeCashed = saved.Get("tc").To<int>();
    // A deadline that passed while the game was closed is kept without an event, and the next
    // TryUnlock opens the area.
    SetUnlockFinishTime(finishTime);
}

}  // namespace Tolvar::SDK
