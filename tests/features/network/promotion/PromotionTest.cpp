#include <gmock/gmock.h>

#include "core/facades/TestStatistics.h"
#include "core/runtime/Messages.h"
#include "engine/assets/Template.h"
#include "engine/canvas/TextureImage.h"
#include "engine/http/LoopbackServer.h"
#include "engine/time/Time.h"
#include "items/TestInventory.h"
#include "network/promotion/BannerButtons.h"
#include "network/promotion/BannerReward.h"
#include "network/promotion/BannerRouter.h"
#include "network/promotion/BannerWindows.h"
#include "network/promotion/TestPictures.h"
#include "network/server/NetworkConfig.h"
#include "network/Types.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// A player, and a server with two games: "Kite" has a still banner, and "<b>Pond" has an animated icon.
class Promotion : public testing::Test, protected TestInventory {
protected:
    // The pixel at the corner differs from the rest, so that a test can recognise the order of the
    // stored bytes. "kite.jpg" is in fact a PNG, so the ending of a name says nothing about its
    // format.
    Promotion() {
        RegisterNetworkTypes();
        BannerEvents::SubscribeEvents();
        Gpu::Pixels picture(100, 50, Gpu::PixelFormat::Rgb24, {1, 2, 3, 255});
        picture.Set(0, 0, {9, 8, 7, 255});
        const auto still = picture.EncodePng(), animated = MakeTestGif(12, std::vector<TestGifFrame>(120, {12, 1}));
        served = {
            {"art3.json",
             Config({Game(1, "Kite", 10, R"({"filecode": "kite", "percent": 1})"),
                     Game(2, "<b>Pond", 90, R"({"filecode": "pond", "percent": 1, "type": 1, "format": "gif"})")})},
            {"kite.jpg", {still.begin(), still.end()}},
            {"pond.gif", {animated.begin(), animated.end()}}};
    }

    static std::string Game(int id, const std::string& name, int percent, const std::string& files) {
        return fmt::format(R"({{"game_id": {0}, "name": "{1}", "bundle": "game{0}", "percent": {2},
                               "store_link": "https://example.org/{0}", "files": [{3}]}})",
                           id, name, percent, files);
    }
    static std::string Config(const std::vector<std::string>& games) {
        return fmt::format(R"({{"data": [{}]}})", fmt::join(games, ", "));
    }
    void Serve(const std::string& name, std::string body) {
        // The server's handler reads the same map under this lock.
        const std::scoped_lock lock(mutex);
        served[name] = std::move(body);
    }
    int RequestsFor(std::string_view name) const {
        const auto matches = [&](const LoopbackServer::Request& request) { return request.path.ends_with(name); };
        return static_cast<int>(std::ranges::count_if(server.Requests(), matches));
    }

    // The object stays inactive until its fields are filled, so that the router starts with the
    // address and the level already set.
    BannerRouter& AddRouter(int level = 1) {
        SceneObject& object = SceneObject::Create("router");
        object.SetActive(false);
        Fill(object.Add<BannerRouter>(),
             fmt::format(R"({{"ServerURL": "{}", "level": {}, "InstallRewards": ["items#coin 100"]}})",
                         server.Url("/content/"), level));
        object.SetActive(true);
        return *BannerRouter::Instance();
    }
    BannerRouter& Download() {
        BannerRouter& router = AddRouter();
        // The icon is requested before the banner, so once a banner is ready, the icon has had its
        // turn too.
        EXPECT_TRUE(StepUntil([&] { return !router.ReadyGames(PromoType::lanscape).empty(); }));
        Step(2);
        return router;
    }
    /// Steps through `seconds` of game time, slowly enough for the server and the disk to keep up.
    void Run(double seconds) {
        const double end = Time::RealNow() + seconds;
        StepUntil([&] { return Time::RealNow() >= end; });
    }
    SceneObject& Spawn(const std::string& object) {
        Write("layout.json", R"({"object": )" + object + "}");
        return Assets::Get<Template>("layout")->Spawn();
    }
    // A missing file reads as an empty text, which tests use to wait for a file or to see that it
    // is gone.
    static std::string Stored(const char* name) { return Files::ReadText(LoadedBase::BasePath() + name); }

    // Members are built in this order and destroyed in reverse. The folder has to exist before the
    // device that is given its path, and the server comes last because its handler uses the mutex
    // and the map.
    TemporaryFolder data;
    DeviceStandIn phone{{.packageId = "town", .version = "1.5", .dataFolder = data.path}};
    std::mutex mutex;
    std::map<std::string, std::string> served;
    LoopbackServer server{[this](const LoopbackServer::Request& request) -> LoopbackServer::Answer {
        const std::scoped_lock lock(mutex);
        // Looks at the part after the last slash, so "/content/images/pond.gif" finds "pond.gif"
        // whatever folder the router asks for. Unknown names get 404.
        const auto found = served.find(request.path.substr(request.path.rfind('/') + 1));
        return found != served.end() ? LoopbackServer::Answer{.body = found->second} : LoopbackServer::Answer{404};
    }};
};

