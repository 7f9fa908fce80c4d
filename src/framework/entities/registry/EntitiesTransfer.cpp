/*
 * Carries entities to a scene that may not be loaded yet, by keeping them as JSON entries in the
 * player's profile. The base class saves and reads the entries and calls OnArrival when the
 * current player's profile has loaded in the target scene with entries pending. EntitiesTransfer
 * then creates fresh entities from records, while EntityPremiumSceneSwitcher rebuilds entities
 * from their saved state. UpgradeSceneSwitch feeds the latter: it stores its owner there and
 * destroys it.
 */
#include "entities/registry/EntitiesTransfer.h"

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Effects.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "entities/base/EntityAction.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "player/scenes/PlayerSceneManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// Returns null if the entry is damaged or its record no longer exists.
Ref<EntityData> RecordOfEntry(const Value& entry) {
    return EntityDatabase::Instance()->Get(JSONHelper::Get(Shared(entry.Map()), "id", -1));
}

Shared<JsonObject> EntryFor(const EntityData& record) {
    const auto entry = MakeShared<JsonObject>();
    entry->Set("id", record.ID());
    return entry;
}

}  // namespace

void SceneTransferBase::Describe(TypeBuilder<SceneTransferBase>& type) {
    type.Base<Component>().Field("targetScene", &SceneTransferBase::targetScene);
}

void SceneTransferBase::OnCreate() {
    const auto write = [this](Player&) {
        const auto section = MakeShared<JsonObject>();
        section->Set("ent", JSONHelper::ToJsonArray(entries));
        return Value(section);
    };
    const auto read = [this](Player&, const Value& section) {
        entries.clear();
        for (const Value& entry : *JSONHelper::GetList(Shared(section.Map()), "ent")) {
            // Entries without a record are dropped here, because CheckTransfer and SwitchScene use
            // the record without testing it.
            if (RecordOfEntry(entry)) entries.push_back(entry);
        }
    };
    ownsKey = PlayerData::SerializationSubscribe(key, {this, write}, {this, read});
    Player::OnLoadFinished.Add<&SceneTransferBase::PlayerOnLoadFinished>(this);
}

void SceneTransferBase::OnDestroy() {
    // The key is released only if this component's own subscription was accepted.
    if (ownsKey) PlayerData::SerializationUnsubscribe(key);
}

bool SceneTransferBase::IsInTargetScene() const { return static_cast<bool>(Scenes::Find(targetScene)); }

void SceneTransferBase::PlayerOnLoadFinished(Player& player) {
    if (player.IsCurrent() && !entries.empty() && IsInTargetScene()) OnArrival();
}

// New entities --------------------------------------------------------------------------------------------------------

void EntitiesTransfer::Describe(TypeBuilder<EntitiesTransfer>& type) {
    type.Name("EntitiesTransfer").Base<SceneTransferBase>();
}

void EntitiesTransfer::OnCreate() {
    instance = this;
    SceneTransferBase::OnCreate();
}

void EntitiesTransfer::Add(const EntityData& record) { entries.push_back(EntryFor(record)); }

// An entry leaves the queue before its entity is created, because the new entity may check the queue again.
void EntitiesTransfer::CheckTransfer() {
    for (size_t i = 0; i < entries.size();) {
        const Ref<EntityData> record = RecordOfEntry(entries[i]);
        // Entries whose prototype isn't ITransferable stay queued, just like those without room.
        const auto* prototype = dynamic_cast<const ITransferable*>(record->SerializedBahaviour().Get());
        if (prototype == nullptr || !prototype->CanAdd()) {
            ++i;
            continue;
        }
        // The index stays put, since the next entry moves into this place. The loop reads the size
        // anew each time, so it also copes with entries that a nested call has taken out.
        entries.erase(entries.begin() + static_cast<ptrdiff_t>(i));
        EntityBase::Create(record, {});
    }
}

// Entities that keep their state --------------------------------------------------------------------------------------

