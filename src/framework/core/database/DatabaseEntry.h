#pragma once

#include "core/database/DatabaseSettings.h"
#include "engine/assets/Asset.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK {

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

private:
    friend class RecordsReader;

    int id = -1;
    Ref<Sprite> icon;
    Shared<DatabaseSettings> settings;
};

/// A record in folders with settings of this class.
template<class TSettings = DatabaseSettings>
class DatabaseEntryOf : public DatabaseEntry {
public:
    using SettingsClass = TSettings;

    const TSettings& Settings() const { return static_cast<const TSettings&>(DatabaseEntry::Settings()); }
};

}  // namespace Tolvar::SDK
