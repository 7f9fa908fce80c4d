/*
 * Checks that settings come from a file with the name of their type, or keep the defaults of their
 * fields without one, and that repeated calls give the same instance.
 */
#include "core/config/DataManager.h"

#include "engine/assets/TestContent.h"

namespace Tolvar::SDK {
namespace {

class GardenSettings final : public Settings<GardenSettings> {
public:
    static void Describe(TypeBuilder<GardenSettings>& type) {
        type.Name("Tolvar.SDK.GardenSettings").Base<Asset>().Field("width", &GardenSettings::width);
    }
    int width = 10;
};

TEST(Settings, StandInAFileOfTheirNameOrHaveTheirDefaults) {
    for (const bool hasFile : {false, true}) {
        // Fresh content for each pass, so the defaults of the first do not hide the file written
        // in the second.
        TestContent content;
        Type::Register<GardenSettings>();
        if (hasFile) content.Write("GardenSettings.json", R"({"type": "Tolvar.SDK.GardenSettings", "width": 25})");
        EXPECT_EQ(GardenSettings::Instance().width, hasFile ? 25 : 10);
        EXPECT_EQ(&GardenSettings::Instance(), &GardenSettings::Instance());
        EXPECT_EQ(content.engine.TakeLog(), "");
    }
}

}  // namespace
}  // namespace Tolvar::SDK