// Used alone or as a child of a larger layout, where other components refer to it as "#banner".
constexpr const char* BannerLayout = R"({"key": "banner", "components": [{"type": "Rect"},
    {"type": "TextureImage", "key": "image"}, {"type": "GifSprite"},
    {"type": "BannerButton", "img": "#image", "rewardIcons": ["#gift"]}], "children": [{"key": "gift", "name": "gift"}]})";

}  // namespace

TEST_F(Promotion, DownloadsFromItsLevelOnAndUsesTheCacheAfterwards) {
    BannerRouter& router = AddRouter(2);
    ASSERT_TRUE(StepUntil([&] { return router.AllGames().size() == 2; }));
    // The player is below level 2, so the list alone may be requested; the three seconds give a
    // wrong picture request time to arrive.
    Run(3);
    ASSERT_EQ(server.Requests().size(), 1);
    EXPECT_EQ(server.Requests()[0].path, "/content/ANDROID/town/art3.json");
    EXPECT_FALSE(BannerRouter::Initialized());

    Get().SetLevel(2);
    ASSERT_TRUE(StepUntil([] { return !Stored("kite.ra2").empty(); }));
    EXPECT_EQ(server.Requests()[1].path, "/content/images/pond.gif");
    EXPECT_EQ(Stored("pond.gif"), served["pond.gif"]);
    const std::string pixels = Stored("kite.ra2");
    // The file holds the pixels with three bytes each, 100 * 50 * 3 = 15000, and then the width
    // and height in two bytes each, low byte first: 64 00 is 100 and 32 00 is 50. The expected
    // text needs its length of 10, because it contains zero bytes.
    EXPECT_EQ(pixels.size(), 15004);
    EXPECT_EQ(pixels.substr(0, 6) + pixels.substr(15000), std::string("\x09\x08\x07\x01\x02\x03\x64\x00\x32\x00", 10));

    // A later run finds the list in the profile and the pictures on the device.
    BannerRouter::Click(BannerRouter::GetRandomIcon());
    // The click has to be in the profile before the router goes, since the next one reads its list
    // from there. It can choose "Kite" at once, requests the picture no second time and still
    // knows that "pond" was clicked.
    Save();
    router.GetObject().DestroyNow();
    BannerRouter::Reset();
    BannerRouter& next = AddRouter();
    EXPECT_EQ(BannerRouter::GetRandomBanner().game->Name, "Kite");
    ASSERT_TRUE(StepUntil(BannerRouter::Initialized));
    EXPECT_EQ(RequestsFor("kite.jpg"), 1);
    EXPECT_EQ(next.GetGame(2)->LastClickName, "pond");
}

