#pragma once

#include "core/data/StringHashed.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// The settings shared by all records in a database folder. A database may subclass it to add fields.
class DatabaseSettings : public Counted {
public:
    static void Describe(TypeBuilder<DatabaseSettings>& type);

    /// Returns the folder's name, or "Default" for records outside any folder with settings.
    const std::string& Name() const { return name; }
    /// The hash of the category's name; -1 when there is none.
    int32_t Category() const { return category.IsDefined() ? category.Hash() : -1; }

private:
    friend class RecordsReader;
    friend class Database;

    std::string name = "Default";
    StringHashed category;
};

}  // namespace Tolvar::SDK
