/*
 * Carries out one script line as a command on the running game. Run looks up the first word in a
 * table of names, rules and lambdas, waits for the game if the entry asks for that, calls the
 * lambda, and steps a frame if the entry wants one. The lambdas share the touch position `finger`,
 * the options and the script position `current` through the Player. A Failure thrown on the way
 * skips the steps that follow, including the closing check for unreadable text.
 */
#include <algorithm>
#include <cstdio>

#include "engine/files/Files.h"
#include "engine/frame/Application.h"
#include "engine/input/Screen.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "try/autoplay/Autoplayer.h"
#include "try/autoplay/RandomPlayer.h"
#include "try/Player.h"
#include "try/Possessions.h"
#include "try/ProfileSpoiler.h"
#include "try/Shortcuts.h"
#include "try/Stage.h"

namespace Try {

namespace SDK = Tolvar::SDK;

namespace {

// TapLength is also the default pause between taps, and the rest at both ends of a drag.
constexpr double TapLength = 0.05, DragLength = 0.3;  // seconds

// The search gets its own copy of `word`, so callers that read an argument behind the target keep
// a `next` and call Stage::Find themselves.
Vec2 PointAt(const Line& line, size_t word = 1) { return Stage::Find(line.words, word).point; }
// Returns the target after the first argument, or else the middle of the picture.
Vec2 PointOrMiddle(const Line& line) { return line.Has(2) ? PointAt(line, 2) : Screen::Size() * 0.5f; }

}  // namespace

// README.md describes the commands.
void Player::Run(const Line& line) {
    // Bits that can be combined: InGame | ThenFrame waits before the command and steps after it.
    enum : unsigned { Plain = 0, InGame = 1, ThenFrame = 2 };
    struct Command {
        std::string_view name;
        unsigned rules;  // InGame: wait until the game has loaded. ThenFrame: step one frame afterwards.
        std::function<void()> run;
    };
    // Built anew in each call, because the lambdas hold references to this `line`. They must not
    // outlive the call.
    const Command commands[] = {
        {"tap", Plain,
         [&] {
             size_t next = 1;
             finger = FindWhenReady(line, next);
             const int times = static_cast<int>(line.Number(next, 1));
             // The pause follows the last tap too: three taps with a pause of 0.2 ask for 3 *
             // (0.05 + 0.2) = 0.75 seconds.
             const double pause = line.Number(next + 1, TapLength);
             for (int i = 0; i < times; ++i) {
                 hands.Press(0, finger);
                 Wait(TapLength);
                 hands.Release(0);
                 Wait(pause);
             }
         }},
        {"drag", Plain,
         [&] {
             size_t next = 1;
             // The order matters: the first search moves `next` past its target, the second goes
             // on from there, and `next` then stands at the optional duration.
             const Vec2 from = FindWhenReady(line, next), to = Stage::Find(line.words, next).point;
             hands.Press(0, from);
             Wait(TapLength);
             MoveFinger(0, from, to, line.Number(next, DragLength));
             hands.Release(0);
             Wait(TapLength);
         }},
        {"press", ThenFrame, [&] { hands.Press(0, finger = PointAt(line)); }},
        {"move", Plain,
         [&] {
             size_t next = 1;
             const Vec2 to = Stage::Find(line.words, next).point;
             MoveFinger(0, finger, to, line.Number(next, DragLength));
         }},
        {"release", ThenFrame, [&] { hands.Release(0); }},
        {"pinch", Plain, [&] { Pinch(static_cast<float>(line.Number(1)), PointOrMiddle(line)); }},
        {"wheel", ThenFrame,
         [&] {
             hands.Move(0, PointOrMiddle(line));
             hands.Wheel(static_cast<float>(line.Number(1)));
         }},
        {"type", ThenFrame, [&] { hands.Type(line.Rest(1)); }},
        {"key", ThenFrame,
         [&] {
             if (line.Word(1) != "back") throw Failure("The game knows one key: back");
             hands.PressBack();
             // Gives the game a frame with the key down. The frame after the command is the one
             // with the key up again.
             Step(FrameTime);
             hands.ReleaseBack();
         }},
        {"wait", Plain, [&] { WaitAndLook(line.Number(1)); }},
        {"until", Plain,
         [&] {
             // A last word without quotes is the time, so a text of several words needs quotes. In
             // `until "Level 5" 20` the words are until, "Level 5" and 20, which makes 20 seconds.
             const bool hasTime = line.words.size() > 2 && line.words.back().front() != '"';
             const double seconds = hasTime ? line.Number(line.words.size() - 1) : 10;
             std::string text = line.Rest(1);
             // Rest kept the quotes, since the line ends with the time and not with a quote.
             // Cutting at the last space leaves "Level 5" in quotes, which now come off.
             if (hasTime) text = Unquote(text.substr(0, text.find_last_of(' ')));
             WaitUntil(text, seconds);
         }},
        {"expect", Plain,
         [&] {
             // Quotes stay in a word, so `expect "not"` looks for the text itself.
             const bool isUnwanted = line.Word(1) == "not";
             const std::string text = line.Rest(isUnwanted ? 2 : 1);
             // Fails in two cases: the text shows but is unwanted, or it is wanted but doesn't
             // show.
             if (Stage::Shows(text) == isUnwanted) throw Failure(isUnwanted ? "It is there" : "It isn't there");
         }},
        {"clock", Plain, [&] { MoveClock(line.Number(1)); }},
        {"away", ThenFrame,
         [&] {
             Application::TellPause(true);
             // The clock moves between the two calls, so the game finds the time gone when it
             // resumes.
             MoveClock(line.Number(1));
             Application::TellPause(false);
         }},
        {"focus", ThenFrame,
         [&] {
             if (line.Word(1) != "on" && line.Word(1) != "off") throw Failure("The focus is on or off");
             hands.Cancel(0);  // as the window does
             Application::TellFocus(line.Word(1) == "on");
         }},
        {"restart", Plain, [&] { Restart(current + 1); }},
        {"kill", Plain, [&] { GoOnInNewProcess(current + 1); }},
        {"update", Plain,
         [&] {
             // Set before Restart, which gets the position after this command to go on from.
             options.version = line.Word(1);
             Restart(current + 1);
         }},
        {"size", Plain,
         [&] {
             options.width = static_cast<int>(line.Number(1));
             options.height = static_cast<int>(line.Number(2));
             Restart(current + 1);
         }},
        {"lessons", Plain, [&] {}},  // The constructor has looked for it.
        {"server", Plain, [&] { StartServer(); }},
        {"store", Plain,
         [&] {
             options.user = Files::SafeName(line.Word(1));
             Restart(current + 1);
         }},
        {"write", Plain,
         [&] {
             const std::string path = options.DataFolder() + '/' + line.Word(1);
             // The contents are the rest of the line, so they may have spaces without being
             // quoted.
             if (!Files::Write(path, line.Rest(2))) throw Failure("Can't write " + path);
         }},
        {"level", InGame, [&] { SkipToLevel(static_cast<int>(line.Number(1))); }},
        {"give", InGame | ThenFrame, [&] { Shortcuts::Give(line.Word(1), line.Number(2)); }},
        {"look", InGame | ThenFrame,
         [&] { Shortcuts::LookAt(static_cast<float>(line.Number(1)), static_cast<float>(line.Number(2))); }},
        {"travel", InGame, [&] { Travel(line.Word(1)); }},
        {"trip", InGame,
         [&] {
             Autoplayer(LineRunner()).FreeHands();
             // Kept as a string, because another scene is active by the time it is needed for the
             // way back.
             const std::string here = SDK::PlayerSceneManager::ActiveSceneData()->Name;
             Travel(here == "island" ? "town" : "island");
             Travel(here);
         }},
        {"visit", InGame,
         [&] {
             Autoplayer(LineRunner()).FreeHands();
             Shortcuts::Visit();
             WaitWhile([] { return !SDK::Player::Active()->IsLoaded(); }, "The friend's town has not loaded");
         }},
        {"towns", InGame,
         [&] {
             Autoplayer(LineRunner()).FreeHands();
             const RoutineRef<> changes = Shortcuts::ChangeTowns();
             // The routine ends only after the player's own profile has been put back, so this
             // wait covers both changes of town.
             WaitWhile([&] { return changes.IsRunning(); }, "The town has not loaded again");
         }},
        {"owned", InGame,
         [&] {
             const std::string file = options.storeFolder + "/owned-" + Files::SafeName(line.Word(1));
             const std::string owned = Possessions::List();
             // The first use of a name writes the list and then compares it with itself, which
             // passes. While the file exists, later uses compare with it and leave it as it is.
             if (!Files::Exists(file) && !Files::Write(file, owned)) throw Failure("Can't write " + file);
             const std::string difference = Possessions::Compare(Files::ReadText(file), owned);
             if (!difference.empty()) throw Failure("The player owns something else:" + difference);
         }},
        {"language", ThenFrame, [&] { Shortcuts::SwitchLanguage(line.Word(1)); }},
        {"get", Plain,
         [&] {
             const std::string value = Get(line.Word(1));
             fmt::print("{} = {}\n", line.Word(1), value);
             // Both sides lose their quotes, so a text value matches whether or not the script
             // quotes it. The value is printed first, and so appears even if the comparison fails.
             if (line.Has(2) && Unquote(value) != line.Rest(2)) throw Failure("It is " + value);
         }},
        {"call", Plain, [&] { Call(line); }},
        {"play", InGame, [&] { Autoplayer(LineRunner()).Play(line); }},
        {"wander", InGame,
         [&] {
             // Seed 7 at position 12 gives 7012, so two wander lines in one script get different
             // seeds, and the same script and seed give the same ones again.
             const uint64_t seed = options.seed * 1000 + current;
             RandomPlayer(LineRunner(), seed).Play(static_cast<int>(line.Number(1)));
             Autoplayer(LineRunner()).RegainControl();
         }},
        {"spoil", InGame,
         [&] {
             const size_t earlierErrors = errors.size();
             ProfileSpoiler spoiler([this](double seconds) { Wait(seconds); }, options.seed);
             line.Word(1) == "records" ? spoiler.DamageRecords() : spoiler.Run(static_cast<int>(line.Number(1)));
             // Damaged profiles are expected to log errors. Only those added since the command
             // began are dropped; if the spoiler throws, they all stay.
             errors.resize(earlierErrors);
         }},
        {"note", Plain, [&] { fmt::print("Minute {}: {}\n", Minute(), line.Rest(1)); }},
        {"before", Plain,
         [&] {
             // `before 5` fails as soon as minute 5 is reached.
             if (Minute() >= line.Number(1)) throw Failure(fmt::format("It is minute {}", Minute()));
         }},
        {"shot", Plain, [&] { SavePicture(line.Word(1)); }},
        {"tree", Plain, [&] { std::fputs(Stage::Tree(line.Has(1) ? line.Word(1) : "").c_str(), stdout); }},
        {"allow", Plain,
         [&] {
             const std::string& text = allowed.emplace_back(line.Rest(1));
             // Forgets matching errors that were logged before this line; the text itself stays in
             // `allowed`.
             std::erase_if(errors, [&](const std::string& error) { return error.find(text) != std::string::npos; });
         }},
    };
    const auto* const command = std::ranges::find(commands, line.Command(), &Command::name);
    if (command == std::end(commands)) throw Failure("There is no such command: see src/try/README.md");
    if ((command->rules & InGame) != 0) WaitForGame();
    command->run();
    // Comes before the text check, so that the check sees what the command has changed on the
    // screen.
    if ((command->rules & ThenFrame) != 0) Step(FrameTime);
    // Logged and not thrown, so Run still returns normally.
    if (const std::string fault = Stage::FindUnreadableText(); !fault.empty()) Log::Error("{}", fault);
}

}  // namespace Try
