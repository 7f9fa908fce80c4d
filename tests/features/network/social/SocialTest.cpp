/*
 * Tests signing in, friends, sharing and social widgets against a scripted server. A test queues
 * replies in `answers` under a request's name, drives objects spawned from JSON, lets pending work
 * finish with Settle, and reads what went out from `sent`. Replies under one name are used up in
 * order, so their position decides which request they meet, and they have to be queued before the
 * step that triggers it.
 */
#include <fmt/ranges.h>

#include "core/runtime/Messages.h"
#include "engine/gpu/Pixels.h"
#include "engine/text/JsonReader.h"
#include "gui/windows/GUIController.h"
#include "network/social/AccountFile.h"
#include "network/social/AchievementConditionFriend.h"
#include "network/social/NativeShareController.h"
#include "network/social/SignInService.h"
#include "network/social/SocialNetworks.h"
#include "network/social/UIFriendPanel.h"
#include "network/social/UIProfileCard.h"
#include "network/TestAccount.h"
#include "player/archive/ZipFile.h"

namespace Tolvar::SDK::Network {
namespace {

using testing::ElementsAre;

class SocialLayer : public ScriptedServerTest {
protected:
    /// Returns the members of an offer of an old save at level 8.
    static std::string OldSaveOffer() {
        // The archive is locked with the password derived from "old", and the offer carries the
        // same word as "pass", so the receiver can derive it again. The archive travels as a JSON
        // list of numbers, while "data" is JSON inside a string and needs its quotes escaped.
        const std::string archive = ZipFile::Save({{"lvl", "8"}}, PlayerProfile::GetPassword("old"));
        return fmt::format(R"("zip": [{}], "pass": "old", "data": "{{\"level\": null, \"coin\": 5, \"gem\": 2}}")",
                           fmt::join(std::vector<int>(archive.begin(), archive.end()), ","));
    }
    static std::string LevelIn(const JsonObject& request) {
        return PlayerProfile::DecodeProfile(request.Get("save").Text())["lvl"];
    }
};

TEST_F(SocialLayer, SignsInAfterRegistrationAndConvertsOldSaves) {
    // Ben appears twice, yet the request for the friends' saves below must name him once.
    Files::Write(data / "account.json", R"({"id": "ann", "name": "Annie", "friends": [{"id": "ben"}, {"id": "ben"}]})");
    auto& networks = Spawn<SocialNetworks>(R"({"components": [{"type": "StandInSignIn"}, {"type": "SocialManager"}]})");
    // Signing in is requested before the player is registered with the server. It has to wait
    // rather than fail, because the login after Register() below comes without a second request.
    networks.Register(SocialTag{{"GPGS"}}.Get()());
    Settle();
    EXPECT_FALSE(networks.Socials()[0]->isLoggedIn());

    // The first reply offers an old save instead of a user, which makes the client convert it and
    // send Social/Init again. The second reply completes the login with user 9.
    answers["Social/Init"] = {Data(OldSaveOffer()), Data(R"("id": 9, "name": " Player ", "profile": {"id": 5})")};
    answers["Profile/Update"] = {Data(R"("ok": 1)")};
    // Both saves are the same offer under different senders. The account has no friend called
    // "stranger", so just one converted save may go back. The empty second reply answers that
    // upload.
    answers["Social/Load"] = {
        Data(fmt::format(R"("saves": [{{"sid": "stranger", {0}}}, {{"sid": "ben", {0}}}])", OldSaveOffer())), ""};
    Register();
    Settle();

    const JsonObject& login = *sent["Social/Init"].at(1);
    EXPECT_EQ(login.Get("sid").Text(), "ann");
    EXPECT_EQ(LevelIn(login), "8");
    EXPECT_EQ(login.Get("add_data").Map()->ToJson(), R"({"level":null,"coin":5,"gem":2})");
    EXPECT_EQ(ProfileDispatcher::TolvarUserId, 9);
    EXPECT_EQ(ProfileDispatcher::GetCurrent()->name, "Ann");

    EXPECT_EQ(sent["Social/Load"].at(0)->Get("friends").List()->size(), 1u);
    const JsonArray& returned = *sent["Social/Load"].at(1)->Get("saves").List();
    ASSERT_EQ(returned.size(), 1u);
    EXPECT_EQ(LevelIn(*returned[0].Map()), "8");
    EXPECT_EQ(returned[0].Map()->Get("name").Text(), "Player");
    // The offer had null as the level, which has to read as 0 here, while the player's own
    // add_data above keeps the null.
    EXPECT_EQ(returned[0].Map()->Get("add_data").Map()->Get("level").Whole(), 0);
}

TEST_F(SocialLayer, ARandomIdIsKeptWhenThePlayerWritesAnotherOne) {
    auto& signIn = Spawn<StandInSignIn>(R"({"components": [{"type": "StandInSignIn"}]})");
    // Signs in with each id in turn, the second file replacing the first. The random id would be
    // lost with its file, so a copy named after it must remain; "ann" gets none.
    for (const char* id : {"player-0123abcd", "ann"}) {
        Files::Write(data / "account.json", fmt::format(R"({{"id": "{}"}})", id));
        signIn.Authenticate(false, {});
    }
    EXPECT_EQ(Files::ReadText(data / "account.json.player-0123abcd"), R"({"id": "player-0123abcd"})");
    EXPECT_FALSE(Files::Exists(data / "account.json.ann"));
}

TEST(AccountFile, NamesTheLineOfAMistake) {
    struct Case {
        const char* name;
        int line;  // 0 if there is no mistake
        const char* text;
    };
    for (const Case& c :
         {Case{"as it is made", 0, "{\n\"id\": \"ann\",\n\"name\": \"Ann\",\n\"friends\": []\n}\n"},
          Case{"a number as id", 0, "{\"id\": 5, \"friends\": [{\"id\": 6, \"name\": \"Ben\"}]}"},
          Case{"a line below the end", 2, "{\"id\": \"ann\"}\n\"friends\": [{\"id\": \"ben\"}]"},
          Case{"no comma before the line", 3, "{\n\"id\": \"ann\"\n\"friends\": [{\"id\": \"ben\"}]}"},
          Case{"the old line is still there", 3,
               "{\"id\": \"ann\",\n\"friends\": [{\"id\": \"ben\"}],\n\"friends\": []}"},
          Case{"a line within another", 2, "{\"id\": \"ann\", \"friends\": [\n\"friends\": [{\"id\": \"ben\"}]]}"},
          Case{"a friend without braces", 2, "{\"id\": \"ann\",\n\"friends\": [\"ben\"]}"},
          Case{"a misspelt name", 2, "{\"id\": \"ann\",\n\"freinds\": []}"},
          Case{"no id", 2, "{\"name\": \"Ann\",\n\"friends\": []}"}, Case{"a list", 1, "[\"ann\"]"},
          Case{"an empty file", 1, ""}}) {
        SCOPED_TRACE(c.name);
        int line = 0;
        try {
            AccountFile::Read(c.text);
        } catch (const JsonError& error) {
            line = error.line;
        }
        EXPECT_EQ(line, c.line);
    }
}

TEST_F(SocialLayer, AnInvitationLinkBefriendsItsSenderAndCountsForTheAchievement) {
    Register();
    Tutorial& lesson = Lesson({Stage("AchievementConditionFriend", "friends"), Waiting("next")});
    lesson.Begin();
    answers["Friend/New"] = {Data(fmt::format(
        R"("user": {{{}, "friends": [{{"user_id": 7, "friend_id": 12, "status": 1, "data": {{}}}}]}})", User))};
    // A link without "invite" must not advance the lesson. It must not send Friend/New either, or
    // the request at index 0 below would not be the one for friend 12.
    DeepLinkController::OnDeepLink.Raise({{"gift", "1"}});
    Settle();
    EXPECT_EQ(TakeJournal(), "");
    DeepLinkController::OnDeepLink.Raise({{"invite", "12"}});
    Settle();
    EXPECT_EQ(sent["Friend/New"].at(0)->Get("friend").Text(), "12");
    EXPECT_EQ(TakeJournal(), "+next");
    EXPECT_EQ(Named<AchievementConditionFriend>(lesson, "friends").Steps, 1);
}

TEST_F(SocialLayer, TheFriendsAreAskedForWhenTheirPanelOpensButAtMostOnceAMinute) {
    const auto answer = [](const char* name, int level) {
        return Data(fmt::format(
            R"({}, "friends": [{{"user_id": 7, "friend_id": 12, "status": 1, "data": {{"name": "{}", "level": {}}}}}])",
            User, name, level));
    };
    // The first reply goes to InitTask, the others to the panel. Seeing Ben at level 5 without any
    // pause means that the initial load doesn't count towards the minute.
    answers["Profile/Init"] = {answer("Player", 0), answer("Ben", 5), answer("Ben", 6)};
    Await(ProfileController::InitTask());
    Write("friend.json", R"({"object": {"components": [
        {"type": "FriendUIItem", "level": "#level", "nickname": "#name", "loadSave": "#visit"},
        {"type": "Label", "key": "level"}], "children": [{"components": [{"type": "Label", "key": "name"}]},
                                                         {"components": [{"type": "Button", "key": "visit"}]}]}})");
    const auto& panel = Spawn<UIFriendPanel>(R"({"components": [{"type": "GUIList", "key": "list", "prefab": "friend"},
        {"type": "UIFriendPanel", "friendsList": "#list", "inviteFriends": "#invite"}],
        "children": [{"components": [{"type": "Button", "key": "invite"}]}]})");
    // The pauses add up: at 0 seconds the list shows level 5, at 50 it is still the old one, and
    // at 50 + 10 = 60 the minute is over and level 6 arrives.
    for (const auto& [pause, level] : {std::pair{0, "5"}, {50, "5"}, {10, "6"}}) {
        PassTime(pause);
        Step();
        panel.GetObject().SetActive(false);
        panel.GetObject().SetActive(true);
        Settle();
        const std::vector<Ref<Label>> texts = panel.GetObject().FindAllBelow<Label>();
        ASSERT_EQ(texts.size(), 2u);
        EXPECT_EQ(texts[0]->Text(), level) << pause;
        EXPECT_EQ(texts[1]->Text(), "Ben");
    }
}

