#include <algorithm>
#include <cstdio>

#include "engine/files/Files.h"
#include "engine/frame/Application.h"
#include "engine/input/Screen.h"
#include "try/autoplay/Autoplayer.h"
#include "try/autoplay/RandomPlayer.h"
#include "try/Player.h"
#include "try/ProfileSpoiler.h"
#include "try/Shortcuts.h"
#include "try/Stage.h"

namespace Try {

namespace {

constexpr double TapLength = 0.05, DragLength = 0.3;  // seconds

Vec2 PointAt(const Line& line, size_t word = 1) { return Stage::Find(line.words, word).point; }
// Returns the target after the first argument, or else the middle of the picture.
Vec2 PointOrMiddle(const Line& line) { return line.Has(2) ? PointAt(line, 2) : Screen::Size() * 0.5f; }

}  // namespace

// README.md describes the commands.
void Player::Run(const Line& line) {
    enum : unsigned { Plain = 0, InGame = 1, ThenFrame = 2 };
    struct Command {
        std::string_view name;
        unsigned rules;  // InGame: wait until the game has loaded. ThenFrame: step one frame afterwards.
        void (*run)(Player& player, const Line& line);
    };
    static constexpr Command Commands[] = {
        {"tap", Plain,
         [](Player& player, const Line& line) {
             player.hands.Press(0, player.finger = PointAt(line));
             player.Wait(TapLength);
             player.hands.Release(0);
             player.Wait(TapLength);
         }},
        {"drag", Plain,
         [](Player& player, const Line& line) {
             size_t next = 1;
             const Vec2 from = Stage::Find(line.words, next).point, to = Stage::Find(line.words, next).point;
             player.hands.Press(0, from);
             player.Wait(TapLength);
             player.MoveFinger(0, from, to, line.Number(next, DragLength));
             player.hands.Release(0);
             player.Wait(TapLength);
         }},
        {"press", ThenFrame,
         [](Player& player, const Line& line) { player.hands.Press(0, player.finger = PointAt(line)); }},
        {"move", Plain,
         [](Player& player, const Line& line) {
             size_t next = 1;
             const Vec2 to = Stage::Find(line.words, next).point;
             player.MoveFinger(0, player.finger, to, line.Number(next, DragLength));
         }},
        {"release", ThenFrame, [](Player& player, const Line&) { player.hands.Release(0); }},
        {"pinch", Plain,
         [](Player& player, const Line& line) {
             player.Pinch(static_cast<float>(line.Number(1)), PointOrMiddle(line));
         }},
        {"wheel", ThenFrame,
         [](Player& player, const Line& line) {
             player.hands.Move(0, PointOrMiddle(line));
             player.hands.Wheel(static_cast<float>(line.Number(1)));
         }},
        {"type", ThenFrame, [](Player& player, const Line& line) { player.hands.Type(line.Rest(1)); }},
        {"key", ThenFrame,
         [](Player& player, const Line& line) {
             if (line.Word(1) != "back") throw Failure("The game knows one key: back");
             player.hands.PressBack();
             player.Step(FrameTime);
             player.hands.ReleaseBack();
         }},
        {"wait", Plain, [](Player& player, const Line& line) { player.Wait(line.Number(1)); }},
        {"until", Plain,
         [](Player& player, const Line& line) {
             const bool hasTime = line.words.size() > 2 && line.words.back().front() != '"';
             const double seconds = hasTime ? line.Number(line.words.size() - 1) : 10;
             std::string text = line.Rest(1);
             if (hasTime) text = Unquote(text.substr(0, text.find_last_of(' ')));
             player.WaitUntil(text, seconds);
         }},
        {"expect", Plain,
         [](Player&, const Line& line) {
             const bool isUnwanted = line.Word(1) == "not";
             const std::string text = line.Rest(isUnwanted ? 2 : 1);
             if (Stage::Shows(text) == isUnwanted) throw Failure(isUnwanted ? "It is there" : "It isn't there");
         }},
        {"clock", Plain, [](Player& player, const Line& line) { player.MoveClock(line.Number(1)); }},
        {"away", ThenFrame,
         [](Player& player, const Line& line) {
             Application::TellPause(true);
             player.MoveClock(line.Number(1));
             Application::TellPause(false);
         }},
        {"focus", ThenFrame,
         [](Player&, const Line& line) {
             if (line.Word(1) != "on" && line.Word(1) != "off") throw Failure("The focus is on or off");
             Application::TellFocus(line.Word(1) == "on");
         }},
        {"restart", Plain, [](Player& player, const Line&) { player.Restart(player.current + 1); }},
        {"kill", Plain, [](Player& player, const Line&) { player.GoOnInNewProcess(player.current + 1); }},
        {"lessons", Plain, [](Player&, const Line&) {}},  // The constructor has looked for it.
        {"server", Plain, [](Player& player, const Line&) { player.StartServer(); }},
        {"store", Plain,
         [](Player& player, const Line& line) {
             player.options.user = Files::SafeName(line.Word(1));
             player.Restart(player.current + 1);
         }},
        {"write", Plain,
         [](Player& player, const Line& line) {
             const std::string path = player.options.DataFolder() + '/' + line.Word(1);
             if (!Files::Write(path, line.Rest(2))) throw Failure("Can't write " + path);
         }},
        {"level", InGame,
         [](Player& player, const Line& line) { player.SkipToLevel(static_cast<int>(line.Number(1))); }},
        {"give", InGame | ThenFrame, [](Player&, const Line& line) { Shortcuts::Give(line.Word(1), line.Number(2)); }},
        {"look", InGame | ThenFrame,
         [](Player&, const Line& line) {
             Shortcuts::LookAt(static_cast<float>(line.Number(1)), static_cast<float>(line.Number(2)));
         }},
        {"travel", InGame, [](Player& player, const Line& line) { player.Travel(line.Word(1)); }},
        {"language", ThenFrame, [](Player&, const Line& line) { Shortcuts::SwitchLanguage(line.Word(1)); }},
        {"get", Plain,
         [](Player&, const Line& line) {
             const std::string value = Get(line.Word(1));
             fmt::print("{} = {}\n", line.Word(1), value);
             if (line.Has(2) && Unquote(value) != line.Rest(2)) throw Failure("It is " + value);
         }},
        {"call", Plain, [](Player&, const Line& line) { Call(line); }},
        {"play", InGame, [](Player& player, const Line& line) { Autoplayer(player.LineRunner()).Play(line); }},
        {"wander", InGame,
         [](Player& player, const Line& line) {
             const uint64_t seed = player.options.seed * 1000 + player.current;
             RandomPlayer(player.LineRunner(), seed).Play(static_cast<int>(line.Number(1)));
             Autoplayer(player.LineRunner()).RegainControl();
         }},
        {"spoil", InGame,
         [](Player& player, const Line& line) {
             const size_t earlierErrors = player.errors.size();
             ProfileSpoiler spoiler([&player](double seconds) { player.Wait(seconds); }, player.options.seed);
             line.Word(1) == "records" ? spoiler.DamageRecords() : spoiler.Run(static_cast<int>(line.Number(1)));
             player.errors.resize(earlierErrors);
         }},
        {"note", Plain,
         [](Player& player, const Line& line) {
             fmt::print("Minute {}: {}\n", (player.clock.Seconds() - Start.Seconds()) / 60, line.Rest(1));
         }},
        {"shot", Plain, [](Player& player, const Line& line) { player.SavePicture(line.Word(1)); }},
        {"tree", Plain,
         [](Player&, const Line& line) { std::fputs(Stage::Tree(line.Has(1) ? line.Word(1) : "").c_str(), stdout); }},
        {"allow", Plain,
         [](Player& player, const Line& line) {
             const std::string& text = player.allowed.emplace_back(line.Rest(1));
             std::erase_if(player.errors,
                           [&](const std::string& error) { return error.find(text) != std::string::npos; });
         }},
    };
    const auto* const command = std::ranges::find(Commands, line.Command(), &Command::name);
    if (command == std::end(Commands)) throw Failure("There is no such command: see src/try/README.md");
    if ((command->rules & InGame) != 0) WaitForGame();
    command->run(*this, line);
    if ((command->rules & ThenFrame) != 0) Step(FrameTime);
}

}  // namespace Try
