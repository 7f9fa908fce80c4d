#pragma once

#include "core/database/Database.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

/// All sounds of the game.
class SoundDatabase final : public DatabaseOf<SoundDatabase, Sound> {
public:
    static void Describe(TypeBuilder<SoundDatabase>& type);

    using CategorySettings = SoundCategory;

    /// Returns the category with this folder name, or null if no folder of this name has settings.
    const SoundCategory* GetCategory(std::string_view name) const;

private:
    friend class Sound;

    float masterVolume = 1;
    bool soundMuted = false;
};

}  // namespace Tolvar::SDK
