/*
 * Fills a small record table from JSON and checks lookups by number and by name, the numbering of
 * added records and access through the shared instance.
 */
#include "core/config/MiniDatabase.h"

#include "core/TestCore.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {
namespace {

struct ButtonKind : MiniDatabaseSettings {
    static void Describe(TypeBuilder<ButtonKind>& type) {
        type.Base<MiniDatabaseSettings>().Field("sound", &ButtonKind::sound);
    }
    std::string sound = "tap";
};

class ButtonKinds final : public MiniDatabase<ButtonKind> {};

TEST(MiniDatabase, FindsRecordsByNumberAndName) {
    TestCore core;
    auto& kinds = SceneObject::Create("kinds").Add<ButtonKinds>();
    FieldContext context;
    ReadFields(
        kinds,
        *Json::Read(R"({"AllSettings": [{"Name": "soft", "Index": 3}, {"Name": "loud", "Index": 1, "sound": "pop"},
                              {"Name": "late", "Index": 3}]})")
             .Map(),
        context);
    const auto database = MiniDatabase<ButtonKind>::Instance();
    // Both "soft" and "late" carry Index 3; the record listed first wins.
    EXPECT_EQ(database->Item(3)->Name, "soft");
    EXPECT_EQ(database->Item("loud")->sound, "pop");
    EXPECT_EQ(database->Item(-1), nullptr);
    EXPECT_EQ(database->Item(2), nullptr);
    // Each call adds a record numbered one above the highest: 3 leads to 4 here, the next call
    // makes 5, and MaxID then reports 5. Reordering these lines changes the numbers.
    EXPECT_EQ(database->CreateNew().Index, 4);
    EXPECT_EQ(database->CreateNew().Name, "new ButtonKind");
    EXPECT_EQ(database->MaxID(), 5);
    EXPECT_EQ(ButtonKinds::GetInstance(kinds.GetType()), database);
}

}  // namespace
}  // namespace Tolvar::SDK
