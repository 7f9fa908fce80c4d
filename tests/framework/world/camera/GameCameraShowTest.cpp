/*
 * Moves the game camera with Show, ShowInstant, Follow, shakes and SyncCamera, and judges most
 * results by the view: a target is reached once it appears in the middle of the viewport. The
 * fixture loads the map in its constructor, so a test begins after the opening zoom, and from then
 * on `stops` counts ended followings. Reach callbacks are used up when they fire, so tests add
 * them by CountReach before the move they mean. Time passes through Step, where 64 frames make a
 * second.
 */
#include "core/config/SceneData.h"
#include "engine/physics/Shape.h"
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

class CameraShowTest : public CameraTest {
protected:
    CameraShowTest() {
        Load();
        // Must come after Load: Eye() dereferences the camera's instance, which the loaded map
        // brings.
        GameCamera::OnStopFollow.Add(&Eye(), [this] { ++stops; });
    }
    // One call counts one arrival. The loop over cases below expects exactly 1 in its second and
    // third round as well, which holds because the callback of the round before is gone by then.
    void CountReach() {
        GameCamera::OnCameraReach.Add(&Eye(), [this] { ++reached; });
    }
    bool IsInMiddle(Vec3 point) {
        const Vec3 seen = GameCamera::Camera()->WorldToViewport(point);
        // The tolerance is a share of the viewport: on 1280 x 720 pixels, 0.001 is about 1.3
        // pixels across or 0.7 upwards.
        return Distance({seen.x, seen.y}, Vec2{0.5f, 0.5f}) < 0.001f;
    }

    int reached = 0, stops = 0;
};

TEST_F(CameraShowTest, MovesToTheStartOfANewMainScene) {
    content.Write("scenes/island.json", R"({"object": {"children": [
        {"components": [{"type": "SceneData", "key": "island", "data":
        {"cam": {"type": "Tolvar.SDK.GameCamera.SerializeData", "StartingPoint": [70, 0, -5]}}}]}]}})");
    Scenes::Load("island");
    Step();
    EXPECT_TRUE(IsInMiddle({1, 0, 2})) << "an added scene isn't the main one";

    // With the first main SceneData gone, the island's becomes the main one and its StartingPoint
    // draws the camera. The point lies outside the map's border, a square of 100 units turned by
    // 45 degrees: (70 + 5) / √2 is about 53 along one of its axes, where 50 is the limit.
    SceneData::InstanceMain()->GetObject().DestroyNow();
    Step(2 * 64);
    EXPECT_TRUE(IsInMiddle({70, 0, -5})) << "the old border must be gone too";
}

TEST_F(CameraShowTest, GoesThereInTimeAndGivesTheViewBack) {
    struct Case {
        const char* name;
        Vec3 way;
        float given, seconds;
    };
    // A given time of 0 lets the camera choose one by distance: (3, 0, 4) is 5 units long and
    // takes 0.5 s, (-20, 0, 21) is 29 units and takes 0.936 s. The last case sets its own 2 s for
    // 5 units.
    for (const Case& c :
         {Case{"near", {3, 0, 4}, 0, 0.5f}, Case{"far", {-20, 0, 21}, 0, 0.936f}, Case{"given", {-5, 0, 0}, 2, 2}}) {
        SCOPED_TRACE(c.name);
        reached = 0;
        CountReach();
        const Vec3 target = Eye().GetPosition() + c.way;
        Eye().Show(target, c.given);
        const int frames = static_cast<int>(c.seconds * 64);
        // Closes in on the arrival from both sides. For 0.5 s `frames` is 32, so the camera must
        // still be on its way after 30 frames and be there after 35.
        Step(frames - 2);
        EXPECT_TRUE(Eye().IsShowing());
        EXPECT_TRUE(GameCamera::IsRestricted(Restrictions::Move));
        EXPECT_EQ(reached, 0);
        Step(5);
        EXPECT_EQ(reached, 1);
        EXPECT_FALSE(Eye().IsShowing());
        EXPECT_FALSE(GameCamera::IsRestricted(Restrictions::Move));
        EXPECT_TRUE(IsInMiddle(target));
    }

    SceneObject& tower = SceneObject::Create("tower");
    tower.SetPosition({4, 0, -2});
    tower.Add<BoxShape>().SetSize({1, 6, 1});
    // Given an object instead of a point, the camera aims at its shape: the tower stands at y = 0,
    // its box is 6 high, and the expected point is at 3.
    Eye().Show(tower);
    Step(2 * 64);
    EXPECT_TRUE(IsInMiddle({4, 3, -2})) << "the middle of its height";
}

