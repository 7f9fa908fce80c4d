/*
 * Converts the areas of a scene to a list of records for the save and applies such a list again on
 * loading. Saving asks each area for a record and yields nothing if none has one. Loading prepares
 * all areas first and then applies the records, all of it between Area::UnlockingBegin and
 * Area::UnlockingEnd. Data from the older single-scene layout takes the same path, but reaches the
 * main scene alone.
 */
#include "land/areas/AreaSavedata.h"

#include <ranges>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaManager.h"
#include "land/areas/AreaRules.h"

namespace Tolvar::SDK {

namespace {

/// Applies a record to its area, or opens the areas that it was split into. Returns false if it fits none.
bool ApplyZoneRecord(const JsonObject& record) {
    // A missing index reads as -1 and is refused in the same way as a negative one.
    const int index = record.Get("i").To<int>(-1);
    if (index < 0) throw std::invalid_argument("It names no area");
    if (const Ref<Area> area = AreaManager::GetArea(index)) {
        area->Deserialize(record);
        return true;
    }
    // No area has this index, so every area that names it as its owner is opened. If areas 11 and
    // 12 have owner 4, a record for 4 opens both. The record's other values are not used here.
    bool isSplit = false;
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) {
        if (area->OwnerIndex != index) continue;
        area->SetUnlocked(true);
        isSplit = true;
    }
    return isSplit;
}

// Goes from the last record to the first, so if two records name the same area, the one nearer the
// start of the list is applied last.
void ApplyZoneRecords(const JsonArray& records) {
    int ignored = 0;
    for (const Value& entry : records | std::views::reverse) {
        JSONHelper::ReadRecord(entry, [&ignored](const Shared<JsonObject>& record) {
            if (record && !ApplyZoneRecord(*record)) ++ignored;
        });
    }
    if (ignored > 0) Log::Warning("Zones. Ignored {} saved record(s) that name no area", ignored);
}

}  // namespace

void AreaSavedata::Describe(TypeBuilder<AreaSavedata>& type) {
    type.Name("Tolvar.SDK.World.Areas.AreaSavedata").Base<PlayerStored<AreaSavedata>>();
}

Shared<JsonObject> AreaSavedata::SerializeScene() {
    if (!AreaManager::Instance()) return nullptr;
    const auto records = MakeShared<JsonArray>();
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) {
        if (const Shared<JsonObject> record = area->Serialize()) records->emplace_back(record);
    }
    // Null stands for "nothing to save", so an empty list is not written.
    if (records->empty()) return nullptr;
    auto saved = MakeShared<JsonObject>();
    saved->Set("o", records);
    return saved;
}

void AreaSavedata::DeserializeScene(const Shared<JsonObject>& saved) {
    if (!AreaManager::Instance()) return;
    Area::UnlockingBegin();
    try {
        // Every area is prepared before the first record is applied, including areas that no
        // record names.
        for (const Ref<Area>& area : AreaManager::Instance()->Areas()) area->BeforeDeserialize();
        ApplyZoneRecords(*JSONHelper::GetList(saved, "o"));
    } catch (...) {
        // UnlockingBegin must be paired with UnlockingEnd even if a record throws, so the end is
        // called here before the exception goes on.
        Area::UnlockingEnd();
        throw;
    }
    Area::UnlockingEnd();
}

void AreaSavedata::DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                            bool isMainScene, SerializationSystem previous) {
    if (previous != SerializationSystem::LegacySingleScene) return DeserializeScene(sceneData);
    // A scene other than the main one gets null instead of data, but its areas still go through
    // the preparation step.
    DeserializeScene(isMainScene ? data : nullptr);
}

// Returns true if the table reports missing items. A controller that is not an AreaInfoByOrder has
// nothing to check and passes.
bool AreaSavedata::LaunchPadTest() {
    const auto* const table = dynamic_cast<const AreaInfoByOrder*>(AreaManager::Controller().Get());
    if (table != nullptr && table->ReportMissingItems()) return true;
    Log::Info("Zones is Ok.");
    return false;
}

}  // namespace Tolvar::SDK
