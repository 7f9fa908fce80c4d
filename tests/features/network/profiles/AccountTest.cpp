#include "network/profiles/Account.h"

#include "core/runtime/Messages.h"
#include "engine/input/Pointers.h"
#include "gui/windows/GUIController.h"
#include "network/profiles/TownHistory.h"
#include "network/TestAccount.h"
#include "player/profile/SavedMoment.h"

namespace Tolvar::SDK::Network {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// An account whose town may be offered to the player, who presses the dialog's buttons.
class TownsOfAnAccount : public ScriptedServerTest {
protected:
    enum Button { SavedTown = 1, ThisTown };
    /// A state that this device has never seen.
    static constexpr int64_t Foreign = 900'000'000'000'000'000;

    TownsOfAnAccount() {
        GUIController::CallDialog.Add(
            &player, [this](const GUIController::DialogRequest& request) { dialog = request.elements; });
        answers["Profile/Save"] = {Data(OneProfile)};
        answers["Profile/New"] = {Data(R"("pid": 5)")};
    }

    /// Returns the answer to a registration or an upload that describes profile 3.
    static std::string Describe(const std::string& town, int level, int64_t lastState, int userId = 7) {
        return fmt::format(R"("id": {}, "list": [{{"id": 3}}], "profile": )"
                           R"({{"id": 3, "level": {}, "town": "{}", "played": {}}})",
                           userId, level, town, lastState);
    }
    /// Registers as a new run of the game does.
    void Start(const std::string& answer) {
        dialog.clear();
        Account::Init();
        Register(answer);
        Settle();
    }
    void Press(Button button) {
        dynamic_cast<GUIController::ButtonDefault&>(*std::exchange(dialog, {}).at(button)).Action();
        Settle();
    }
    /// Returns the last state in each upload, and empties the list.
    std::vector<int64_t> TakeUploads() {
        std::vector<int64_t> states;
        for (const Shared<JsonObject>& save : std::exchange(sent["Profile/Save"], {}))
            states.push_back(save->Get("played").To<int64_t>());
        return states;
    }

    Object player;
    GUIController::Elements dialog;
};

TEST_F(TownsOfAnAccount, TheSavedTownIsOfferedUnlessThisOneContinuesIt) {
    const int64_t before = TownHistory::LastState();
    PassTime(60);
    TestPlayer::Load({});
    Me().SetLevel(6);
    const std::string town = TownHistory::TownId();
    const int64_t begun = TownHistory::LastState();
    TownHistory::BeginState();
    const int64_t last = TownHistory::LastState();
    struct Case {
        const char* name;
        std::string answer;
        bool isAsked;
        size_t uploads;
    };
    for (const Case& c : {Case{"no town yet", R"("id": 7, "profile": {"id": 0, "level": 0})", false, 1},
                          Case{"this state", Describe(town, 6, last), false, 0},
                          Case{"a former state", Describe(town, 6, begun), false, 0},
                          Case{"a former state at another level", Describe(town, 8, begun), false, 1},
                          Case{"a state from before the list", Describe(town, 8, before), false, 1},
                          Case{"played on elsewhere", Describe(town, 5, Foreign), true, 0},
                          Case{"another town at a higher level", Describe("other", 7, begun), true, 0},
                          Case{"another town otherwise", Describe("other", 6, Foreign), false, 1}}) {
        SCOPED_TRACE(c.name);
        Start(c.answer);
        EXPECT_EQ(!dialog.empty(), c.isAsked);
        EXPECT_EQ(TakeUploads().size(), c.uploads);
    }
}

TEST_F(TownsOfAnAccount, ATownContinuesItsLastUploadIfItsSaveIsWhole) {
    const std::string data = fmt::format(R"({{"town": "a", "played": "{}", "states": "{} "}})", Foreign, Foreign - 1);
    // An impatient player taps while the town loads.
    Player::OnLoaded.Add(&player, [] { Pointers::OnPressBegins.Raise({}); });
    for (const bool isWhole : {true, false}) {
        StoreInMemory::isWhole = isWhole;
        TestPlayer::Load({{"cdt", data}, {"lvl", "6"}, {"ver", "1.5"}});
        Start(Describe("a", 6, Foreign));
        EXPECT_EQ(dialog.empty(), isWhole);
    }
}

TEST_F(TownsOfAnAccount, TheAnswerIsInTheSavesAndAnOpenQuestionComesBack) {
    Me().SetLevel(6);
    const std::string elsewhere = Describe(TownHistory::TownId(), 8, Foreign);
    Start(elsewhere);
    ASSERT_FALSE(dialog.empty());
    dialog.clear();
    Register(elsewhere);
    Settle();
    EXPECT_TRUE(dialog.empty()) << "it was closed in this run";

    Start(elsewhere);
    const int64_t last = TownHistory::LastState();
    Press(ThisTown);
    EXPECT_THAT(sent["Profile/Save"].back()->Get("states").Text(), testing::HasSubstr(std::to_string(Foreign)));
    EXPECT_GT(TakeUploads().back(), last) << "the other device knows the former state, and must ask in its turn";
    Start(elsewhere);
    EXPECT_TRUE(dialog.empty());
}

TEST_F(TownsOfAnAccount, ThePlayerIsAskedAgainIfAnotherDeviceHasPlayedOnSinceTheQuestion) {
    Me().SetLevel(6);
    const std::string town = TownHistory::TownId();
    Start(Describe(town, 8, Foreign));
    answers["Profile/Save"] = {Data(Describe(town, 8, Foreign + 1))};
    Me().Save();
    Settle();
    Press(ThisTown);
    EXPECT_FALSE(dialog.empty());
}

TEST_F(TownsOfAnAccount, ThePlayerMovesToTheSavedTownAndKeepsThisOne) {
    Me().SetLevel(4);
    const std::string town = TownHistory::TownId();
    answers["Profile/Load"] = {
        Data(fmt::format(R"("save": "{}", {})", StringUtils::Encode(Archive({{"lvl", "8"}, {"ver", "1.5"}})),
                         Describe("other", 8, Foreign)))};
    Start(Describe("other", 8, Foreign));
    Press(SavedTown);
    EXPECT_EQ(Me().Level(), 8);
    EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 3);
    std::vector<std::string> towns;
    for (const Shared<JsonObject>& save : sent["Profile/Save"]) towns.emplace_back(save->Get("town").Text());
    EXPECT_THAT(towns, ElementsAre(town, "other"));
    EXPECT_TRUE(TownHistory::Continues(Foreign));
    EXPECT_GT(TownHistory::LastState(), Foreign) << "it is older than the newest save, so the other device must ask";
}

