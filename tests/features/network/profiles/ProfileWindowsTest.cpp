/*
 * Builds small layouts from JSON with the widgets for profiles and saves and operates them as a
 * player would, by clicks, dialogs and the clipboard. The scripted server from the account fixture
 * answers the requests that the widgets send, and the tests read labels, modes and visibility
 * afterwards. Components find each other by keys with a leading "#", so a layout has to contain an
 * object for each key that its test relies on. Game time is moved on by hand where a widget waits
 * before it asks the server.
 */
#include "gui/windows/GUIController.h"
#include "network/profiles/ProfileItems.h"
#include "network/profiles/UIProfilePanel.h"
#include "network/TestAccount.h"

namespace Tolvar::SDK::Network {
namespace {

class ProfileWidgets : public ScriptedServerTest {
protected:
    /// Returns a SaveUIItem whose labels and delete button have the keys NAME-date, NAME-level and NAME-delete.
    static std::string SaveRow(const std::string& name) {
        // `fmt::format` puts the name in for {0} and turns doubled braces into single ones. Tests
        // reach the children through the names "date", "level" and "delete", which are the same in
        // each row, while the keys carry the row's name so that two rows can share a layout.
        return fmt::format(R"({{"name": "{0}", "components": [
            {{"type": "SaveUIItem", "key": "{0}", "savedata": "#{0}-info", "datetime": "#{0}-date",
              "loadButton": "#{0}-load", "deleteButton": "#{0}-delete"}},
            {{"type": "UIInfoItems", "key": "{0}-info", "dataItems": [{{"key": "level", "value": "#{0}-level"}}]}}],
            "children": [{{"name": "date", "components": [{{"type": "Label", "key": "{0}-date"}}]}},
                         {{"name": "level", "components": [{{"type": "Label", "key": "{0}-level"}}]}},
                         {{"components": [{{"type": "Button", "key": "{0}-load"}}]}},
                         {{"name": "delete", "components": [{{"type": "Button", "key": "{0}-delete"}}]}}]}})",
                           name);
    }
};

TEST_F(ProfileWidgets, TheClipboardButtonIsForTestersAndTakesOnlyProfiles) {
    auto& button = Spawn<Button>(
        R"({"components": [{"type": "Button", "key": "b"}, {"type": "UploadSaveFromClipboard", "button": "#b"}]})");
    // Hidden before the registration; the account that follows has the "rules" that make the
    // button work.
    EXPECT_FALSE(button.IsActiveAndEnabled());
    Register(std::string(User) + R"(, "rules": 1)");
    const std::string profile = PlayerProfile::EncodeProfile({{"lvl", "4"}, {"ver", "1.5"}});
    // Plain text and a profile cut to 80 characters both have to leave level 1 and log "no
    // profile". The comparison with `level == 4` turns this around for the complete profile, which
    // must load without that message.
    for (const auto& [text, level] :
         {std::pair<std::string, int>{"shopping list", 1}, {profile.substr(0, 80), 1}, {profile, 4}}) {
        machine.clipboard = text;
        button.Click();
        Settle();
        EXPECT_EQ(TakeLog().find("no profile") == std::string::npos, level == 4);
        EXPECT_EQ(TestPlayer::Save().at("lvl"), std::to_string(level));
    }
}

TEST_F(ProfileWidgets, ThePanelKeepsThePlayersNameDuringAVisit) {
    Register();
    Spawn<Component>(R"({"components": [{"type": "Label", "key": "text"},
        {"type": "EditableText", "key": "name", "text": "#text"}, {"type": "UIProfilePanel", "nickname": "#name"}]})");
    const auto& name = *Scenes::FindFirst<EditableText>();
    EXPECT_EQ(name.Text(), "Ann");
    // Raising the event directly stands for a visit to user 8 without any download.
    ProfileDispatcher::OnLoadProfile.Raise(*MakeShared<ProfileInfo>(8, "Eve", "", 4, "", "", 5));
    EXPECT_EQ(name.Text(), "Ann");
}

