#include "core/database/DatabaseEntry.h"

#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

void DatabaseEntry::Describe(TypeBuilder<DatabaseEntry>& type) {
    type.Name("Tolvar.SDK.DatabaseEntry")
        .Base<Asset>()
        .Field("id", &DatabaseEntry::id)
        .Field("icon", &DatabaseEntry::icon);
}

}  // namespace Tolvar::SDK
