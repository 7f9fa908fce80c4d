/*
 * Runs registration, friend lists, saves, visits and avatars against a scripted server and checks
 * what the game keeps when an answer is unusable. A test puts the coming answers into `answers`
 * under the request's name, signs in with `Register`, starts an action and lets steps and game
 * time pass until the work is done. `sent` then shows which requests were made, while the player,
 * the store in memory and `ProfileDispatcher` show the result. Answers are used in the order of
 * their list, so the order of requests matters. Coins and levels serve as marks that tell one game
 * from another.
 */
#include "network/profiles/ProfileController.h"

#include "core/runtime/Messages.h"
#include "engine/gpu/Pixels.h"
#include "network/profiles/AvatarsController.h"
#include "network/TestAccount.h"

namespace Tolvar::SDK::Network {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using CloudProfiles = ScriptedServerTest;

TEST_F(CloudProfiles, RetriesEachFailedRegistrationOnceAndKeepsTheDeviceIdUnlessItIsRefused) {
    struct Case {
        std::string answer;
        bool isRefused = false;
    };
    // The error text decides what a refusal is: "banned" counts as one even beside a usable id,
    // while "technical works" is treated like an unreadable answer and keeps the device id. The
    // other answers are empty, cut off, without data, or have a value of the wrong kind.
    for (const Case& c : {Case{""}, Case{"<html>"}, Case{R"({"data": {"vsign": -1, "id")"}, Case{"{}"},
                          Case{R"({"error": "technical works"})"}, Case{Data(R"("id": [], "profile": 5)")},
                          Case{Data(R"("id": 7, "gl_data": {"server_time": ["noon"]})")},
                          Case{R"({"error": "banned"})", true}, Case{Data(R"("id": 7, "error": "banned")"), true}}) {
        SCOPED_TRACE(c.answer);
        // Read again for each case, because a refusal changes the id and the next case must
        // compare with the new one.
        const std::string device = ProfileDispatcher::TolvarDeviceId();
        sent.clear();
        answers["Profile/Init"] = {c.answer, Data(User)};
        Await(ProfileController::InitTask());
        PassTime(4);
        Step(20);
        EXPECT_FALSE(ProfileController::IsInitializing());
        EXPECT_EQ(sent["Profile/Init"].size(), 1u);
        // The clock stands at 4 seconds before this loop and goes to 9, 14 and 19. The repeat has
        // to fall into this span, and the two requests counted below are the failed one and its
        // repeat.
        for (int round = 0; round < 3; ++round) {
            PassTime(5);
            Step(20);
        }
        EXPECT_TRUE(ProfileController::IsInitializing());
        ASSERT_EQ(sent["Profile/Init"].size(), 2u);
        EXPECT_EQ(sent["Profile/Init"][1]->Get("device_id").Text() != device, c.isRefused);
    }
}

// The own id is 7. Where it is the `user_id`, status 1 gives a friend, 0 an invitation and 2 a
// removed friend; where it is the `friend_id`, status 0 gives a request, and the row of user 5
// with status 1 lands in no list. The text "damaged" ends the reading: the rows before it count,
// but friend 6 after it isn't expected anywhere.
TEST_F(CloudProfiles, SortsFriendshipsIntoTheFourLists) {
    Register(std::string(User) + R"(, "friends": [
        {"user_id": 7, "friend_id": 1, "status": 1, "data": {"name": "Ben", "profile_id": 11, "level": 9}},
        {"user_id": 7, "friend_id": 2, "status": 0, "data": {}}, {"user_id": 7, "friend_id": 3, "status": 2, "data": {}},
        {"user_id": 4, "friend_id": 7, "status": 0, "data": {"level": 9}},
        {"user_id": 5, "friend_id": 7, "status": 1, "data": {}}, "damaged",
        {"user_id": 7, "friend_id": 6, "status": 1, "data": {}}])");
    EXPECT_THAT(TakeLog(), HasSubstr("malformed"));
    EXPECT_THAT(ProfileDispatcher::Friends, ElementsAre(1));
    EXPECT_THAT(ProfileDispatcher::Invoked, ElementsAre(2));
    EXPECT_THAT(ProfileDispatcher::Removed, ElementsAre(3));
    EXPECT_THAT(ProfileDispatcher::Requests, ElementsAre(4));
    // `GetProfile` looks up by the profile id 11, whereas `Get` takes the user id. The level 9
    // that came with the request of user 4 isn't taken over, so it reads 0.
    EXPECT_EQ(ProfileDispatcher::GetProfile(11)->name, "Ben");
    EXPECT_EQ(ProfileDispatcher::Get(4)->level, 0);
    EXPECT_EQ(Me().ProfileId, 7);
}

