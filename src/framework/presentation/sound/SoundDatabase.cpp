#include "presentation/sound/SoundDatabase.h"

namespace Tolvar::SDK {

void SoundDatabase::Describe(TypeBuilder<SoundDatabase>& type) {
    type.Name("Tolvar.SDK.SoundDatabase").Base<Database>();
}

const SoundCategory* SoundDatabase::GetCategory(std::string_view name) const {
    for (const Ref<Sound>& sound : Entries()) {
        if (sound->Settings().Name() == name) return &sound->Settings();
    }
    return DefaultSettings().Name() == name ? &DefaultSettings() : nullptr;
}

}  // namespace Tolvar::SDK
