/*
 * Describes a record's stored fields and resolves its links through the owning database. The
 * parent is kept as an id and looked up on each call, so a missing owner gives none.
 */
#include "core/database/DatabaseEntry.h"

#include <fmt/format.h>

#include "core/database/Database.h"
#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

void DatabaseEntry::Describe(TypeBuilder<DatabaseEntry>& type) {
    type.Name("Tolvar.SDK.DatabaseEntry")
        .Base<Asset>()
        .Field("id", &DatabaseEntry::id)
        .Field("ParentID", &DatabaseEntry::ParentID)
        .Field("icon", &DatabaseEntry::icon);
}

void DatabaseEntry::SetSettings(Shared<DatabaseSettings> newSettings) {
    // An owner is needed when no settings are given, as both fallbacks go through it.
    if (!newSettings) newSettings = owner->GetSettings(*this);
    settings = newSettings ? newSettings : owner->defaultSettings;
}

Ref<DatabaseEntry> DatabaseEntry::Parent() const { return owner ? owner->FindById(ParentID) : nullptr; }

std::string DatabaseEntry::ToString() const {
    return fmt::format("{} [ #{} ] Settings: {}", Name(), id, settings ? settings->Name() : "Default");
}

}  // namespace Tolvar::SDK
