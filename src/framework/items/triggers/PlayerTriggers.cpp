/*
 * Keeps the player's trigger counts and fires triggers with them. Fire passes the count so far to
 * the record, whose OnCallTrigger event then leads to Count, so a first firing sees 0 and leaves
 * 1. Counting works only while the subscription made by OnActivated stands.
 */
#include "items/triggers/PlayerTriggers.h"

#include "engine/text/NumberText.h"
#include "items/triggers/TriggerData.h"

namespace Tolvar::SDK {

StaticEvent<const TriggerData&> PlayerTriggers::OnFire;

void PlayerTriggers::Describe(TypeBuilder<PlayerTriggers>& type) {
    type.Name("Tolvar.SDK.Triggers.PlayerTriggers").Base<PlayerStored<PlayerTriggers>>();
}

uint64_t PlayerTriggers::GetActivationsCount(const TriggerData& data) const {
    const auto found = index.find(data.ID());
    // A silent trigger reports 0 even if a loaded save holds a count for its id.
    return data.IsSilent() || found == index.end() ? 0 : found->second;
}

void PlayerTriggers::Fire(const TriggerData& data, int power, SceneObject* target) {
    data.Fire(GetActivationsCount(data), power, target);
    OnFire.Raise(data);
}

void PlayerTriggers::Count(const TriggerData& data) {
    if (!data.IsSilent()) ++index[data.ID()];
}

void PlayerTriggers::OnActivated() {
    // Removes an earlier subscription first, so that a repeated activation can't count one call
    // twice.
    OnDeactivated();
    TriggerData::OnCallTrigger.Add<&PlayerTriggers::Count>(this);
}

void PlayerTriggers::OnDeactivated() { TriggerData::OnCallTrigger.Remove<&PlayerTriggers::Count>(this); }

Shared<JsonObject> PlayerTriggers::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    for (const auto& [id, count] : index) saved->Set(std::to_string(id), count);
    return saved;
}

void PlayerTriggers::Deserialize(const Shared<JsonObject>& saved) {
    const Ref<TriggerDatabase> database = TriggerDatabase::Instance();
    if (!saved || !database) return;
    for (const auto& [name, count] : *saved) {
        // Names that aren't integers and ids that the database doesn't have are skipped, so
        // Serialize won't write them again.
        const std::optional<int> id = ParseInteger<int>(name.View());
        if (id && database->Get(*id)) index[*id] = count.To<uint64_t>();
    }
}

}  // namespace Tolvar::SDK
