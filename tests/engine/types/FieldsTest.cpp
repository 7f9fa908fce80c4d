/*
 * Tests how fields are read from JSON and written back, using Shop, a component with fields of
 * many kinds. The fixture fills its shop with ReadFields and writes it with WriteFields; both use
 * a File, which turns references into objects and back and collects reports of data that don't
 * fit. Texts are compared letter by letter, so they must have the very form that the writer gives
 * them. One shop serves a whole test, so a field that a read leaves out keeps what an earlier one
 * put there.
 */
#include "engine/types/Fields.h"

#include <map>
#include <unordered_map>

#include "engine/assets/Asset.h"
#include "engine/TestEngine.h"
#include "engine/types/DesignerEvent.h"
#include "engine/values/Json.h"

namespace Engine {
namespace {

struct Level {
    static void Describe(TypeBuilder<Level>& type) { type.Field("price", &Level::price).Field("needs", &Level::needs); }
    int price = 10;
    std::vector<std::string> needs;
};

/// A value type of its own: stored as a text.
struct Key {
    std::string text;
};
// Returns null if the value was taken, or else words for what was expected, and then leaves the
// field alone. The prefix has 4 characters, so "key:abc" gives "abc".
const char* FromValue(Key& field, const Value& value) {
    if (!value.Text().starts_with("key:")) return "a key";
    field.text = value.Text().substr(4);
    return nullptr;
}
// Must put back the prefix that FromValue asks for, or a written key could not be read again.
Value ToValue(const Key& field) { return "key:" + field.text; }

// Abstract, so data for such a field must say in "type" which heir to create.
class Effect : public Counted {
public:
    static void Describe(TypeBuilder<Effect>&) {}
    virtual int Strength() const = 0;
};
class Glow final : public Effect {
public:
    static void Describe(TypeBuilder<Glow>& type) {
        type.Name("Tests.Glow").Base<Effect>().Field("strength", &Glow::strength);
    }
    int Strength() const override { return strength; }
    int strength = 1;
};
class Chain final : public Effect {
public:
    static void Describe(TypeBuilder<Chain>& type) { type.Name("Chain").Base<Effect>().Field("next", &Chain::next); }
    int Strength() const override { return 0; }
    // Can lead back to its own holder, which the test of rings uses.
    Shared<Effect> next;
};
class Picture final : public Asset {
public:
    static void Describe(TypeBuilder<Picture>& type) { type.Name("Tests.Picture"); }
};

class Shop final : public Component {
public:
    static void Describe(TypeBuilder<Shop>& type) {
        type.Name("Tests.Shop")
            .Base<Component>()
            .Field("open", &Shop::open)
            .Field("small", &Shop::small)
            .Field("large", &Shop::large)
            .Field("share", &Shop::share)
            .Field("sign", &Shop::sign)
            .Field("state", &Shop::state)
            .Field("since", &Shop::since)
            .Field("place", &Shop::place)
            .Field("cell", &Shop::cell)
            .Field("color", &Shop::color)
            .Field("level", &Shop::level)
            .Field("levels", &Shop::levels)
            .Field("corners", &Shop::corners)
            .Field("limit", &Shop::limit)
            .Field("range", &Shop::range)
            .Field("prices", &Shop::prices)
            .Field("counts", &Shop::counts)
            .Field("key", &Shop::key)
            .Field("anything", &Shop::anything)
            .Field("effects", &Shop::effects)
            .Field("picture", &Shop::picture)
            .Field("neighbour", &Shop::neighbour)
            .Field("window", &Shop::window)
            .Field("onOpen", &Shop::onOpen)
            .Operation("Open", &Shop::Open);
    }

    void Open() {}
    void OnFilled() override { ++timesFilled; }

    // Has a member below zero, to check that the sign survives in the small underlying type.
    enum class State : int8_t { Closed, Open, Gone = -1 };

