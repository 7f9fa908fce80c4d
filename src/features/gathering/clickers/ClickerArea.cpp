/*
 * Fills one area with pooled clicker objects up to its own limit. The manager first calls
 * SetOwner, then activates groups by index. Each newly activated group adds its kinds of object to
 * `candidates`, which keeps them for good, and from that list either one object is spawned at once
 * or a routine goes on filling. TrySpawn checks level and budget, and enters the new object both
 * in `objects` and in the group's Usages. A tapped object leaves through Deactivate, and Clear
 * removes the rest.
 */
#include "gathering/clickers/ClickerArea.h"

#include <algorithm>

#include "engine/chance/Random.h"
#include "engine/pools/Pool.h"
#include "gathering/clickers/ClickerManager.h"
#include "gathering/clickers/ClickerObject.h"
#include "player/profile/Player.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

void ClickerArea::SpawnBox::Describe(TypeBuilder<SpawnBox>& type) {
    type.Field("center", &SpawnBox::center).Field("size", &SpawnBox::size);
}

void ClickerArea::ClickerGroup::Describe(TypeBuilder<ClickerGroup>& type) {
    type.Field("GroupIndex", &ClickerGroup::GroupIndex)
        .Field("Colliders", &ClickerGroup::Colliders)
        .Field("SpawnOnVisiblePoint", &ClickerGroup::SpawnOnVisiblePoint)
        .Field("DisabledArea", &ClickerGroup::DisabledArea);
}

void ClickerArea::Savedata::Describe(TypeBuilder<Savedata>& type) {
    type.Field("GroupIndex", &Savedata::GroupIndex)
        .Field("Colliders", &Savedata::Colliders)
        .Field("DisabledArea", &Savedata::DisabledArea)
        .Field("GotDisabledArea", &Savedata::GotDisabledArea)
        .Field("SpawnOnVisiblePoint", &Savedata::SpawnOnVisiblePoint);
}

Ref<PrefabGroup> ClickerArea::ClickerGroup::Group() const {
    return Owner && Owner->Owner() ? Owner->Owner()->FindGroup<PrefabGroup>(GroupIndex) : nullptr;
}

// The sources are tried in a fixed order: own boxes, then a visible point, then a random open
// zone. A missing visible point gives nothing and does not fall through to the zones.
std::optional<Bounds> ClickerArea::ClickerGroup::GetCollider() const {
    if (!Colliders.empty()) {
        const SpawnBox& box = Random::Shared().Pick(Colliders);
        return Bounds{box.center, box.size};
    }
    if (SpawnOnVisiblePoint) {
        const std::optional<Vec3> point = OpenLand::GetVisiblePoint();
        return point ? std::optional(Bounds{*point, {0.5f, 0.5f, 0.5f}}) : std::nullopt;
    }
    std::vector<OpenZone> zones = OpenLand::OpenZones();
    std::erase_if(zones, [this](const OpenZone& zone) { return zone.isFrozen || zone.index == DisabledArea; });
    return zones.empty() ? std::nullopt : std::optional(Random::Shared().Pick(zones).border);
}

void ClickerArea::Describe(TypeBuilder<ClickerArea>& type) {
    type.Name("ClickerArea")
        .Base<Component>()
        .Field("index", &ClickerArea::index)
        .Field("MaxCount", &ClickerArea::maxCount)
        .Field("Groups", &ClickerArea::groups)
        .Field("groupIndexes", &ClickerArea::groupIndexes);
}

void ClickerArea::SetOwner(ClickerManager& manager) {
    owner = &manager;
    // The manager has raised its highest id over all areas before this call, so the new index
    // can't repeat an existing one.
    if (index == -1) index = manager.GetNextId();
    if (!groupIndexes.empty()) groups.clear();
    for (const Savedata& stored : groupIndexes) {
        // The flag tells a real area 0 from an unset field: a stored 0 without the flag becomes
        // -1.
        groups.push_back({stored.GroupIndex, stored.Colliders, stored.SpawnOnVisiblePoint,
                          stored.GotDisabledArea ? stored.DisabledArea : -1});
    }
    // Owners are set before any activation because AddCandidates copies the settings, and Group()
    // finds nothing without an owner.
    for (ClickerGroup& settings : groups) settings.Owner = this;
}

void ClickerArea::StoreGroups() {
    groupIndexes.clear();
    for (const ClickerGroup& settings : groups) {
        // Reverses SetOwner. A `DisabledArea` of -1 is stored with the flag off, one of 0 or more
        // with it on.
        groupIndexes.push_back({settings.GroupIndex, settings.Colliders, settings.DisabledArea,
                                settings.DisabledArea >= 0, settings.SpawnOnVisiblePoint});
    }
}

