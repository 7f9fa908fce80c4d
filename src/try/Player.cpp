/*
 * Runs the game off-screen and plays a script against it line by line. Time is simulated: Step
 * moves the clock by a frame, lets the game run that frame and waits for open server requests, and
 * the waiting methods are built on it. Errors that the game logs gather in `errors`, and Play
 * checks them after each line. A restart replaces the whole process, so whatever must survive it
 * travels through the command line or the store folder.
 */
#include "try/Player.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "engine/assets/ContentFolders.h"
#include "engine/drawing/Drawing.h"
#include "engine/files/Files.h"
#include "engine/frame/Application.h"
#include "engine/gpu/Pixels.h"
#include "engine/http/Http.h"
#include "engine/input/PressGuard.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"
#include "engine/time/WallClock.h"
#include "engine/time/WorkTimer.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "samples/Types.h"
#include "try/Shortcuts.h"
#include "try/Stage.h"

namespace Try {

using Tolvar::SDK::Network::LocalServer;

namespace {

// Splits OBJECT.FIELD at the last dot.
std::pair<std::string, std::string> SplitMember(const std::string& path) {
    // "Window.Button.text" becomes "Window.Button" and "text".
    const size_t point = path.rfind('.');
    if (point == std::string::npos) throw Failure(path + " names no field: write OBJECT.FIELD");
    return {path.substr(0, point), path.substr(point + 1)};
}

// Returns the object itself, followed by its components.
std::vector<Object*> PartsOf(const Ref<Object>& object) {
    // The object comes first, so its own members win over those of its components.
    std::vector<Object*> parts{object.Get()};
    if (const auto* sceneObject = Type::Cast<SceneObject>(object.Get())) {
        parts.insert(parts.end(), sceneObject->Components().begin(), sceneObject->Components().end());
    }
    return parts;
}

}  // namespace

// Members are initialised in the order of their declaration, so `options` must stay declared
// before the lines, clock, device and window that read it. A clock of 0 stands for a fresh start;
// after a restart it holds the ticks reached.
Player::Player(Options givenOptions)
    : options(std::move(givenOptions)),
      lines(ReadScript(options.script)),
      clock(options.clock != 0 ? DateTime{options.clock} : Start),
      device({.packageId = "com.tolvar.town",
              .name = "Town",
              .version = options.version,
              .dataFolder = options.DataFolder()}),
      window({.width = options.width, .height = options.height, .visible = false}) {
    // Lines before `nextLine` don't run again after a restart, so the texts that they allowed are
    // collected here.
    for (size_t i = 0; i < options.nextLine; ++i) {
        if (lines[i].Command() == "allow") allowed.push_back(lines[i].Rest(1));
    }
    // Listens before the game is created, so that errors from its start are caught too.
    Log::OnMessage.Add(&listener, [this](const LogMessage& message) { NoteLog(message); });
    // Moves nothing, but sets the wall clock before the game can read it.
    MoveClock(0);
    WorkTimer::Simulate();
    window.SetRasterising(options.drawsAll);
    device.facts.id = options.user;
    Files::MakeFolder(options.DataFolder());
    Samples::RegisterSampleTypes();
    // Lessons start in a single scene, or if the script contains a `lessons` line anywhere.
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
    // Part of the message is enough for a match.
    const bool isAllowed = std::ranges::any_of(
        allowed, [&](const std::string& text) { return message.text.find(text) != std::string::npos; });
    if (!isAllowed) errors.push_back(message.text);
}

bool Player::Play() {
    // `current` is a member because LineRunner and SkipToLevel need the line being played.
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

// An error that the game has logged isn't a Failure, which the autoplayer would take for a missed tap.
std::function<void(const std::string&)> Player::LineRunner() {
    return [this](const std::string& text) {
        // The text borrows the number of the script line being played.
        Run(ReadLine(text, lines[current].number));
        if (!errors.empty()) throw std::runtime_error("The game logged: " + errors.front());
    };
}

void Player::Step(double seconds) {
    MoveClock(seconds);
    run->Step(seconds);
    WaitForServer();
}

void Player::Wait(double seconds) {
    // Rounds up to whole frames: 0.02 seconds take two.
    for (double waited = 0; waited < seconds; waited += FrameTime) Step(FrameTime);
}

// A text that slides in or out may be cut for a moment. It isn't where it was before the last frame.
void Player::WaitAndLook(double seconds) {
    std::vector<std::string> before;
    for (double waited = 0; waited < seconds; waited += FrameTime) {
        // Taken just before the last frame, to be compared with what is cut after it.
        if (waited + FrameTime >= seconds) before = Stage::FindCutTexts();
        Step(FrameTime);
    }
    for (const std::string& fault : Stage::FindCutTexts()) {
        // The logged error reaches NoteLog through the listener, and so fails the line unless its
        // text is allowed.
        if (std::ranges::count(before, fault) > 0) Log::Error("{}", fault);
    }
}

Vec2 Player::FindWhenReady(const Line& line, size_t& next) {
    // Each new try starts from the same word again, since the search before it may have moved
    // `next`.
    for (const size_t first = next;; next = first, Step(FrameTime)) {
        const Vec2 point = Stage::Find(line.words, next).point;
        if (!PressGuard::IsMistaken(point)) return point;
    }
}

void Player::MoveFinger(int number, Vec2 from, Vec2 to, double seconds) {
    // 0.51 seconds give 30 moves, and even the shortest gesture gets 2. `finger` keeps the last
    // position reached.
    const int steps = std::max(2, static_cast<int>(seconds / FrameTime));
    for (int i = 1; i <= steps; ++i) {
        hands.Move(number, finger = Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
        Step(FrameTime);
    }
}

void Player::Pinch(float factor, Vec2 middle) {
    if (factor <= 0) throw Failure("A pinch needs a factor above 0");
    // Both fingers stay on the screen.
    const float widest = std::min(Screen::Size().x, Screen::Size().y) * 0.3f;
    // Distances are measured from the middle to each finger. If the shorter side of the screen is
    // 720, `widest` is 216: a factor of 2 spreads from 108 to 216, and a factor of 0.5 closes from
    // 216 to 108.
    const float start = factor > 1 ? widest / factor : widest, end = start * factor;
    const auto place = [&](float distance) {
        hands.Move(0, middle - Vec2{distance, 0});
        hands.Move(1, middle + Vec2{distance, 0});
    };
    hands.Press(0, middle - Vec2{start, 0});
    hands.Press(1, middle + Vec2{start, 0});
    // Gives the game a frame with both fingers down before they move.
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
    // The zone is given in hours and passed on in seconds, so 2 becomes 7200.
    WallClock::Set({clock, options.zone * 3600, false});
}

void Player::WaitUntil(const std::string& text, double seconds) {
    // Looks before it waits, so a text that is there already costs no frame.
    for (double waited = 0; !Stage::Shows(text); waited += FrameTime) {
        if (waited >= seconds) throw Failure(fmt::format("It isn't there after {} s", seconds));
        Step(FrameTime);
    }
}

void Player::GoOnInNewProcess(size_t nextLine) {
    // The first word stands in for the program name, which ReadOptions skips. The store folder is
    // always passed, or the new process would make another one and lose the saved game.
    std::vector<std::string> words{"try-town", options.script,
                                   "--size",   fmt::format("{}x{}", options.width, options.height),
                                   "--seed",   std::to_string(options.seed),
                                   "--store",  options.storeFolder,
                                   "--from",   std::to_string(nextLine),
                                   "--clock",  std::to_string(clock.ticks),
                                   "--zone",   std::to_string(options.zone)};
    // Empty values are passed as well, because each option needs a word after it.
    words.insert(words.end(),
                 {"--server", options.serverAddress, "--user", options.user, "--version", options.version});
    if (options.drawsAll) words.insert(words.end(), {"--draw", "all"});
    if (!options.singleScene.empty()) words.insert(words.end(), {"--scene", options.singleScene});
    // execv wants writable strings and a null pointer at the end. The pointers lead into `words`,
    // so nothing may be added to it from here on.
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    // A successful execv discards buffered output, so it has to be written first.
    std::fflush(nullptr);
    // Starts the running program's own file again. It returns only if that fails.
    execv("/proc/self/exe", arguments.data());
    std::perror("The game could not be started again");
    // Ends at once, without running destructors or exit handlers.
    std::_Exit(1);
}

std::string Player::Get(const std::string& path) {
    const auto [name, member] = SplitMember(path);
    for (Object* part : PartsOf(Stage::FindAnything(name))) {
        const Type& type = part->GetType();
        FieldContext context;
        Value value;
        // "position" is read from the scene object itself and goes before a property or field of
        // that name. Otherwise a property goes before a field, and the first part that has the
        // member answers.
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

void Player::Call(const Line& line) {
    const Ref<Object> object = Stage::FindAnything(line.Word(1));
    for (Object* part : PartsOf(object)) {
        const Operation* operation = part->GetType().FindOperation(line.Word(2));
        if (operation == nullptr) continue;
        // The words from the third on are passed as one value. Without them the operation gets an
        // empty one.
        operation->Call(*part, line.Has(3) ? Value(line.Rest(3)) : Value());
        return;
    }
    throw Failure(line.Word(1) + " has no operation " + line.Word(2));
}

void Player::SavePicture(const std::string& path) {
    // Frames aren't rasterised in this mode, so the present one is drawn now, before the window is
    // read.
    if (!options.drawsAll) {
        window.SetRasterising(true);
        Drawing::DrawAll();
        window.SetRasterising(false);
    }
    window.Read().SavePng(path);
}

void Player::WaitWhile(const std::function<bool()>& isBusy, const char* reason) {
    // Counted in simulated seconds, about 1800 frames, however long they take in real time.
    constexpr double Limit = 30;
    for (double waited = 0; isBusy(); waited += FrameTime) {
        if (waited >= Limit) throw Failure(reason);
        Step(FrameTime);
    }
}

void Player::WaitForGame() {
    WaitWhile([] { return !Shortcuts::IsPlayable(); }, "The game has not loaded");
}

// The second pass, in the new process, finds the level reached and only waits for the game to load.
void Player::SkipToLevel(int level) {
    if (Shortcuts::RaiseLevel(level)) Restart(current);
}

void Player::Travel(const std::string& scene) {
    constexpr double SecondsOfFade = 0.5;
    Shortcuts::Travel(scene);
    WaitWhile(&Shortcuts::IsTravelling, "The trip has not ended");
    Wait(SecondsOfFade);
}

void Player::Restart(size_t nextLine) {
    // Destroying the game first lets it quit properly. If that logs an error, this process stays,
    // and control returns to Play, which reports the error for the current line.
    run = nullptr;
    if (errors.empty()) GoOnInNewProcess(nextLine);
}

void Player::StartServer() {
    // The address outlives a restart, so this also notices a server that was started before one.
    if (!options.serverAddress.empty()) throw Failure("The server is running already");
    server = std::make_unique<LocalServer>(options.ServerFolder());
    server->Use();
    // From here on, each Step also waits for the server.
    options.serverAddress = server->Address();
}

void Player::WaitForServer() const {
    if (!options.serverAddress.empty() && !Http::WaitForTransport(20)) throw Failure("The server doesn't answer");
}

}  // namespace Try
