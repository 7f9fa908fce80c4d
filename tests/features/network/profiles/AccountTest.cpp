#include "network/profiles/Account.h"

#include "core/runtime/Messages.h"
#include "gui/windows/GUIController.h"
#include "network/TestAccount.h"

namespace Tolvar::SDK::Network {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

/// An account whose town is offered to the player, who presses the dialog's buttons.
class TownsOfAnAccount : public ScriptedServerTest {
protected:
    enum Button { SavedTown = 1, ThisTown };

    TownsOfAnAccount() {
        GUIController::CallDialog.Add(
            &player, [this](const GUIController::DialogRequest& request) { dialog = request.elements; });
        answers["Profile/Save"] = {Data(OneProfile)};
        answers["Profile/New"] = {Data(R"("pid": 5)")};
        answers["Profile/Load"] = {SaveAnswer(Archive({{"lvl", "8"}, {"ver", "1.5"}}))};
    }

    static std::string Describe(int userId, int profileId, int level, int experience = 0, bool isBehind = false) {
        return fmt::format(R"("id": {}, "profile": {{"id": {}, "level": {}, "experience": {}, "is_behind": {}}})",
                           userId, profileId, level, experience, isBehind);
    }
    /// Registers with an account that last played the game profile `profileId`. If that is still empty, the first town
    /// gets it.
    void RegisterWith(int profileId, int level, int experience = 0, bool isBehind = false) {
        if (level == 0) answers["Profile/New"] = {Data(fmt::format(R"("pid": {})", profileId)), Data(R"("pid": 5)")};
        Register(Describe(7, profileId, level, experience, isBehind));
        Settle();
    }
    /// Registers as a new run of the game does.
    void StartAgainWith(int profileId, int level, int experience = 0, bool isBehind = false) {
        dialog.clear();
        Account::Init();
        RegisterWith(profileId, level, experience, isBehind);
    }
    void Press(Button button) {
        dynamic_cast<GUIController::ButtonDefault&>(*std::exchange(dialog, {}).at(button)).Action();
        Settle();
    }
    /// Returns the game profiles to which the game was uploaded, and empties the list. A negative id means that the
    /// save was not to become the newest one, and ten times the id that it was to do so in any case.
    std::vector<int> TakeUploads() {
        std::vector<int> profiles;
        for (const Shared<JsonObject>& save : std::exchange(sent["Profile/Save"], {}))
            profiles.push_back(save->Get("pid").To<int>() - save->Get("older").To<int>() +
                               10 * save->Get("newest").To<int>());
        return profiles;
    }

    Object player;
    GUIController::Elements dialog;
};

TEST_F(TownsOfAnAccount, ATownIsUploadedOnlyToItsOwnProfile) {
    struct Case {
        const char* name;
        int storedProfile, profile, savedLevel;
        bool isAsked;
        std::vector<int> uploads;
        int savedExperience = 0;
        bool isBehind = false;
    };
    for (const Case& c :
         {Case{"first registration", 0, 3, 0, false, {3}}, Case{"the same town", 3, 3, 6, false, {}},
          Case{"an older save of this town", 3, 3, 5, false, {3}}, Case{"another town", 2, 3, 6, false, {5}, 20},
          Case{"a town that is further on", 2, 3, 8, true, {}},
          Case{"this town, played on elsewhere", 3, 3, 8, true, {}},
          Case{"this town, played on elsewhere within the level", 3, 3, 6, true, {}, 20},
          Case{"this town, changed elsewhere without experience", 3, 3, 6, true, {}, 0, true},
          Case{"this town, played on here and elsewhere", 3, 3, 5, true, {}, 0, true}}) {
        SCOPED_TRACE(c.name);
        ProfileDispatcher::SetTolvarProfileId(c.storedProfile);
        Me().SetLevel(6);
        StartAgainWith(c.profile, c.savedLevel, c.savedExperience, c.isBehind);
        EXPECT_EQ(!dialog.empty(), c.isAsked);
        dialog.clear();
        EXPECT_EQ(TakeUploads(), c.uploads);
    }
}

TEST_F(TownsOfAnAccount, ThePlayerMovesToTheSavedTownAndKeepsThisOne) {
    Me().SetLevel(4);
    RegisterWith(3, 8);
    Me().Save();
    Settle();
    EXPECT_THAT(TakeUploads(), IsEmpty());
    Player::OnLoaded.Add(&player, [] {
        EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 0) << "after a kill, the next start must not mix up the towns";
    });
    Press(SavedTown);
    EXPECT_EQ(Me().Level(), 8);
    EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 3);
    EXPECT_THAT(TakeUploads(), ElementsAre(5, 3));
}