TEST_F(CameraShowTest, LeavesRoomForASpeechInNarrowWindows) {
    const Vec3 target{5, 0, 5};
    for (const Vec2 screen : {Vec2{1280, 720}, Vec2{1280, 1024}, Vec2{900, 1000}, Vec2{600, 1200}}) {
        Screen::Resize(screen);
        Eye().Show(target);
        Eye().MakeRoomForSpeech();
        Step(64);
        // Screen points count upwards from the lower edge, so this is the distance from the upper
        // one. The target stays at half the height, 360 of 720 pixels for instance, unless the
        // speech needs more than that above it.
        const float fromTop = screen.y - GameCamera::Camera()->WorldToScreen(target).y;
        EXPECT_NEAR(fromTop, std::max(screen.y / 2, GameCamera::HeightOfSpeech()), 1) << screen.x << " x " << screen.y;
    }
}

TEST_F(CameraShowTest, TheNextShowEndsTheLastOne) {
    CountReach();
    Eye().Show({10, 0, 0});
    Step(10);
    EXPECT_EQ(reached, 0);
    // Starting another show finishes the running one on the spot, so the first callback fires
    // inside this call, without a frame in between.
    Eye().Show({0, 0, 10});
    EXPECT_EQ(reached, 1);
    CountReach();
    Step(10);
    // Ends the running show too, but leaves the second callback waiting. It fires on arrival at
    // {6, 0, 5}, which brings the count to 2.
    Eye().ShowInstant({5, 0, 5});
    EXPECT_FALSE(Eye().IsShowing());
    EXPECT_TRUE(IsInMiddle({5, 0, 5}));
    EXPECT_EQ(reached, 1) << "they wait for the next one";
    Eye().Show({6, 0, 5});
    Step(64);
    EXPECT_EQ(reached, 2);

    GameCamera::Block(&Eye().GetObject(), Restrictions::Show);
    Eye().Show({0, 0, 0});
    EXPECT_FALSE(Eye().IsShowing());
    // Lifted first, so that what stops the next show is the NaN and not the restriction.
    GameCamera::Unblock(&Eye().GetObject());
    Eye().Show({std::numeric_limits<float>::quiet_NaN(), 0, 0});
    EXPECT_FALSE(Eye().IsShowing());
    EXPECT_EQ(TakeLog(), "Invalid target position: (nan, 0, 0)");
}

TEST_F(CameraShowTest, FollowsUntilThePlayerTakesOver) {
    SceneObject& cow = SceneObject::Create("cow");
    cow.SetPosition({8, 0, 0});
    CountReach();
    Eye().Follow(cow);
    // A press ends a following once the camera has arrived; on the way there it changes nothing.
    Press(Middle), Release();
    EXPECT_TRUE(Eye().IsShowing()) << "not before it is there";
    Step(64);
    EXPECT_EQ(reached, 1);
    cow.SetPosition({9, 0, 3});
    Step();
    EXPECT_TRUE(IsInMiddle(cow.Position()));
    EXPECT_EQ(stops, 0);
    Press(Middle);
    EXPECT_EQ(stops, 1);
    MoveTo({900, 360}, 5);
    EXPECT_FALSE(IsInMiddle(cow.Position())) << "the same press scrolls";
    Release();

    // What is followed may die.
    Eye().Follow(cow);
    // Five frames leave the camera on its way to the cow. When the cow dies, the following counts
    // as stopped and the camera stays where it was at that moment.
    Step(5);
    const Vec3 place = Eye().GetPosition();
    cow.DestroyNow();
    Step(64);
    EXPECT_EQ(stops, 2);
    EXPECT_FALSE(Eye().IsShowing());
    EXPECT_EQ(Eye().GetPosition(), place);

    SceneObject& hen = SceneObject::Create("hen");
    Eye().Follow(hen);
    Eye().Show({3, 0, 0});
    EXPECT_EQ(stops, 3) << "another move ends it";
}

