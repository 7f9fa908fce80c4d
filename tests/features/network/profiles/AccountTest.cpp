#include "network/profiles/Account.h"

#include "gui/windows/GUIController.h"
#include "network/TestAccount.h"

namespace Tolvar::SDK::Network {
namespace {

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

    /// Registers with an account that last played the game profile `profileId`.
    void RegisterWith(int profileId, int level) {
        Register(fmt::format(R"("id": 7, "profile": {{"id": {}, "level": {}}})", profileId, level));
        Settle();
    }
    void Press(Button button) {
        dynamic_cast<GUIController::ButtonDefault&>(*std::exchange(dialog, {}).at(button)).Action();
        Settle();
    }
    /// Returns the game profiles to which the game was uploaded, and empties the list.
    std::vector<int> TakeUploads() {
        std::vector<int> profiles;
        for (const Shared<JsonObject>& save : std::exchange(sent["Profile/Save"], {}))
            profiles.push_back(save->Get("pid").To<int>());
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
    };
    for (const Case& c :
         {Case{"first registration", 0, 3, 0, false, {3}}, Case{"the same town", 3, 3, 6, false, {}},
          Case{"an older save of this town", 3, 3, 5, false, {3}}, Case{"another town", 2, 3, 6, false, {5}},
          Case{"a town that is further on", 2, 3, 8, true, {}},
          Case{"this town, played on elsewhere", 3, 3, 8, true, {}}}) {
        SCOPED_TRACE(c.name);
        ProfileDispatcher::SetTolvarProfileId(c.storedProfile);
        Me().SetLevel(6);
        RegisterWith(c.profile, c.savedLevel);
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
    Press(SavedTown);
    EXPECT_EQ(Me().Level(), 8);
    EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 3);
    EXPECT_THAT(TakeUploads(), ElementsAre(5, 3));
}

TEST_F(TownsOfAnAccount, AFailedDownloadKeepsThisTownAndTheOffer) {
    Me().SetLevel(4);
    RegisterWith(3, 8);
    answers["Profile/Load"] = {""};
    Press(SavedTown);
    EXPECT_NE(TakeLog(), "");
    EXPECT_EQ(Me().Level(), 4);
    EXPECT_THAT(TakeUploads(), IsEmpty());
    RegisterWith(3, 8);
    EXPECT_FALSE(dialog.empty());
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