TEST_F(TownsOfAnAccount, AFailedDownloadKeepsThisTownAndTheOffer) {
    // The server considers the device up to date as soon as it has requested the other device's state of the town.
    for (const auto& [storedProfile, savedLevel] : {std::pair{0, 8}, std::pair{3, 4}}) {
        SCOPED_TRACE(savedLevel);
        ProfileDispatcher::SetTolvarProfileId(storedProfile);
        ProfileDispatcher::SetOfferedProfileId(0);
        Me().SetLevel(4);
        StartAgainWith(3, savedLevel, 0, true);
        answers["Profile/Load"] = {""};
        Press(SavedTown);
        EXPECT_NE(TakeLog(), "");
        EXPECT_EQ(Me().Level(), 4);
        EXPECT_THAT(TakeUploads(), IsEmpty());
        RegisterWith(3, savedLevel);
        EXPECT_FALSE(dialog.empty());
    }
}

TEST_F(TownsOfAnAccount, AnOfferStaysOpenUntilThePlayerHasATown) {
    Player::OnLoaded.Add(&player, [](Player& loaded) {
        if (loaded.Level() == 13) throw std::runtime_error("broken save");
    });
    answers["Profile/Load"] = {SaveAnswer(Archive({{"lvl", "13"}, {"ver", "1.5"}}))};
    struct Case {
        const char* name;
        int storedProfile;
        bool isAnswered;
        int upload;  // as in TakeUploads
    };
    for (const Case& c :
         {Case{"another town, closed", 0, false, 5}, Case{"another town, can't be loaded", 0, true, 5},
          Case{"the same town, closed", 3, false, -3}, Case{"the same town, can't be loaded", 3, true, -3}}) {
        SCOPED_TRACE(c.name);
        ProfileDispatcher::SetTolvarProfileId(c.storedProfile);
        Me().SetLevel(6);
        StartAgainWith(3, 13);
        if (c.isAnswered) {
            Press(SavedTown);
            EXPECT_THAT(TakeLog(), testing::HasSubstr("broken save"));
        } else {
            dialog.clear();
            Me().Save();
            Settle();
        }
        EXPECT_EQ(Me().Level(), 6);
        EXPECT_THAT(TakeUploads(), AllOf(Not(IsEmpty()), Each(c.upload)));

        StartAgainWith(3, 13);
        EXPECT_EQ(sent["Profile/Init"].back()->Get("profile_id").Whole(), 3);
        Press(ThisTown);
        const int profile = c.storedProfile == 0 ? 5 : 3;
        EXPECT_THAT(TakeUploads(), ElementsAre(profile == 3 ? 30 : 5));
        StartAgainWith(profile, 6);
        EXPECT_EQ(sent["Profile/Init"].back()->Get("profile_id").Whole(), profile);
        EXPECT_TRUE(dialog.empty());
    }
}

TEST_F(TownsOfAnAccount, ATownWhoseProfileWasDeletedElsewhereGetsANewOne) {
    ProfileDispatcher::SetTolvarProfileId(2);
    ProfileDispatcher::SetOfferedProfileId(3);
    Me().SetLevel(6);
    RegisterWith(3, 8);
    answers["Profile/Save"] = {R"({"error": "access denied"})", Data(OneProfile)};
    Press(SavedTown);
    EXPECT_NE(TakeLog(), "");
    EXPECT_EQ(Me().Level(), 6);
    EXPECT_EQ(sent["Profile/Init"].back()->Get("profile_id").Whole(), 2);
    Press(SavedTown);
    EXPECT_EQ(Me().Level(), 8);
    EXPECT_THAT(TakeUploads(), ElementsAre(2, 5, 3));
}