    bool open = false;
    uint8_t small = 0;
    // Its largest value is stored as a text in quotes: a JSON reader that works with doubles keeps
    // just 53 bits exactly.
    uint64_t large = 0;
    // Must be written as a float. As a double, 0.1 would come out as 0.10000000149011612.
    float share = 0;
    char16_t sign = u' ';
    State state = State::Closed;
    DateTime since;
    Vec3 place;
    Cell cell;
    Color color;
    Level level;
    std::vector<Level> levels;
    std::array<int, 2> corners{};
    // Empty is stored as null, so null is a value here and no mistake.
    std::optional<double> limit;
    std::pair<int, std::string> range;
    // Keys are stored by member name but sorted by number, so Gone (-1) is written before Open
    // (1).
    std::map<State, int> prices;
    // JSON names are texts, so the key -3 becomes "-3". The case has a single entry, since an
    // unordered map promises no order.
    std::unordered_map<int, Vec2> counts;
    Key key;
    Value anything;
    std::vector<Shared<Effect>> effects;
    Ref<Picture> picture;
    Ref<Shop> neighbour;
    const Type* window = nullptr;
    DesignerEvent onOpen;
    // Left out of Describe, so it is neither read nor written.
    int timesFilled = 0;
};

/// A file with one picture and one other object.
class File final : public FieldContext {
public:
    // Goes by the type that the field wants. For anything but a picture it gives a SceneObject,
    // even where a component is wanted, and the reader must look for the component on it. Null
    // leads to a report such as "picture: a Picture".
    Object* Find(std::string_view reference, const Type& wanted) override {
        if (&wanted == &Type::Of<Picture>()) return reference == "atlas/town#bakery" ? picture.Get() : nullptr;
        return reference == "#ok/label" ? other.Get() : nullptr;
    }
    // Must give names that Find accepts. Whatever is not the picture gets the name of the other
    // object, so a component on it is stored by its object's name.
    std::string NameOf(const Object& object) override {
        return &object == picture.Get() ? "atlas/town#bakery" : "#ok/label";
    }
    void Report(const std::string& path, std::string_view expected) override {
        reports += path + ": " + std::string(expected) + "\n";
    }
    // Empties the reports while handing them over, so that each read is judged by itself.
    std::string TakeReports() { return std::exchange(reports, {}); }

    Owned<Picture> picture = MakeOwned<Picture>();
    Owned<SceneObject> other = SceneObject::CreateTemplate("other");

private:
    std::string reports;
};

class Fields : public testing::Test {
protected:
    // Data name classes by text, as in "Tests.Glow", so these must be registered before anything
    // is read.
    Fields() {
        Type::Register<Shop>();
        Type::Register<Glow>();
        Type::Register<Chain>();
        neighbour = &file.other->Add<Shop>();
    }

    std::string Read(const std::string& text) {
        // The text must hold an object in braces, as its map is dereferenced at once.
        ReadFields(shop, *Json::Read(text).Map(), file);
        return file.TakeReports();
    }
    std::string Stored(const std::string& field) { return Json::Write(WriteFields(shop, file)->Get(field)); }

