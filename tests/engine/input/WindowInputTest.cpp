/*
 * Feeds made-up SDL events through the real event queue and checks what the engine's input and
 * application notices make of them. The static helpers each fill in one kind of event and push it;
 * nothing is handled until the engine steps. The fixture keeps an engine, a hidden window and the
 * window input alive together, and the expected positions follow from the window's size of 200 by
 * 100.
 */
#include "engine/input/WindowInput.h"

#include <SDL.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/drawing/Camera.h"
#include "engine/frame/Application.h"
#include "engine/gpu/Window.h"
#include "engine/input/Input.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

class WindowInputTest : public testing::Test {
protected:
    // A new window queues events of its own. They are handled here, before a test pushes any, so
    // that they don't mix with those under test.
    WindowInputTest() {
        engine.Step();  // what the new window has to tell
    }

    // SDL copies the event into its queue, so the address of a parameter is enough.
    static void Push(SDL_Event event) { SDL_PushEvent(&event); }
    static void Mouse(SDL_EventType type, int x, int y) {
        SDL_Event event = {};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        Push(event);
    }
    // The key is what the layout makes of the press and the place is where it lies on the
    // keyboard. Tests that leave the place out send the unknown scancode 0.
    static void Key(SDL_EventType type, SDL_Keycode key, int modifiers = 0, SDL_Scancode place = {}) {
        SDL_Event event = {};
        event.type = type;
        event.key.keysym.scancode = place;
        event.key.keysym.sym = key;
        event.key.keysym.mod = static_cast<Uint16>(modifiers);
        Push(event);
    }
    // SDL gives finger positions as fractions of the window, from 0 to 1 with y going down, and
    // not as pixels like the mouse.
    static void Finger(SDL_EventType type, SDL_FingerID finger, float x, float y) {
        SDL_Event event = {};
        event.type = type;
        event.tfinger.fingerId = finger;
        event.tfinger.x = x;
        event.tfinger.y = y;
        Push(event);
    }
    static void Text(const char* text) {
        SDL_Event event = {};
        event.type = SDL_TEXTINPUT;
        // The event holds a fixed array; a longer text would be cut and still end with a null.
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        Push(event);
    }
    static void Notice(SDL_WindowEventID notice) {
        SDL_Event event = {};
        event.type = SDL_WINDOWEVENT;
        event.window.event = notice;
        Push(event);
    }
    // Steps first, so events pushed just before are included in the answer.
    std::string Touches() {
        engine.Step();
        std::string seen;
        for (const auto& [finger, position] : Input::Touches()) {
            seen += fmt::format("{}:{:.1f},{:.1f} ", finger, position.x, position.y);
        }
        return seen;
    }

    TestEngine engine;
    Gpu::Window window{{.width = 200, .height = 100, .visible = false}};
    WindowInput input;
};

