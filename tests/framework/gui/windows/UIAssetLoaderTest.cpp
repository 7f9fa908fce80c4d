/*
 * Checks a loading window that gets a list of load operations and a completion callback, stays
 * open until they are over, and publishes their joint progress and a guess whether the wait will
 * be short. The fixture keeps its own handles to hand-driven loads, so a test moves them by
 * writing `progress` and then steps the game. The last case loads a real asset reference instead.
 */
#include "gui/windows/UIAssetLoader.h"

#include "gui/windows/TestWindows.h"

namespace Tolvar::SDK {
namespace {

struct ManualLoad final : LoadOperation {
    explicit ManualLoad(double start) : progress(start) {}
    bool IsOver() const override { return progress >= 1; }
    double Progress() const override { return progress; }

    double progress;
};

class UIAssetLoaderTest : public testing::Test {
protected:
    using Order = UIAssetLoader::Order;

    UIAssetLoaderTest() { game.Begin(); }

    bool Open(Order order, std::initializer_list<double> progresses) {
        loads.clear();
        for (const double progress : progresses) loads.push_back(MakeShared<ManualLoad>(progress));
        return window.Open(Count(), order, std::vector<Shared<LoadOperation>>(loads.begin(), loads.end()));
    }
    void FinishLoads() {
        for (const Shared<ManualLoad>& load : loads) load->progress = 1;
        game.Step(2);
    }
    Action<> Count() {
        return Action<>(&window, [this] { ++completions; });
    }

    TestWindows game;
    // Initialised before the constructor body calls `Begin`, so the manager finds the window.
    UIAssetLoader& window = game.Add<UIAssetLoader>();
    std::vector<Shared<ManualLoad>> loads;
    int completions = 0;
};

TEST_F(UIAssetLoaderTest, StaysOpenAndShowsProgressUntilAllLoadsAreOver) {
    EXPECT_FALSE(Open(Order::Parallel, {}));
    // Parallel averages the three: (1 + 0.4 + 1) / 3. Sequence stops counting at the first
    // unfinished load: (1 + 0.4) / 3.
    for (const auto& [order, progress] : {std::pair{Order::Parallel, 2.4 / 3}, {Order::Sequence, 1.4 / 3}}) {
        ASSERT_TRUE(Open(order, {1, 0.4, 1}));
        game.Step(2);
        EXPECT_DOUBLE_EQ(window.Progress.Value(), progress);
        window.Close();
        EXPECT_TRUE(window.IsOpened());
        FinishLoads();
        EXPECT_FALSE(window.IsOpened());
        EXPECT_EQ(std::exchange(completions, 0), 1);
    }
}

TEST_F(UIAssetLoaderTest, EstimatesWhetherALoadIsQuick) {
    struct Case {
        double progress;
        int frames;  // of 1/64 s
        bool isQuick;
    };
    // Time spent divided by progress gives the expected total: 30/64 s at 0.5 makes 0.94 s, 34/64
    // s makes 1.06 s, 8/64 s at 0.1 makes 1.25 s. At zero progress there is nothing to divide by,
    // so the time spent has to decide.
    for (const Case& c :
         {Case{0, 5, true}, Case{0, 8, false}, Case{0.1, 8, false}, Case{0.5, 30, true}, Case{0.5, 34, false}}) {
        Open(Order::Parallel, {c.progress});
        game.Step(c.frames);
        EXPECT_EQ(window.IsQuickLoad.Value(), c.isQuick) << c.progress << " after " << c.frames;
        FinishLoads();
    }
}

TEST_F(UIAssetLoaderTest, LogsAFailedLoadAndGoesOn) {
    std::vector assets{AssetReference<Asset>("desert")};
    ASSERT_TRUE(window.Open(Count(), Order::Sequence, assets));
    game.Step(3);
    EXPECT_EQ(completions, 1);
    EXPECT_THAT(game.TakeLog(), testing::HasSubstr("desert"));
}

}  // namespace
}  // namespace Tolvar::SDK
