#include "entities/views/EntitiesShowHandler.h"

#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

TEST(EntitiesShowHandler, MakesAsManyViewsAsAFrameHasTimeFor) {
    struct Case {
        const char* handler;
        int seconds;
        std::vector<std::string> frames;
    };
    for (const Case& c : {Case{"EntitiesShowDefault", 0, {"", "far ", "near ", "middle "}},
                          Case{"EntitiesShowFromViewport", 0, {"", "near ", "middle ", "far "}},
                          Case{"EntitiesShowFromViewport", 9, {"", "near middle far ", "", ""}}}) {
        SCOPED_TRACE(fmt::format("{} {}", c.handler, c.seconds));
        std::string shown;
        TestEntities town(R"({"far": {"id": 1, "view": "views/house"}, "near": {"id": 2, "view": "views/house"},
                              "middle": {"id": 3, "view": "views/house"}, "hole": {"id": 4}})");
        town.Fill(town.Registry(), fmt::format(R"({{"showViewHandler": {{"type": "{}", "secondsPerFrame": {}}}}})",
                                               c.handler, c.seconds));
        town.Step(5);
        EntityBase::OnEntityVisibility.Add(&town.Get(), [&](EntityView& view) { shown += view.Name() + " "; });
        town.Make("far", {9, 0, 9});
        town.Make("near", {1, 0, 0});
        town.Make("middle", {0, 0, -4});
        std::vector<std::string> frames;
        for (int i = 0; i < 4; ++i) {
            frames.push_back(std::exchange(shown, {}));
            town.Step();
        }
        EXPECT_EQ(frames, c.frames);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
