#pragma once

#include <functional>
#include <optional>
#include <unordered_map>

#include "core/config/DataManager.h"
#include "core/database/DatabaseEntry.h"
#include "core/database/Folder.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// Designer-written records, grouped in folders whose settings apply to all records in them. Derive from DatabaseOf;
/// content/docs/databases.md describes the files.
class Database : public Asset {
public:
    static void Describe(TypeBuilder<Database>& type);

    /// Returns the highest record id. A table indexed by id needs one more entry.
    int MaxID() const { return maxId; }
    int Count() const { return static_cast<int>(byName.size()); }
    /// Returns the settings of records that aren't in any folder with settings.
    const DatabaseSettings& DefaultSettings() const { return *defaultSettings; }

    // Categories ------------------------------------------------------------------------------------------------------

    /// Returns the categories that the file declares, in its order, followed by any others that folders use.
    const std::vector<StringHashed>& Categories() const;
    static int32_t GetCategoryHash(std::string_view name) { return NameHash(name); }
    /// Returns the category's name, or "Unknown" if no folder has this category.
    const std::string& GetCategoryName(int32_t hash) const;

    // The folder tree -------------------------------------------------------------------------------------------------

    using Folders = std::vector<const Folder*>;
    const Folder* GetRoot() const { return &treeElements.front(); }
    /// These return the first matching node, or null.
    const Folder* GetFolder(const std::function<bool(const Folder&)>& matches) const;
    const Folder* GetFolder(const DatabaseEntry& entry) const;
    const Folder* GetFolder(const DatabaseSettings& settings) const;
    const Folder* GetParentFolder(const Folder* folder) const;
    /// Returns the ancestors, nearest first, ending with the root.
    Folders EnumerateParentFolders(const Folder* folder) const;
    /// Returns the descendants in tree order. A `maxDepth` of 0 gives only the direct children.
    Folders EnumerateChildFolders(const Folder* folder, int maxDepth = 1000) const;
    Folders EnumerateChildFolders(int maxDepth = 1000) const { return EnumerateChildFolders(GetRoot(), maxDepth); }

    /// These return a path such as "food/raw/flour", or nothing if the node is missing or is itself hidden.
    std::optional<std::string> GetFolderPath(const Folder* folder, bool ignoreHidden = false) const;
    std::optional<std::string> GetEntryPath(const DatabaseEntry& entry, bool ignoreHidden = false) const {
        return GetFolderPath(GetFolder(entry), ignoreHidden);
    }
    std::optional<std::string> GetSettingsPath(const DatabaseSettings& settings, bool ignoreHidden = false) const {
        return GetFolderPath(GetFolder(settings), ignoreHidden);
    }

    // Settings --------------------------------------------------------------------------------------------------------

    using SettingsList = std::vector<Shared<DatabaseSettings>>;
    /// Returns the settings of all folders that have their own, in tree order.
    const SettingsList& GetSettings() const { return allSettings; }
    /// Returns the settings of the folder with this name, or none.
    Shared<DatabaseSettings> GetSettings(std::string_view name) const;
    /// These return the settings of the node or of its nearest ancestor, or none where only the defaults apply.
    Shared<DatabaseSettings> GetSettings(const Folder* folder) const;
    Shared<DatabaseSettings> GetSettings(const DatabaseEntry& entry) const { return GetSettings(GetFolder(entry)); }
    /// These return the settings of the folders above or below the one with `settings`, and the defaults last.
    SettingsList EnumerateParentSettings(const DatabaseSettings& settings) const;
    SettingsList EnumerateChildSettings(const DatabaseSettings& settings) const;

    // The name in tools -----------------------------------------------------------------------------------------------

    static StaticEvent<Database&> OnExplorerInfoChanged;
    /// Returns the path under which tools list the database, such as "Economy/Items", and its two parts.
    const std::string& ExplorerName() const { return explorerName; }
    std::string ExplorerPath() const;
    std::string ExplorerDBName() const { return explorerName.substr(explorerName.rfind('/') + 1); }
    /// A blank `name` stands for the class name.
    void SetExplorerName(std::string_view path, std::string_view name);

    /// The target of the file's "records" field.
    struct Records {
        Database& database;
    };

protected:
    explicit Database(Shared<DatabaseSettings> settings) : defaultSettings(std::move(settings)) {}

    DatabaseEntry* Find(std::string_view name) const;

private:
    friend class RecordsReader;
    friend class DatabaseEntry;

