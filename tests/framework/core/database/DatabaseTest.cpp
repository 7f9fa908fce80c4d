/*
 * Reads a small food database from JSON and checks lookups, categories, references between
 * records, inherited settings, tree paths and error messages. The fixture registers the types and
 * writes a DataManager file that lists the database; each test then supplies the records and gets
 * the instance. Folders carry settings that pass down to their subfolders and records. References
 * are resolved before Init runs, so records can compute values from each other.
 */
#include "core/database/Database.h"

#include "engine/assets/TestContent.h"

namespace Tolvar::SDK {
namespace {

class FoodSettings : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<FoodSettings>& type) {
        type.Base<DatabaseSettings>().Field("storage", &FoodSettings::storage).Field("rots", &FoodSettings::rots);
    }
    // Differs from the "cellar" in the test data, so a value that wasn't handed down would show.
    std::string storage = "barn";
    bool rots = false;
};

// Used by a folder that names another settings type than the one around it.
class FrozenSettings final : public FoodSettings {
public:
    static void Describe(TypeBuilder<FrozenSettings>& type) {
        type.Name("FrozenSettings").Base<FoodSettings>().Field("degrees", &FrozenSettings::degrees);
    }
    int degrees = 0;
};

// Declared ahead because Food's base names the database, while the database's base needs Food.
class FoodDatabase;

class Food : public DatabaseEntryOf<FoodSettings, Food, FoodDatabase> {
public:
    static void Describe(TypeBuilder<Food>& type) {
        type.Name("Food").Base<DatabaseEntry>().Field("price", &Food::price).Field("madeFrom", &Food::madeFrom);
    }
    int price = 1;
    std::vector<Ref<Food>> madeFrom;
    // Not described as a field, so it isn't read from JSON; Init fills it.
    int cost = 0;

    void Init() override {
        // Sums the prices, not the costs, of the parts, so it doesn't matter in which order the
        // records are initialised. The references must be resolved by then, even those to records
        // further down.
        for (const Ref<Food>& part : madeFrom) cost += part->price;
    }
};

class Drink final : public Food {
public:
    static void Describe(TypeBuilder<Drink>& type) { type.Name("Drink").Base<Food>().Field("cold", &Drink::cold); }
    bool cold = false;
};

class FoodDatabase final : public DatabaseOf<FoodDatabase, Food> {
public:
    static void Describe(TypeBuilder<FoodDatabase>& type) {
        type.Name("FoodDatabase").Base<Database>().Field("best", &FoodDatabase::best);
    }
    Ref<Food> best;
};

class DatabaseTest : public testing::Test {
protected:
    // Registration comes before any reading, since the files name their types as text.
    DatabaseTest() {
        Type::Register<DataManager>();
        Type::Register<Food>();
        Type::Register<Drink>();
        Type::Register<FrozenSettings>();
        Type::Register<FoodDatabase>();
        content.Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["food"]})");
    }

    // The file must be written before Instance is called, as that call loads it. "best" refers to
    // "#cake", so the records passed in need a record of that name.
    FoodDatabase& Read(const std::string& records) {
        content.Write("food.json", R"({"type": "FoodDatabase", "records": )" + records +
                                       R"(, "best": "#cake", "Categories": ["sweet", "baked"]})");
        return *FoodDatabase::Instance();
    }

    // Each name is followed by a space, so one comparison covers both content and order.
    static std::string Names(const std::vector<Ref<Food>>& records) {
        std::string names;
        for (const Ref<Food>& record : records) names += record->Name() + ' ';
        return names;
    }

    TestContent content;
};

// A key ending in a slash is a folder, "settings" belongs to the folder around it, and other keys
// are records. "#flour" refers to a record in the same file, while "food#water" names the file
// too. The ids leave gaps at 1, 3 and 6 and don't follow the order of the text.
constexpr const char* Kitchen = R"({
    "settings": {"storage": "cellar"},
    "water": {"id": 0, "type": "Drink", "cold": true},
    "plants/": {
        "settings": {"category": "plant"},
        "wheat": {"id": 7, "price": 2},
        "fruit/": {"apple": {"id": 2}}
    },
    "baked/": {
        "settings": {"category": "baked", "rots": true},
        "cake": {"id": 4, "price": 20, "madeFrom": ["#flour", "#apple", "food#water"]},
        "raw/": {"settings": {"category": "plant"}, "flour": {"id": 5, "madeFrom": ["#wheat"]}}
    }})";

