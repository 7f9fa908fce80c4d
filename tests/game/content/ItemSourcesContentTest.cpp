/*
 * Reads the raw data files to find at which level each item is first given and first needed, then
 * compares the two. ItemFlow walks the JSON and sorts every item reference into one of four maps
 * by the key under which it stands. The fixture reads the common files in its constructor, and the
 * last test adds the files with extra rewards. Levels that the data doesn't state come from tables
 * in the tests, which must be kept in step with the content.
 */
#include <algorithm>
#include <filesystem>
#include <map>

#include "engine/files/Files.h"
#include "engine/text/Split.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"
#include "entities/production/ComponentJobQueue.h"
#include "game/content/TestShippedContent.h"
#include "items/records/ItemDatabase.h"

namespace Tolvar::SDK {
namespace {

/// Reads from the data files at which level the player can first get each item, and at which it is first needed.
///
/// A record opens at the lowest level that it names. A part of it that names a level of its own may open later.
class ItemFlow {
public:
    struct Place {
        int level;
        std::string record;
    };
    // Both maps keep the lowest level seen for an item and the record it came from, which the
    // failure messages name.
    std::map<std::string, Place, std::less<>> given, needed;
    /// What achievements, map events and generated tasks give. They are no sources, because a player can't count on
    /// them.
    std::map<std::string, Place, std::less<>> extras;
    /// The items to whose source "Show me" leads because a CCProducerLabel names it.
    std::map<std::string, Place, std::less<>> labelled;

    /// Reads the random rewards of the generators in a folder of task records. Those that `openings` doesn't name are
    /// used from level 1 on.
    void ReadTasks(const ValueMap& folder, const std::map<std::string, int>& openings) {
        for (const auto& [name, value] : folder) {
            if (name.View() == "settings") continue;
            // A name that ends in a slash is a subfolder, so its value holds further records.
            if (name.View().ends_with('/')) {
                ReadTasks(*value.Map(), openings);
                continue;
            }
            // Note takes the name of the record from this member, so it must be set before
            // anything is noted.
            record = name.View();
            const auto opening = openings.find(record);
            const int level = opening != openings.end() ? opening->second : 1;
            const ValueMap* const rewards = value.Map()->Get("RewardList").Map();
            if (rewards == nullptr) continue;
            const bool checksLevels = rewards->Get("CheckItemLevels").To<bool>();
            for (const Value& source : *rewards->Get("SourceList").List()) {
                const int first = std::max(level, source.Map()->Get("minLevel").To<int>());
                for (const Ref<ItemData>& item : ItemsOf(*source.Map()->Get("Items").List())) {
                    // With an opening of 9 and a minLevel of 4, the reward is noted at 9. If the
                    // generator checks item levels, an item of level 11 is noted at 11.
                    Note(extras, item->Name(), checksLevels ? std::max(first, item->Level()) : first);
                }
            }
        }
    }

    /// Records that name no level open at `level`.
    void ReadFile(const std::filesystem::path& path, int level) {
        const Value file = Json::Read(Files::ReadText(path));
        // A file either has a "records" map or is itself a single record. The single record is
        // named after the file without its extension.
        if (const Value& records = file.Map()->Get("records"); records.Map()) return ReadFolder(*records.Map(), level);
        record = path.stem();
        Read(file, "", level);
    }

private:
    static bool IsOneOf(std::string_view key, std::initializer_list<std::string_view> keys) {
        return std::ranges::count(keys, key) > 0;
    }
    static bool IsLevel(std::string_view key) {
        return IsOneOf(key, {"level", "Level", "requiredLevel", "neededPlayerLevel", "zooLevel"});
    }

    // Searches the whole value and returns INT_MAX if it names no level. For {"level": 5, "parts":
    // [{"requiredLevel": 3}]} the result is 3.
    static int LowestLevel(const Value& value) {
        int lowest = INT_MAX;
        if (const ValueList* const list = value.List()) {
            for (const Value& each : *list) lowest = std::min(lowest, LowestLevel(each));
        } else if (const ValueMap* const map = value.Map()) {
            for (const auto& [name, each] : *map)
                lowest = std::min(lowest, IsLevel(name.View()) ? each.To<int>() : LowestLevel(each));
        }
        return lowest;
    }

    void ReadFolder(const ValueMap& folder, int level) {
        for (const auto& [name, value] : folder) {
            if (name.View() == "settings") continue;
            if (name.View().ends_with('/')) {
                ReadFolder(*value.Map(), level);
                continue;
            }
            record = name.View();
            const int lowest = LowestLevel(value);
            // A level in the record replaces the one passed in, even if it is lower. A record that
            // names 4 and 7 is read from 4 on, and Read raises the level to 7 inside the part that
            // names 7.
            Read(value, "", lowest != INT_MAX ? lowest : level);
        }
    }