TEST_F(TownsOfAnAccount, ATownIsRecognisedAfterTheDeviceHasUsedAnotherAccount) {
    ProfileDispatcher::SetTolvarProfileId(2);
    Me().SetLevel(6);
    Register(fmt::format(R"("id": 7, "profile": {{"id": 3, "level": 6, "town": "{}"}})", Account::TownId()));
    Settle();
    EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 3);

    // Two devices may both have played the town before it got its id.
    Register(R"("id": 7, "profile": {"id": 3, "level": 5, "town": "first"})");
    Settle();
    EXPECT_EQ(sent["Profile/Save"].back()->Get("town").Text(), "first");
    EXPECT_THAT(TakeUploads(), ElementsAre(3));
}

TEST_F(TownsOfAnAccount, ATownThatIsDeletedElsewhereIsSavedAgainInTheSameRun) {
    ProfileDispatcher::SetTolvarProfileId(3);
    Me().SetLevel(6);
    RegisterWith(3, 6);
    answers["Profile/Save"] = {R"({"error": "access denied"})", Data(OneProfile)};
    answers["Profile/Init"] = {Data(Describe(7, 4, 5))};
    Me().Save();
    Settle();
    EXPECT_NE(TakeLog(), "");
    EXPECT_THAT(TakeUploads(), ElementsAre(3, 5));
}

TEST_F(TownsOfAnAccount, AServerThatWouldMakeAnOlderStateTheNewestGetsItAsAnotherTown) {
    ProfileDispatcher::SetTolvarProfileId(3);
    Me().SetLevel(6);
    answers["Profile/Save"] = {R"({"error": "access denied"})", Data(OneProfile)};
    RegisterWith(3, 8);
    Press(SavedTown);
    EXPECT_EQ(Me().Level(), 8);
    EXPECT_THAT(TakeUploads(), ElementsAre(-3, 5, 3));
}

TEST_F(TownsOfAnAccount, ThePlayersChoiceCountsAlsoWhileTheGameRegistersAgain) {
    for (const auto& [storedProfile, level, upload] : {std::tuple{2, 5, 2}, std::tuple{3, 8, 30}}) {
        SCOPED_TRACE(storedProfile);
        ProfileDispatcher::SetTolvarProfileId(storedProfile);
        ProfileDispatcher::SetOfferedProfileId(3);
        Me().SetLevel(6);
        StartAgainWith(3, 8);
        answers["Profile/Init"] = {Data(Describe(7, 3, 8)), Data(Describe(7, storedProfile, level))};
        Account::Current().Connect();
        Press(ThisTown);
        EXPECT_TRUE(dialog.empty());
        EXPECT_EQ(ProfileDispatcher::OfferedProfileId(), 0);
        EXPECT_THAT(TakeUploads(), ElementsAre(upload));
    }
}

TEST_F(TownsOfAnAccount, WhatIsEarnedDuringAnUploadIsUploadedBeforeAnotherTownIsPlayed) {
    RegisterWith(3, 0);
    Me().SetLevel(6);
    Me().Save();
    ASSERT_TRUE(StepUntil([&] { return !sent["Profile/Save"].empty(); }));
    Me().SetLevel(7);
    ProfileDispatcher::Load(7, 4, 0);
    Settle();
    EXPECT_EQ(Me().Level(), 8);
    EXPECT_THAT(TakeUploads(), ElementsAre(3, 3, 4));
}

TEST_F(TownsOfAnAccount, ALongBreakComparesTheTownsBeforeTheNextUpload) {
    Me().SetLevel(6);
    StartAgainWith(3, 0);
    TakeUploads();
    answers["Profile/Init"] = {Data(Describe(7, 3, 8))};
    Me().Save();
    Player::OnNewSession.Raise(Me());
    Settle();
    EXPECT_FALSE(dialog.empty());
    Me().Save();
    Settle();
    EXPECT_THAT(TakeUploads(), ElementsAre(-3));
}

TEST_F(TownsOfAnAccount, ASignInAsksOnlyAboutAnotherAccount) {
    AllowErrors("GetSocial");  // there is no such network
    RegisterWith(3, 8);
    Press(SavedTown);
    for (const int user : {7, 8}) {
        answers["Social/Init"] = {Data(Describe(user, user - 4, 9))};
        Await(ProfileController::OnLogin("net", "ann", "Ann", ""));
        Settle();
        EXPECT_EQ(dialog.empty(), user == 7);
    }
}