TEST_F(DatabaseTest, FindsRecords) {
    const FoodDatabase& food = Read(Kitchen);
    EXPECT_EQ(food.MaxID(), 7);
    EXPECT_EQ(food.Get(4)->price, 20);
    // Negative numbers, the gap at 1 and 8, just above the highest id, all give null.
    for (const int missing : {-1, 1, 8, std::numeric_limits<int>::min()}) EXPECT_FALSE(food.Get(missing)) << missing;
    EXPECT_EQ(food.Get("apple"), food.Get(2));
    EXPECT_FALSE(food.Get("plants/"));

    // Records come in the order of the file, not of their ids, which would put wheat last.
    EXPECT_EQ(Names(food.Entries()), "water wheat apple cake flour ");
    const int32_t plant = Database::GetCategoryHash("plant"), baked = Database::GetCategoryHash("baked");
    // Flour lies below baked/, but the settings of raw/ override its category.
    EXPECT_EQ(Names(food.GetByCategory(plant)), "wheat apple flour ");
    // The order of the categories asked for comes first, then the order in the file, so cake is
    // ahead of wheat.
    EXPECT_EQ(Names(food.GetByCategory({baked, plant})), "cake wheat apple flour ");
    // Water has no category, and -1 stands for that.
    EXPECT_EQ(Names(food.GetByCategory(-1)), "water ");
    EXPECT_EQ(Names(food.GetByCategory(1)), "");
    EXPECT_EQ(food.GetCategoryName(plant), "plant");
    EXPECT_EQ(food.GetCategoryName(1), "Unknown");
    // The file's own list comes first; "plant" is added because settings use it, and "baked" isn't
    // repeated.
    EXPECT_THAT(food.Categories(), testing::ElementsAre("sweet", "baked", "plant"));
}

TEST_F(DatabaseTest, RecordsReferToEachOther) {
    const FoodDatabase& food = Read(Kitchen);
    EXPECT_EQ(food.best, food.Get("cake"));
    EXPECT_EQ(Names(food.best->madeFrom), "flour apple water ");
    // Flour, apple and water each have the default price of 1, which makes 3. Wheat's 2 isn't
    // counted, as it is only a part of flour.
    EXPECT_EQ(food.best->cost, 3);
    EXPECT_TRUE(Cast<Drink>(food.Get(0))->cold);
    EXPECT_EQ(Assets::Get<Food>("food#wheat"), food.Get(7));
}

TEST_F(DatabaseTest, FoldersHandTheirSettingsDown) {
    struct Case {
        const char *record, *name, *category, *storage;
        bool rots;
    };
    const FoodDatabase& food = Read(Kitchen);
    // Apple's folder has no settings of its own, so it shares those of plants. Flour combines
    // three levels: its category from raw/, rots from baked/ and storage from the top.
    for (const Case& c :
         {Case{"water", "Default", "Unknown", "cellar", false}, Case{"wheat", "plants", "plant", "cellar", false},
          Case{"apple", "plants", "plant", "cellar", false}, Case{"cake", "baked", "baked", "cellar", true},
          Case{"flour", "raw", "plant", "cellar", true}}) {
        SCOPED_TRACE(c.record);
        const FoodSettings& settings = food.Get(c.record)->Settings();
        EXPECT_EQ(settings.Name(), c.name);
        EXPECT_EQ(food.GetCategoryName(settings.Category()), c.category);
        EXPECT_EQ(settings.storage, c.storage);
        EXPECT_EQ(settings.rots, c.rots);
    }
    EXPECT_EQ(food.DefaultSettings().storage, "cellar");
}