    TestEngine engine;
    File file;
    Owned<SceneObject> object = SceneObject::CreateTemplate("object");
    Shop& shop = object->Add<Shop>();
    Shop* neighbour;
};

TEST_F(Fields, OfAllKindsComeBackAsTheyWere) {
    struct Case {
        const char *field, *text;
    };
    for (const auto& [field, text] : {
             Case{"open", "true"},
             Case{"small", "255"},
             Case{"large", R"("18446744073709551615")"},
             Case{"share", "0.1"},
             Case{"share", "0.33333334"},
             Case{"sign", R"("\u0416")"},
             Case{"state", R"("Gone")"},
             Case{"state", "5"},
             Case{"since", R"("2024-02-28 18:05:00")"},
             Case{"place", "[1,-2.5,3]"},
             Case{"cell", "[4,-5]"},
             Case{"color", "[1,0.5,0,0.25]"},
             Case{"level", R"({"price":3,"needs":["wood","stone"]})"},
             Case{"levels", R"([{"price":1,"needs":[]},{"price":2,"needs":["wood"]}])"},
             Case{"corners", "[7,8]"},
             Case{"limit", "2.5"},
             Case{"limit", "null"},
             Case{"range", R"([1,"to"])"},
             Case{"prices", R"({"Gone":1,"Open":2})"},
             Case{"counts", R"({"-3":[1,2]})"},
             Case{"key", R"("key:abc")"},
             Case{"anything", R"({"a":[1,{"b":2}]})"},
             Case{"effects", R"([{"type":"Tests.Glow","strength":7},null])"},
             Case{"picture", R"("atlas/town#bakery")"},
             Case{"neighbour", R"("#ok/label")"},
             Case{"window", R"("Tests.Shop")"},
             Case{"onOpen", R"([{"target":"#ok/label","operation":"Open","argument":null}])"},
         }) {
        SCOPED_TRACE(field);
        // Doubled braces are plain ones for fmt: "open" and "true" make {"open":true}.
        EXPECT_EQ(Read(fmt::format(R"({{"{}":{}}})", field, text)), "");
        EXPECT_EQ(Stored(field), text);
    }
    EXPECT_EQ(shop.neighbour, neighbour);  // the file names its object, the field wants the component
}

TEST_F(Fields, KeepWhatIsNotStored) {
    shop.small = 5;
    shop.level.price = 6;
    // "type" is no field of the shop, yet it is not reported as unknown. The level is filled in
    // place, so its price of 6 outlives data that name just its needs.
    EXPECT_EQ(Read(R"({"type":"Tests.Shop","open":true,"level":{"needs":["wood"]}})"), "");
    EXPECT_EQ(shop.small, 5);
    EXPECT_EQ(shop.level.price, 6);
    EXPECT_EQ(shop.timesFilled, 1);
    // Leaves out what equals a new Shop, also within nested fields: the price is written because 6
    // differs from its default of 10.
    EXPECT_EQ(Json::Write(WriteFields(shop, file, Defaults::Omitted)),
              R"({"open":true,"small":5,"level":{"price":6,"needs":["wood"]}})");
}

TEST_F(Fields, ReportWhatDoesNotFitAndGoOn) {
    struct Case {
        const char *text, *report;
    };
    // Paths join names by dots and places in lists by brackets, counted from 0. In
    // [{},{"price":"x"},5] the second entry fails at its price and the third as a whole, which
    // makes two reports from one read.
    for (const auto& [text, report] : {
             Case{R"({"opne":true})", "opne: a known field\n"},
             Case{R"({"open":1})", "open: true or false\n"},
             Case{R"({"small":256})", "small: a number of its size\n"},
             Case{R"({"small":2.5})", "small: a whole number\n"},
             Case{R"({"state":"open"})", "state: a State\n"},
             Case{R"({"place":[1,2]})", "place: a list of 3 numbers\n"},
             Case{R"({"place":[1,"2",3]})", "place[1]: a number\n"},
             Case{R"({"color":"#ff80"})", "color: a colour, as in #ff8000\n"},
             Case{R"({"levels":[{},{"price":"x"},5]})",
                  "levels[1].price: a whole number\nlevels[2]: fields in braces\n"},
             Case{R"({"corners":[1]})", "corners: a list of 2\n"},
             Case{R"({"prices":{"Sold":1}})", "prices.Sold: another key\n"},
             Case{R"({"effects":[{"type":"Tests.Shop"}]})", "effects[0].type: a kind of Effect\n"},
             Case{R"({"effects":[{}]})", "effects[0].type: a kind of Effect\n"},
             Case{R"({"picture":"atlas/town#mill"})", "picture: a Picture\n"},
             Case{R"({"onOpen":[{"target":"#ok/label","operation":"Close"}]})",
                  "onOpen[0].operation: an operation of other (SceneObject)\n"},
         }) {
        EXPECT_EQ(Read(text), report) << text;
    }
    // One bad field doesn't stop those after it. The last two digits of the colour are its alpha:
    // 0x80 is 128 of 255.
    EXPECT_EQ(Read(R"({"small":-1,"color":"#ff800080","share":2})"), "small: a number of its size\n");
    // Still the default, as 256, 2.5 and -1 were all refused without touching the field.
    EXPECT_EQ(shop.small, 0);
    EXPECT_EQ(shop.color, Color::FromHex(0xFF8000, 128.0f / 255));
    EXPECT_EQ(shop.share, 2);
}

TEST_F(Fields, ReportARingInsteadOfWritingForEver) {
    const auto chain = MakeShared<Chain>();
    chain->next = chain;
    shop.effects = {chain};
    // The chain is written once, and the link that closes the ring becomes null and is reported.
    EXPECT_EQ(Stored("effects"), R"([{"type":"Chain","next":null}])");
    EXPECT_EQ(file.TakeReports(), "effects.next: data that don't hold themselves\n");
    // Opens the ring, or the chain would keep itself alive.
    chain->next = nullptr;
}

class Coin final : public Counted {
public:
    static void Describe(TypeBuilder<Coin>& type) { type.Name("Tests.Coin").Field("worth", &Coin::worth); }
    int worth = 1;
};
class Purse final : public Counted {
public:
    static void Describe(TypeBuilder<Purse>& type) { type.Name("Tests.Purse").Field("coin", &Purse::coin); }
    Shared<Coin> coin = MakeShared<Coin>();
};

TEST_F(Fields, AreWrittenAlsoOfAClassThatNoListNames) {
    // Asks for the type but doesn't register it, nor the Coin that its field holds.
    Type::Of<Purse>();
    FieldContext context;
    // The coin gets no "type", since it is of the very class that the field names. Its worth is
    // written although it is the default, as defaults are not omitted here.
    EXPECT_EQ(Json::Write(WriteFields(*MakeShared<Purse>(), context)), R"({"coin":{"worth":1}})");
}

TEST_F(Fields, AreFoundByPath) {
    const Type& type = shop.GetType();
    Tracked* start = &shop;
    // The path steps into the colour, and In turns the address of the object into that of the
    // member inside it.
    EXPECT_EQ(type.FindField("color.a")->In(start), &shop.color.a);
    EXPECT_EQ(type.FindField("level.price")->In(start), &shop.level.price);
    // A path gives nothing if one of its steps fails: color has no alpha, and small has no parts.
    EXPECT_FALSE(type.FindField("color.alpha"));
    EXPECT_FALSE(type.FindField("small.x"));
}

}  // namespace
}  // namespace Engine
