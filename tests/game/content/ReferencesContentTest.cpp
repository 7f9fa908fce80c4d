/*
 * Reads the shipped JSON files into a flat list of entries and checks the plain ids and names in
 * them against the records and definitions that exist. The fixture fills the list anew for each
 * test: Read walks down a file and builds a path for each value, Matches compares a path with a
 * pattern, and ValuesOf collects the values behind some patterns. The tests then look up both
 * sides of a reference in this list or in the loaded databases.
 */
#include <filesystem>
#include <functional>
#include <set>

#include "core/localisation/Language.h"
#include "engine/assets/ContentFile.h"
#include "engine/text/Split.h"
#include "engine/text/Utf8.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"
#include "entities/base/EntityData.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/shop/ComponentShop.h"
#include "game/content/TestShippedContent.h"
#include "items/goods/GoodsData.h"
#include "items/records/ItemDatabase.h"
#include "items/tasks/Tasks.h"
#include "presentation/sound/SoundDatabase.h"
#include "progression/quests/QuestData.h"

namespace Tolvar::SDK {
namespace {

/// A number or text of a content file.
struct Entry {
    /// The names of the fields that lead to it and the types of the objects on the way, without database folders, in
    /// lower case: "object.children.components.moneybox.settings.bundle".
    std::string path;
    // Unlike `path`, `place` keeps list positions, folders and upper case, as in
    // "components[0].bundle", so that a failure can be traced to its spot in the file. Whole
    // numbers are held as text too.
    std::string file, place, value;
};

/// Reads all content files, and looks in them for fields that name something by a plain id or name. The loader can't
/// check these.
class ReferencesContent : public testing::Test {
protected:
    ReferencesContent() {
        // The shipped folders come as one text with ':' between them; only the first is searched.
        const std::filesystem::path folder = SplitAt(ContentFolders::Shipped(), ':').first;
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string path = file.path(), inner = file.path().lexically_relative(folder);
            // A fragment is known by the ending of the folder it lies in, not by its own name.
            const bool isFragment = file.path().parent_path().extension() == ContentFile::FragmentsEnding;
            if (!path.ends_with(".json") || isFragment || inner.starts_with("art/") || inner.starts_with("Languages/"))
                continue;
            Read(ContentFile(path).values, "", path, "");
        }
    }

    // Adds one entry for each number or text below `value`. For {"components": [{"type":
    // "MoneyBox", "bundle": "gold"}]} the text "gold" gets the path ".components.moneybox.bundle"
    // and the place "components[0].bundle". `path` is a copy, so what is appended for one object
    // doesn't reach its neighbours.
    void Read(const Value& value, std::string path, const std::string& file, const std::string& place) {
        if (const ValueList* const list = value.List()) {
            // The position goes into the place only. All elements of a list share a path, so one
            // pattern finds them all.
            for (size_t i = 0; i < list->size(); ++i) Read((*list)[i], path, file, fmt::format("{}[{}]", place, i));
        } else if (const ValueMap* const map = value.Map()) {
            // Done before the members are visited, wherever "type" stands in the object, so that
            // each of them has the type in its path. This lets a pattern such as
            // "questlogicdestroyobject.data" pick the field of one type.
            if (const Value* const type = map->Find("type")) path.append(".").append(Utf8::ToLower(type->Text()));
            for (const auto& [name, member] : *map) {
                const std::string step = name.ToString();
                // A name that ends in '/' is a folder. It's left out of the path, so sorting
                // records into folders doesn't upset the patterns, but it stays in the place,
                // which has to lead through it.
                Read(member, step.ends_with('/') ? path : path + '.' + Utf8::ToLower(step), file,
                     place + (place.empty() ? "" : ".") + step);
            }
        } else if (value.Whole() || !value.Text().empty()) {
            // Empty texts aren't recorded, so a field that names nothing isn't taken for a wrong
            // name.
            entries.push_back({path, file, place, value.To<std::string>()});
        }
    }

