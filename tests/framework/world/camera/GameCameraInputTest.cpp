/*
 * Plays fingers on the screen and checks two results: the diary of events that the game camera
 * raises, and the way the view moves. Press, MoveTo and Release act for the first finger, while
 * hand gives direct control where a second finger or the order within a frame matters. Times are
 * counted in frames of 1/64 s, so the Steps between press and release set how long a press lasts.
 */
#include "engine/Allocations.h"
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

class CameraInputTest : public CameraTest {
protected:
    // Turns events into words, so that one comparison covers their order and their number. A
    // locked press or click gets its own word. The handlers belong to the camera, so Load has to
    // come first.
    void Listen() {
        // The handler copies what, because it runs after note has returned.
        const auto note = [this](auto& event, const char* what) { event.Add(&Eye(), [=, this] { diary += what; }); };
        GameCamera::OnPreClick.Add(&Eye(), [this](bool isAllowed) { diary += isAllowed ? "press " : "locked press "; });
        GameCamera::OnClick.Add(&Eye(), [this](bool isAllowed) { diary += isAllowed ? "click " : "locked click "; });
        note(GameCamera::OnClickCharged, "charged ");
        note(GameCamera::OnClickEndCharge, "end ");
        note(GameCamera::OnScrollBegin, "scroll ");
        note(GameCamera::OnScrollEnd, "still ");
    }

    std::string diary;
};

TEST_F(CameraInputTest, TellsWhatTheFingersDo) {
    Load();
    Listen();
    // Agrees to the charge, which the cases below then see as charged and end.
    GameCamera::OnClickBeginCharge.Add(&Eye(), [] { return true; });
    struct Case {
        const char* name;
        std::function<void()> play;
        const char* events;
    };
    // Time and way tell the presses apart. A few pixels still make a tap. 20 frames, about 0.31 s,
    // are too long for a tap and too short for a long press; 70 frames, about 1.09 s, bring
    // charged. Order counts too: the flick moves before its release and scrolls, while the tap
    // that moves away after its release still clicks.
    for (const Case& c : {
             Case{"tap", [&] { Press(Middle), Release(); }, "press end click "},
             Case{"unsteady tap", [&] { Press(Middle), MoveTo({644, 364}), Release(); }, "press end click "},
             Case{"slow tap", [&] { Press(Middle), Step(20), Release(); }, "press end "},
             Case{"long press", [&] { Press(Middle), Step(70), Release(); }, "press charged end "},
             Case{"scroll", [&] { Press(Middle), MoveTo({900, 360}, 9), Release(); }, "press end scroll end still "},
             Case{"flick within a slow frame", [&] { Press(Middle), hand.Move(0, {900, 360}), Release(); },
                  "press end scroll end still "},
             Case{"tap, and away at once", [&] { Press(Middle), hand.Release(0), hand.Move(0, {900, 360}); },
                  "press end click "},
             Case{"taken away", [&] { Press(Middle), hand.Cancel(0); }, "press end "},
             Case{"on a button", [&] { Press(OnButton), MoveTo(Middle, 9), Release(); }, "press "},
             Case{"pinch",
                  [&] {
                      // Two fingers must bring neither click nor scroll, though the second one
                      // travels 200 pixels.
                      Press(Middle), hand.Press(1, {700, 360}), Step();
                      hand.Move(1, {900, 360}), Step(), hand.Release(1), hand.Release(0);
                  },
                  "press end end "},
             Case{"one finger stays",
                  [&] {
                      // The finger that stays may scroll without being pressed anew once the other
                      // has gone.
                      Press(Middle), hand.Press(1, {700, 360}), Step(), hand.Release(1), Step();
                      MoveTo({800, 360}, 5), Release();
                  },
                  "press end end scroll end still "},
             Case{"first finger lifted",
                  [&] { Press(Middle), hand.Press(1, OnButton), Step(), Release(), hand.Release(1); }, "press end "},
         }) {
        SCOPED_TRACE(c.name);
        diary.clear();
        c.play();
        // Outlasts the gliding, whose still would otherwise be missing here and turn up in the
        // next case.
        Step(64);
        EXPECT_EQ(diary, c.events);
    }

    // A validator that says no cuts the press short after its first word, so neither end nor click
    // follows.
    GameCamera::OnClickValidate.Add(&Eye(), [] { return false; });
    diary.clear();
    Press(Middle), Release();
    EXPECT_EQ(diary, "press ") << "refused";
}