TEST_F(Promotion, AConfigurationDeletesWhatItLeavesOutAndCannotReachOtherFiles) {
    BannerRouter& router = Download();
    Files::Write(data / "victim.ra2", "precious");
    // Without a usable list the games stay; otherwise one bad answer would delete all downloaded
    // pictures.
    for (const char* harmless : {"{}", R"({"data": []})", R"({"data": 5})"}) {
        router.Deserialize(ValueMap::FromJson(harmless));
        EXPECT_EQ(router.AllGames().size(), 2) << harmless;
    }
    // A number, an entry without an id and a game with percent 0 are skipped, which leaves game 2.
    // Its codes contain slashes and are refused, because a code becomes part of a file name and
    // could lead out of the folder to the file written above. "Kite" is no longer listed, so its
    // picture is deleted.
    router.Deserialize(ValueMap::FromJson(
        Config({"7", R"({"name": "no id"})", Game(3, "Zero", 0, ""),
                Game(2, "Pond", 5, R"({"filecode": "../../victim"}, {"filecode": "a/b", "percent": 1}, null, [])")})));
    ASSERT_EQ(router.AllGames().size(), 1);
    EXPECT_TRUE(router.GetGame(2)->PromoFiles().empty());
    EXPECT_EQ(Stored("kite.ra2"), "");
    EXPECT_EQ(Files::ReadText(data / "victim.ra2"), "precious");
}

TEST_F(Promotion, ABadDownloadIsTriedFiveTimesAndNeverStored) {
    // One picture is cut off and the other is no picture at all, so both arrive completely as
    // downloads and fail only when they are decoded.
    Serve("pond.gif", served["pond.gif"].substr(0, 3100));
    Serve("kite.jpg", std::string(5000, 'x'));
    AddRouter();
    ASSERT_TRUE(StepUntil([&] { return RequestsFor("kite.jpg") == 5; }));
    // Leaves time for a sixth try. The 11 requests are one for the list and five for each picture.
    Run(3);
    EXPECT_EQ(server.Requests().size(), 11);
    EXPECT_TRUE(Files::List(LoadedBase::BasePath()).empty());
    EXPECT_FALSE(BannerRouter::Initialized());
}

TEST_F(Promotion, AStillFileThatIsShorterThanItsSizeIsDeleted) {
    const auto file = MakeShared<LoadedPromo>("cut");
    Files::MakeFolder(LoadedBase::BasePath());
    // The last four bytes promise 100 by 50 pixels, which need 15000 bytes, but 4000 are there.
    // The file is deleted so that it can't fail again on the next reading.
    Files::Write(file->FullPath(), std::string(4000, 'x') + std::string("\x64\x00\x32\x00", 4));
    const auto read = Delay::Coroutine(file->GetTextureAsync());
    ASSERT_TRUE(StepUntil([&] { return !read.IsRunning(); }));
    EXPECT_FALSE(*read.Result());
    EXPECT_THAT(TakeLog(), HasSubstr("File will be delete."));
    EXPECT_FALSE(Files::Exists(file->FullPath()));
}

TEST_F(Promotion, TheChoiceFavoursWeightAndGamesNotShownLately) {
    BannerRouter& router = Download();
    const std::string kite = R"({"filecode": "kite", "percent": 1})";
    int lightPicks = 0;
    // Makes 300 rounds with two new ids each, so that no game carries over what was shown in an
    // earlier round. The list with game 1 alone removes the pair of the round before.
    for (int id = 10; id < 610; id += 2) {
        router.Deserialize(ValueMap::FromJson(R"({"data": [{"game_id": 1, "percent": 1}]})"));
        for (const auto& [offset, percent] : {std::pair{0, 90}, {1, 10}})
            router.GetGame(id + offset, true)->Deserialize(ValueMap::FromJson(Game(id + offset, "", percent, kite)));
        const Shared<GamePromo> first = BannerRouter::GetRandomBanner().game;
        // When the light game was chosen first, the heavy one has to follow, since the light one
        // was just shown.
        if (first->Percent == 10) {
            ++lightPicks;
            EXPECT_EQ(BannerRouter::GetRandomBanner().game->Percent, 90);
        }
        // A record without pictures forgets them, so that the next round doesn't delete the file.
        for (const Shared<GamePromo>& game : router.AllGames()) game->Deserialize(MakeShared<ValueMap>());
    }
    // The expected number is 40, and with the tolerance 20 to 60 picks pass, because the choice is
    // random.
    EXPECT_NEAR(lightPicks, 300 * 2 / 15, 20);
}

