#include "try/Player.h"

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/assets/ContentFolders.h"
#include "engine/drawing/Drawing.h"
#include "engine/files/Files.h"
#include "engine/frame/Application.h"
#include "engine/gpu/Pixels.h"
#include "engine/http/Http.h"
#include "engine/input/Screen.h"
#include "engine/time/WallClock.h"
#include "engine/time/WorkTimer.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "samples/Types.h"
#include "try/autoplay/Autoplayer.h"
#include "try/autoplay/RandomPlayer.h"
#include "try/ProfileSpoiler.h"
#include "try/Shortcuts.h"
#include "try/Stage.h"

namespace Try {

using Tolvar::SDK::Network::LocalServer;

namespace {

constexpr double FrameTime = 1.0 / 60;
constexpr DateTime Start = DateTime::FromUnix(1'780'308'000);  // a Monday morning in June

// Splits OBJECT.FIELD at the last dot.
std::pair<std::string, std::string> SplitMember(const std::string& path) {
    const size_t point = path.rfind('.');
    if (point == std::string::npos) throw Failure(path + " names no field: write OBJECT.FIELD");
    return {path.substr(0, point), path.substr(point + 1)};
}

// Returns the object itself, followed by its components.
std::vector<Object*> PartsOf(const Ref<Object>& object) {
    std::vector<Object*> parts{object.Get()};
    if (const auto* sceneObject = Type::Cast<SceneObject>(object.Get())) {
        parts.insert(parts.end(), sceneObject->Components().begin(), sceneObject->Components().end());
    }
    return parts;
}

}  // namespace

Player::Player(Options givenOptions)
    : options(std::move(givenOptions)),
      lines(ReadScript(options.script)),
      clock(options.clock != 0 ? DateTime{options.clock} : Start),
      device({.packageId = "com.tolvar.town", .name = "Town", .version = "1.0", .dataFolder = options.DataFolder()}),
      window({.width = options.width, .height = options.height, .visible = false}) {
    for (size_t i = 0; i < options.nextLine; ++i) {
        if (lines[i].Command() == "allow") allowed.push_back(lines[i].Rest(1));
    }
    Log::OnMessage.Add(&listener, [this](const LogMessage& message) { NoteLog(message); });
    WallClock::Set({clock, 0, false});
    WorkTimer::Simulate();
    window.SetRasterising(options.drawsAll);
    device.facts.id = options.user;
    Files::MakeFolder(options.DataFolder());
    Samples::RegisterSampleTypes();
    run = std::make_unique<Game::Run>(Game::RunSettings{
        .contentFolders = ContentFolders::WithSamples(),
        .storeFolder = options.DataFolder() + "/store",
        .singleScene = options.singleScene,
        .seed = options.seed,
        .startsLessons = !options.singleScene.empty() || std::ranges::count(lines, "lessons", &Line::Command) > 0,
        .serverAddress = options.serverAddress,
        .serverCertificate = options.serverAddress.empty() ? "" : LocalServer::CertificateIn(options.ServerFolder())});
    Step(FrameTime);
}

Player::~Player() = default;

void Player::NoteLog(const LogMessage& message) {
    if (message.kind < LogMessage::Kind::Error) return;
    const bool isAllowed = std::ranges::any_of(
        allowed, [&](const std::string& text) { return message.text.find(text) != std::string::npos; });
    if (!isAllowed) errors.push_back(message.text);
}

bool Player::Play() {
    for (current = options.nextLine; current < lines.size(); ++current) {
        const Line& line = lines[current];
        try {
            // Errors logged during start-up count against the first line.
            Run(line);
            // Quitting properly is a part of the last line.
            if (current + 1 == lines.size()) run = nullptr;
            if (!errors.empty()) throw Failure("The game logged: " + errors.front());
        } catch (const std::exception& failure) {
            const std::string picture = options.storeFolder + "/failed.png";
            SavePicture(picture);
            std::fprintf(stderr, "%s:%d: %s\n  %s\n  The picture: %s\n", options.script.c_str(), line.number,
                         line.text.c_str(), failure.what(), picture.c_str());
            return false;
        }
    }
    return true;
}

void Player::Run(const Line& line) {
    const std::string_view command = line.Command();
    size_t next = 1;
    const auto target = [&] { return Stage::Find(line.words, next).point; };
    if (command == "tap") {
        hands.Press(0, finger = target());
        Wait(0.05);
        hands.Release(0);
        Wait(0.05);
    } else if (command == "drag") {
        const Vec2 from = target(), to = target();
        hands.Press(0, from);
        Wait(0.05);
        MoveFinger(0, from, to, line.Number(next, 0.3));
        hands.Release(0);
        Wait(0.05);
    } else if (command == "press") {
        hands.Press(0, finger = target());
        Step(FrameTime);
    } else if (command == "move") {
        const Vec2 to = target();
        MoveFinger(0, finger, to, line.Number(next, 0.3));
    } else if (command == "release") {
        hands.Release(0);
        Step(FrameTime);
    } else if (command == "pinch") {
        Pinch(line);
    } else if (command == "wheel") {
        next = 2;
        hands.Move(0, line.Has(2) ? target() : Screen::Size() * 0.5f);
        hands.Wheel(static_cast<float>(line.Number(1)));
        Step(FrameTime);
    } else if (command == "type") {
        hands.Type(line.Rest(1));
        Step(FrameTime);
    } else if (command == "key") {
        if (line.Word(1) != "back") throw Failure("The game knows one key: back");
        hands.PressBack();
        Step(FrameTime);
        hands.ReleaseBack();
        Step(FrameTime);
    } else if (command == "wait") {
        Wait(line.Number(1));
    } else if (command == "until") {
        const bool hasTime = line.words.size() > 2 && line.words.back().front() != '"';
        const double seconds = hasTime ? line.Number(line.words.size() - 1) : 10;
        std::string text = line.Rest(1);
        if (hasTime) text = Unquote(text.substr(0, text.find_last_of(' ')));
        WaitUntil(text, seconds);
    } else if (command == "expect") {
        const bool isUnwanted = line.Word(1) == "not";
        const std::string text = line.Rest(isUnwanted ? 2 : 1);
        if (Stage::Shows(text) == isUnwanted) throw Failure(isUnwanted ? "It is there" : "It isn't there");
    } else if (command == "clock") {
        MoveClock(line.Number(1));
    } else if (command == "away") {
        Application::TellPause(true);
        MoveClock(line.Number(1));
        Application::TellPause(false);
        Step(FrameTime);
    } else if (command == "focus") {
        if (line.Word(1) != "on" && line.Word(1) != "off") throw Failure("The focus is on or off");
        Application::TellFocus(line.Word(1) == "on");
        Step(FrameTime);
    } else if (command == "restart") {
        Restart(current + 1);
    } else if (command == "store") {
        options.user = Files::SafeName(line.Word(1));
        Restart(current + 1);
    } else if (command == "server") {
        StartServer();
    } else if (command == "write") {
        const std::string path = options.DataFolder() + '/' + line.Word(1);
        if (!Files::Write(path, line.Rest(2))) throw Failure("Can't write " + path);
    } else if (command == "kill") {
        GoOnInNewProcess(current + 1);
    } else if (command == "level") {
        SkipToLevel(static_cast<int>(line.Number(1)));
    } else if (command == "play") {
        WaitForGame();
        Autoplayer([this](const std::string& text) { RunForAutoplayer(text); }).Play(line);
    } else if (command == "wander") {
        WaitForGame();
        const auto runner = [this](const std::string& text) { RunForAutoplayer(text); };
        RandomPlayer(runner, options.seed * 1000 + current).Play(static_cast<int>(line.Number(1)));
        Autoplayer(runner).RegainControl();
    } else if (command == "spoil") {
        WaitForGame();
        const size_t earlierErrors = errors.size();
        ProfileSpoiler spoiler([this](double seconds) { Wait(seconds); }, options.seed);
        line.Word(1) == "records" ? spoiler.DamageRecords() : spoiler.Run(static_cast<int>(line.Number(1)));
        errors.resize(earlierErrors);
    } else if (command == "note") {
        fmt::print("Minute {}: {}\n", (clock.Seconds() - Start.Seconds()) / 60, line.Rest(1));
    } else if (command == "give") {
        WaitForGame();
        Shortcuts::Give(line.Word(1), line.Number(2));
        Step(FrameTime);
    } else if (command == "look") {
        WaitForGame();
        Shortcuts::LookAt(static_cast<float>(line.Number(1)), static_cast<float>(line.Number(2)));
        Step(FrameTime);
    } else if (command == "travel") {
        Travel(line.Word(1));
    } else if (command == "language") {
        Shortcuts::SwitchLanguage(line.Word(1));
        Step(FrameTime);
    } else if (command == "get") {
        const std::string value = Get(line.Word(1));
        fmt::print("{} = {}\n", line.Word(1), value);
        if (line.Has(2) && Unquote(value) != line.Rest(2)) throw Failure("It is " + value);
    } else if (command == "call") {
        Call(line);
    } else if (command == "shot") {
        SavePicture(line.Word(1));
    } else if (command == "tree") {
        std::fputs(Stage::Tree(line.Has(1) ? line.Word(1) : "").c_str(), stdout);
    } else if (command == "allow") {
        allowed.push_back(line.Rest(1));
        std::erase_if(errors,
                      [&](const std::string& error) { return error.find(allowed.back()) != std::string::npos; });
    } else if (command != "lessons") {  // That one is read at the start.
        throw Failure("There is no such command: see src/try/README.md");
    }
}

// An error that the game has logged isn't a Failure, which the autoplayer would take for a missed tap.
void Player::RunForAutoplayer(const std::string& text) {
    Run(ReadLine(text, lines[current].number));
    if (!errors.empty()) throw std::runtime_error("The game logged: " + errors.front());
}

void Player::Step(double seconds) {
    MoveClock(seconds);
    run->Step(seconds);
    WaitForServer();
}

void Player::Wait(double seconds) {
    for (double waited = 0; waited < seconds; waited += FrameTime) Step(FrameTime);
}

void Player::MoveFinger(int number, Vec2 from, Vec2 to, double seconds) {
    const int steps = std::max(2, static_cast<int>(seconds / FrameTime));
    for (int i = 1; i <= steps; ++i) {
        hands.Move(number, finger = Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
        Step(FrameTime);
    }
}

void Player::Pinch(const Line& line) {
    const auto factor = static_cast<float>(line.Number(1));
    if (factor <= 0) throw Failure("A pinch needs a factor above 0");
    size_t next = 2;
    const Vec2 middle = line.Has(2) ? Stage::Find(line.words, next).point : Screen::Size() * 0.5f;
    // Both fingers stay on the screen.
    const float widest = std::min(Screen::Size().x, Screen::Size().y) * 0.3f;
    const float start = factor > 1 ? widest / factor : widest, end = start * factor;
    const auto place = [&](float distance) {
        hands.Move(0, middle - Vec2{distance, 0});
        hands.Move(1, middle + Vec2{distance, 0});
    };
    hands.Press(0, middle - Vec2{start, 0});
    hands.Press(1, middle + Vec2{start, 0});
    Step(FrameTime);
    constexpr int Steps = 20;
    for (int i = 1; i <= Steps; ++i) {
        place(Lerp(start, end, static_cast<float>(i) / Steps));
        Step(FrameTime);
    }
    hands.Release(1);
    hands.Release(0);
    Step(FrameTime);
}

void Player::MoveClock(double seconds) {
    clock = {clock.ticks + static_cast<int64_t>(seconds * DateTime::TicksPerSecond)};
    WallClock::Set({clock, 0, false});
}

void Player::WaitUntil(const std::string& text, double seconds) {
    for (double waited = 0; !Stage::Shows(text); waited += FrameTime) {
        if (waited >= seconds) throw Failure(fmt::format("It isn't there after {} s", seconds));
        Step(FrameTime);
    }
}

void Player::GoOnInNewProcess(size_t nextLine) {
    std::vector<std::string> words{"try-town", options.script,
                                   "--size",   fmt::format("{}x{}", options.width, options.height),
                                   "--seed",   std::to_string(options.seed),
                                   "--store",  options.storeFolder,
                                   "--from",   std::to_string(nextLine),
                                   "--clock",  std::to_string(clock.ticks)};
    words.insert(words.end(), {"--server", options.serverAddress, "--user", options.user});
    if (options.drawsAll) words.insert(words.end(), {"--draw", "all"});
    if (!options.singleScene.empty()) words.insert(words.end(), {"--scene", options.singleScene});
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    std::fflush(nullptr);
    execv("/proc/self/exe", arguments.data());
    std::perror("The game could not be started again");
    std::_Exit(1);
}

std::string Player::Get(const std::string& path) const {
    const auto [name, member] = SplitMember(path);
    for (Object* part : PartsOf(Stage::FindAnything(name))) {
        const Type& type = part->GetType();
        FieldContext context;
        Value value;
        if (const auto* object = Type::Cast<SceneObject>(part); object != nullptr && member == "position") {
            const Vec3 position = object->Position();
            value = FieldTraits<Vec3>::Kind.Write(&position, context);
        } else if (const Property* property = type.FindProperty(member)) {
            value = property->Read(*part);
        } else if (const auto field = type.FindField(member)) {
            value = field->Kind().Write(field->In(static_cast<Tracked*>(part)), context);
        } else {
            continue;
        }
        return Json::Write(value);
    }
    throw Failure(name + " has no " + member);
}

void Player::Call(const Line& line) const {
    const Ref<Object> object = Stage::FindAnything(line.Word(1));
    for (Object* part : PartsOf(object)) {
        const Operation* operation = part->GetType().FindOperation(line.Word(2));
        if (operation == nullptr) continue;
        operation->Call(*part, line.Has(3) ? Value(line.Rest(3)) : Value());
        return;
    }
    throw Failure(line.Word(1) + " has no operation " + line.Word(2));
}

void Player::SavePicture(const std::string& path) {
    if (!options.drawsAll) {
        window.SetRasterising(true);
        Drawing::DrawAll();
        window.SetRasterising(false);
    }
    window.Read().SavePng(path);
}

void Player::WaitForGame() {
    constexpr double Limit = 30;
    for (double waited = 0; !Shortcuts::IsPlayable(); waited += FrameTime) {
        if (waited >= Limit) throw Failure("The game has not loaded");
        Step(FrameTime);
    }
}

// The second pass, in the new process, finds the level reached and only waits for the game to load.
void Player::SkipToLevel(int level) {
    WaitForGame();
    if (Shortcuts::RaiseLevel(level)) Restart(current);
}

void Player::Travel(const std::string& scene) {
    constexpr double Limit = 30, SecondsOfFade = 0.5;
    WaitForGame();
    Shortcuts::Travel(scene);
    for (double waited = 0; Shortcuts::IsTravelling(); waited += FrameTime) {
        if (waited >= Limit) throw Failure("The trip has not ended");
        Step(FrameTime);
    }
    Wait(SecondsOfFade);
}

void Player::Restart(size_t nextLine) {
    run = nullptr;
    if (errors.empty()) GoOnInNewProcess(nextLine);
}

void Player::StartServer() {
    if (!options.serverAddress.empty()) throw Failure("The server is running already");
    server = std::make_unique<LocalServer>(options.ServerFolder());
    server->Use();
    options.serverAddress = server->Address();
}

void Player::WaitForServer() const {
    if (options.serverAddress.empty()) return;
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (Http::IsBusy()) {
        if (std::chrono::steady_clock::now() > deadline) throw Failure("The server doesn't answer");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

}  // namespace Try