TEST_F(TownsOfAnAccount, ASavedTownThatCanNotBeLoadedIsOfferedAgain) {
    Me().SetLevel(6);
    const std::string elsewhere = Describe(TownHistory::TownId(), 8, Foreign);
    answers["Profile/Save"] = {Data(elsewhere)};
    Start(elsewhere);
    Press(SavedTown);
    EXPECT_NE(TakeLog(), "");
    EXPECT_EQ(Me().Level(), 6);
    EXPECT_TRUE(dialog.empty());
    Register(elsewhere);
    Settle();
    EXPECT_FALSE(dialog.empty());
}

TEST_F(TownsOfAnAccount, ATownOfTheFirstVersionsGetsTheIdOfItsProfileAndIsAsOldAsItsSave) {
    PassTime(3600);
    const int64_t elsewhere = WallClock::Now().universal.ticks;
    const std::string lastSave = SavedMoment::Write(WallClock::Now().Local().PlusSeconds(-60));
    PassTime(3600);
    for (const int profile : {3, 2}) {
        SCOPED_TRACE(profile);
        TestPlayer::Load({{"ver", "1.5"}, {"last", lastSave}});
        ProfileDispatcher::SetTolvarProfileId(profile);
        Start(Describe("a", 1, elsewhere));
        EXPECT_EQ(TownHistory::TownId() == "a", profile == 3);
        EXPECT_EQ(!dialog.empty(), profile == 3);
    }
}

TEST_F(TownsOfAnAccount, AServerThatHasLostItsDataGetsTheTownAgain) {
    Me().SetLevel(6);
    Start(Describe(TownHistory::TownId(), 6, TownHistory::LastState()));
    answers["Profile/Save"] = {R"({"error": "unknown device"})", Data(OneProfile)};
    answers["Profile/Init"] = {Data(R"("id": 8, "profile": {"id": 0})")};
    Me().Save();
    Settle();
    EXPECT_NE(TakeLog(), "");
    EXPECT_EQ(TakeUploads().size(), 2u);
    EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 3);
}

TEST_F(TownsOfAnAccount, AGameThatWasLeftOpenLearnsFromItsUploadThatAnotherDeviceHasPlayedOn) {
    Me().SetLevel(6);
    answers["Profile/Save"] = {Data(Describe(TownHistory::TownId(), 8, Foreign))};
    Start(Describe(TownHistory::TownId(), 6, TownHistory::LastState()));
    EXPECT_TRUE(dialog.empty());
    Me().Save();
    Settle();
    EXPECT_FALSE(dialog.empty());
}

TEST_F(TownsOfAnAccount, AQuestionAboutAFormerAccountDoesNotAnswerThatOfTheNextOne) {
    Start(Describe(TownHistory::TownId(), 8, Foreign));
    const GUIController::Elements former = dialog;
    const std::string next = Describe(TownHistory::TownId(), 9, Foreign + 1, 8);
    Register(next);
    Settle();
    dialog = former;
    Press(ThisTown);
    Start(next);
    EXPECT_FALSE(dialog.empty());
}

TEST_F(TownsOfAnAccount, WhatIsEarnedDuringAnUploadIsUploadedBeforeAnotherTownIsPlayed) {
    answers["Profile/Load"] = {SaveAnswer(Archive({{"lvl", "8"}, {"ver", "1.5"}}))};
    Start(User);
    Me().SetLevel(6);
    Me().Save();
    ASSERT_TRUE(StepUntil([&] { return !sent["Profile/Save"].empty(); }));
    Me().SetLevel(7);
    ProfileDispatcher::Load(7, 4, 0);
    Settle();
    EXPECT_EQ(Me().Level(), 8);
    std::vector<std::string> levels;
    for (const Shared<JsonObject>& save : sent["Profile/Save"])
        levels.emplace_back(save->Get("info").Map()->Get("level").Text());
    EXPECT_THAT(levels, ElementsAre("6", "7", "8"));
}