TEST_F(CameraInputTest, ATapTakesItsTimeHoweverShortALongPressIs) {
    Load(R"(, "LongPressDuration": 0.5)");
    Listen();
    GameCamera::OnClickBeginCharge.Add(&Eye(), [] { return true; });
    // The long press of 0.5 s is 32 frames. A press of 10 frames, or 0.16 s, is a tap; 16 frames,
    // or 0.25 s, are neither; 32 frames are charged.
    Press(Middle), Step(10), Release();
    Press(Middle), Step(16), Release();
    Press(Middle), Step(32), Release();
    EXPECT_EQ(diary, "press end click press end press charged end ");

    // The finger hasn't been there in a frame that began before it came.
    diary.clear();
    hand.Press(0, Middle), content.engine.Step(1, 0.6);
    Release();
    // Counted in full, the frame of 0.6 s would pass the 0.5 s of a long press and bring charged
    // instead of click.
    EXPECT_EQ(diary, "press end click ");
}

TEST_F(CameraInputTest, SetsOffWithoutALeap) {
    Load();
    // An orthographic view is 2 * Size high and covers 720 pixels here, so this is the length of
    // one pixel in the world.
    const float pixel = 2 * GameCamera::Camera()->Size() / 720;
    const Vec3 held = GameCamera::PointScreen2World(Middle);
    Press(Middle);
    // The finger goes 2 pixels at a time and the view may follow by less than 5. The way gone
    // before the drag is recognised must therefore be caught up bit by bit. The assertion stops at
    // the first leap and tells where it was.
    for (int way = 2; way < 100; way += 2) {
        const Vec3 before = Eye().GetPosition();
        MoveTo(Middle + Vec2(static_cast<float>(way), 0));
        ASSERT_LT(Distance(Eye().GetPosition(), before), 5 * pixel) << way;
    }
    // After 98 pixels the lag is made up, and the ground first touched is under the finger again.
    EXPECT_LT(Distance(GameCamera::PointMouse(), held), pixel);
    Release();
}

TEST_F(CameraInputTest, TapsDuringACameraMoveButScrollsOnlyAfterIt) {
    Load();
    Listen();
    GameCamera::OnClickBeginCharge.Add(&Eye(), [] { return true; });
    const auto show = [&](int frames) {
        // Moves the camera to where it already is, so a change of place comes from a finger. The
        // move lasts 0.5 s, or 32 frames: after show(30) it is nearly over, after show(10) well
        // under way.
        Eye().Show(Eye().GetPosition(), 0.5f);
        Step(frames);
    };
    const auto growButton = [&](float size) { Button().Find<Rect>()->SetSize({size, size}); };
    struct Case {
        const char* name;
        std::function<void()> play;
        const char* events;
        bool scrolls = false;
    };
    // Compare the double click with the tap elsewhere further down: both press and release at the
    // same point of the move and differ in their place, yet one is dropped and the other clicks.
    for (const Case& c : {
             Case{"tap across the end", [&] { show(30), Press(Middle), Step(6), Release(); }, "press end click "},
             Case{"double click", [&] { show(10), Press(Middle), Release(), Step(40); }, ""},
             Case{"tap across two moves", [&] { show(30), Press(Middle), show(36), Release(); }, "press end click "},
             Case{"long press", [&] { show(30), Press(Middle), Step(70), Release(); }, "press charged end "},
             Case{"window that opens meanwhile",
                  [&] {
                      show(10), Press(Middle), growButton(1000), Step(40), Release();
                      // Shrinks the button again, or it would lie under the presses of the cases
                      // that follow.
                      growButton(100);
                  },
                  ""},
             Case{"button", [&] { show(10), Press(OnButton), Step(40), Release(); }, "press "},
             Case{"button that stays pressed",
                  [&] {
                      // The second finger holds the button from before the move until after it.
                      // Sliding to the middle later must not make it a tap or a scroll.
                      Press(Middle), hand.Press(1, OnButton), show(10), Release(), Step(30);
                      hand.Move(1, Middle), Step(9), hand.Release(1);
                  },
                  "press end "},
             Case{"scroll", [&] { show(10), Press(Middle), Step(40), MoveTo({900, 360}, 9), Release(); },
                  "press end scroll end still ", true},
             Case{"scroll that the move interrupts",
                  [&] { Press(Middle), MoveTo({700, 360}), show(40), MoveTo({900, 360}, 9), Release(); },
                  "press end scroll end end scroll end still ", true},
             Case{"hold that the move interrupts", [&] { Press(Middle), show(100), Release(); }, "press end end "},
             Case{"tap elsewhere", [&] { show(10), Press({900, 360}), Release(), Step(40); }, "press end click "},
             Case{"drag during a long move",
                  [&] {
                      // 3 s are 192 frames and the finger lets go after about 100, so the whole
                      // drag falls into the move and scrolls nothing. The last 128 frames let the
                      // move run out.
                      Eye().Show(Eye().GetPosition(), 3);
                      Step(10), Press(Middle), MoveTo({900, 360}, 9), Step(80), Release(), Step(128);
                  },
                  "press end end "},
         }) {
        SCOPED_TRACE(c.name);
        diary.clear();
        const Vec3 place = Eye().GetPosition();
        c.play();
        Step(64);
        EXPECT_EQ(diary, c.events);
        EXPECT_EQ(Distance(Eye().GetPosition(), place) > 1, c.scrolls);
    }
}

