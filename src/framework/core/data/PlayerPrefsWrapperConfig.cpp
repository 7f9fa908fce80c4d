/*
 * Maps backend names to the functions that create them, and describes the bundle data whose one
 * field holds such a name.
 */
#include "core/data/PlayerPrefsWrapperConfig.h"

namespace Tolvar::SDK {

std::unique_ptr<PlayerPrefsWrapper> PlayerPrefsTag::Default(PreferenceStore& store) {
    return std::make_unique<DefaultPlayerPrefs>(store);
}

std::vector<std::pair<std::string_view, MakePlayerPrefs>>& PlayerPrefsTag::Members() {
    // The list is created by the first call, even one that runs while other statics are
    // initialised.
    static std::vector<std::pair<std::string_view, MakePlayerPrefs>> members{{"Default", &Default}};
    return members;
}

void PlayerPrefsWrapperConfig::Describe(TypeBuilder<PlayerPrefsWrapperConfig>& type) {
    type.Name("Tolvar.SDK.PlayerPrefsWrapperConfig")
        .Base<BundleData>()
        .Field("playerPrefsWrapper", &PlayerPrefsWrapperConfig::playerPrefsWrapper);
}

}  // namespace Tolvar::SDK
