/*
 * Checks in what order and how fast the registry's handler makes views for new entities. Each case
 * configures a handler, makes four entities and records which views appear frame by frame.
 */
#include "entities/views/EntitiesShowHandler.h"

#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

TEST(EntitiesShowHandler, MakesAFewViewsInEachFrame) {
    struct Case {
        const char* handler;
        int perFrame;
        std::vector<std::string> frames;
    };
    // The default handler keeps the order of making. The viewport handler takes near (distance 1),
    // middle (4), then far (about 12.7), and with two per frame it is done one frame sooner.
    for (const Case& c : {Case{"EntitiesShowDefault", 1, {"", "far ", "near ", "middle "}},
                          Case{"EntitiesShowFromViewport", 1, {"", "near ", "middle ", "far "}},
                          Case{"EntitiesShowFromViewport", 2, {"", "near middle ", "far ", ""}}}) {
        SCOPED_TRACE(fmt::format("{} {}", c.handler, c.perFrame));
        std::string shown;
        TestEntities town(R"({"far": {"id": 1, "view": "views/house"}, "near": {"id": 2, "view": "views/house"},
                              "middle": {"id": 3, "view": "views/house"}, "hole": {"id": 4}})");
        town.Fill(town.Registry(), fmt::format(R"({{"showViewHandler": {{"type": "{}", "viewCreationPerFrame": {}}}}})",
                                               c.handler, c.perFrame));
        town.Step(5);
        EntityBase::OnEntityVisibility.Add(&town.Get(), [&](EntityView& view) { shown += view.Name() + " "; });
        town.Make("far", {9, 0, 9});
        town.Make("near", {1, 0, 0});
        // It must not use up a turn, or a frame would stay empty between the others.
        town.Make("hole", {2, 0, 0});  // has no view
        town.Make("middle", {0, 0, -4});
        std::vector<std::string> frames;
        for (int i = 0; i < 4; ++i) {
            // Noted before the step, so the first entry is what appeared during the making itself:
            // nothing.
            frames.push_back(std::exchange(shown, {}));
            town.Step();
        }
        EXPECT_EQ(frames, c.frames);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
