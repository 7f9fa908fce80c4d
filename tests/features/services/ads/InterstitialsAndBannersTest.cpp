#include <gmock/gmock.h>

#include "engine/assets/Template.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rect.h"
#include "gui/windows/GUIController.h"
#include "items/TestInventory.h"
#include "player/profile/PlayerData.h"
#include "services/ads/BannersTolvar.h"
#include "services/ads/InterstitialReward.h"
#include "services/ads/TestAdServices.h"
#include "services/ads/UIVideoClip.h"

namespace Tolvar::SDK {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Interstitials, TheTimerShowsOneAfterEachCooldownUnlessBlocked) {
    TestAdServices game({}, {"inter"});
    game.Start<InterstitialsManager>(
        R"("disabled": false, "autoShow": true, "initialCooldown": 30, "onLoadCooldown": 10, "cooldownTime": 100)");
    // Start has used 4 of the 30 initial seconds, hence 26. Each round looks just before and just
    // after the deadline: for 100, nothing after 95 seconds and one ad by 101.
    for (const int seconds : {26, 100}) {
        game.Wait(seconds - 5);
        EXPECT_THAT(game.TakeCalls("Show"), IsEmpty());
        game.Wait(6);
        EXPECT_THAT(game.TakeCalls("Show"), ElementsAre("Show inter "));
        game.End();
    }
    InterstitialsTolvar::SetBlock(true);
    game.Wait(200);
    EXPECT_THAT(game.TakeCalls("Show"), IsEmpty());
    InterstitialsTolvar::SetBlock(false);
    // The test allows up to 61 seconds after unblocking and doesn't demand an ad at once, although
    // the cooldown ran out during the block.
    game.Wait(61);
    EXPECT_THAT(game.TakeCalls("Show"), ElementsAre("Show inter "));
}

TEST(Interstitials, TheTimerGoesOnWhileNoneIsAllowed) {
    TestAdServices game({}, {"inter"});
    game.Start<InterstitialsManager>(
        R"("disabled": false, "autoShow": true, "initialCooldown": 10, "onLoadCooldown": 0, "minLevel": 2)");
    // With the 4 seconds of Start, 24 have passed, well beyond the initial 10, so only the level
    // can hold the ad back.
    game.Wait(20);
    EXPECT_THAT(game.TakeCalls("Show"), IsEmpty());
    game.Get().SetLevel(2);
    game.Wait(61);
    EXPECT_THAT(game.TakeCalls("Show"), ElementsAre("Show inter "));
}

TEST(Interstitials, OnlyTheExactClassOfATrackedWindowShowsOne) {
    for (const bool isExact : {true, false}) {
        TestAdServices game({}, {"inter"});
        game.Start<InterstitialsManager>(
            fmt::format(R"("disabled": false, "initialCooldown": 0, "onLoadCooldown": 0, "trackedWindows": ["{}"])",
                        isExact ? "UIVideoClip" : "WindowBase"));
        auto& window = SceneObject::Create("window").Add<UIVideoClip>();
        window.Open();
        window.Close();
        game.Wait(1);
        // The window's class name is passed on as the ad's tag. Tracking "WindowBase" must not
        // match a UIVideoClip, so that round expects no calls.
        EXPECT_EQ(game.TakeCalls("Show inter UIVideoClip").size(), isExact ? 1 : 0);
    }
}

TEST(Interstitials, ThePlayersChoiceIsSavedAndBeatsTheRemoteSwitch) {
    TestAdServices game({}, {"inter"});
    PlayerData::Set("remote", Json::Read(R"({"no_inter": "true", "inter_cooldown": "600"})"));
    game.Create(R"({"type": "RemoteConfigData"})");
    auto& manager = game.Start<InterstitialsManager>(R"("disabled": false)");
    // The remote values win over the manager's own "disabled": false until the player chooses.
    EXPECT_TRUE(InterstitialsTolvar::Disabled());
    EXPECT_EQ(manager.CoolDownTime(), 600);

    InterstitialsTolvar::SetDisabled(false);
    InterstitialsTolvar::ShowInterstitial();
    game.End();
    EXPECT_EQ(manager.NextShow(), Deadline::In(7200));
    const ProfileDictionary saved = game.Save();
    InterstitialsTolvar::SetDisabled(true);
    // 10,000 seconds outlast the 7200 of the saved deadline. Loading must therefore set a fresh
    // wait of 180 seconds, and restore the choice saved before SetDisabled(true).
    game.PassTime(10'000);
    game.Load(saved);
    EXPECT_FALSE(InterstitialsTolvar::Disabled());
    EXPECT_EQ(manager.NextShow(), Deadline::In(180));
}

TEST(Interstitials, OnlyAShownOneBringsAGiftAndADialogThatLeadsToTheBank) {
    TestInventory game;
    TestItems::Fill(SceneObject::Create("gift").Add<InterstitialReward>(), R"({"rewardItems": ["items#coin 5"]})");
    GUIController::Elements dialog;
    int bankPage = -1;
    GUIController::CallDialog.Add(&game.Get(), [&](const GUIController::DialogRequest& r) { dialog = r.elements; });
    GUIController::CallBank.Add(&game.Get(), [&](int id, GUIController::AdsSticker sticker) {
        bankPage = id;
        EXPECT_EQ(sticker, GUIController::AdsSticker::Shown);
    });
    game.Step();
    // The failed ad comes first, while the dialog is still empty and no coins are owned. The
    // ASSERT on the size protects dialog.back() below, which needs an element.
    for (const bool isOK : {false, true}) {
        InterstitialsTolvar::OnInterShown.Raise({isOK, "interstitial", "test"});
        game.Step(4, 0.25);
        EXPECT_EQ(game.Count("coin"), isOK ? 5 : 0);
        ASSERT_EQ(dialog.size(), isOK ? 2 : 0);
    }
    dynamic_cast<GUIController::ButtonDefault&>(*dialog.back()).Action();
    EXPECT_EQ(bankPage, Item::GemID());
}

TEST(Banners, CycleFromTheirLevelOnAndMakeSpace) {
    TestAdServices game({}, {}, {"banner"});
    game.sdk.isTablet = true;
    game.Write("space.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas", "key": "canvas"},
        {"type": "UIBannerSpace", "_scaler": "#canvas"}]}})");
    const SceneObject& space = Assets::Get<Template>("space")->Spawn();
    const Rect& rect = *space.Find<Rect>();
    const Canvas& canvas = *space.Find<Canvas>();
    game.Start<BannersTolvar>(R"("minLevel": 2, "showTime": 20)");
    EXPECT_THAT(game.TakeCalls("Show"), IsEmpty());

    game.Get().SetLevel(2);
    // The empty prefix takes every call. The check above has already dropped those made during the
    // start, so the level change alone must cause this one.
    EXPECT_THAT(game.TakeCalls(""), ElementsAre("ShowBanner banner"));
    game.Wait(19);
    // The size is relative to the anchors, so a negative height means the area shrank. The
    // banner's 90 is divided by the scale factor to get canvas units.
    EXPECT_FLOAT_EQ(rect.SizeAgainstAnchors().y, -90 / canvas.ScaleFactor());
    game.Wait(10);
    EXPECT_THAT(game.TakeCalls(""), ElementsAre("HideBanner banner"));
    EXPECT_EQ(rect.SizeAgainstAnchors().y, 0);
    // The banner was still up after 19 seconds, gone by 29, and must be back by 31.
    game.Wait(2);
    EXPECT_THAT(game.TakeCalls(""), ElementsAre("ShowBanner banner"));
}

}  // namespace Tolvar::SDK
