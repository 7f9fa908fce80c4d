/*
 * Turns the "records" value of a database file into entries, settings and a folder tree, and
 * answers queries about categories and names. RecordsKind starts a RecordsReader when the field is
 * read. Its first pass, Make, creates the entries and finds the highest id; its second, Fill,
 * builds the tree, passes settings down and reads the fields. Mistakes in the data are reported
 * through the FieldContext, and reading goes on with a fallback or without the faulty record.
 */
#include "core/database/Database.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "core/extensions/ExList.h"
#include "engine/text/Utf8.h"
#include "engine/types/Copier.h"
#include "engine/types/Fields.h"

namespace Tolvar::SDK {

namespace {

constexpr std::string_view OwnSettings = "settings", NestedRecords = "records";
constexpr int HighestId = 0xFFFF;  // tables have a place for each id

bool IsFolder(std::string_view name) { return name.ends_with('/'); }
// Only a Bool counts as the flag, so a record with fields may itself be named "hidden".
bool IsHiddenFlag(std::string_view name, const Value& value) {
    return name == "hidden" && value.GetKind() == Value::Kind::Bool;
}

}  // namespace

/// Creates all records of a database first, so that they can refer to each other, and then fills them.
class RecordsReader {
public:
    RecordsReader(Database& target, FieldContext& fieldContext) : database(target), context(fieldContext) {}