    // The key of a list also holds for what is in the list.
    void Read(const Value& value, std::string_view key, int level) {
        if (const ValueList* const list = value.List()) {
            for (const Value& each : *list) Read(each, key, level);
        } else if (const ValueMap* const map = value.Map()) {
            // All level keys of the map are taken in before its members are read, so an item that
            // stands before the level gets it too. The level is a copy, so the change reaches what
            // is nested here but not the neighbours.
            for (const auto& [name, each] : *map) {
                if (IsLevel(name.View())) level = std::max(level, each.To<int>());
            }
            // Under the key "Items", a tag mask stands for every item that matches it.
            if (const Value& tags = map->Get("TagMask"); tags.List() && key == "Items") ReadTags(*tags.List(), level);
            // Whatever an AddItem action holds directly or in a list is read as a gift, whatever
            // its own key is called, and so ends up among the extras.
            const bool isGift = map->Get("type").Text() == "AddItem";
            for (const auto& [name, each] : *map) Read(each, isGift ? "gift" : name.View(), level);
        } else if (value.Text().starts_with("items#")) {
            // The text "items#wood 5" yields "wood": the prefix has six characters, and the amount
            // follows a space.
            const std::string_view item = SplitAt(value.Text().substr(6), ' ').first;
            // The key alone decides the map, and case matters: "reward" is an extra but "Reward"
            // is a source, and "item" gives what "Item" needs. A reference under a key in none of
            // these lists is ignored, so a new key in the data has to be added here.
            if (key == "products") {
                Note(labelled, item, level);
            } else if (IsOneOf(key, {"gift", "reward"})) {
                Note(extras, item, level);
            } else if (IsOneOf(key, {"item", "Drop", "DroppedItems", "value", "Reward", "Rewards", "rewards",
                                     "buildRewards", "itemsRewards", "Main"})) {
                Note(given, item, level);
            } else if (IsOneOf(key,
                               {"price", "Price", "StartPrice", "FinalizePrice", "finalizePrice", "components",
                                "ItemDynamics", "itemRequired", "itemsGoal", "itemRequest", "Item", "upgradeItems"})) {
                Note(needed, item, level);
            }
        }
    }

    void ReadTags(const ValueList& tags, int level) {
        for (const Ref<ItemData>& item : ItemsWith(tags)) Note(given, item->Name(), level);
    }

    static std::vector<Ref<ItemData>> ItemsWith(const ValueList& tags) {
        std::vector<std::string> names;
        for (const Value& tag : tags) names.emplace_back(tag.Text());
        const uint32_t mask = ItemDatabase::Instance()->TagMask(names);
        std::vector<Ref<ItemData>> found = ItemDatabase::Instance()->Entries();
        // An item must carry all the tags. With a mask of 6, an item with 7 stays and one with 2
        // goes.
        std::erase_if(found, [mask](const Ref<ItemData>& item) { return (item->TagMask & mask) != mask; });
        return found;
    }

    // The list holds names of items, and masks of tags.
    static std::vector<Ref<ItemData>> ItemsOf(const ValueList& list) {
        std::vector<Ref<ItemData>> found;
        for (const Value& each : list) {
            if (const ValueMap* const mask = each.Map()) {
                const std::vector<Ref<ItemData>> matching = ItemsWith(*mask->Get("TagMask").List());
                found.insert(found.end(), matching.begin(), matching.end());
            } else {
                // Here the rest of the text after "items#" is the name, with no amount to cut off.
                found.push_back(ItemDatabase::Instance()->Get(each.Text().substr(6)));
            }
        }
        return found;
    }

    void Note(std::map<std::string, Place, std::less<>>& places, std::string_view item, int level) const {
        // The first sighting is stored, and a later one replaces it only if its level is lower.
        // With levels 5, 3 and 3 from three records, the second record stays.
        const auto place = places.try_emplace(std::string(item), level, record).first;
        if (level < place->second.level) place->second = {level, record};
    }

    std::string record;
};

class ItemSourcesContent : public testing::Test {
protected:
    // The levels in this table belong to whole files, by file name. They apply to records that
    // name no level of their own.
    ItemSourcesContent() {
        const std::map<std::string, int> openings{{"gathering.json", 4},
                                                  {"upgrades.json", 6},
                                                  {"pets.json", 7},
                                                  {"crags.json", 8},
                                                  {"island-expedition.json", 8}};
        for (const char* part : {"entities.d", "quests.d"}) ReadFiles(part, 1, openings);
        flow.ReadFile(folder / "PlayerExperience.json", 1);
        flow.ReadFile(folder / "collections.json", MuseumLevel);
        flow.ReadFile(folder / "tasks.d/museum.json", MuseumLevel);
        flow.ReadFile(folder / "player/items.json", FullStorageLevel);
    }

