#pragma once

#include <string>
#include <vector>

#include "core/config/DataManager.h"

namespace Tolvar::SDK {

/// The project's named compile switches, for build tools.
class DefinitionManager final : public DataAssetInstance<DefinitionManager> {
public:
    static void Describe(TypeBuilder<DefinitionManager>& type) {
        type.Name("Tolvar.SDK.DefinitionManager")
            .Base<Asset>()
            .Field("Definitions", &DefinitionManager::Definitions)
            .Field("knownAssetDefinitions", &DefinitionManager::knownAssetDefinitions);
    }

    /// Enables support for the older stored form of data.
    static constexpr const char* DefineTolvarLegacy = "TOLVAR_LEGACY";

    std::vector<std::string> Definitions{DefineTolvarLegacy}, knownAssetDefinitions;
};

/// A set of compile switches that can be turned off as a whole.
class DefinitionInfo final : public Asset {
public:
    static void Describe(TypeBuilder<DefinitionInfo>& type) {
        type.Name("Tolvar.SDK.DefinitionInfo")
            .Base<Asset>()
            .Field("IsActive", &DefinitionInfo::IsActive)
            .Field("Definitions", &DefinitionInfo::Definitions);
    }

    static constexpr const char* FileExtension = "def";

    bool IsActive = true;
    std::vector<std::string> Definitions;
};

/// Marks a field that toggles a compile switch.
struct DefinitionSwitcherAttribute {
    bool AutoApply = true;
};

}  // namespace Tolvar::SDK
