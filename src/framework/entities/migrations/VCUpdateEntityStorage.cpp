/*
 * Moves entity records between sections of the profile that is being loaded, before the registry
 * reads them. The sections already parsed by the caller are put into an EditableProfile, which
 * parses others on demand. Each configured move then takes matching records out of one section's
 * list and appends them to another's. Finally the changed sections are written back to the
 * profile, and the caller's two sections are replaced with the edited ones.
 */
#include "entities/migrations/VCUpdateEntityStorage.h"

#include <algorithm>

#include "core/config/SceneData.h"
#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"

namespace Tolvar::SDK {

void VCUpdateEntityStorage::Describe(TypeBuilder<VCUpdateEntityStorage>& type) {
    type.Base<VCSerializationConverter>().Field("movedEntities", &VCUpdateEntityStorage::movedEntities);
}

void VCUpdateEntityStorage::MoveData::Describe(TypeBuilder<MoveData>& type) {
    type.Field("Path", &MoveData::Path)
        .Field("SceneKey", &MoveData::SceneKey)
        .Field("Invert", &MoveData::Invert)
        .Field("Entities", &MoveData::Entities);
}

bool VCUpdateEntityStorage::MoveData::IsMoved(EntityID id) const {
    // A record counts as listed only if it is a placed one whose global flag fits the side it
    // leaves: set for Global2Scene, clear for Scene2Global. With `Invert`, records that fail this
    // test count as unlisted and are moved.
    const bool isListed = id.GetDefault() && id.GetGlobal() == (Path == MovePath::Global2Scene) &&
                          std::ranges::any_of(Entities, [id](uint16_t each) { return EntityID(each).IsSameID(id); });
    return isListed != Invert;
}

void VCUpdateEntityStorage::CallVersionChanged(PlayerStoredBase& component, Shared<JsonObject>& global,
                                               Shared<JsonObject>& scene, SerializationSystem) {
    ProfileDictionary* const loading = Player::GetCurrentlyLoadingProfile();
    if (dynamic_cast<PlayerEntities*>(&component) == nullptr || loading == nullptr) return;
    EditableProfile profile(*loading);
    const std::string globalKey = EditableProfile::GetKey(component, "");
    const std::string sceneKey = EditableProfile::GetKey(component, SceneData::GetKey());
    // Shares the caller's objects instead of parsing the text again, and marks them as unchanged.
    if (global) profile.Add(globalKey, global, false);
    if (scene) profile.Add(sceneKey, scene, false);
    for (const MoveData& move : movedEntities) {
        // Caught per move, so that a damaged section does not stop the remaining moves.
        try {
            Process(move, profile, component);
        } catch (const std::exception& error) {
            Log::Error("[VCUpdateEntityStorage] {}", error.what());
        }
    }
    profile.Save();
    // A move may have created a section that the registry is about to read.
    global = profile.Get(globalKey, false);
    scene = profile.Get(sceneKey, false);
}

void VCUpdateEntityStorage::Process(const MoveData& move, EditableProfile& profile, const PlayerStoredBase& component) {
    const bool toGlobal = move.Path == MovePath::Scene2Global;
    const std::string sourceKey = EditableProfile::GetKey(component, toGlobal ? move.SceneKey : "");
    const std::string targetKey = EditableProfile::GetKey(component, toGlobal ? "" : move.SceneKey);
    const auto source = JSONHelper::Get<Shared<JsonArray>>(profile.Get(sourceKey, false), "list");
    // Checked before the target is fetched, so that a move without a source list creates no
    // section.
    if (!source || sourceKey == targetKey) return;
    const Shared<JsonObject> section = profile.Get(targetKey, true);
    const auto target = JSONHelper::GetList(section, "list");
    section->Set("list", target);

    // Runs backwards because erasing shifts the later records. Moved records are therefore
    // appended in reverse: those at 1 and 3 arrive as 3, then 1.
    for (size_t i = source->size(); i-- > 0;) {
        const Shared record((*source)[i].Map());
        const EntityID id(JSONHelper::Get<uint16_t>(record, "eId"));
        if (!record || !move.IsMoved(id)) continue;
        Log::Info("Moving with id {}", id.GetValue());
        // The flag must match the new section, and may change only after IsMoved has compared it
        // with the old one.
        record->Set("eId", id.SetGlobal(toGlobal).GetValue());
        source->erase(source->begin() + static_cast<std::ptrdiff_t>(i));
        target->push_back(record);
        profile.MarkDirty(sourceKey);
        profile.MarkDirty(targetKey);
    }
}

// The editable profile ------------------------------------------------------------------------------------------------

std::string VCUpdateEntityStorage::EditableProfile::GetKey(const PlayerStoredBase& component,
                                                           const std::string& sceneKey) {
    // For a short name "X", the scene "Main" gives "X_Main" and an empty scene key gives "X".
    return std::string(component.GetNameShort()) + (sceneKey.empty() ? "" : "_" + sceneKey);
}

void VCUpdateEntityStorage::EditableProfile::Add(const std::string& key, Shared<JsonObject> json, bool isDirty) {
    loaded[key] = {std::move(json), isDirty};
}

Shared<JsonObject> VCUpdateEntityStorage::EditableProfile::Get(const std::string& key, bool createIfMissing) {
    // Parsed sections come first, as they may hold edits that the text lacks.
    if (const auto found = loaded.find(key); found != loaded.end()) return found->second.Json;
    if (const auto text = source.find(key); text != source.end()) {
        const Shared section(Json::ReadLeniently(text->second).Map());
        if (!section) throw std::invalid_argument("The section " + key + " is damaged");
        Add(key, section, false);
        return section;
    }
    if (!createIfMissing) return nullptr;
    // Marked as changed, so a new section is saved even if no record reaches it.
    Add(key, MakeShared<JsonObject>(JsonObject{{"list", MakeShared<JsonArray>()}}), true);
    return loaded[key].Json;
}

void VCUpdateEntityStorage::EditableProfile::MarkDirty(const std::string& key) {
    if (const auto found = loaded.find(key); found != loaded.end()) found->second.IsDirty = true;
}

void VCUpdateEntityStorage::EditableProfile::Save() {
    for (auto& [key, section] : loaded) {
        // Unchanged sections keep their original text. Clearing the flag means that another save
        // writes only what has changed since.
        if (!std::exchange(section.IsDirty, false)) continue;
        source[key] = Json::Write(section.Json);
        Log::Info("Updated data at key {}", key);
    }
}

}  // namespace Tolvar::SDK