    void ReadFiles(const char* part, int level, const std::map<std::string, int>& openings = {}) {
        for (const auto& file : std::filesystem::directory_iterator(folder / part)) {
            // Subfolders are skipped and not searched.
            if (!file.is_regular_file()) continue;
            const auto opening = openings.find(file.path().filename());
            flow.ReadFile(file.path(), opening != openings.end() ? opening->second : level);
        }
    }

    static constexpr int FullStorageLevel = 3, AchievementsLevel = 5, IslandLevel = 8, MuseumLevel = 9;

    // The content is declared first so that it is loaded before the constructor's body reads any
    // file: matching tags needs ItemDatabase.
    const TestShippedContent test;
    const std::filesystem::path folder = SplitAt(ContentFolders::Shipped(), ':').first;
    ItemFlow flow;
};

// Orders and citizens ask only for items of the player's level, which ProductionContent covers.
TEST_F(ItemSourcesContent, EveryItemCanBeHadBeforeItIsNeeded) {
    // If the keys in the data changed and nothing was recognised, the loop below would pass
    // without checking anything.
    EXPECT_THAT(flow.needed, testing::SizeIs(testing::Gt(50)));
    for (const auto& [item, need] : flow.needed) {
        const auto source = flow.given.find(item);
        // This one ends the test, because the next check reads through the iterator.
        ASSERT_TRUE(source != flow.given.end()) << need.record << " needs " << item << ", which nothing gives";
        // A need at level 6 is met by a source at 6 or lower. Extras don't count here.
        EXPECT_LE(source->second.level, need.level)
            << need.record << " needs " << item << ", which comes only from " << source->second.record;
    }
}

// A currency has no tip, so nobody can ask for its source.
TEST_F(ItemSourcesContent, ShowMeKnowsASourceOfEveryItem) {
    for (const Ref<ItemData>& item : ItemDatabase::Instance()->Entries()) {
        if (item->Settings().IsCurrency) continue;
        // Either a producer makes the item or a label names it as a product.
        EXPECT_TRUE(!ComponentJobQueue::GetProducers(item->ID()).empty() || flow.labelled.contains(item->Name()))
            << item->Name();
    }
}

TEST_F(ItemSourcesContent, NoExtraRewardComesBeforeItsUse) {
    flow.ReadFile(folder / "achievements.json", AchievementsLevel);
    // These files go through the same reader as the others, so besides extras they can also add
    // sources and needs.
    ReadFiles("achievements.d", AchievementsLevel, {{"expedition.json", IslandLevel}, {"fair.json", 11}});
    for (const char* part : {"events/graphs", "dialogues"}) ReadFiles(part, IslandLevel);
    // Unlike the tables for files, this one is keyed by the names of single records. A record that
    // isn't listed counts from level 1.
    const std::map<std::string, int> openings{{"collection-pieces", MuseumLevel},
                                              {"small-find", MuseumLevel},
                                              {"large-find", MuseumLevel},
                                              {"harbour-pay", 11},
                                              {"tourists", 13}};
    std::vector<std::filesystem::path> files{folder / "tasks.json"};
    for (const auto& file : std::filesystem::directory_iterator(folder / "tasks.d")) files.push_back(file.path());
    // The museum tasks were already read by the constructor. This pass looks only at their reward
    // lists.
    for (const std::filesystem::path& file : files) {
        flow.ReadTasks(*Json::Read(Files::ReadText(file)).Map()->Get("records").Map(), openings);
    }

    constexpr int LevelsAhead = 1;  // The next level's goods are a welcome start.
    EXPECT_THAT(flow.extras, testing::SizeIs(testing::Gt(20)));
    for (const auto& [item, gift] : flow.extras) {
        if (ItemDatabase::Instance()->Get(item)->Settings().IsCurrency) continue;
        const auto use = flow.needed.find(item);
        EXPECT_TRUE(use != flow.needed.end()) << gift.record << " gives " << item << ", which nothing needs";
        // The missing use has been reported, and the loop goes on so that one run shows every such
        // item.
        if (use == flow.needed.end()) continue;
        // A gift at level 5 may be first needed at 6, but not at 7.
        EXPECT_GE(gift.level + LevelsAhead, use->second.level)
            << gift.record << " gives " << item << ", which is first needed by " << use->second.record;
    }
}

}  // namespace
}  // namespace Tolvar::SDK
