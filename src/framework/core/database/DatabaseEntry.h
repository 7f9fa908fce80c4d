#pragma once

#include "core/database/DatabaseSettings.h"
#include "engine/assets/Asset.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

class Database;

/// One record of a database: an item, a building, a task. Derive from DatabaseEntryOf.
class DatabaseEntry : public Asset {
public:
    static void Describe(TypeBuilder<DatabaseEntry>& type);

    /// Returns the id that identifies the record in saves, which must never change.
    int ID() const { return id; }
    const Ref<Sprite>& Icon() const { return icon; }
    /// Returns the settings of the nearest enclosing folder that has any.
    const DatabaseSettings& Settings() const { return *settings; }
    int32_t Category() const { return settings->Category(); }
    /// Overrides the settings until the database is unloaded. None restores those of the folder.
    void SetSettings(Shared<DatabaseSettings> newSettings);

    const Ref<Database>& Owner() const { return owner; }
    /// The id of the record that this one is a variant of, or -1.
    int ParentID = -1;
    Ref<DatabaseEntry> Parent() const;
    void SetParent(const Ref<DatabaseEntry>& parent) { ParentID = parent ? parent->id : -1; }

    /// Returns the name, id and settings for logs: "bread [ #4 ] Settings: food".
    virtual std::string ToString() const;
    /// Called for each record in file order, once the database and everything that it refers to are loaded.
    virtual void Init() {}
    /// Calls Init. Overrides must call the base.
    void OnLoaded() override { Init(); }

private:
    friend class RecordsReader;

    Ref<Database> owner;
    int id = -1;
    Ref<Sprite> icon;
    Shared<DatabaseSettings> settings;
};

/// A record with typed access to its settings and, if their classes are given, to its parent and its database.
template<class TSettings = DatabaseSettings, class TEntry = DatabaseEntry, class TDatabase = Database>
class DatabaseEntryOf : public DatabaseEntry {
public:
    using SettingsClass = TSettings;

    const TSettings& Settings() const { return static_cast<const TSettings&>(DatabaseEntry::Settings()); }
    Ref<TEntry> Parent() const { return Cast<TEntry>(DatabaseEntry::Parent()); }
    Ref<TDatabase> Owner() const { return Cast<TDatabase>(DatabaseEntry::Owner()); }
};

}  // namespace Tolvar::SDK