TEST_F(Promotion, AButtonShowsBothKindsOfPicturesAndReportsOnlyTheFirstTap) {
    Download();
    const RecordedStatistics& statistics = RecordedStatistics::Install();
    SceneObject& object = Spawn(BannerLayout);
    BannerButton& button = *object.Find<BannerButton>();
    // Waits until the picture is loaded, so that the texture returned belongs to this promo and
    // not to the previous one.
    const auto show = [&](const PromoChoice& promo) {
        const auto loading = Delay::Coroutine(button.Init(promo));
        EXPECT_TRUE(StepUntil([&] { return !loading.IsRunning(); }));
        return object.Find<TextureImage>()->GetTexture();
    };
    const Ref<Texture> firstFrame = show(BannerRouter::GetRandomIcon());
    EXPECT_EQ(statistics.name, "ICON_SHOW");
    // A frame of the test GIF lasts 0.25 seconds, so after 0.3 another one must be visible.
    Run(0.3);
    EXPECT_NE(object.Find<TextureImage>()->GetTexture(), firstFrame);

    const Ref<Texture> banner = show(BannerRouter::GetRandomBanner());
    // The same button showed an animation before. If that were still running, its 12 pixel wide
    // frames would replace the banner by now.
    Run(0.3);
    EXPECT_EQ(object.Find<TextureImage>()->GetTexture()->Width(), 100);
    EXPECT_FALSE(object.Child("gift")->IsActive()) << "the game isn't one whose installation can be checked";

    PointerEvent tap;
    button.OnPointerClick(tap);
    EXPECT_EQ(statistics.name, "BANNER_STORE");
    EXPECT_EQ(statistics.received, StatParameters{"kite"});
    // Overwrites the last event, so that a second report would be noticed. The second tap still
    // opens the store, which is why the link is expected twice below.
    Statistics::SetEvent("NOTHING");
    button.OnPointerClick(tap);
    EXPECT_EQ(statistics.name, "NOTHING");
    // Links with another scheme come from the server's list too and must not be passed to the
    // device, so they add no call.
    for (const char* link : {"file:///etc/passwd", "MAILTO:anna@example.org"}) {
        button.Shown().game->StoreLink = link;
        button.OnPointerClick(tap);
    }
    EXPECT_THAT(phone.calls, ElementsAre("Open https://example.org/1", "Open https://example.org/1"));

    BannerRouter::GetRandomBanner();
    EXPECT_FALSE(banner) << "the previous banner's texture is released";
}

TEST_F(Promotion, WindowsShowABannerOnlyIfThereIsOne) {
    SceneObject& root = Spawn(fmt::format(R"({{"children": [{}, {{"active": false, "components": [
        {{"type": "UISuperFriendly", "bannerButton": "#banner", "ViewModes": "#modes"}},
        {{"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{{"ModeName": "Banner"}}, {{"ModeName": "No banner"}}]}}]}},
        {{"active": false, "components": [{{"type": "InviteWindow", "bannerButton": "#banner"}}]}}]}})",
                                          BannerLayout));
    auto& pager = *root.FindBelow<UISuperFriendly>(Search::All);
    auto& invite = *root.FindBelow<InviteWindow>(Search::All);
    // Without a router there is no banner: the window switches to its second mode and the banner
    // button isn't active.
    pager.Open();
    EXPECT_EQ(pager.Find<ModeSwitcher>()->Mode(), 1);
    EXPECT_FALSE(root.FindBelow<BannerButton>());
    pager.Close();

    Download();
    pager.Open();
    EXPECT_EQ(pager.Find<ModeSwitcher>()->Mode(), 0);
    ASSERT_TRUE(StepUntil([&] { return pager.CurrentPromo()->Loaded(); }));
    // Holding the promo makes it possible to see after closing that its picture was released. The
    // invitation later loads the picture into this same object.
    const Shared<LoadedBase> shown = pager.CurrentPromo();
    pager.Close();
    EXPECT_FALSE(shown->Loaded());

    // A number and an unknown name both leave the window closed.
    invite.Open(Value(5));
    invite.Open(Value("Unknown"));
    EXPECT_EQ(TakeLog(), "Game banner was not found, window closed.");
    EXPECT_FALSE(invite.IsOpened());
    invite.Open(Value("Kite"));
    EXPECT_TRUE(invite.IsOpened());
    EXPECT_TRUE(StepUntil([&] { return shown->Loaded(); }));
}

