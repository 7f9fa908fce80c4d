/*
 * Converts an entity to JSON and back. Serialize writes its id, state, component sections and
 * completion flag. The static Create finds the entity by its saved id or builds it from its
 * record, then Deserialize restores the parts and enters the saved state last.
 */
#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/registry/PlayerEntities.h"

namespace Tolvar::SDK {

Shared<JsonObject> EntityBase::Serialize() {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("eId", id.GetValue());
    // The entity's own record is saved, not a current override. Default entities go without it, so
    // restoring one relies on finding it by id.
    if (!IsDefault()) saved->Set("sId", data->ID());
    if (state != EntityState::NONE) saved->Set("st", static_cast<int>(state));
    const auto kinds = MakeShared<JsonObject>();
    for (const Shared<ComponentData>& item : componentData) {
        if (auto section = item->Serialize()) kinds->Set(item->Owner().NameShort(), section);
    }
    if (kinds->Count() > 0) saved->Set("cm", kinds);
    if (!components.empty()) saved->Set("cc", CustomComponentsController::Serialize(*this));
    saved->Set("IsComp", isComplete);
    // Stored before the event, so listeners can add to the same object through JSONData.
    jsonData = saved;
    OnSerialize.Raise(*this);
    return jsonData;
}

void EntityBase::Deserialize(const Shared<JsonObject>& saved) {
    const Shared<JsonObject> kinds = JSONHelper::GetRecord(saved, "cm");
    for (const auto& [name, section] : kinds ? *kinds : JsonObject()) {
        const auto item = std::ranges::find(
            componentData, name.View(), [](const Shared<ComponentData>& each) { return each->Owner().NameShort(); });
        // Sections without matching component data are skipped, so a save that names a removed
        // component still loads.
        if (item == componentData.end()) continue;
        JSONHelper::ReadRecord(section, [&](const Shared<JsonObject>& fields) {
            if (fields) Shared(*item)->Deserialize(fields);
        });
    }
    // Custom components read and change this flag when they are initialised.
    isComplete = JSONHelper::Get(saved, "IsComp", true);
    if (const auto custom = JSONHelper::GetRecord(saved, "cc")) CustomComponentsController::Deserialize(*this, *custom);
    Guard(controller.Get(), [&] { OnDeserialize.Raise(*this, saved); });
    // The state comes last so that its hooks see restored component data.
    StateChange(JSONHelper::Get<EntityState>(saved, "st"));
}

Ref<EntityBase> EntityBase::Create(const Shared<JsonObject>& saved, PlayerEntities& controller) {
    const EntityID id(JSONHelper::Get<uint16_t>(saved, "eId"));
    Ref<EntityBase> entity = controller.GetEntityByID(id);
    // Starting from the current position keeps the height: an entity at (3, 1, 5) with saved x 7
    // and z 9 moves to (7, 1, 9).
    Vec3 position = entity ? entity->ViewObjectPosition() : Vec3();
    JSONHelper::TryGet(saved, "x", position.x);
    JSONHelper::TryGet(saved, "z", position.z);
    if (entity) {
        entity->SetViewObjectPosition(position);
    } else {
        const Ref<SDK::EntityData> record = EntityDatabase::Instance()->Get(JSONHelper::Get(saved, "sId", -1));
        // Init and the creation event run inside this call, before any saved section is read.
        entity = Create(record, position, {.id = id, .controller = &controller});
        if (!entity) return nullptr;
    }
    entity->jsonData = saved;
    entity->Deserialize(saved);
    return entity;
}

}  // namespace Tolvar::SDK