    /// Called for each record in the order of the file, when its fields are filled.
    virtual void Add(DatabaseEntry& entry) = 0;
    virtual DatabaseEntry* FindById(int id) const = 0;
    bool Holds(const Folder* folder) const;
    SettingsList SettingsOf(const Folders& folders) const;

    std::string explorerName = "Database";
    Records records{*this};
    int maxId = 0;
    Shared<DatabaseSettings> defaultSettings;
    SettingsList allSettings;
    std::vector<Folder> treeElements{1};  // begins with the root
    std::vector<StringHashed> declaredCategories;
    mutable std::vector<StringHashed> categories;  // built on first use
    std::unordered_map<std::string_view, DatabaseEntry*> byName;
};

/// The base of each kind of database: `class ItemDatabase final : public DatabaseOf<ItemDatabase, ItemData>`.
template<class TDatabase, class TEntry>
class DatabaseOf : public DataAssetInstance<TDatabase, Database> {
public:
    using Settings = typename TEntry::SettingsClass;

    DatabaseOf() : DataAssetInstance<TDatabase, Database>(MakeShared<Settings>()) {
        Type::Of<Settings>();  // describe it here, because no file names it
    }

    /// Returns none when there is no such record.
    const Ref<TEntry>& Get(int id) const { return static_cast<size_t>(id) < byId.size() ? byId[id] : None; }
    Ref<TEntry> Get(std::string_view name) const { return static_cast<TEntry*>(this->Find(name)); }

    /// Returns the records in file order, as does GetByCategory.
    const std::vector<Ref<TEntry>>& Entries() const { return entries; }
    const Ref<TEntry>& First() const { return entries.empty() ? None : entries.front(); }
    /// Returns the records at any depth below the folder that has these settings.
    std::vector<Ref<TEntry>> Get(const DatabaseSettings& settings) const { return Below(this->GetFolder(settings)); }
    /// Returns the records that are nested in `entry`, at any depth.
    std::vector<Ref<TEntry>> GetChildren(const DatabaseEntry& entry) const { return Below(this->GetFolder(entry)); }

    const std::unordered_map<int32_t, std::vector<Ref<TEntry>>>& EntriesByCategory() const { return byCategory; }
    const std::vector<Ref<TEntry>>& GetByCategory(int32_t hash) const {
        static const std::vector<Ref<TEntry>> empty;
        const auto found = byCategory.find(hash);
        return found != byCategory.end() ? found->second : empty;
    }
    /// Returns the records of the given categories, one category after the other.
    std::vector<Ref<TEntry>> GetByCategory(const std::vector<int32_t>& hashes) const {
        std::vector<Ref<TEntry>> all;
        for (const int32_t hash : hashes) {
            const std::vector<Ref<TEntry>>& some = GetByCategory(hash);
            all.insert(all.end(), some.begin(), some.end());
        }
        return all;
    }

    const Settings& DefaultSettings() const { return static_cast<const Settings&>(Database::DefaultSettings()); }
    const Database::SettingsList& GetSettings() const { return Database::GetSettings(); }
    /// Returns the typed settings for a folder name, a node or a record.
    template<class Key>
    Shared<Settings> GetSettings(const Key& key) const {
        return Shared<Settings>(static_cast<Settings*>(Database::GetSettings(key).Get()));
    }

    const Type* PartType() const override { return &Type::Of<TEntry>(); }

private:
    DatabaseEntry* FindById(int id) const override { return Get(id).Get(); }
    std::vector<Ref<TEntry>> Below(const Folder* folder) const {
        std::vector<Ref<TEntry>> below;
        for (const Folder* node : this->EnumerateChildFolders(folder)) {
            if (const Ref<TEntry>& entry = Get(node->EntryID)) below.push_back(entry);
        }
        return below;
    }
    void Add(DatabaseEntry& entry) override {
        const Ref<TEntry> record = static_cast<TEntry*>(&entry);
        entries.push_back(record);
        byId.resize(static_cast<size_t>(this->MaxID()) + 1);
        byId[entry.ID()] = record;
        byCategory[entry.Category()].push_back(record);
    }

    static constinit inline const Ref<TEntry> None;

    std::vector<Ref<TEntry>> entries, byId;
    std::unordered_map<int32_t, std::vector<Ref<TEntry>>> byCategory;
};

}  // namespace Tolvar::SDK