TEST_F(CameraShowTest, FollowsTheMiddleOfSeveral) {
    SceneObject &a = SceneObject::Create("a"), &b = SceneObject::Create("b");
    a.SetPosition({4, 0, 0});
    b.SetPosition({0, 0, 8});
    Eye().Follow({&a, &b});
    Step(64);
    EXPECT_TRUE(IsInMiddle({2, 0, 4}));
    EXPECT_EQ(GameCamera::CurrentShowTargets().size(), 2u);
    // An inactive object drops out of the middle: (4, 0, 0) and (0, 0, 8) gave (2, 0, 4), now `a`
    // alone counts. With both inactive, further down, Follow doesn't even begin.
    b.SetActive(false);
    Step();
    EXPECT_TRUE(IsInMiddle({4, 0, 0}));
    Eye().StopFollow();
    EXPECT_EQ(stops, 1);

    a.SetActive(false);
    Eye().Follow({&a, &b});
    EXPECT_FALSE(Eye().IsShowing());
    Eye().Show({0, 0, 0});
    Eye().StopFollow();
    EXPECT_TRUE(Eye().IsShowing()) << "a show is no following";
    EXPECT_EQ(stops, 1);
}

TEST_F(CameraShowTest, ShakesAndComesToRest) {
    const Vec3 place = Eye().GetObject().Position();
    Eye().ShakeUniform(0.5f, 0.25f);
    Step(2);
    // The shake displaces the camera's object by its full strength of 0.5. Afterwards the position
    // is compared exactly, since a remainder would add up from shake to shake.
    EXPECT_NEAR(Distance(Eye().GetObject().Position(), place), 0.5f, 0.001f);
    EXPECT_TRUE(Eye().GetPosition() == Eye().PointCamera());
    Step(32);
    EXPECT_EQ(Eye().GetObject().Position(), place);
    Eye().ShakeNoise(4, 0.5f);
    Step(20);
    EXPECT_NE(Eye().GetObject().Position(), place);
    Step(128);
    EXPECT_EQ(Eye().GetObject().Position(), place);
}

TEST_F(CameraShowTest, FindsTheNearest) {
    SceneObject &a = SceneObject::Create("a"), &b = SceneObject::Create("b");
    a.SetPosition({4, 0, 0});
    b.SetPosition({0, 0, 8});
    Eye().ShowInstant({0, 0, 7});
    // From (0, 0, 7), `b` is 1 unit away and `a` about 8. The null entry is passed over, and an
    // empty list gives a null result.
    std::vector<Ref<SceneObject>> all{&a, nullptr, &b};
    EXPECT_EQ(GameCamera::FindNearest(all), &b);
    EXPECT_EQ(GameCamera::FindNearest(all, [&](SceneObject& each) { return &each != &b; }), &a);
    EXPECT_FALSE(GameCamera::FindNearest(std::vector<Ref<SceneObject>>()));
    all = {&a, &b};
    GameCamera::SortByDistance(all);
    EXPECT_EQ(all.front(), &b);
}

TEST_F(CameraShowTest, LooksWhereAnotherCameraLooks) {
    SceneObject& object = SceneObject::Create("other");
    // The distance along the ground is √(20² + 20²), the same as the height, so a view tilted by
    // 45 degrees and turned by 45, like the map camera's, meets the ground at the origin.
    object.SetPosition({-20, 20 * std::sqrt(2.0f), -20});
    auto& other = object.Add<Camera>();
    for (const float size : {7.0f, 20.0f, 2.0f}) {  // the player can't zoom to the last two
        other.SetSize(size);
        Eye().SyncCamera(other);
        EXPECT_TRUE(IsInMiddle({0, 0, 0}));
        EXPECT_FLOAT_EQ(GameCamera::Camera()->Size(), size);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