TEST_F(CloudProfiles, UploadsFromTheServersLevelOnAndThenPauses) {
    Me().SetLevel(6);
    answers["Profile/Save"] = {Data(OneProfile)};
    Register(R"("id": 7, "profile": {"id": 3, "level": 7},
                "gl_data": {"server_time": ["2026-01-01 00:00:00"], "minsavelvl": ["7"]})");
    struct Case {
        const char* name;
        int level, secondsLater;
        size_t uploads;
    };
    // `uploads` is the total so far, not the number for the case. The pause lasts 960 seconds:
    // after 959 the total is still 1, and one more second makes it 2. A changed level is uploaded
    // without waiting, here even level 2, which lies below the server's minimum of 7.
    for (const Case& c : {Case{"below the minimum", 6, 0, 0}, Case{"first", 7, 0, 1}, Case{"in the pause", 7, 959, 1},
                          Case{"after the pause", 7, 1, 2}, Case{"another level", 2, 0, 3}}) {
        SCOPED_TRACE(c.name);
        PassTime(c.secondsLater);
        Step();
        Me().SetLevel(c.level);
        Me().Save();
        // Waiting for the expected total and then settling catches both errors: an upload that is
        // missing and one too many. With an expected total of 0 the wait ends at once.
        StepUntil([&] { return sent["Profile/Save"].size() >= c.uploads; });
        Settle();
        EXPECT_EQ(sent["Profile/Save"].size(), c.uploads);
    }

    ProfileDispatcher::SetOfflineMode(true);
    Me().Save();
    Settle();
    EXPECT_EQ(sent["Profile/Save"].size(), 3u);
    EXPECT_EQ(sent["Profile/Delete"].at(0)->Get("pid").Whole(), -1);
}

TEST_F(CloudProfiles, KeepsTheLocalGameWhenADownloadIsUnusable) {
    Register();
    ProfileDispatcher::SetTolvarProfileId(3);
    Earn(5);
    // The handler fails on level 13, when the downloaded level is already in the player. That case
    // therefore checks that a half-finished replacement is undone, while the other answers fail
    // before a game can be taken from them.
    const Object listener;
    Player::OnLoaded.Add(&listener, [](Player& player) {
        if (player.Level() == 13) throw std::runtime_error("hostile");
    });
    // Level 9 differs from the stored level 1, so a download that slipped through would show in
    // the store.
    const std::string sound = Archive({{"lvl", "9"}, {"ver", "1.5"}});
    for (const std::string& answer :
         {std::string(), Data(R"("save": {"a": 1})"), SaveAnswer("no archive"), SaveAnswer(Archive({})),
          SaveAnswer(sound.substr(0, 70)), SaveAnswer(ZipFile::Save({{"lvl", "9"}}, "other password")),
          SaveAnswer(Archive({{"lvl", "13"}, {"ver", "1.5"}}))}) {
        SCOPED_TRACE(answer);
        answers["Profile/Load"] = {answer};
        ProfileDispatcher::Load(7, 4, 1);
        Settle();
        EXPECT_NE(TakeLog(), "");
        EXPECT_TRUE(Me().Loaded());
        EXPECT_EQ(Coins(), 5);
        EXPECT_EQ(StoreInMemory::stored["lvl"], "1");
        EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 3);
    }
}

// Loading first uploads the current game. If that upload gets no answer or an error, the download
// is dropped and level 5 stays, because the current game would otherwise be lost.
TEST_F(CloudProfiles, AnOlderSaveReplacesOnlyAGameThatTheServerHasStored) {
    Register();
    Me().SetLevel(5);
    Earn(5);
    const std::string older = SaveAnswer(Archive({{"lvl", "9"}, {"ver", "1.5"}}));
    for (const std::string& refusal : {std::string(), std::string(R"({"error": "access denied"})")}) {
        SCOPED_TRACE(refusal);
        answers["Profile/Load"] = {older};
        answers["Profile/Save"] = {refusal};
        ProfileDispatcher::Load(7, 4, 1);
        Settle();
        EXPECT_THAT(TakeLog(), HasSubstr("Loading error"));
        EXPECT_EQ(Me().Level(), 5);
    }
    answers["Profile/Load"] = {older};
    answers["Profile/Save"] = {Data(OneProfile)};
    ProfileDispatcher::Load(7, 4, 1);
    // Drops the saves of the refused rounds, so that the two counted below belong to this load.
    sent.clear();
    EXPECT_TRUE(StepUntil([&] { return sent["Profile/Save"].size() == 2; }));
    EXPECT_EQ(Me().Level(), 9);
}