void EntityPremiumSceneSwitcher::Describe(TypeBuilder<EntityPremiumSceneSwitcher>& type) {
    type.Name("EntityPremiumSceneSwitcher").Base<SceneTransferBase>();
}

void EntityPremiumSceneSwitcher::OnCreate() {
    instance = this;
    SceneTransferBase::OnCreate();
}

void EntityPremiumSceneSwitcher::Add(EntityBase& entity) {
    const Shared<JsonObject> entry = EntryFor(entity.EntityData());
    entry->Set("d", entity.Serialize());
    entries.push_back(entry);
}

void EntityPremiumSceneSwitcher::OnArrival() {
    // A second arrival replaces the routine that still waits, so the two don't run side by side.
    loading.Stop();
    loading = Start(LoadingRoute());
}

Routine<> EntityPremiumSceneSwitcher::LoadingRoute() {
    while (PlayerEntities::Loading()) co_await Frame();
    // The scene may have changed during the wait, so it is checked again. If it has, the entries
    // stay queued for the next arrival.
    if (IsInTargetScene()) SwitchScene();
}

void EntityPremiumSceneSwitcher::SwitchScene() {
    // Taking the whole list first leaves the queue empty, so an entry added meanwhile isn't lost
    // and a repeated call finds nothing old. Entries whose record already has an entity here are
    // thus dropped for good.
    for (const Value& entry : std::exchange(entries, {})) {
        const Ref<EntityData> record = RecordOfEntry(entry);
        if (PlayerEntities::Current()->GetEntity(*record)) continue;
        Guard(this, [&] { CreateEntity(*record, JSONHelper::GetForced<JsonObject>(Shared(entry.Map()), "d")); });
    }
}

void EntityPremiumSceneSwitcher::CreateEntity(const EntityData& record, const Shared<JsonObject>& saved) {
    constexpr int SearchRadius = 20;
    PlayerEntities& registry = *PlayerEntities::Current();
    // The saved id belongs to the scene that the entity left and may be taken in this one, so a
    // new one overwrites it before the entity is created.
    saved->Set("eId", registry.GetNextID().GetValue());
    saved->Set("sId", record.ID());
    const Ref<EntityBase> entity = EntityBase::Create(saved, registry);
    entity->ViewObjectCreate();
    const Ref<MapObject> object = entity->GetData<ComponentMapObjectData>()->GetMapObject();
    // The map object has to exist before a place can be searched for it, hence the view is created
    // first. If no free space is found, the entity stays where its saved state put it and isn't
    // applied to the map here.
    if (Vec3 place; object && Map::IsInitialized() && Map::FindFreeSpace(*object, {}, place, SearchRadius)) {
        entity->SetViewObjectWorldPosition(place);
        object->ApplyToMap();
    }
    Delay::Call(EntityAction(*entity, [](EntityBase& arrived) {
        arrived.Deserialize(arrived.Serialize());
        arrived.OnBuild();
    }));
}

void UpgradeSceneSwitch::Describe(TypeBuilder<UpgradeSceneSwitch>& type) {
    type.Name("UpgradeSceneSwitch").Base<UpgradeData>().Field("targetScene", &UpgradeSceneSwitch::targetScene);
}

void UpgradeSceneSwitch::OnActivated() {
    constexpr double Seconds = 2;
    // This field only decides whether the entity has to leave. Where it arrives is set by the
    // switcher's own targetScene, so the two must name the same scene.
    if (!Scenes::Find(targetScene)) Delay::CallIn(EntityAction(*Owner(), ApplySwitch), Seconds);
}

void UpgradeSceneSwitch::ApplySwitch(EntityBase& entity) {
    // The state and the position must be read before Destroy.
    EntityPremiumSceneSwitcher::Instance()->Add(entity);
    Effects::PlayPuff(entity.Position());
    entity.Destroy();
}

UpgradeData::Description UpgradeSceneSwitch::GetDescription() const {
    Description description = UpgradeData::GetDescription();
    description.Text = Language::Get("scene_switch");
    return description;
}

}  // namespace Tolvar::SDK