TEST_F(WindowInputTest, ControlGivesTheMouseASecondFinger) {
    Mouse(SDL_MOUSEBUTTONDOWN, 0, 0);
    // Positions are pixel centres with y counted from the bottom: the top left pixel (0, 0)
    // becomes (0.5, 100 - 0.5).
    EXPECT_EQ(Touches(), "0:0.5,99.5 ");
    EXPECT_TRUE(Input::IsOnScreen());
    Key(SDL_KEYDOWN, SDLK_LCTRL);
    // The second finger mirrors the first through the window's middle: 200 - 0.5 is 199.5 and 100
    // - 99.5 is 0.5. It moves against the mouse, which allows pinching.
    EXPECT_EQ(Touches(), "0:0.5,99.5 1:199.5,0.5 ");
    SDL_Event event = {};
    event.motion.type = SDL_MOUSEMOTION;
    event.motion.x = 50;
    event.motion.y = 50;
    Push(event);
    EXPECT_EQ(Touches(), "0:50.5,49.5 1:149.5,50.5 ");
    Key(SDL_KEYUP, SDLK_LCTRL);
    EXPECT_EQ(Touches(), "0:50.5,49.5 ");
    Notice(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_EQ(Touches(), "");
}

TEST_F(WindowInputTest, TakesEveryFingerOnATouchscreen) {
    Finger(SDL_FINGERDOWN, 7, 0.25f, 0.1f);
    Finger(SDL_FINGERDOWN, 8, 0.5f, 0.5f);
    // Finger numbers are shifted by two, 7 to 9 and 8 to 10, which keeps them apart from the
    // mouse's 0 and 1. The place (0.25, 0.1) becomes 0.25 * 200 = 50 and (1 - 0.1) * 100 = 90.
    EXPECT_EQ(Touches(), "9:50.0,90.0 10:100.0,50.0 ");
    Finger(SDL_FINGERMOTION, 8, 0.75f, 0.5f);
    Finger(SDL_FINGERUP, 7, 0.25f, 0.1f);
    EXPECT_EQ(Touches(), "10:150.0,50.0 ");
    // The system may take over a touch, as for a gesture of its own, and never tell its end.
    Finger(SDL_FINGERDOWN, 9, 0.5f, 0.5f);
    Notice(SDL_WINDOWEVENT_FOCUS_LOST);
    engine.Step();
    EXPECT_EQ(Touches(), "");
}

TEST_F(WindowInputTest, AButtonIsNotClickedByTheLossOfTheFocus) {
    SceneObject& root = SceneObject::Create("canvas");
    root.Add<Canvas>().SetCamera(&SceneObject::Create("eye").Add<Camera>());
    SceneObject& buy = SceneObject::Create("buy", &root);
    buy.Add<Image>();
    auto& button = buy.Add<Button>();
    int clicks = 0;
    button.OnClick.Add(&button, [&] { ++clicks; });
    // The middle of the window, where the image lies by default.
    Mouse(SDL_MOUSEBUTTONDOWN, 100, 50);
    engine.Step();
    EXPECT_TRUE(button.IsPressed());
    // The press ends without a release by the player, so the button must let go and still not
    // count a click.
    Notice(SDL_WINDOWEVENT_FOCUS_LOST);
    engine.Step();
    EXPECT_FALSE(button.IsPressed());
    EXPECT_EQ(clicks, 0);
}

TEST_F(WindowInputTest, KeysEditTypeAndGoBack) {
    std::string heard;
    Input::OnTyped.Add(&SceneObject::Create("ear"), [&](const std::string& text) { heard += text + " "; });
    Input::OnEdit.Add(&SceneObject::Create("ear"), [&](EditKey key, bool isSelecting) {
        heard += std::string(Enumeration::Of<EditKey>().NameOf(static_cast<int>(key))) + (isSelecting ? "+ " : " ");
    });
    Text("Щ");
    // A plain letter key adds nothing to what is heard, since letters arrive as text events.
    Key(SDL_KEYDOWN, SDLK_c);
    Key(SDL_KEYDOWN, SDLK_c, KMOD_LCTRL);
    // With the Russian layout, the same key has another letter, which is also sent as a text.
    constexpr int CyrillicEs = 0x441;
    // The letter is not a Latin c, so the copy command has to be found by the key's place.
    Key(SDL_KEYDOWN, CyrillicEs, KMOD_LCTRL, SDL_SCANCODE_C);
    // This text belongs to the shortcut above and must not be typed; the expected string has no
    // trace of it.
    Text("с");
    Key(SDL_KEYDOWN, SDLK_LEFT, KMOD_RSHIFT);
    Key(SDL_KEYDOWN, SDLK_ESCAPE);
    engine.Step();
    EXPECT_EQ(heard, "Щ Copy Copy Left+ ");
    EXPECT_TRUE(Input::WentBackDown());
}

TEST_F(WindowInputTest, PassesTheSystemsNoticesOn) {
    std::string heard;
    SceneObject& ear = SceneObject::Create("ear");
    Application::OnFocus.Add(&ear, [&](bool hasFocus) { heard += hasFocus ? "focus " : "no focus "; });
    // The listener that throws comes before the one that writes, so "pause" and "back" are heard
    // only if an exception is logged and the remaining listeners are still called.
    Application::OnPause.Add(&ear, [](bool) { throw std::runtime_error("disk full"); });
    Application::OnPause.Add(&ear, [&](bool isPaused) { heard += isPaused ? "pause " : "back "; });
    Notice(SDL_WINDOWEVENT_FOCUS_LOST);
    Notice(SDL_WINDOWEVENT_MINIMIZED);
    Notice(SDL_WINDOWEVENT_RESTORED);
    Notice(SDL_WINDOWEVENT_FOCUS_GAINED);
    engine.Step();
    EXPECT_EQ(heard, "no focus pause back focus ");
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("disk full"));
    SDL_Event quit = {};
    quit.type = SDL_QUIT;
    Push(quit);
    engine.Step();
    EXPECT_TRUE(Application::IsQuitRequested());
}

}  // namespace
}  // namespace Engine
