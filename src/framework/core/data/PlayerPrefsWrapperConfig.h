#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "core/config/Bundle.h"
#include "core/data/PlayerPrefsWrapper.h"
#include "core/enums/CustomIndex.h"

namespace Tolvar::SDK {

using MakePlayerPrefs = std::unique_ptr<PlayerPrefsWrapper> (*)(PreferenceStore& store);

/// The name of a backend of PlayerPrefs.
class PlayerPrefsTag final : public CustomIndex<PlayerPrefsTag, MakePlayerPrefs> {
public:
    static std::unique_ptr<PlayerPrefsWrapper> Default(PreferenceStore& store);
    /// Returns the backends by name. A platform's library may append its own.
    static std::vector<std::pair<std::string_view, MakePlayerPrefs>>& Members();
};

/// Selects the backend of PlayerPrefs for one build.
class PlayerPrefsWrapperConfig final : public BundleData {
public:
    static void Describe(TypeBuilder<PlayerPrefsWrapperConfig>& type);

    PlayerPrefsTag playerPrefsWrapper;
};

}  // namespace Tolvar::SDK
