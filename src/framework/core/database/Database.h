#pragma once

#include <unordered_map>

#include "core/config/DataManager.h"
#include "core/database/DatabaseEntry.h"

namespace Tolvar::SDK {

/// Designer-written records, grouped in folders whose settings apply to all records in them. Derive from DatabaseOf;
/// content/docs/databases.md describes the files.
class Database : public Asset {
public:
    static void Describe(TypeBuilder<Database>& type);

    /// Returns the highest record id. A table indexed by id needs one more entry.
    int MaxID() const { return maxId; }
    /// Returns the settings of records that aren't in any folder with settings.
    const DatabaseSettings& DefaultSettings() const { return *defaultSettings; }

    static int32_t GetCategoryHash(std::string_view name) { return NameHash(name); }
    /// Returns the category's name, or "Unknown" if no folder has this category.
    const std::string& GetCategoryName(int32_t hash) const;

    /// The target of the file's "records" field.
    struct Records {
        Database& database;
    };

protected:
    explicit Database(Shared<DatabaseSettings> settings) : defaultSettings(std::move(settings)) {}

    DatabaseEntry* Find(std::string_view name) const;

private:
    friend class RecordsReader;

    /// Called for each record in the order of the file, when its fields are filled.
    virtual void Add(DatabaseEntry& entry) = 0;

    Records records{*this};
    int maxId = 0;
    Shared<DatabaseSettings> defaultSettings;
    std::vector<StringHashed> categories;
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
    const Type* PartType() const override { return &Type::Of<TEntry>(); }

private:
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
