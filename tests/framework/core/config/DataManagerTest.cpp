#include "core/config/DataManager.h"

#include "engine/assets/TestContent.h"

namespace Tolvar::SDK {
namespace {

class MapSettings final : public Settings<MapSettings> {
public:
    static void Describe(TypeBuilder<MapSettings>& type) {
        type.Name("Tolvar.SDK.MapSettings").Base<Asset>().Field("width", &MapSettings::width);
    }
    int width = 10;
};

TEST(Settings, StandInAFileOfTheirNameOrHaveTheirDefaults) {
    for (const bool hasFile : {false, true}) {
        TestContent content;
        Type::Register<MapSettings>();
        if (hasFile) content.Write("MapSettings.json", R"({"type": "Tolvar.SDK.MapSettings", "width": 25})");
        EXPECT_EQ(MapSettings::Instance().width, hasFile ? 25 : 10);
        EXPECT_EQ(&MapSettings::Instance(), &MapSettings::Instance());
        EXPECT_EQ(content.engine.TakeLog(), "");
    }
}

}  // namespace
}  // namespace Tolvar::SDK
