/*
 * Navigates a folder tree kept as one depth-first array, in which depths alone tell who is whose
 * parent. Parents are found by scanning back, descendants by scanning forward, and settings by
 * climbing from a folder towards the root. Folder pointers point into that array, so they hold
 * only while its nodes stay in place.
 */
#include "core/database/Database.h"

#include <algorithm>

namespace Tolvar::SDK {

bool Database::Holds(const Folder* folder) const {
    // std::less_equal orders even unrelated pointers, for which the built-in operator guarantees
    // no result. The tree needs at least one node for front() and back().
    const std::less_equal<const Folder*> notAfter;
    return notAfter(&treeElements.front(), folder) && notAfter(folder, &treeElements.back());
}

const Folder* Database::GetFolder(const std::function<bool(const Folder&)>& matches) const {
    const auto found = std::ranges::find_if(treeElements, matches);
    return found != treeElements.end() ? &*found : nullptr;
}

const Folder* Database::GetFolder(const DatabaseEntry& entry) const {
    return GetFolder([&](const Folder& node) { return node.EntryID == entry.ID(); });
}

const Folder* Database::GetFolder(const DatabaseSettings& settings) const {
    // Compares addresses, so a copy of a folder's settings isn't found.
    return GetFolder([&](const Folder& node) { return node.Settings.Get() == &settings; });
}

const Folder* Database::GetParentFolder(const Folder* folder) const {
    if (!Holds(folder) || folder == GetRoot()) return nullptr;
    // The root's depth of -1 stops the scan at the latest. With depths -1, 0, 1, 1, the last node
    // skips its sibling and stops at the 0.
    const Folder* parent = folder;
    while (parent->depth >= folder->depth) --parent;
    return parent;
}

Database::Folders Database::EnumerateParentFolders(const Folder* folder) const {
    Folders parents;
    while ((folder = GetParentFolder(folder)) != nullptr) parents.push_back(folder);
    return parents;
}

Database::Folders Database::EnumerateChildFolders(const Folder* folder, int maxDepth) const {
    Folders children;
    if (!Holds(folder)) return children;
    // The first node that is no deeper than the folder ends its subtree.
    for (const Folder* node = folder + 1; Holds(node) && node->depth > folder->depth; ++node) {
        // Direct children count as 0: below a folder at depth 1, a maxDepth of 0 admits depth 2 (2
        // - 1 - 1 = 0) but not 3.
        if (node->depth - folder->depth - 1 <= maxDepth) children.push_back(node);
    }
    return children;
}

std::optional<std::string> Database::GetFolderPath(const Folder* folder, bool ignoreHidden) const {
    // Only the folder's own flag counts; hidden ancestors still appear in the path.
    if (!Holds(folder) || (folder->IsHidden && !ignoreHidden)) return std::nullopt;
    std::string path = folder->name;
    // Parents come nearest first, so prepending turns "c" into "b/c" and then "a/b/c".
    for (const Folder* parent : EnumerateParentFolders(folder)) {
        if (parent != GetRoot()) path.insert(0, parent->name + '/');
    }
    return path;
}

Shared<DatabaseSettings> Database::GetSettings(std::string_view name) const {
    const auto found =
        std::ranges::find_if(allSettings, [&](const auto& settings) { return settings->Name() == name; });
    return found != allSettings.end() ? *found : Shared<DatabaseSettings>();
}

Shared<DatabaseSettings> Database::GetSettings(const Folder* folder) const {
    for (; Holds(folder); folder = GetParentFolder(folder)) {
        if (folder->Settings) return folder->Settings;
    }
    return {};
}

Database::SettingsList Database::SettingsOf(const Folders& folders) const {
    SettingsList list;
    for (const Folder* folder : folders) {
        if (folder->Settings) list.push_back(folder->Settings);
    }
    // The default comes last, so the list has an entry even if no folder has settings.
    list.push_back(defaultSettings);
    return list;
}

Database::SettingsList Database::EnumerateParentSettings(const DatabaseSettings& settings) const {
    return SettingsOf(EnumerateParentFolders(GetFolder(settings)));
}

Database::SettingsList Database::EnumerateChildSettings(const DatabaseSettings& settings) const {
    return SettingsOf(EnumerateChildFolders(GetFolder(settings)));
}

}  // namespace Tolvar::SDK