TEST_F(CloudProfiles, AVisitLeavesTheOwnSaveAloneAndEndsWithoutTheServer) {
    Register(std::string(User) + R"(, "friends": [{"user_id": 7, "friend_id": 1, "status": 1, "data": {}}])");
    Earn(900);
    // The friend's save is made from the own player with 900 coins and then given values that
    // would do harm at home: a level too large for a 32-bit integer, a later time and an unknown
    // key. The empty load afterwards resets the player before the own 5 coins are earned.
    ProfileDictionary theirs = TestPlayer::Save();
    theirs["lvl"] = "99999999999999";
    theirs["nick"] = "Ben";
    theirs["time"] = "9000000";
    theirs["foreign"] = "{}";
    TestPlayer::Load({});
    Earn(5);
    const ProfileDictionary mine = TestPlayer::Save();

    answers["Profile/Load"] = {SaveAnswer(Archive(theirs)), ""};
    ProfileDispatcher::Load(1, 0, 0);
    Settle();
    ASSERT_FALSE(Player::IsAtHome());
    EXPECT_EQ(PlayerItems::Active()->ItemCount("coin"), 900);
    // A save during the visit must not write the friend's game over the own one.
    Me().Save();

    // The way home gets an empty answer, so the own game has to come from the device. Comparing
    // the whole dictionary also shows that the key "foreign" was not left behind.
    ProfileDispatcher::Load(7, 0, 0);
    Settle();
    EXPECT_TRUE(Player::IsAtHome());
    EXPECT_EQ(TestPlayer::Save(), mine);
}

TEST_F(CloudProfiles, StartsANewGameOnlyOnceTheOldOneIsStored) {
    Register();
    ProfileDispatcher::SetTolvarProfileId(3);
    Me().SetLevel(5);
    Earn(5);
    struct Case {
        std::string onSave, onNew;
    };
    // Each case breaks another step: the old game isn't stored, the request for a new one gets no
    // answer, or the new id is 0, which isn't accepted as a profile. Each time the coins and the
    // profile id must stay.
    for (const Case& c :
         {Case{"", Data(R"("pid": 4)")}, Case{Data(OneProfile), ""}, Case{Data(OneProfile), Data(R"("pid": 0)")}}) {
        answers["Profile/Save"] = {c.onSave};
        answers["Profile/New"] = {c.onNew};
        EXPECT_FALSE(Await(ProfileController::NewProfile(7)));
        EXPECT_EQ(Coins(), 5);
        EXPECT_EQ(ProfileDispatcher::TolvarProfileId(), 3);
    }

    sent.clear();
    answers["Profile/New"] = {Data(R"("pid": 4)")};
    EXPECT_TRUE(Await(ProfileController::NewProfile(7)));
    Settle();
    std::vector<std::string> uploads;
    for (const Shared<JsonObject>& save : sent["Profile/Save"]) {
        uploads.push_back(
            fmt::format("{}: {}", save->Get("pid").To<int>(), save->Get("info").Map()->Get("coin").Text()));
    }
    // The old game goes up first, under id 3 with its 5 coins, and then the new one under id 4
    // with none. Mixed up, these pairs would mean that one town had overwritten the other.
    EXPECT_THAT(uploads, ElementsAre("3: 5", "4: 0"));
}

TEST_F(CloudProfiles, AReplacedGameLeavesTheStoreEvenWhileSavesAreVetoed) {
    // Puts the old game into the store, so that the comparison below can find leftovers of it.
    TestPlayer::Save();
    Player::CanSave.Add([](bool& canSave) {
        canSave = false;
        return std::string("lesson");
    });
    // The empty profile matters too: after it the store must be empty, not filled with the
    // previous game.
    for (const ProfileDictionary& profile : {ProfileDictionary{{"lvl", "9"}, {"ver", "1.5"}}, ProfileDictionary()}) {
        EXPECT_TRUE(Await(ProfileDispatcher::ReplaceOwnGame(profile)));
        EXPECT_EQ(StoreInMemory::stored, profile);
    }
}

