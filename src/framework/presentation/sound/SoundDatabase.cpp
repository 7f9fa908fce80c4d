/*
 * Finds a sound category by folder name; the default settings are returned only when their own
 * name is the one asked for.
 */
#include "presentation/sound/SoundDatabase.h"

namespace Tolvar::SDK {

void SoundDatabase::Describe(TypeBuilder<SoundDatabase>& type) {
    type.Name("Tolvar.SDK.SoundDatabase").Base<Database>();
}

const SoundCategory* SoundDatabase::GetCategory(std::string_view name) const {
    if (const Shared<SoundCategory> folder = GetSettings(name)) return folder.Get();
    return DefaultSettings().Name() == name ? &DefaultSettings() : nullptr;
}

}  // namespace Tolvar::SDK
