#pragma once

#include "core/data/StringHashed.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// What holds for all records in a folder of a database. Databases may have heirs of it, with fields of their own.
class DatabaseSettings : public Counted {
public:
    static void Describe(TypeBuilder<DatabaseSettings>& type);

    /// That of the folder, or "Default" outside of all that have settings.
    const std::string& Name() const { return name; }
    /// The hash of the category's name; -1 when there is none.
    int32_t Category() const { return category.IsDefined() ? category.Hash() : -1; }

private:
    friend class RecordsReader;

    std::string name = "Default";
    StringHashed category;
};

}  // namespace Tolvar::SDK
