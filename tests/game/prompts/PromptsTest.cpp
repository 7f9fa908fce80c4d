#include "core/data/PlayerPrefs.h"
#include "core/facades/TestAds.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/time/Time.h"
#include "game/prompts/QuitWindow.h"
#include "game/prompts/UIReturnRewardWindow.h"
#include "game/prompts/UIVoteInterface.h"
#include "game/settings/UISettingsInterface.h"
#include "game/Types.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/TestItemWindows.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* PromptWindows = R"(
    {"name": "back", "components": [{"type": "Button", "key": "take"}, {"type": "UIReturnRewardWindow",
        "takeReward": "#take", "doubleReward": "#double", "rewardItems": ["items#gem 5"]}],
     "children": [{"components": [{"type": "Button", "key": "double"}]}]},
    {"name": "vote", "components": [{"type": "UIVoteInterface", "hintText": "#hint", "reportButton": "#report",
        "voteButton": "#rate", "showDelay": 0, "showCondition": {"type": "ConditionLevel", "Level": 7}}],
     "children": [{"components": [{"type": "Label", "key": "hint"}, {"type": "Button", "key": "report"}]},
                  {"name": "rate", "components": [{"type": "Button", "key": "rate"}]}]},
    {"name": "quit", "components": [{"type": "QuitWindow"}]})";

class Prompts : public testing::Test, public TestItemWindows {
protected:
    Prompts() : TestItemWindows(PromptWindows, Records, Game::RegisterGameTypes) { Reload(); }
};

TEST_F(Prompts, AReturningRewardIsAtMostDoubledEvenIfTheWindowClosesDuringTheVideo) {
    TestAds& ads = TestAds::Install();
    auto& window = Part<UIReturnRewardWindow>("back");
    window.TryShowUI();
    Step(5);
    ASSERT_TRUE(window.IsOpened());
    window.DoubleReward();
    window.Close();
    EXPECT_EQ(Count("gem"), 5);
    ads.Finish();
    Step(2);
    EXPECT_EQ(Count("gem"), 10);
}

TEST_F(Prompts, AReturningRewardWaitsForAVideoNoLongerThanPlanned) {
    auto& window = Part<UIReturnRewardWindow>("back");
    window.TryShowUI();
    for (const int passed : {-86'400, 240}) {
        PassTime(passed);
        Step(10);
        EXPECT_FALSE(window.IsOpened());
    }
    PassTime(1);
    Step(10);
    EXPECT_TRUE(window.IsOpened());
}

TEST_F(Prompts, AReturningRewardIsOfferedAtEachStartUntilItIsTaken) {
    TestAds::Install();
    auto& window = Part<UIReturnRewardWindow>("back");
    const ProfileDictionary old = Save();
    PassTime(10 * 86'400);
    Load(old);
    ASSERT_FALSE(window.IsOpened());
    for (const bool isDue : {true, false}) {
        Reload();
        Step(10);
        EXPECT_EQ(window.IsOpened(), isDue);
        if (isDue) window.TakeReward();
    }
    EXPECT_EQ(Count("gem"), 5);
}

TEST_F(Prompts, TheRequestToRateComesOnceForAProfile) {
    auto& window = Part<UIVoteInterface>("vote");
    Get().SetLevel(7);
    Step(10);
    ASSERT_TRUE(window.IsOpened());
    Part<Button>("vote/rate").OnClick.Raise();
    EXPECT_FALSE(window.IsOpened());
    Reload();
    Step(10);
    EXPECT_FALSE(window.IsOpened());
}

TEST_F(Prompts, AnUnwrittenSaveIsToldOnceAndSoIsItsEnd) {
    std::vector<std::string> told;
    GUIController::CallDialog.Add(&Get(), [&] { told.emplace_back("dialog"); });
    Messages::OnMessageShowRequested.Add(&Get(), [&](const std::string& text) { told.push_back(text); });
    for (const bool isWritten : {true, false, false, true, true, false}) {
        StoreInMemory::isWritten = ReadyFuture(isWritten);
        Get().Save();
        Step(6);
    }
    EXPECT_THAT(told, testing::ElementsAre("dialog", testing::HasSubstr("save_works_again"), "dialog"));
    GUIController::CallDialog.Clear();
    Messages::OnMessageShowRequested.Clear();
}

TEST_F(Prompts, TheBackKeyQuitsOnlyWhenNoWindowIsOpen) {
    GUIManager::OnReturn.Raise(true);
    EXPECT_THAT(device.calls, testing::IsEmpty());
    GUIManager::OnReturn.Raise(false);
    EXPECT_THAT(device.calls, testing::ElementsAre("GoToBackground"));
    EXPECT_FALSE(Part<QuitWindow>("quit").IsOpened());
}

TEST_F(Prompts, AReportEscapesThePlayersText) {
    AddDatabase("NetworkConfig", R"({"type": "NetworkConfig", "helpEmail": "help@example.org"})");
    UISettingsInterface::MakeReport("a&bcc=b");
    ASSERT_EQ(device.calls.size(), 1u);
    EXPECT_THAT(device.calls[0], testing::StartsWith("Open mailto:help@example.org?subject=Issue"));
    EXPECT_EQ(std::ranges::count(device.calls[0], '&'), 1);
}

TEST_F(Prompts, AReportLeavesOutAProfileThatIsTooLongForALink) {
    AddDatabase("NetworkConfig", R"({"type": "NetworkConfig", "helpEmail": "help@example.org"})");
    const ServiceFolders preferences;
    for (const size_t length : {1'000, 200'000}) {
        PlayerPrefs::SetString("data_0", std::string(length, 'Q'));
        UISettingsInterface::MakeReport("help");
    }
    ASSERT_EQ(device.calls.size(), 2u);
    EXPECT_TRUE(device.calls[0].ends_with("QQQ"));
    EXPECT_FALSE(device.calls[1].ends_with("QQQ"));
}

TEST_F(Prompts, AHostingPagePausesTheGameOnlyInAWindow) {
    auto& gateway = SceneObject::Create("gateway").Add<WebGLGateway>();
    Get().SetLevel(50);
    Time::SetScale(0);
    device.fullScreen = true;
    gateway.ExtMessage("pause");
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_THAT(device.calls, testing::IsEmpty());
    device.fullScreen = false;
    gateway.ExtMessage("pause");
    EXPECT_EQ(StoreInMemory::stored.at("lvl"), "50");
    EXPECT_THAT(device.calls, testing::ElementsAre("GoToBackground"));
}

}  // namespace
}  // namespace Tolvar::SDK