TEST_F(Promotion, IconsPopUpInTheirRhythmAndTakeTurnsInABox) {
    SceneObject& root =
        Spawn(R"({"components": [{"type": "GifSprite", "image": "#image"}, {"type": "BannerRotatingButton"},
        {"type": "BannerRouterButton", "scaler": "#pop", "rotationPeriod": 1}], "children": [{"name": "icon", "components": [
        {"type": "Rect"}, {"type": "TextureImage", "key": "image"},
        {"type": "ScaleTween", "key": "pop", "duration": 0.1, "stages": [[0, 0, 1], [1, 1, 1]]}]}]})");
    auto& rotating = *root.Find<BannerRotatingButton>();
    EXPECT_FALSE(rotating.IsReady());
    Download();
    const SceneObject& icon = *root.Child("icon");
    // The first pop-up comes after 15 seconds and the next 30 seconds after the icon has vanished.
    // Half a second before the time it must still be hidden, at 14.5 and 29.5 seconds; one second
    // later it has to appear and then vanish by itself.
    for (const int seconds : {15, 30}) {
        PassTime(seconds - 1);
        Run(0.5);
        EXPECT_FALSE(icon.IsActive());
        PassTime(1);
        ASSERT_TRUE(StepUntil([&] { return icon.IsActive(); }));
        ASSERT_TRUE(StepUntil([&] { return !icon.IsActive(); }));
    }

    int refreshes = 0;
    rotating.OnRefreshed.Add(&root, [&] { ++refreshes; });
    ASSERT_TRUE(rotating.IsReady());
    // Two calls in a row must lead to one refresh. Game 2 is shown because it is the one with an
    // icon.
    for (int i = 0; i < 2; ++i) rotating.RefreshRotating();
    Run(0.1);
    EXPECT_EQ(refreshes, 1);
    EXPECT_EQ(rotating.Shown().game->GameID, 2);
}

TEST_F(Promotion, EachGameThatWasTappedAndThenInstalledPaysOnce) {
    BannerRouter& router = Download();
    router.Deserialize(ValueMap::FromJson(
        Config({Game(1, "A", 1, ""), Game(2, "<B>", 1, ""), Game(3, "Untapped", 1, ""), Game(4, "Absent", 1, "")})));
    // Games 1, 2 and 4 are tapped and 1, 2 and 3 are installed, so the reward is due for 1 and 2.
    // "GAME1" in capitals has to match the bundle "game1".
    for (const int id : {1, 2, 4}) BannerRouter::Click({router.GetGame(id), MakeShared<LoadedPromo>("code")});
    phone.packages = {"GAME1", "game2", "game3"};
    std::vector<std::string> dialogs;
    Messages::OnDialogRequested.Add(&router,
                                    [&](const Messages::Dialog& dialog) { dialogs.push_back(dialog.message); });
    const RecordedStatistics& statistics = RecordedStatistics::Install();

    // Pausing and resuming imitates the return from the store, where installations are checked.
    // The second round follows a reload and must pay nothing more: two games with 100 coins each
    // make 200, announced in a single dialog that leaves out the brackets of "<B>".
    for (int resumes = 0; resumes < 2; ++resumes) {
        Delay::SetPaused(true);
        Delay::SetPaused(false);
        Run(2);
        Reload();
    }
    EXPECT_EQ(Count("coin"), 200);
    EXPECT_THAT(dialogs, ElementsAre(testing::EndsWith("A, B")));
    EXPECT_TRUE(router.GetGame(3)->Installed && !router.GetGame(3)->Rewarded);
    // The tap on the absent game is kept, so a later installation can still be rewarded.
    EXPECT_TRUE(router.GetGame(4)->Clicked);
    BannerReward::OnRewardCollected.Raise(PromoType::icon, "code");
    EXPECT_EQ(statistics.name, "ICON_INSTALL");
}

}  // namespace Tolvar::SDK