TEST_F(CloudProfiles, AChangeThatDoesNotReachTheServerIsTakenBack) {
    int messages = 0;
    const Object listener;
    Messages::OnMessageShowRequested.Add(&listener, [&] { ++messages; });
    Register();
    // Failed updates give the old value back and show a message, but repeating the current name
    // "Ann" must stay silent. After a successful update the name comes from the server's answer,
    // hence "Anne", although that call changed the picture and not the name.
    answers["Profile/Update"] = {"", "", Data(R"("name": "Anne")")};
    ProfileDispatcher::SetCurrentData("Ann", {});  // each sign-in repeats the name
    Settle();
    EXPECT_EQ(messages, 0);
    ProfileDispatcher::SetCurrentData("Anna", {});
    Settle();
    EXPECT_EQ(ProfileDispatcher::GetCurrent()->name, "Ann");
    EXPECT_EQ(messages, 1);
    ProfileDispatcher::SetCurrentData({}, "def:dog");
    Settle();
    EXPECT_EQ(ProfileDispatcher::GetCurrent()->name, "Anne");
    EXPECT_EQ(ProfileDispatcher::GetCurrent()->photoUrl, "def:dog");

    // Both changes are started before any step. Undoing the second must go back to "def:dog", the
    // picture before it.
    answers["Profile/Update"] = {Data(R"("name": "Eve")"), ""};
    ProfileDispatcher::SetCurrentData("Eve", {});
    ProfileDispatcher::SetCurrentData({}, "def:cat");
    Settle();
    EXPECT_EQ(ProfileDispatcher::GetCurrent()->photoUrl, "def:dog");
    EXPECT_EQ(messages, 2) << "the first change has arrived, but not the second";
}

TEST_F(CloudProfiles, DownloadsAtMost200Avatars) {
    std::vector<int> keys;
    for (int key = 1; key <= 300; ++key) keys.push_back(key);
    int runs = 0;
    const Object listener;
    AvatarsController::OnIndexComplete.Add(&listener, [&] { ++runs; });
    // The keys are joined into a JSON list of texts, and the doubled braces become single ones, so
    // that the server's pattern reads {0}, the place for the key. Key 201 is the first beyond the
    // limit.
    Register(fmt::format(R"({}, "gl_data": {{"server_time": ["2026-01-01 00:00:00"],
        "avatars": ["{}"], "avatars_data": ["{{0}}", "1"]}})",
                         User, fmt::join(keys, "\", \"")));
    ASSERT_TRUE(StepUntil([&] { return runs == 1; }));
    EXPECT_EQ(AvatarsController::Avatars().size(), 200u);
    EXPECT_TRUE(sent["https://127.0.0.1/201"].empty());
}

TEST_F(CloudProfiles, DownloadsSafeAvatarsOncePerVersion) {
    const std::vector<uint8_t> png = Gpu::Pixels(8, 8).EncodePng();
    const std::string cat = "https://127.0.0.1/{1}/cat", escaping = "https://127.0.0.1/{1}/../out";
    // The path with ".." gets a valid picture as well. If it were requested, nothing else would
    // stop it, so the empty list at the end proves that the name itself was refused.
    answers[cat] = answers[escaping] = {std::string(png.begin(), png.end())};
    answers["https://127.0.0.1/{1}/dog"] = {"no picture"};
    const Object listener;
    int runs = 0;
    AvatarsController::OnIndexComplete.Add(&listener, [&] { ++runs; });
    // `downloads` is the total over the rounds: the second round has the same version and adds
    // nothing, and version 2 fetches the picture again. The index is completed in each round, even
    // without a download.
    for (const auto& [version, downloads] : {std::pair{1, 1u}, {1, 1u}, {2, 2u}}) {
        const int before = runs;
        Register(fmt::format(R"({}, "gl_data": {{"server_time": ["2026-01-01 00:00:00"],
            "avatars": ["cat", "../out", "dog", 5], "avatars_data": ["{{1}}/{{0}}", "{}"]}})",
                             User, version));
        Await(AvatarsController::GetAvatars());  // as a window does that is opened during the download
        ASSERT_TRUE(StepUntil([&] { return runs > before; }));
        EXPECT_EQ(sent[cat].size(), downloads);
        EXPECT_TRUE(AvatarsController::GetAvatar("def:cat"));
        EXPECT_FALSE(AvatarsController::GetAvatar("def:dog"));
    }
    EXPECT_TRUE(sent[escaping].empty());
}

}  // namespace
}  // namespace Tolvar::SDK::Network
