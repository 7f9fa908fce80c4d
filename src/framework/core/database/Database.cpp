#include "core/database/Database.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/types/Copier.h"
#include "engine/types/Fields.h"

namespace Tolvar::SDK {

namespace {

constexpr std::string_view OwnSettings = "settings";
constexpr int HighestId = 0xFFFF;  // tables have a place for each id

bool IsFolder(std::string_view name) { return name.ends_with('/'); }

}  // namespace

/// Creates all records of a database first, so that they can refer to each other, and then fills them.
class RecordsReader {
public:
    RecordsReader(Database& target, FieldContext& fieldContext) : database(target), context(fieldContext) {}

    void Read(const Value& records) {
        Make(records);
        if (records.Map() != nullptr) Fill(*records.Map(), database.defaultSettings, "");
    }

private:
    void Make(const Value& folder) {
        if (folder.Map() == nullptr) return context.Expect("records by their names, in braces");
        for (const auto& [name, stored] : *folder.Map()) {
            const FieldContext::Step step(context, name);
            if (IsFolder(name)) {
                Make(stored);
            } else if (name.View() != OwnSettings) {
                MakeEntry(name, stored);
            }
        }
    }

    void MakeEntry(std::string_view name, const Value& stored) {
        if (stored.Map() == nullptr) return context.Expect("fields in braces");
        const Value& typeName = stored.Map()->Get("type");
        const Type& usual = *database.PartType();
        const Type* const type = typeName.IsNone() ? &usual : Type::Find(typeName.Text());
        if (type == nullptr || !type->Is(usual) || type->IsAbstract()) {
            const FieldContext::Step step(context, "type");
            return context.Expect(fmt::format("a kind of {}", usual.ShortName()));
        }
        if (database.byName.contains(name)) return context.Expect("a name that no other record has");
        auto& entry = static_cast<DatabaseEntry&>(database.AddPart(name, *type));
        database.byName.emplace(entry.Name(), &entry);
        made.emplace(stored.Map(), &entry);
        const int64_t id = stored.Map()->Get("id").Whole().value_or(0);
        if (id <= HighestId) database.maxId = static_cast<int>(std::max<int64_t>(database.maxId, id));
    }

    void Fill(const ValueMap& folder, Shared<DatabaseSettings> settings, std::string_view folderName) {
        if (const Value* own = folder.Find(OwnSettings)) settings = ReadSettings(*own, settings, folderName);
        for (const auto& [name, stored] : folder) {
            const FieldContext::Step step(context, name);
            if (stored.Map() == nullptr) continue;
            if (IsFolder(name)) {
                Fill(*stored.Map(), settings, name);
            } else if (const auto entry = made.find(stored.Map()); entry != made.end()) {
                FillEntry(*entry->second, *stored.Map(), settings);
            }
        }
    }

    // Omitted settings are inherited from the enclosing folder.
    Shared<DatabaseSettings> ReadSettings(const Value& stored, const Shared<DatabaseSettings>& outer,
                                          std::string_view folderName) {
        const FieldContext::Step step(context, OwnSettings);
        if (stored.Map() == nullptr) {
            context.Expect("fields in braces");
            return outer;
        }
        const Shared<DatabaseSettings> settings = folderName.empty() ? outer : CopyOf(outer);
        if (!folderName.empty()) settings->name = folderName.substr(0, folderName.size() - 1);
        ReadFields(*settings, *stored.Map(), context);
        if (settings->category.IsDefined()) database.categories.push_back(settings->category);
        return settings;
    }

    void FillEntry(DatabaseEntry& entry, const ValueMap& stored, const Shared<DatabaseSettings>& settings) {
        entry.settings = settings;
        ReadFields(entry, stored, context);
        if (entry.id < 0 || entry.id > HighestId || !ids.insert(entry.id).second) {
            const FieldContext::Step step(context, "id");
            entry.id = ++database.maxId;
            ids.insert(entry.id);
            context.Expect(fmt::format("a number that no other record has; {} is free", entry.id));
        }
        database.Add(entry);
    }

    Database& database;
    FieldContext& context;
    std::unordered_map<const ValueMap*, DatabaseEntry*> made;
    std::set<int> ids;
};

namespace {

/// Read only, as all that is inside an asset.
class RecordsKind final : public FieldKind {
public:
    void Read(void* field, const Value& value, FieldContext& context) const override {
        if (!value.IsNone()) RecordsReader(static_cast<Database::Records*>(field)->database, context).Read(value);
    }
    Value Write(const void*, FieldContext&) const override { return {}; }
    void Copy(void*, const void*, Copier&) const override {}
};

}  // namespace

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::Database::Records> {
    static constexpr Tolvar::SDK::RecordsKind Kind{};
};

namespace Tolvar::SDK {

void Database::Describe(TypeBuilder<Database>& type) {
    type.Name("Tolvar.SDK.Database").Base<Asset>().Field("records", &Database::records);
}

const std::string& Database::GetCategoryName(int32_t hash) const {
    static const std::string unknown = "Unknown";
    const auto found = std::ranges::find(categories, hash, &StringHashed::Hash);
    return found != categories.end() ? found->Value() : unknown;
}

DatabaseEntry* Database::Find(std::string_view name) const {
    const auto found = byName.find(name);
    return found != byName.end() ? found->second : nullptr;
}

}  // namespace Tolvar::SDK