TEST_F(SocialLayer, TheCardOpensUnlessTheServerIsMerelyUnreachable) {
    auto& card = Spawn<UIFriends>(R"({"components": [{"type": "UIFriends", "modeSwitcher": "#modes"},
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}, {}]}]})");
    int dialogs = 0;
    GUIController::CallDialog.Add(&card, [&] { ++dialogs; });
    EXPECT_FALSE(card.CanBeOpened());
    EXPECT_EQ(dialogs, 1);

    // An error reply still proves that the server can be reached, so the card opens and shows the
    // reason.
    answers["Profile/Init"] = {R"({"error": "technical works"})"};
    Await(ProfileController::InitTask());
    EXPECT_TRUE(card.CanBeOpened());
    EXPECT_EQ(card.Mode(), UIProfileCard::Modes::TechWorks);
    ProfileDispatcher::SetOfflineMode(true);
    EXPECT_EQ(card.Mode(), UIProfileCard::Modes::Offline);
}

TEST_F(SocialLayer, SharingSavesThePictureCopiesTheTextAndSaysSo) {
    auto& sheet = Spawn<DesktopShareSheet>(R"({"components": [{"type": "DesktopShareSheet"}]})");
    std::vector<std::string> events;
    Messages::OnMessageShowRequested.Add(&sheet, [&](const std::string& text) { events.push_back(text); });
    NativeShareController::OnShared.Add(&sheet, [&](const NativeShareController::Outcome& outcome) {
        events.push_back(outcome.statTag + ' ' + Value(outcome.result).To<std::string>());
    });
    // Without a NativeShareData this call must do nothing; an event from it would add a fourth
    // element to the list checked at the end.
    NativeShareController::Share({.text = "Nobody is there to share this"});
    Spawn<NativeShareData>(R"({"components": [{"type": "NativeShareData", "hashtags": ["town"]}]})");

    Gpu::Pixels(4, 4).SavePng(data / "view.png");
    NativeShareController::Share({.text = "Look", .hashtags = {"new"}, .imagePath = data / "view.png", .statTag = "a"});
    // The missing picture makes this call fail as a whole: the clipboard below still holds the
    // text of the call before.
    NativeShareController::Share({.text = "Lost", .imagePath = data / "missing.png", .statTag = "b"});
    EXPECT_THAT(TakeLog(), testing::HasSubstr("Can't save the picture"));
    EXPECT_EQ(machine.clipboard, "Look #new #town\n\n");
    EXPECT_EQ(Files::ReadBytes(data / "Shared/view.png"), Files::ReadBytes(data / "view.png"));
    EXPECT_THAT(events, ElementsAre(testing::HasSubstr("share_saved"), "a Shared", "b NotShared"));
}