    /// `pattern` is the end of the path, or without a point a part of the field's name.
    static bool Matches(const Entry& entry, std::string_view pattern) {
        // In ".reward.bundletag" the pattern "bundle" is found, since it's part of the last name,
        // but "reward" isn't, because the search begins at the last point. ".bundle" has a point
        // and must be the end of the path, so it doesn't match here. "event.guid" would also match
        // a longer name before it, such as "mapevent.guid", but not "eventref.guid".
        constexpr size_t None = std::string::npos;
        return pattern.find('.') != None ? entry.path.ends_with(pattern)
                                         : entry.path.find(pattern, entry.path.rfind('.')) != None;
    }

    // An entry counts if it matches at least one of the patterns. The tests use this for
    // definitions that no database offers, and for finding which records are mentioned somewhere.
    std::set<std::string> ValuesOf(std::initializer_list<std::string_view> patterns) const {
        std::set<std::string> values;
        for (const Entry& entry : entries) {
            for (const std::string_view pattern : patterns) {
                if (Matches(entry, pattern)) values.insert(entry.value);
            }
        }
        return values;
    }

    // Ids are turned into text because the entries hold their numbers as text: the record 12 is
    // found as "12".
    template<class Database>
    static std::set<std::string> Ids() {
        std::set<std::string> ids;
        for (const auto& record : Database::Instance()->Entries()) ids.insert(std::to_string(record->ID()));
        return ids;
    }
    template<class Database>
    static std::set<std::string> Names() {
        std::set<std::string> names;
        for (const auto& record : Database::Instance()->Entries()) names.insert(record->Name());
        return names;
    }

    // Members are built before the constructor's body runs, so this is in place before the first
    // file is read.
    const TestShippedContent content;
    std::vector<Entry> entries;
};

TEST_F(ReferencesContent, NameWhatIsThere) {
    struct Kind {
        const char* name;
        std::vector<std::string_view> fields;  // the first kind that matches a field applies
        std::function<bool(const std::string&)> isKnown;
    };
    // The returned function owns its set. The sets passed in are mostly temporary and would be
    // gone by the time the entries are checked.
    const auto isIn = [](std::set<std::string> known) {
        return [known = std::move(known)](const std::string& value) { return known.contains(value); };
    };
    std::set<std::string> targets = Names<EntityDatabase>();
    // Such a field may hold a record's name or a category, so both go into one set.
    targets.merge(ValuesOf({"entitydatabase.records.settings.category"}));
    std::set<std::string> events = ValuesOf({"event.guid"});
    events.insert("SLF");  // the event itself
    // The order matters, as short patterns also hit longer names. "texture" contains "text" and
    // "islocaletag" contains "locale", so the kind that accepts anything comes first and takes
    // them out. The keys of texts, with the broadest patterns, come last.
    const std::vector<Kind> kinds{
        {"anything", {"texture", "islocaletag", "label.text"}, [](const std::string&) { return true; }},
        {"a lootbox", {"lootbox"}, isIn(ValuesOf({"lootboxdata.lootboxes.id"}))},
        {"a task generator", {"generator", ".taskid"}, isIn(Ids<TaskDatabase>())},
        {"a bundle of goods", {"basetag", ".bundle", "bundlebyspendingtag.values.tag"}, isIn(Names<GoodsDatabase>())},
        {"a quest", {"questid", "questsrequired", "questscomplete", "questsstarted"}, isIn(Ids<QuestDatabase>())},
        {"the category of a quest group",
         {"questdatabase.records.settings.category"},
         isIn(ValuesOf({"questgroups.category", "scenequests.groups.category"}))},
        {"a category",
         {"categories", "customercategory", "showmecategory", "taskcategory", "categoryfilter"},
         isIn(ValuesOf({"records.settings.category"}))},
        {"an entity record or category",
         {"tutorialactionsettarget.data", "questlogicdestroyobject.data"},
         isIn(std::move(targets))},
        {"the name of a DynamicTarget", {".targetname"}, isIn(ValuesOf({"dynamictarget.name"}))},
        {"a map event", {"eventref.guid"}, isIn(std::move(events))},
        {"an effect for rooms", {"appeareffect"}, isIn(ValuesOf({"appeareffects.name"}))},
        {"the name of an effect",
         {"effectname", "unlockeffect", "placementeffect", "effectonreward", "speedupeffect"},
         isIn(ValuesOf({".object.name"}))},
        {"a sound", {"sound", "audioid", "musicname"}, isIn(Names<SoundDatabase>())},
        {"the key of a text",
         {"text", "title", "description", "message", "clickerhint", "locale", "locale.tag"},
         &Language::Has},
    };
    std::map<std::string_view, int> counts;
    for (const Entry& entry : entries) {
        // The loader checks references to records and objects.
        if (entry.value.find('#') != std::string::npos) continue;
        for (const Kind& kind : kinds) {
            const auto matches = [&](std::string_view pattern) { return Matches(entry, pattern); };
            if (std::ranges::none_of(kind.fields, matches)) continue;
            ++counts[kind.name];
            if (!kind.isKnown(entry.value)) {
                // The place is turned into a position only for a failure, which means opening the
                // file again.
                ADD_FAILURE() << ContentFile(entry.file).Locate(entry.place) << ": \"" << entry.value << "\" isn't "
                              << kind.name;
            }
            break;
        }
    }
    // A renamed field or a misspelt pattern would silently switch off its check. So each kind must
    // have matched at least one entry.
    for (const Kind& kind : kinds) EXPECT_GT(counts[kind.name], 0) << "no field names " << kind.name;
}

// If the town already holds as many of a kind as its first shop pack allows, that pack must open
// at level 1, or the player would be told of something that can't be bought yet.
TEST_F(ReferencesContent, NothingIsNewThatTheTownHasFromTheStart) {
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        const auto shop = record->GetData<ComponentShopData>();
        // A negative limit is passed over, since the count of placed ones would reach it even at
        // zero.
        if (!shop || shop->ShopPacks().empty() || shop->ShopPacks().front().maxSelfCount < 0) continue;
        const auto count = std::ranges::count_if(entries, [&](const Entry& entry) {
            return entry.file.ends_with("scenes/town.json") && Matches(entry, "entitiesdata.entities.entity") &&
                   entry.value == "entities#" + record->Name();
        });
        const EntityBuildData& first = shop->ShopPacks().front();
        // With a limit of 2 and two placed in the town, the level must be 1. With one placed
        // there's still one to buy, and the pack may open at a higher level.
        if (count >= first.maxSelfCount) EXPECT_EQ(first.level, 1) << record->Name() << " is announced at its level";
    }
}