TEST_F(CameraInputTest, EndsALongPressWhenTheGameTakesTheView) {
    Load();
    Listen();
    GameCamera::OnClickBeginCharge.Add(&Eye(), [] { return true; });
    // After 20 frames the press isn't charged yet. Show has to end it at once, which is why the
    // diary is read without another Step.
    Press(Middle), Step(20);
    Eye().Show(Vec3{5, 0, 5});
    EXPECT_EQ(diary, "press end ");
    Release();
    Step(64);

    GameCamera::OnClickCharged.Add(&Eye(), [&] { Eye().Show(Vec3{0, 0, 0}); });
    // 128 frames leave time for the charge and for the camera to reach the origin. The finger then
    // drags on, and the exact comparison allows it no influence on the view.
    Press(Middle), Step(128), MoveTo({900, 360}, 9);
    EXPECT_EQ(Eye().GetPosition(), Vec3()) << "the finger carries what it has lifted";
    Release();
}

#ifdef TOWN_SANITIZED
TEST_F(CameraInputTest, AllocatesNothingWhileTheViewFollowsAFinger) {
    Load();
    Press(Middle);
    // These frames are not counted, so what the start of a drag allocates doesn't matter. The loop
    // below moves the hand outside the count as well and measures the frame alone.
    MoveTo({700, 360}, 10);
    EXPECT_EQ(CountAllocations([&] { Step(2); }), 0);
    int allocations = 0;
    for (float x = 710; x < 800; x += 10) {
        hand.Move(0, {x, 360});
        allocations += static_cast<int>(CountAllocations([&] { Step(); }));
    }
    EXPECT_EQ(allocations, 0);
    Release();
}
#endif

TEST_F(CameraInputTest, TheGroundStaysUnderTheFingerAndGlidesOn) {
    Load();
    Listen();
    const Vec3 held = GameCamera::PointScreen2World(Middle);
    Press(Middle);
    MoveTo({900, 200}, 20);
    EXPECT_LT(Distance(GameCamera::PointMouse(), held), 0.01f);
    const Vec3 released = Eye().GetPosition();
    Release();
    // Five frames are enough to glide more than 0.3 but not to come to rest, so still must not be
    // in the diary yet.
    Step(5);
    const float glided = Distance(Eye().GetPosition(), released);
    EXPECT_GT(glided, 0.3f);
    EXPECT_EQ(diary.find("still"), std::string::npos);

    // A new press catches the gliding view, which has to stand exactly still from here on. Either
    // order of still and press is accepted.
    Press(Middle);
    const Vec3 caught = Eye().GetPosition();
    Step(5);
    EXPECT_EQ(Eye().GetPosition(), caught);
    EXPECT_TRUE(diary.ends_with("still press ") || diary.ends_with("press still ")) << diary;
    Release();

    // A finger that rests before it lets go throws nothing.
    Press(Middle);
    MoveTo({500, 360}, 5);
    Step(20);
    const Vec3 rested = Eye().GetPosition();
    Release();
    Step(20);
    EXPECT_EQ(Eye().GetPosition(), rested);
}