TEST_F(TownsOfAnAccount, AFullAccountIsExplainedOnceAndWheneverThePlayerWantsANewTown) {
    Me().SetLevel(6);
    answers["Profile/Save"] = {R"({"error": "too many profiles"})"};
    Start(User);
    EXPECT_EQ(dialog.size(), 2u);
    dialog.clear();
    Me().Save();
    Settle();
    EXPECT_TRUE(dialog.empty());

    answers["Profile/Save"] = {Data(OneProfile)};
    answers["Profile/New"] = {R"({"error": "too many profiles"})"};
    ProfileDispatcher::NewProfile();
    Settle();
    EXPECT_EQ(dialog.size(), 2u);
    EXPECT_EQ(Me().Level(), 6);
}

TEST_F(TownsOfAnAccount, AnUploadThatIsMissedInTheBackgroundFollowsLater) {
    Start(User);
    Me().SetLevel(6);
    Delay::SetPaused(true);
    Me().Save();
    Settle();
    EXPECT_THAT(TakeUploads(), IsEmpty());
    Delay::SetPaused(false);
    Settle();
    EXPECT_EQ(TakeUploads().size(), 1u);
}

TEST_F(TownsOfAnAccount, QuittingUploadsTheTownEvenDuringAnotherUpload) {
    Start(User);
    Me().SetLevel(6);
    Me().Save();
    ASSERT_TRUE(StepUntil([&] { return !sent["Profile/Save"].empty(); }));
    Earn(5);
    const std::string town = TownHistory::TownId();
    Application::TellQuit();
    const std::vector<Shared<JsonObject>>& uploads = sent["Profile/Save"];
    ASSERT_EQ(uploads.size(), 2u);
    EXPECT_EQ(uploads[1]->Get("info").Map()->Get("coin").Text(), "5");
    EXPECT_EQ(uploads[1]->Get("town").Text(), town);
}

TEST_F(TownsOfAnAccount, QuittingBeforeANewTownIsSavedUploadsNothing) {
    Me().SetLevel(6);
    Start(User);
    EXPECT_EQ(TakeUploads().size(), 1u);
    const Object lesson;
    Player::CanSave.Add(&lesson, [](bool& canSave) {
        canSave = false;
        return std::string();
    });
    TestPlayer::Load({{"ver", "1.5"}, {"last_scn", "town"}});
    Application::TellQuit();
    EXPECT_THAT(TakeUploads(), IsEmpty());
}

TEST_F(TownsOfAnAccount, ATownWithADamagedSectionIsStillUploadedToItsProfile) {
    AllowErrors("Custom Data");
    ProfileDispatcher::SetTolvarProfileId(3);
    TestPlayer::Load({{"ver", "1.5"}, {"lvl", "6"}, {"cdt", "[1]"}});
    Start(Describe("a", 6, Foreign));
    Me().Save();
    Settle();
    ASSERT_FALSE(sent["Profile/Save"].empty());
    EXPECT_EQ(sent["Profile/Save"].back()->Get("town").Text(), "a");
}

TEST_F(TownsOfAnAccount, ACancelledNewTownLeavesNoTrace) {
    std::optional<GUIController::AwaitRequest> waiting;
    GUIController::CallAwait.Add(&player, [&](const GUIController::AwaitRequest& request) { waiting = request; });
    int messages = 0;
    Messages::OnMessageShowRequested.Add(&player, [&] { ++messages; });
    Me().SetLevel(6);
    Start(User);
    for (const std::string& answer : {std::string(), Data(R"("pid": 5)")}) {
        answers["Profile/New"] = {answer};
        ProfileDispatcher::NewProfile();
        waiting->onCancel();
        Await(waiting->task());
        Settle();
        EXPECT_EQ(Me().Level(), 6);
        EXPECT_EQ(messages, 0);
    }
}

TEST_F(TownsOfAnAccount, ACancelledDownloadIsNotPlayedByTheNextLoad) {
    answers["Profile/Load"] = {SaveAnswer(Archive({{"lvl", "8"}, {"ver", "1.5"}}))};
    std::optional<GUIController::AwaitRequest> waiting;
    GUIController::CallAwait.Add(&player, [&](const GUIController::AwaitRequest& request) { waiting = request; });
    Start(User);
    ProfileDispatcher::Load(7, 4, 1);
    Await(waiting->task());
    waiting->onCancel();

    answers["Profile/Load"] = {""};
    ProfileDispatcher::Load(7, 4, 2);
    Await(waiting->task());
    waiting->onDone();
    Settle();
    EXPECT_NE(TakeLog(), "");
    EXPECT_EQ(Me().Level(), 1);
}

}  // namespace
}  // namespace Tolvar::SDK::Network