TEST_F(ProfileWidgets, ASaveLeavesTheListOnlyWhenTheServerHasDeletedIt) {
    Register();
    auto& row = Spawn<SaveUIItem>(SaveRow("save"));
    // The level contains a tag, which the label has to show as plain text, since saves hold text
    // that comes from outside.
    row.Init({.id = 8, .profileID = 3, .data = {{"level", "<b>5"}}});
    EXPECT_FALSE(row.GetObject().Child("level")->Find<Label>()->HasMarkup());
    // Confirms the deletion by running the action of the dialog's last element. The cast to a
    // reference throws if that element isn't the red button, so another order of buttons makes the
    // test fail.
    GUIController::CallDialog.Add(&row, [](const GUIController::DialogRequest& dialog) {
        dynamic_cast<GUIController::ButtonRed&>(*dialog.elements.back()).Action();
    });
    // The first deletion gets no answer and the row has to stay; the second succeeds and hides it.
    answers["Profile/DeleteSave"] = {"", Data(R"("ok": 1)")};
    for (const bool isShown : {true, false}) {
        row.GetObject().Child("delete")->Find<Button>()->Click();
        Settle();
        EXPECT_EQ(row.IsActiveAndEnabled(), isShown);
    }
    EXPECT_EQ(sent["Profile/DeleteSave"].at(1)->Get("save").Whole(), 8);
}

TEST_F(ProfileWidgets, AFailedRequestForTheTownsIsRepeated) {
    AllowErrors("GUIItem");  // the list has no prefab for its rows
    Register();
    const auto& modes = Spawn<ModeSwitcher>(R"({"components": [
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}]}, {"type": "GUIListDelayed", "key": "list"},
        {"type": "UIProfiles", "modeSwitcher": "#modes", "deleteModeSwitcher": "#tidying", "profiles": "#list",
         "newProfileButton": "#new", "deleteModeButton": "#tidy"}],
        "children": [{"components": [{"type": "Button", "key": "new"}]},
                     {"components": [{"type": "Button", "key": "tidy"},
                                     {"type": "ModeSwitcher", "key": "tidying", "ModeObjects": [{}, {}]}]}]})");
    Settle();
    // Two seconds aren't enough for the repeat, so there is still one request and the list stays
    // in mode 0. The next request comes while stepping further and gets the town.
    PassTime(2);
    Settle();
    EXPECT_EQ(sent["Profile/GetList"].size(), 1u);
    EXPECT_EQ(modes.Mode(), 0);
    answers["Profile/GetList"] = {Data(OneProfile), ""};
    EXPECT_TRUE(StepUntil([&] { return sent["Profile/GetList"].size() == 2; }));

    // Until the next answer, the towns stay in the list, but not those of another account.
    for (const int user : {7, 8}) {
        // Signing in again as 7 keeps mode 1 with the towns already known, but user 8 must not see
        // them and gets mode 0.
        Register(fmt::format(R"("id": {}, "profile": {{"id": 3}})", user));
        Settle();
        PassTime(2);
        Settle();
        EXPECT_EQ(modes.Mode(), user == 7 ? 1 : 0);
    }
}

TEST_F(ProfileWidgets, TheComparisonShowsTheNewestSaveOfEachProfile) {
    auto& window = Spawn<UIHotLoad>(fmt::format(
        R"({{"components": [{{"type": "Label", "key": "text"}}, {{"type": "UIHotLoad", "message1": "#text",
             "currentSave": "#new", "oldSave": "#old", "currentSaveButton": "#new-load", "oldSaveButton": "#old-load"}}],
             "children": [{}, {}]}})",
        SaveRow("new"), SaveRow("old")));
    // The newest save has to be found by date and not by text: compared as text, the one that
    // begins with 31 would win. The third has the same day and month and a later hour, but an
    // earlier year. The second profile has no saves, which gives "?" as its level.
    window.Init(
        {.saves = {{.datetime = "31.01.26 9:00"}, {.datetime = "01.02.26 8:00"}, {.datetime = "01.02.25 23:00"}}}, {});
    EXPECT_EQ(window.GetObject().Child("new")->Child("date")->Find<Label>()->Text(), "01.02.26 8:00");
    EXPECT_EQ(window.GetObject().Child("old")->Child("level")->Find<Label>()->Text(), "?");
}

}  // namespace
}  // namespace Tolvar::SDK::Network