TEST_F(CameraInputTest, SurvivesAStandingClockAndFailingHandlers) {
    Load();
    // The clock stands while the finger moves. A speed worked out as way over time would divide by
    // zero, and the check for a finite place catches an infinity or NaN left behind by that.
    Time::SetScale(0);
    Press(Middle), MoveTo({800, 360}, 5), Release();
    Time::SetScale(1);
    Step(10);
    const Vec3 place = Eye().GetPosition();
    EXPECT_TRUE(std::isfinite(place.x + place.z));

    // The exception has to end up in the log, and the next press must still bring its click.
    const Token token = GameCamera::OnClick.Add(&Eye(), [] { throw std::runtime_error("no"); });
    Press(Middle), Release();
    EXPECT_NE(TakeLog(), "");
    Token(token).End();
    int clicks = 0;
    GameCamera::OnClick.Add(&Eye(), [&] { ++clicks; });
    Press(Middle), Release();
    EXPECT_EQ(clicks, 1);
}

TEST_F(CameraInputTest, StaysInsideTheBorder) {
    // The view is about 20 × 16 cells of ground.
    Load("", R"(, "Size": [40, 30], "SoftBorder": [3, 3], "SoftBorderStrength": 8)");
    // Gives the visible ground as a rectangle between two opposite corners of the view. The limits
    // below follow from the border: half of 40 is 20, less a margin of 3 is 17; half of 30 is 15,
    // less 3 is 12.
    const auto edges = [] {
        // Along the border's own axes, which lie as the picture does.
        const Quaternion turn = Quaternion::Euler({0, -45, 0});
        const Vec3 low = turn * GameCamera::PointViewport2World({0, 0}),
                   high = turn * GameCamera::PointViewport2World({1, 1});
        return Rectangle{{low.x, low.z}, {high.x - low.x, high.z - low.z}};
    };
    // Four long drags push the view towards the upper right corner. It may enter the margin for a
    // while, but not pass the edge.
    for (int i = 0; i < 4; ++i) Press({1200, 700}), MoveTo({100, 120}, 6), Release();
    EXPECT_LE(edges().Right(), 20.01f);
    EXPECT_LE(edges().Top(), 15.01f);
    Step(2 * 64);
    EXPECT_NEAR(edges().Right(), 17, 0.02f) << "out of the margin again";
    EXPECT_NEAR(edges().Top(), 12, 0.02f);

    // A jump far outside ends at the inner line of the margin at once: -(15 - 3) = -12.
    Eye().ShowInstant({-100, 0, -100});
    EXPECT_NEAR(edges().Bottom(), -12, 0.02f) << "keeps out of the margin";

    // Zoomed out, the view no longer fits between the edges, so it has to settle in the middle.
    Eye().Zoom(1, true);
    Step(2 * 64);
    EXPECT_NEAR(edges().Center().x, 0, 0.02f) << "wider than the border";
}

TEST_F(CameraInputTest, ScrollsWhereSomethingIsDraggedToTheEdge) {
    Load();
    // Measures one call: the way of a frame times 64 gives the speed per second, turned into the
    // picture's own axes. At the right edge it is 5, and 36 pixels from the lower edge half of
    // that. The place is read after Step, so what the frame itself moves doesn't count.
    const auto scroll = [&](Vec2 pointer) {
        hand.Move(0, pointer);
        Step();
        const Vec3 before = Eye().GetPosition();
        Eye().DoScreenBorderScroll();
        return Quaternion::Euler({0, -45, 0}) * (Eye().GetPosition() - before) * 64;
    };
    EXPECT_EQ(scroll({200, 360}), (Vec3{}));
    EXPECT_EQ(scroll({1280, 360}), (Vec3{5, 0, 0}));
    EXPECT_EQ(scroll({640, 36}), (Vec3{0, 0, -2.5f}));
}

}  // namespace
}  // namespace Tolvar::SDK