TEST_F(TownsOfAnAccount, AQuestionAboutAFormerAccountAnswersNothingInTheNextOne) {
    RegisterWith(3, 8);
    const GUIController::Elements former = dialog;
    Register(Describe(8, 4, 9));
    Settle();
    ASSERT_EQ(ProfileDispatcher::OfferedProfileId(), 4);
    for (const Button button : {ThisTown, SavedTown}) {
        dialog = former;
        Press(button);
        EXPECT_EQ(ProfileDispatcher::OfferedProfileId(), 4);
        EXPECT_EQ(Me().Level(), 1);
    }
}

TEST_F(TownsOfAnAccount, AFullAccountIsExplainedOnceAndWheneverThePlayerWantsANewTown) {
    Me().SetLevel(6);
    answers["Profile/New"] = {R"({"error": "too many profiles"})"};
    RegisterWith(3, 5);
    EXPECT_EQ(dialog.size(), 2u);
    dialog.clear();
    Me().Save();
    Settle();
    EXPECT_TRUE(dialog.empty());
    answers["Profile/New"] = {Data(R"("pid": 5)")};
    Me().Save();
    Settle();
    EXPECT_THAT(TakeUploads(), ElementsAre(5));

    answers["Profile/New"] = {R"({"error": "too many profiles"})"};
    ProfileDispatcher::NewProfile();
    Settle();
    EXPECT_EQ(dialog.size(), 2u);
    EXPECT_EQ(Me().Level(), 6);
}

TEST_F(TownsOfAnAccount, ATownThatThePlayerKeepsGetsItsOwnProfileOnceTheServerAnswers) {
    Me().SetLevel(2);
    RegisterWith(3, 8);
    answers["Profile/New"] = {"", Data(R"("pid": 5)")};
    Press(ThisTown);
    EXPECT_THAT(TakeUploads(), IsEmpty());
    Me().Save();
    Settle();
    EXPECT_THAT(TakeUploads(), ElementsAre(5));
}

TEST_F(TownsOfAnAccount, AnUploadThatIsMissedInTheBackgroundFollowsLater) {
    RegisterWith(3, 0);
    Me().SetLevel(6);
    Delay::SetPaused(true);
    Me().Save();
    Settle();
    EXPECT_THAT(TakeUploads(), IsEmpty());
    Delay::SetPaused(false);
    Settle();
    EXPECT_THAT(TakeUploads(), ElementsAre(3));
}

TEST_F(TownsOfAnAccount, QuittingUploadsTheTownEvenDuringAnotherUpload) {
    RegisterWith(3, 0);
    Me().SetLevel(6);
    Me().Save();
    ASSERT_TRUE(StepUntil([&] { return !sent["Profile/Save"].empty(); }));
    Earn(5);
    Application::TellQuit();
    EXPECT_EQ(sent["Profile/Save"].back()->Get("info").Map()->Get("coin").Text(), "5");
    EXPECT_THAT(TakeUploads(), ElementsAre(3, 3));
}

TEST_F(TownsOfAnAccount, ACancelledNewTownLeavesNoTrace) {
    std::optional<GUIController::AwaitRequest> waiting;
    GUIController::CallAwait.Add(&player, [&](const GUIController::AwaitRequest& request) { waiting = request; });
    int messages = 0;
    Messages::OnMessageShowRequested.Add(&player, [&] { ++messages; });
    Me().SetLevel(6);
    RegisterWith(3, 0);
    for (const auto& [answer, deletions] : {std::pair{std::string(), 0u}, {Data(R"("pid": 5)"), 1u}}) {
        answers["Profile/New"] = {answer};
        ProfileDispatcher::NewProfile();
        waiting->onCancel();
        Await(waiting->task());
        Settle();
        EXPECT_EQ(Me().Level(), 6);
        EXPECT_EQ(messages, 0);
        EXPECT_EQ(sent["Profile/Delete"].size(), deletions);
    }
    EXPECT_EQ(TakeUploads().back(), 3);
}

TEST_F(TownsOfAnAccount, ACancelledDownloadIsNotPlayedByTheNextLoad) {
    std::optional<GUIController::AwaitRequest> waiting;
    GUIController::CallAwait.Add(&player, [&](const GUIController::AwaitRequest& request) { waiting = request; });
    RegisterWith(3, 0);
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