bool ClickerArea::Serves(int groupIndex) const {
    return std::ranges::count(groups, groupIndex, &ClickerGroup::GroupIndex) > 0;
}

void ClickerArea::AddCandidates(int groupIndex) {
    // A group enters the list once. Repeated activations would otherwise add its objects again and
    // raise their share of the spawns.
    if (std::ranges::count(candidates, groupIndex, [](const auto& each) { return each.settings.GroupIndex; }) > 0)
        return;
    for (const ClickerGroup& settings : groups) {
        // Several entries may name the same group with different boxes, and all of them become
        // candidates.
        const Ref<PrefabGroup> group = settings.GroupIndex == groupIndex ? settings.Group() : nullptr;
        if (!group) continue;
        for (const ClickerObjectInfo& info : group->Clickers) candidates.push_back({settings, group, info});
    }
}

void ClickerArea::Activate(int groupIndex, bool onlyOne) {
    AddCandidates(groupIndex);
    // Count() includes null entries, so these must go before the area is tested for being full.
    std::erase(objects, nullptr);
    // Fill takes a remainder by the number of candidates, so it must not start with an empty list.
    if (IsFull() || candidates.empty()) return;
    Random::Shared().Shuffle(candidates);
    // Restarting replaces a routine that is still running, so there is one filler per area, and
    // its first delay begins anew.
    if (!onlyOne) return Restart(activationRoutine, Fill());
    // The list also holds other groups. As it has just been shuffled, the first match is a random
    // object of the wanted group.
    const auto found =
        std::ranges::find(candidates, groupIndex, [](const auto& each) { return each.settings.GroupIndex; });
    if (found != candidates.end()) TrySpawn(*found);
}

// While all groups are out of budget, this keeps trying one candidate per frame.
Routine<> ClickerArea::Fill() {
    co_await RealSeconds(Random::Shared().Between(0.5f, 2));
    // The index goes round the shuffled list: three candidates are tried as 0, 1, 2, 0 and so on.
    // The routine ends once the area is full, and a place freed later needs a new activation.
    for (size_t i = 0; !IsFull(); ++i) {
        if (TrySpawn(candidates[i % candidates.size()])) {
            co_await RealSeconds(Random::Shared().Between(2, 5));
        } else {
            co_await Frame();
        }
    }
}

bool ClickerArea::TrySpawn(const ParsedInfo& candidate) {
    const Ref<PrefabGroup> group = candidate.group;
    if (!owner || Player::Current()->Level() < group->UnlockLevel || group->AvailableCount() < 1) return false;
    const Ref<ClickerObject>& original = candidate.info.Object ? candidate.info.Object : owner->DefaultObject;
    const std::optional<Bounds> box = original ? candidate.settings.GetCollider() : std::nullopt;
    if (!box) return false;

    SceneObject& spawned =
        Pool::FindOrMake(ClickerObjectBase::PoolName).TakeCopyOf(original->GetObject(), {.parent = &GetObject()});
    // The spot is chosen before the object joins `objects`, or it would be compared with itself.
    spawned.SetPosition(FindSpot(*box));
    const Ref<ClickerObject> object = spawned.Find<ClickerObject>();
    ++group->Usages;
    objects.push_back(object);
    object->Init(group, candidate.info, this, *box);
    return true;
}

Vec3 ClickerArea::FindSpot(const Bounds& box) const {
    constexpr int Tries = 5;
    Vec3 point;
    const auto isNear = [&](const Ref<ClickerObject>& object) {
        // Compares squared lengths to save the root; the limit of 1 is one unit of distance.
        return object && (object->GetObject().Position() - point).SquaredLength() <= 1;
    };
    // If all five points are too near to others, the last one is used anyway, so crowding never
    // prevents a spawn.
    for (int i = 0; i < Tries; ++i) {
        point = Random::Shared().InBox(box);
        if (std::ranges::none_of(objects, isNear)) break;
    }
    return point;
}

void ClickerArea::Deactivate(ClickerObject& object) { std::erase(objects, Ref(&object)); }

void ClickerArea::Clear() {
    // The list is emptied first, so a Despawn that led back to Deactivate couldn't change the
    // sequence being walked.
    for (const Ref<ClickerObject>& object : std::exchange(objects, {})) {
        if (object) object->Despawn();
    }
}

}  // namespace Tolvar::SDK
