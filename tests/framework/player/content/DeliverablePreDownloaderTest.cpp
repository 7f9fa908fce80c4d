/*
 * Checks that content is fetched ahead of need once the condition of its group holds, here level
 * 3. Each test spawns the component with one group and then changes the level, the catalogue or
 * the profile.
 */
#include "player/content/DeliverablePreDownloader.h"

#include "player/content/TestDelivery.h"

namespace Tolvar::SDK {
namespace {

class DeliverablePreDownloaderTest : public testing::Test {
protected:
    DeliverablePreDownloaderTest() {
        game.Offer("sand.txt", "sand", "beach");
        game.Offer("rock.txt", "rock", "cave");
        game.OpenCatalogue();
    }

    DeliverablePreDownloader& Spawn() {
        return game.Spawn<DeliverablePreDownloader>(
            R"("contents": [{"condition": {"type": "ConditionLevel", "Level": 3},
            "assetLabels": ["beach"], "assetReferences": ["rock.txt"]}])");
    }
    static bool Has(const char* file) { return !Catalogue::PathOf(file).empty(); }

    TestDelivery game;
};

TEST_F(DeliverablePreDownloaderTest, DownloadsTheLabelsOfAGroupOnceItsConditionHolds) {
    Spawn();
    game.Step(64);
    game.Get().SetLevel(3);
    // The download doesn't start at once: 30 steps after the level change the file is still
    // missing.
    game.Step(30);
    EXPECT_FALSE(Has("sand.txt"));
    EXPECT_TRUE(StepUntil([] { return Has("sand.txt"); }));
    // The group also names rock.txt as a reference, but only its labels are downloaded.
    EXPECT_FALSE(Has("rock.txt"));
}

TEST_F(DeliverablePreDownloaderTest, TriesAgainAfterTheNextProfileLoad) {
    // Without a catalogue the attempt fails silently. The reload keeps level 3, as it saves the
    // profile first, and starts another attempt.
    Catalogue::Reset();
    game.Get().SetLevel(3);
    Spawn();
    game.Step(64);
    EXPECT_EQ(game.TakeLog(), "");
    game.OpenCatalogue();
    game.Reload();
    EXPECT_TRUE(StepUntil([] { return Has("sand.txt"); }));
}

TEST_F(DeliverablePreDownloaderTest, StopsWatchingWhenItIsDestroyed) {
    int readyCount = 0;
    DeliverablePreDownloader::Content::OnReady.Add(&game.Get(), [&] { ++readyCount; });
    Spawn().GetObject().DestroyNow();
    game.Get().SetLevel(3);
    game.Reload();
    EXPECT_EQ(readyCount, 0);
}

}  // namespace
}  // namespace Tolvar::SDK