TEST_F(SocialLayer, WidgetsFollowTheirFunction) {
    Spawn<SocialNetworks>(R"({"components": [{"type": "SocialManager"}]})");
    for (const auto& [function, isShown] : {std::pair{"Hide", false}, {"ShowAlways", true}, {"Invite", true}}) {
        const auto& widget = Spawn<ShowIf>(
            fmt::format(R"({{"components": [{{"type": "ShowIf", "androidFunction": "{}"}}]}})", function));
        EXPECT_EQ(widget.IsActiveAndEnabled(), isShown) << function;
    }

    struct Provider final : Object, ISocialProvider {
        bool IsSupported(SocialFunction) const override { return true; }
        bool CallFunction(SocialFunction function, const std::string&) override { return called = function, true; }
        SocialFunction called{};
    } provider;
    SocialManager::Install(&provider);
    auto& button =
        Spawn<Button>(R"({"components": [{"type": "Button"}, {"type": "RunSocial", "socialFunction": "Link"}]})");
    Step();
    button.Click();
    EXPECT_EQ(provider.called, SocialFunction::Link);
}

TEST_F(SocialLayer, ANameCannotLeaveThePhotoFolder) {
    // Comparing the direct parent is enough: an unchanged "../../x" would give a parent ending in
    // "../..", which differs from the base path.
    EXPECT_EQ(std::filesystem::path(SocialData{.name = "../../x"}.PhotoPath()).parent_path(), SocialData::basePath());
}

}  // namespace
}  // namespace Tolvar::SDK::Network
