#include "engine/assets/ContentFolders.h"
#include "engine/assets/TestOffer.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/drawing/Sprite.h"
#include "engine/TestEngine.h"
#include "engine/time/WallClock.h"
#include "game/Run.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/UIAssetLoader.h"
#include "player/content/DownloadRequestWindow.h"
#include "player/scenes/PlayerSceneManager.h"
#include "player/scenes/SceneConnections.h"

namespace Tolvar::SDK {
namespace {

/// The whole game with its shipped content, from the boot screen on.
class DeliveredIsland : public testing::Test {
protected:
    void Start() {
        WallClock::Set({DateTime::FromUnix(1'780'308'000), 0, false});  // it stands still, so nothing ripens
        run.emplace(Game::RunSettings{.contentFolders = folder.path + ':' + ContentFolders::Shipped(),
                                      .storeFolder = folder / "store",
                                      .startsLessons = false});
        ASSERT_TRUE(Arrives());
    }
    /// Steps long frames until the scene change has ended.
    bool Arrives() {
        return StepUntil([this] {
            run->Step(0.25);
            return PlayerSceneManager::Phase() == PlayerSceneManager::LoadingPhase::Loaded;
        });
    }
    /// Steps frames until objects stop coming and going. Views appear over many frames on a slow machine.
    void Settle() {
        constexpr int CalmFrames = 20, MostFrames = 2000;
        for (int frame = 0, calm = 0; frame < MostFrames && calm < CalmFrames; ++frame) {
            const int before = Tracked::Count();
            run->Step(0.1);
            calm = Tracked::Count() == before ? calm + 1 : 0;
        }
    }
    static Ref<Texture> IslandPicture() {
        const Ref<Sprite> turtle = Assets::Get<Sprite>("atlas/island#turtle");
        return turtle ? turtle->Picture() : nullptr;
    }

    TemporaryFolder folder;
    DeviceStandIn device{{.version = "1.0", .dataFolder = folder / "data"}};
    TestEngine engine;
    std::optional<Game::Run> run;
};

TEST_F(DeliveredIsland, TwentyTripsLeaveNothingBehind) {
    std::vector<Ref<Texture>> textures;
    const auto listener = MakeOwned<Asset>();
    Assets::OnLoaded.Add(listener.Get(), [&](Asset& asset) {
        if (Texture* const texture = Type::Cast<Texture>(&asset)) textures.emplace_back(texture);
    });
    Start();
    std::pair<int, ptrdiff_t> early, counts;
    constexpr int RoundTrips = 10;
    for (int round = 1; round <= RoundTrips; ++round) {
        for (const std::string place : {"island", "town"}) {
            ASSERT_TRUE(SceneConnectionData::PathfindNext(place));
            PlayerSceneManager::Load(place);
            ASSERT_TRUE(Arrives());
            ASSERT_EQ(static_cast<bool>(IslandPicture()), place == "island");
        }
        // Pools fill during the first two stays in the town.
        if (round > 2 && round != RoundTrips) continue;
        Settle();
        counts = {Tracked::Count(), std::ranges::count_if(textures, [](const auto& texture) { return !!texture; })};
        if (round == 2) early = counts;
    }
    // Loads are paced by real time, so the walkers and effects are at different points when the two counts are taken,
    // and a short-lived object may be in only one of them. A leak adds at least one object in each later round.
    EXPECT_LT(counts.first - early.first, RoundTrips - 2);
    EXPECT_EQ(counts.second, early.second);
    EXPECT_FALSE(Files::FolderExists(folder / "data/downloaded")) << "installed files are read in place";
}

TEST_F(DeliveredIsland, IsDownloadedFromAServerAfterThePlayerAgrees) {
    std::atomic<bool> isBroken = true;
    const LoopbackServer server([&, offered = ContentFolders::Installed("delivery")](const auto& request) {
        LoopbackServer::Answer answer = ServeFile(offered, request);
        if (isBroken && request.path.ends_with(".pixels")) answer.body.back() ^= 1;
        return answer;
    });
    const auto agreeTo = [](const std::string& title) {
        ASSERT_TRUE(StepUntil([] { return static_cast<bool>(DownloadRequestWindow::Instance()); }));
        const SceneObject& panel = *DownloadRequestWindow::Instance()->GetObject().Descendant("canvas/panel");
        EXPECT_EQ(panel.FindBelow<Label>()->Text(), title);
        EXPECT_EQ(PlayerSceneManager::ActiveScene()->Name(), "town");
        panel.Child("continue")->Find<Button>()->Click();
    };
    Files::Write(folder / "ccdAddress.txt", server.Url());
    Start();
    Settle();
    PlayerSceneManager::Load("island");
    agreeTo("A small download");
    EXPECT_EQ(server.Requests().size(), 1u) << "only the catalogue is fetched without consent";
    agreeTo("The download failed");
    isBroken = false;
    EXPECT_TRUE(GUIManager::GetOpened<UIAssetLoader>());
    ASSERT_TRUE(Arrives());
    EXPECT_TRUE(IslandPicture());
    EXPECT_FALSE(GUIManager::GetOpened<UIAssetLoader>());
}

}  // namespace
}  // namespace Tolvar::SDK
