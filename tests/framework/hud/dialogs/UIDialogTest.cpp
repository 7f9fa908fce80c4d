/*
 * Checks the life of a single dialog window: which callbacks run when it is answered, closed,
 * replaced or timed out, and in which order. The tests fill the window through GUIController or
 * Messages, act on it, and compare the visible text and the noted callbacks. A button press must
 * not count as a cancel, and a callback may itself open the next dialog.
 */
#include "core/runtime/Clocks.h"
#include "hud/dialogs/TestDialog.h"

namespace Tolvar::SDK {
namespace {

using UI = GUIController;

TEST(UIDialog, AButtonCountsAsNoCancel) {
    TestDialog game;
    const auto show = [&] {
        UI::ShowDialog("Offer",
                       {UI::AddTextLabel("Bread?"), UI::AddButtonDefault("yes", game.Note("yes")),
                        UI::AddButtonRed("never", game.Note("never"), {}, true)},
                       game.Note("cancel"));
    };
    show();
    EXPECT_EQ(game.Read(), "Offer | Bread? | yes | never");
    game.Press("yes");
    EXPECT_EQ(game.Read(), "");
    // The dialog is closed already, so the action passed here must not run.
    game.Dialog().ExecuteAndClose(game.Note("yes again"));
    EXPECT_EQ(game.TakeHeard(), "yes; ");

    show();
    game.Dialog().Close();
    EXPECT_EQ(game.TakeHeard(), "cancel; never; ");
    game.Dialog().Close();
    EXPECT_EQ(game.TakeHeard(), "");

    show();
    UI::ShowDialog({});
    EXPECT_EQ(game.TakeHeard(), "cancel; never; ") << "with neither a title nor elements it closes";
    UI::ShowDialog("Saved", {});
    EXPECT_EQ(game.Read(), "Saved");
}

TEST(UIDialog, ANewOneTakesThePlaceOfTheOld) {
    TestDialog game;
    UI::ShowDialog("first", {UI::AddTextLabel("a"), UI::AddTextLabel("b"), UI::AddButtonDefault("1", game.Note("1"))},
                   game.Note("cancel first"));
    // Search::All counts the inactive parts as well, so leftovers of the first dialog would show
    // up in the second count. Both dialogs need two texts and one button.
    const size_t made = game.Dialog().GetObject().FindAllBelow<UIDialogPart>(Search::All).size();
    UI::ShowDialog({}, {UI::AddTextLabel("c"), UI::AddTextLabel("d"), UI::AddButtonDefault("2", game.Note("2"))},
                   game.Note("cancel second"));
    EXPECT_EQ(game.Read(), "c | d | 2");
    EXPECT_EQ(game.Dialog().GetObject().FindAllBelow<UIDialogPart>(Search::All).size(), made);
    game.Press("2");
    // Neither cancel callback is heard: not the first one when its dialog is replaced, nor the
    // second one after a press.
    EXPECT_EQ(game.TakeHeard(), "2; ");
}

TEST(UIDialog, EnterPressesNoButtonOfAnEarlierOne) {
    TestDialog game;
    UI::ShowDialog("first", {UI::AddButtonDefault("yes", {})});
    EXPECT_TRUE(game.Dialog().MainButton);
    UI::ShowDialog("second", {UI::AddButtonRed("no", {})});
    EXPECT_FALSE(game.Dialog().MainButton);
}

TEST(UIDialog, AFailingHandlerDoesNotStopTheOthers) {
    TestDialog game;
    // The cancel callback runs first and throws, yet the button's action still has to follow and
    // the error has to reach the log.
    UI::ShowDialog("", {UI::AddButtonDefault("ok", game.Note("ok"), {}, true)},
                   [] { throw std::runtime_error("broken"); });
    game.Dialog().Close();
    EXPECT_EQ(game.TakeHeard(), "ok; ");
    EXPECT_THAT(game.TakeLog(), testing::HasSubstr("broken"));
}

TEST(UIDialog, AnswersMessagesWithTheNumberOfTheButton) {
    TestDialog game;
    // Starts at a value that no check expects, so an answer that never comes can't pass for one.
    // Buttons count from 0, and closing without a press gives -1.
    int answer = -2;
    const Messages::Dialog message{
        "Storm", Action<int>(&game.Items(), [&](int button) { answer = button; }), "Is all well?", {}, {"", "no"}};
    Messages::ShowDialog(message);
    // An empty caption still makes a button, so "no" keeps the number 1.
    EXPECT_EQ(game.Read(), "Storm | Is all well? |  | no");
    game.Press("no");
    EXPECT_EQ(answer, 1);
    Messages::ShowDialog(message);
    game.Press("");
    EXPECT_EQ(answer, 0);

    Messages::ShowDialogQueued(message);
    // A queued message doesn't open within the call, only in one of the later steps.
    EXPECT_EQ(game.Read(), "");
    game.Step(5);
    EXPECT_NE(game.Read(), "");
    game.Dialog().Close();
    EXPECT_EQ(answer, -1);
}

TEST(UIDialog, CountsDown) {
    TestDialog game;
    UI::ShowDialog("", {UI::AddTimerProgressbar(Deadline::In(2), 10, game.Note("reached"), {}, {})});
    game.PassTime(1);
    game.Step();
    EXPECT_EQ(game.TakeHeard(), "");
    // Four seconds have passed at the end, well beyond the deadline of two, so a callback repeated
    // on later steps would be noted twice.
    for (int i = 0; i < 3; ++i) game.PassTime(1), game.Step();
    EXPECT_EQ(game.TakeHeard(), "reached; ") << "once";
    UI::ShowDialog("", {UI::AddTimerProgressbar(Deadline::In(-5), 10, game.Note("was over"), {}, {})});
    // A deadline already past is reported within ShowDialog, before any step.
    EXPECT_EQ(game.TakeHeard(), "was over; ");
}

TEST(UIDialog, ACountdownMayReplaceIt) {
    TestDialog game;
    const auto tell = [] { UI::ShowDialog("", {UI::AddTextLabel("ready")}); };
    const auto showUntil = [&](const Deadline& time) {
        UI::ShowDialog(
            "", {UI::AddTimerProgressbar(time, 10, Action<>(&game.Items(), tell), {}, {}),
                 UI::AddTimerProgressbar(time, 10, game.Note("not seen"), {}, {}), UI::AddButtonDefault("wait", {})});
    };
    // Here the replacement happens while the dialog is still being filled, and the button listed
    // after the timers must not end up in the new one. The later call covers a replacement during
    // a step.
    showUntil(Deadline::In(-5));
    EXPECT_EQ(game.Read(), "ready");
    showUntil(Deadline::In(2));
    for (int i = 0; i < 4; ++i) game.PassTime(1), game.Step();
    EXPECT_EQ(game.Read(), "ready");
    EXPECT_EQ(game.TakeHeard(), "");
    EXPECT_EQ(game.TakeLog(), "");
}

}  // namespace
}  // namespace Tolvar::SDK