    void Read(const Value& records) {
        Make(records);
        if (records.Map() != nullptr) Fill(*records.Map(), database.defaultSettings, 0);
    }

private:
    // Descends into folders and nested records alike, so a record's name must be unique in the
    // whole database and not just in its folder.
    void Make(const Value& folder) {
        if (folder.Map() == nullptr) return context.Expect("records by their names, in braces");
        for (const auto& [name, stored] : *folder.Map()) {
            const FieldContext::Step step(context, name);
            if (IsFolder(name)) {
                Make(stored);
            } else if (name.View() != OwnSettings && !IsHiddenFlag(name, stored)) {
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
        // A rejected record doesn't get into `made`, so Fill later skips it together with the
        // records nested in it.
        if (database.byName.contains(name)) return context.Expect("a name that no other record has");
        auto& entry = static_cast<DatabaseEntry&>(database.AddPart(name, *type));
        // The keys of byName are views, so the key is taken from the entry's name and not from the
        // data being read.
        database.byName.emplace(entry.Name(), &entry);
        // Fill recognises a record by the address of its map, so both passes must walk the same
        // data and not a copy.
        made.emplace(stored.Map(), &entry);
        // Ids outside the range don't raise the maximum. It has to be known before the second
        // pass, which takes replacement ids from above it.
        const int64_t id = stored.Map()->Get("id").Whole().value_or(0);
        if (id <= HighestId) database.maxId = static_cast<int>(std::max<int64_t>(database.maxId, id));
        if (const Value* nested = stored.Map()->Find(NestedRecords)) Make(*nested);
    }

    // Fills the contents of the tree node at index `node`.
    void Fill(const ValueMap& folder, Shared<DatabaseSettings> settings, size_t node) {
        // Read ahead of the loop, so that the settings apply to everything in the folder, wherever
        // they stand in it.
        if (const Value* own = folder.Find(OwnSettings)) settings = ReadSettings(*own, settings, node);
        for (const auto& [name, stored] : folder) {
            const FieldContext::Step step(context, name);
            if (IsHiddenFlag(name, stored)) database.treeElements[node].IsHidden = stored.To<bool>();
            if (stored.Map() == nullptr) continue;
            if (IsFolder(name)) {
                // A folder drops its slash, "food/" becoming "food", and has the entry id -1,
                // which no record can have.
                Fill(*stored.Map(), settings, AddNode(name.View().substr(0, name.View().size() - 1), node, -1));
            } else if (const auto entry = made.find(stored.Map()); entry != made.end()) {
                // This comes before AddNode because it may replace the id that the node stores.
                FillEntry(*entry->second, *stored.Map(), settings);
                const size_t entryNode = AddNode(name, node, entry->second->id);
                if (const ValueMap* nested = stored.Map()->Get(NestedRecords).Map()) Fill(*nested, settings, entryNode);
            }
        }
    }

    // Returns an index because a later push_back may move the nodes. Each node is added before its
    // contents, so the tree is in depth-first order and a node's descendants directly follow it.
    size_t AddNode(std::string_view name, size_t parent, int entryId) {
        std::vector<Folder>& tree = database.treeElements;
        tree.push_back({std::string(name), tree[parent].depth + 1, entryId, {}, false});
        return tree.size() - 1;
    }

    // The settings at the root are the database's defaults.
    Shared<DatabaseSettings> ReadSettings(const Value& stored, const Shared<DatabaseSettings>& outer, size_t node) {
        const FieldContext::Step step(context, OwnSettings);
        if (stored.Map() == nullptr) {
            context.Expect("fields in braces");
            return outer;
        }
        const Shared<DatabaseSettings> settings = Inherit(outer, stored.Map()->Get("type"));
        if (node == 0) {
            database.defaultSettings = settings;
        } else {
            Folder& folder = database.treeElements[node];
            // A repeated name is only reported; the folder still gets its settings.
            if (database.GetSettings(folder.name))
                context.Expect("a folder name that no other folder with settings has");
            settings->name = folder.name;
            folder.Settings = settings;
            database.allSettings.push_back(settings);
        }
        // Read last, so that the file's values replace the inherited ones.
        ReadFields(*settings, *stored.Map(), context);
        return settings;
    }

    // Creates settings of the named class, by default that of `outer`, with the values that they share with `outer`.
    Shared<DatabaseSettings> Inherit(const Shared<DatabaseSettings>& outer, const Value& typeName) {
        // A copy is needed because the caller goes on to change the result, and `outer` still
        // applies elsewhere.
        if (typeName.IsNone()) return CopyOf(outer);
        const Type* const type = Type::Find(typeName.Text());
        if (type == nullptr || !type->Is(settingsType) || type->IsAbstract()) {
            const FieldContext::Step step(context, "type");
            context.Expect(fmt::format("a kind of {}", settingsType.ShortName()));
            return CopyOf(outer);
        }
        const Shared<DatabaseSettings> settings(static_cast<DatabaseSettings*>(type->MakeCounted().Get()));
        // Climbs from the class of `outer` to the nearest one that the new class shares, and
        // copies only its fields. If both derive separately from S, those of S are copied. The
        // climb ends at `settingsType` at the latest, since all settings here derive from it.
        const Type* common = &Type::Of(*outer);
        while (!type->Is(*common)) common = common->Base();
        Copier copier;
        Field::CopyAll(common->Fields(), static_cast<Tracked*>(settings.Get()), static_cast<Tracked*>(outer.Get()),
                       copier);
        copier.Finish();
        return settings;
    }

    void FillEntry(DatabaseEntry& entry, const ValueMap& stored, const Shared<DatabaseSettings>& settings) {
        entry.owner = &database;
        entry.settings = settings;
        if (stored.Find(NestedRecords) == nullptr) {
            ReadFields(entry, stored, context);
        } else {
            // Nested records aren't fields of the entry. They are removed from a copy because Fill
            // still needs the original map and the addresses in it.
            ValueMap fields = stored;
            fields.Remove(NestedRecords);
            ReadFields(entry, fields, context);
        }
        // The first record to use an id keeps it. With ids 3, 7 and 7, the second 7 becomes 8.
        if (entry.id < 0 || entry.id > HighestId || !ids.insert(entry.id).second) {
            const FieldContext::Step step(context, "id");
            entry.id = ++database.maxId;
            ids.insert(entry.id);
            context.Expect(fmt::format("a number that no other record has; {} is free", entry.id));
        }
        // The id must be final by now, because DatabaseOf uses it as an index into a table of
        // MaxID() + 1 places.
        database.Add(entry);
    }

    Database& database;
    FieldContext& context;
    // Set once, before settings at the root can replace the defaults, so that later classes are
    // checked against the original one. It is initialised through `database`, which must stay
    // declared above it.
    const Type& settingsType = Type::Of(*database.defaultSettings);
    std::unordered_map<const ValueMap*, DatabaseEntry*> made;
    std::set<int> ids;
};

namespace {

/// These fields are only read, because assets are never written back to their files.
class RecordsKind final : public FieldKind {
public:
    void Read(void* field, const Value& value, FieldContext& context) const override {
        if (!value.IsNone()) RecordsReader(static_cast<Database::Records*>(field)->database, context).Read(value);
    }
    Value Write(const void*, FieldContext&) const override { return {}; }
    // Records holds a reference to its own database, which a copy must not redirect.
    void Copy(void*, const void*, Copier&) const override {}
};

}  // namespace

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::Database::Records> {
    static constexpr Tolvar::SDK::RecordsKind Kind{};
};

namespace Tolvar::SDK {

constinit StaticEvent<Database&> Database::OnExplorerInfoChanged;

void Database::Describe(TypeBuilder<Database>& type) {
    type.Name("Tolvar.SDK.Database")
        .Base<Asset>()
        .Field("explorerName", &Database::explorerName)
        .Field("Categories", &Database::declaredCategories)
        .Field("records", &Database::records);
}

// The result is kept once it isn't empty, so a call before the records are read could fix an
// incomplete list.
const std::vector<StringHashed>& Database::Categories() const {
    if (!categories.empty()) return categories;
    categories = declaredCategories;
    for (const Shared<DatabaseSettings>& settings : SettingsOf(EnumerateChildFolders())) {
        if (settings->category.IsDefined()) ExList::AddOnce(categories, settings->category);
    }
    return categories;
}

const std::string& Database::GetCategoryName(int32_t hash) const {
    static const std::string unknown = "Unknown";
    // Categories() returns the member `categories` after filling it, which is why the result can
    // be compared with that member's end.
    const auto found = std::ranges::find(Categories(), hash, &StringHashed::Hash);
    return found != categories.end() ? found->Value() : unknown;
}

DatabaseEntry* Database::Find(std::string_view name) const {
    const auto found = byName.find(name);
    return found != byName.end() ? found->second : nullptr;
}

std::string Database::ExplorerPath() const {
    // Without a slash the path is empty: "Economy/Items" gives "Economy", and "Items" gives "".
    const size_t slash = explorerName.rfind('/');
    return explorerName.substr(0, slash != std::string::npos ? slash : 0);
}

void Database::SetExplorerName(std::string_view path, std::string_view name) {
    // A blank path leaves out the slash as well. The event follows the assignment, so listeners
    // already see the new name.
    if (Utf8::Trim(name).empty()) name = GetType().ShortName();
    explorerName = Utf8::Trim(path).empty() ? std::string(name) : fmt::format("{}/{}", path, name);
    OnExplorerInfoChanged.Raise(*this);
}

}  // namespace Tolvar::SDK