TEST_F(ReferencesContent, EveryFactoryIsHeardWhenItBeginsFinishesAndHandsOver) {
    for (const char* moment : {"soundsonstart.id", "soundsonend.id", "soundsoncollect.id"}) {
        // Collects the references from all files, so it doesn't matter which sound record names
        // the factory. They're compared whole, as "entities#" and the name.
        const std::set<std::string> heard = ValuesOf({moment});
        for (const Ref<EntityData>& factory :
             EntityDatabase::Instance()->GetByCategory(Database::GetCategoryHash("factories"))) {
            EXPECT_TRUE(heard.contains("entities#" + factory->Name())) << factory->Name() << ": " << moment;
        }
    }
}

// A field without an animation for its crop shows the last one.
TEST_F(ReferencesContent, EveryCropGrowsWithItsOwnAnimation) {
    // The crops that appear in an animator's "item" field, in the form "items#wheat". The recipes
    // below are turned into the same form for the comparison.
    const std::set<std::string> animated = ValuesOf({"entityfarmviewanim.animators.item"});
    for (const Ref<EntityData>& field :
         EntityDatabase::Instance()->GetByCategory(Database::GetCategoryHash("fields"))) {
        for (const Shared<ItemCraftData>& recipe : field->GetData<ComponentJobQueueData>()->RecipeList) {
            const std::string crop = recipe->Item.data->Name();
            EXPECT_TRUE(animated.contains("items#" + crop))
                << field->ViewTemplate()->AssetId() << " has no animation for " << crop;
        }
    }
}

}  // namespace
}  // namespace Tolvar::SDK