TEST_F(DatabaseTest, WalksItsTree) {
    // Slice sits inside the cake record and names it by ParentID, while dough sits in a hidden
    // folder whose settings have their own type.
    const FoodDatabase& food = Read(R"({"water": {"id": 0}, "baked/": {
        "settings": {"rots": true},
        "cake": {"id": 1, "records": {"slice": {"id": 2, "ParentID": 1}}},
        "ice/": {"hidden": true, "settings": {"type": "FrozenSettings", "degrees": -18}, "dough": {"id": 3}}}})");
    const Ref<Food> slice = food.Get("slice"), dough = food.Get("dough");
    const Shared<FoodSettings> baked = food.GetSettings("baked"), ice = food.GetSettings(*dough);
    const auto names = [](const Database::SettingsList& list) {
        std::string text;
        for (const auto& settings : list) text += settings->Name() + ' ';
        return text;
    };
    EXPECT_EQ(food.Count(), 4);
    // Both must be the same cake: "best" found it by name, the parent by id.
    EXPECT_EQ(slice->Parent(), food.best);
    EXPECT_FALSE(dough->Parent());
    EXPECT_EQ(slice->Owner()->First()->Name(), "water");
    EXPECT_EQ(slice->ToString(), "slice [ #2 ] Settings: baked");
    EXPECT_EQ(Names(food.GetChildren(*food.best)), "slice ");
    // Includes dough, whose own settings are those of ice, because they lie below baked.
    EXPECT_EQ(Names(food.Get(*baked)), "cake slice dough ");

    EXPECT_EQ(dynamic_cast<FrozenSettings&>(*ice).degrees, -18);
    // Values are handed down by field even though the two folders use different settings types.
    EXPECT_TRUE(ice->rots);
    // Only the default settings apply to water, and this lookup answers null instead of returning
    // them.
    EXPECT_FALSE(food.GetSettings(*food.First()));
    EXPECT_EQ(names(food.GetSettings()), "baked ice ");
    // Parents run from the nearest outwards and end with the default settings. The list of
    // children ends with them as well, and the default settings are listed as their own parent.
    EXPECT_EQ(names(food.EnumerateParentSettings(*ice)), "baked Default ");
    EXPECT_EQ(names(food.EnumerateChildSettings(*baked)), "ice Default ");
    EXPECT_EQ(names(food.EnumerateParentSettings(food.DefaultSettings())), "Default ");

    // A parent record appears in the path just as a folder does.
    EXPECT_EQ(food.GetEntryPath(*slice), "baked/cake/slice");
    EXPECT_EQ(food.GetEntryPath(*dough), "baked/ice/dough");
    // The folder is hidden, so its settings have a path only when hidden ones are asked for. The
    // path of a record inside it is given either way.
    EXPECT_EQ(food.GetSettingsPath(*ice), std::nullopt);
    EXPECT_EQ(food.GetSettingsPath(*ice, true), "baked/ice");
    EXPECT_EQ(food.GetFolderPath(food.GetRoot()), "");
    EXPECT_EQ(food.EnumerateChildFolders(0).size(), 2u);
    EXPECT_EQ(food.EnumerateChildFolders(food.GetFolder(*baked)).size(), 4u);
}

TEST_F(DatabaseTest, TellsMistakesAndGoesOn) {
    struct Case {
        const char *records, *mistake;
    };
    // Where an id is taken or missing, the message proposes one above the highest in the whole
    // file: 9 for pie, though cake with 8 comes after it. An id of 2000000000 is refused and
    // doesn't count towards the highest, so 1 is proposed.
    for (const Case& c :
         {Case{R"("cake": {"id": 3}, "pie": {"id": 3})", "pie.id: expected a number that no other record has; 4"},
          Case{R"("a/": {"pie": {}}, "cake": {"id": 8})", "a/.pie.id: expected a number that no other record has; 9"},
          Case{R"("cake": {"id": 2000000000})", "cake.id: expected a number that no other record has; 1"},
          Case{R"("cake": {"id": 1}, "a/": {"cake": {"id": 2}})", "a/.cake: expected a name that no other record"},
          Case{R"("cake": {"id": 1}, "pie": {"id": 2, "type": "FoodDatabase"})", "pie.type: expected a kind of Food"},
          Case{R"("cake": {"id": 1, "price": "much"})", "cake.price: expected"},
          Case{R"("cake": {"id": 1}, "a/": {"settings": 5})", "a/.settings: expected fields"},
          Case{R"("cake": {"id": 1}, "a/": {"settings": {"type": "Food"}})", "a/.settings.type: expected a kind of"},
          Case{R"("cake": {"id": 1}, "a/": {"settings": {}, "a/": {"settings": {}}})",
               "a/.a/.settings: expected a folder"},
          Case{R"("cake": {"id": 1}, "a/": 5)", "a/: expected records"}}) {
        SCOPED_TRACE(c.records);
        const FoodDatabase& food = Read(fmt::format("{{{}}}", c.records));
        // A message starts with the file and then gives the path through folders and records to
        // the faulty field.
        EXPECT_THAT(content.engine.TakeLog(), testing::HasSubstr(std::string("food.json: records.") + c.mistake));
        // Whatever was wrong, cake must still be there, and every record that was kept must be
        // found under the id it reports.
        EXPECT_EQ(food.Get(food.Get("cake")->ID()), food.Get("cake"));
        for (const Ref<Food>& record : food.Entries()) EXPECT_EQ(food.Get(record->ID()), record);
        // Both assets are dropped so that the next round reads its new file instead of getting the
        // database already loaded.
        Assets::Unload("food");
        Assets::Unload("DataManager");
    }
}

}  // namespace
}  // namespace Tolvar::SDK
