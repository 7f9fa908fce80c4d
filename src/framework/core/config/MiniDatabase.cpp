/*
 * Registers the name and index that make up a mini database record.
 */
#include "core/config/MiniDatabase.h"

namespace Tolvar::SDK {

void MiniDatabaseSettings::Describe(TypeBuilder<MiniDatabaseSettings>& type) {
    type.Field("Name", &MiniDatabaseSettings::Name).Field("Index", &MiniDatabaseSettings::Index);
}

}  // namespace Tolvar::SDK
