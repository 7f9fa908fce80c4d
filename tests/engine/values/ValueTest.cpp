/*
 * Tests how Value converts, logs, compares and holds what it is given. The first test sends a
 * table of values through Conversions, which tries eight target types and joins the results into
 * one text, where "-" means that there is no conversion. TryTo reports that by an empty result,
 * whereas To falls back to a default and may log it. The other tests check how long a held object
 * lives and how texts of different lengths are copied.
 */
#include "engine/values/Value.h"

#include "engine/TestEngine.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {
namespace {

// The gaps leave numbers without a name, such as 0 and 12, and the small type refuses 300 and -1.
enum class Size : uint8_t { Small = 1, Large = 7 };

template<class T>
std::string Shown(const std::optional<T>& value) {
    // Prints through Value again, so dates and members appear as Value itself writes them.
    return value ? Value(*value).To<std::string>() : "-";
}

// Each value as bool, int, byte, double, text, character, date and member of an enumeration.
std::string Conversions(const Value& value) {
    // The order of these calls is that of the columns in the table below.
    return fmt::format("{} | {} | {} | {} | {} | {} | {} | {}", Shown(value.TryTo<bool>()), Shown(value.TryTo<int>()),
                       Shown(value.TryTo<uint8_t>()), Shown(value.TryTo<double>()), Shown(value.TryTo<std::string>()),
                       Shown(value.TryTo<char16_t>()), Shown(value.TryTo<DateTime>()), Shown(value.TryTo<Size>()));
}

TEST(Value, ConvertsWhereItHasAMeaning) {
    const TestEngine engine;
    struct Case {
        Value value;
        const char* expected;
    };
    // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4. What is out of range gives
    // nothing: 300 is no byte and 3000000000 no int. A comma may group digits for a double, so
    // "1,250" is 1250, but not for an int. Dates count from 1/1/0001, so 86400 seconds, one day,
    // give 1/2/0001.
    for (const auto& [value, expected] : std::initializer_list<Case>{
             {{}, "- | - | - | - | - | - | - | -"},
             {true, "True | 1 | 1 | 1 | True | - | - | Small"},
             {7, "True | 7 | 7 | 7 | 7 | \a | - | Large"},
             {0.0, "False | 0 | 0 | 0 | 0 | - | - | 0"},
             {300, "True | 300 | - | 300 | 300 | \u012C | - | -"},
             {-1, "True | -1 | - | -1 | -1 | - | - | -"},
             {3'000'000'000u, "True | - | - | 3000000000 | 3000000000 | - | - | -"},
             {2.5, "True | 2 | 2 | 2.5 | 2.5 | - | - | -"},
             {3.5f, "True | 4 | 4 | 3.5 | 3.5 | - | - | -"},
             {1e12, "True | - | - | 1000000000000 | 1000000000000 | - | - | -"},
             {1e15, "True | - | - | 1E+15 | 1E+15 | - | - | -"},
             {NAN, "True | - | - | NaN | NaN | - | - | -"},
             {"12", "- | 12 | 12 | 12 | 12 | - | - | 12"},
             {" -7 ", "- | -7 | - | -7 |  -7  | - | - | -"},
             {"12.5", "- | - | - | 12.5 | 12.5 | - | - | -"},
             {"1,250", "- | - | - | 1250 | 1,250 | - | - | -"},
             {" TRUE ", "True | - | - | - |  TRUE  | - | - | -"},
             {"Large", "- | - | - | - | Large | - | - | Large"},
             {"Small,Large", "- | - | - | - | Small,Large | - | - | Large"},
             {"large", "- | - | - | - | large | - | - | -"},
             {"x", "- | - | - | - | x | x | - | -"},
             {u'\u0416', "- | 1046 | - | - | \u0416 | \u0416 | - | -"},
             {Size::Large, "True | 7 | 7 | 7 | Large | \a | - | Large"},
             {"2/28/2024 6:05:00 PM", "- | - | - | - | 2/28/2024 6:05:00 PM | - | 2/28/2024 6:05:00 PM | -"},
             {DateTime::FromSeconds(86400), "- | - | - | - | 1/2/0001 12:00:00 AM | - | 1/2/0001 12:00:00 AM | -"},
             {MakeShared<ValueList>(), "- | - | - | - | - | - | - | -"},
         }) {
        EXPECT_EQ(Conversions(value), expected);
    }
}

TEST(Value, LogsWhatFailsButNotWhatIsMissing) {
    TestEngine engine;
    EXPECT_EQ(Value("abc").To(5), 5);
    // TakeLog also empties the log, so each of these checks sees just the message of the call
    // before it.
    EXPECT_EQ(engine.TakeLog(), "\"abc\" is no whole number of this size");
    EXPECT_EQ(Value(2.5).To(Size::Small), Size::Small);
    EXPECT_EQ(engine.TakeLog(), "\"2.5\" is no Size");
    // A missing value, or a map where a number is wanted, gives the default without a message.
    EXPECT_EQ(Value().To(5), 5);
    EXPECT_EQ(Value(MakeShared<ValueMap>()).To(5), 5);
    EXPECT_EQ(engine.TakeLog(), "");
}

TEST(Value, HoldsObjectsAsTheirHolderDoes) {
    TestEngine engine;
    Scenes::Create("scene");
    SceneObject& object = SceneObject::Create("object");
    const Value reference{Ref(&object)};
    EXPECT_EQ(reference.To<Ref<SceneObject>>(), &object);
    // An object of another class reads as null, not as an error.
    EXPECT_EQ(reference.To<Ref<Scene>>(), nullptr);
    object.DestroyNow();
    // The value holds a mere reference, which doesn't keep the object alive.
    EXPECT_EQ(reference.Target(), nullptr);

    Value list = MakeShared<ValueList>();
    // Watches the list without holding it, so after the change below copy is its one holder.
    const Ref<ValueList> held = list.List();
    const Value copy = list;
    list = 5;
    EXPECT_EQ(copy.List(), held.Get());
    EXPECT_EQ(list.List(), nullptr);
}

// Texts stand in place up to 23 bytes.
TEST(Value, KeepsTextsOfAnyLength) {
    std::vector<Value> values;
    for (size_t length = 0; length < 40; ++length) values.emplace_back(std::string(length, 'x'));
    const std::vector<Value> copies = values;
    // The originals go before the copies are read, so a copy that leaned on their bytes would
    // fail.
    values.clear();
    for (size_t length = 0; length < 40; ++length) EXPECT_EQ(copies[length].Text(), std::string(length, 'x'));
    // These pairs differ by one character in length: 22 and 23 stand in place, 30 and 31 don't.
    // Both forms must take the length into account.
    EXPECT_NE(copies[22], copies[23]);
    EXPECT_NE(copies[30], copies[31]);
    EXPECT_EQ(copies[30], Value(std::string(30, 'x')));
    EXPECT_EQ(Value(std::string_view()), Value(""));  // a view of nothing at all
}

}  // namespace
}  // namespace Engine
