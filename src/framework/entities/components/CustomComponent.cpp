/*
 * Tracks which entity a component belongs to and whether it is initialised, and saves its
 * described fields. Init and DeInit must alternate; a repeated call to either logs an error and
 * changes nothing.
 */
#include "entities/components/CustomComponent.h"

#include "core/runtime/Delay.h"
#include "engine/assets/AssetNames.h"
#include "engine/log/Log.h"
#include "engine/types/Fields.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

void CustomComponent::Describe(TypeBuilder<CustomComponent>& type) { type.Name("Tolvar.SDK.CustomComponent"); }

void CustomComponent::Init(EntityBase& entity) {
    if (isInitialized) return Log::Error("Multiple Component initializations: {}", Type::Of(*this).Name());
    owner = &entity;
    isInitialized = true;
}

void CustomComponent::DeInit() {
    if (!isInitialized) return Log::Error("Multiple Component deinitializations: {}", Type::Of(*this).Name());
    // The owner stays set, so an OnRemove that follows can still reach the entity.
    isInitialized = false;
}

void CustomComponent::OnRemove() { Delay::RemoveQueue(this); }

Shared<JsonObject> CustomComponent::Serialize() const {
    FieldContext context;
    return WriteFields(*this, context);
}

void CustomComponent::Deserialize(const Shared<JsonObject>& saved) {
    AssetNames context;
    // Null data leaves the fields at their current values.
    if (saved) ReadFields(*this, *saved, context);
}

}  // namespace Tolvar::SDK
