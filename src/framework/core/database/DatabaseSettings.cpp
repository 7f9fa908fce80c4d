/*
 * Describes the category alone; the name isn't among the declared fields.
 */
#include "core/database/DatabaseSettings.h"

namespace Tolvar::SDK {

void DatabaseSettings::Describe(TypeBuilder<DatabaseSettings>& type) {
    type.Name("Tolvar.SDK.Database.Settings").Field("category", &DatabaseSettings::category);
}

}  // namespace Tolvar::SDK
