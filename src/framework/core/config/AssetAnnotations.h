#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/config/PlatformType.h"
#include "core/extensions/ExList.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

// Annotations of data assets, databases, scenes and plugins, for editing and build tools.

/// Marks a class whose asset belongs in the DataManager.
struct DataAssetAttribute {
    enum class Flags {
        Separate = 0,
        Managed = 1,
        Nested = 2,
        Hidden = 4,
        Config = 7,
        DisableAutoNaming = 8,
        Editor = 16
    };
    struct IValidator {
        virtual ~IValidator() = default;
        virtual bool IsIncluded() const = 0;
    };

    std::string assetName;
    Flags AssetType = Flags::Separate;
};

enum class SettingsUsage { RuntimeProject, EditorProject, EditorUser };

/// Marks a Settings class.
struct SettingsAttribute {
    explicit SettingsAttribute(SettingsUsage use, std::optional<std::string> path = {},
                               std::optional<std::string> file = {})
        : usage(use), filename(std::move(file)) {
        if (path) displayPath = (use == SettingsUsage::EditorUser ? "Preferences/" : "Project/") + *path;
    }

    SettingsUsage usage;
    std::optional<std::string> displayPath, filename;
};

/// Marks a field that holds an index into a MiniDatabase.
struct IdMiniDatabaseAttribute {
    const Engine::Type* Type = nullptr;
};

/// Marks a field that holds a record of this class, or its id.
struct DatabaseEntryAttribute {
    const Engine::Type* Type = nullptr;
};

using IdAttribute = DatabaseEntryAttribute;

/// Restricts a record field to one category.
struct DatabaseEntryFilterAttribute {
    std::string Category;
};

/// Marks a field that holds folder settings of this class.
struct DatabaseSettingsAttribute {
    const Engine::Type* Type = nullptr;
};

/// Marks a field that isn't copied from a parent record.
struct ParantedIgnoreAttribute {};

/// Marks a field that names a scene.
struct SceneAttribute {
    bool MustExist = true, IncludeDeliverables = true;
};

/// Marks a field whose value is kept in SceneData.
struct SceneDataAttribute {
    enum class DataFilter { Main = 1, Scene = 2, Both = 3 };

    std::string Key;
    bool CreateData = false;
    DataFilter Filter = DataFilter::Main;
};

/// States the platforms that a plugin runs on.
struct PluginAttribute {
    explicit PluginAttribute(std::vector<PlatformType> platforms = {}) : Platforms(std::move(platforms)) {}
    explicit PluginAttribute(const std::vector<PlatformGroup>& groups) {
        for (const PlatformGroup group : groups) {
            for (const PlatformType platform : AllTypes(group)) ExList::AddOnce(Platforms, platform);
        }
    }

    std::vector<PlatformType> Platforms;
};

/// States the platforms on which a singleton is preloaded.
struct PreloaderSingletonAttribute {
    std::vector<PlatformType> Platforms;
};

}  // namespace Tolvar::SDK
