/*
 * Sets and lifts restrictions on the game camera and checks what still gets through. An owner
 * blocks kinds of input, and the same or another owner may allow kinds or single objects; a
 * permission wins over a block. Some tests ask for the flags left over or for a single target.
 * Others check the effect on presses, scrolling and queued calls.
 */
#include "core/runtime/Delay.h"
#include "engine/canvas/widgets/Button.h"
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

using enum Restrictions;

// Stands for an object that can be exchanged. Setting object tells nobody, so the test has to
// raise onChanged afterwards.
class Getter final : public Component, public IObjectGetter {
public:
    Ref<SceneObject> GetGameObject() const override { return object; }
    Event<>& OnGameObjectChanged() override { return onChanged; }

    Ref<SceneObject> object;
    Event<> onChanged;
};

class CameraRestrictionsTest : public CameraTest {
protected:
    CameraRestrictionsTest() { Load(); }

    static bool IsAllowed(SceneObject& object) {
        // A local Ref, because CheckClickAllowed takes it by reference and may put another object
        // into it.
        Ref<SceneObject> target = &object;
        return GameCamera::CheckClickAllowed(target, false);
    }

    SceneObject &first = SceneObject::Create("first"), &second = SceneObject::Create("second");
    SceneObject &house = SceneObject::Create("house"), &mill = SceneObject::Create("mill");
};

TEST_F(CameraRestrictionsTest, APermissionBeatsARestriction) {
    GameCamera::Block(&first, Everything);
    EXPECT_FALSE(IsAllowed(house));
    // None frees no kind of input and the list excepts the house alone, so the mill stays blocked.
    GameCamera::Allow(&second, None, {&house});
    EXPECT_TRUE(IsAllowed(house));
    EXPECT_FALSE(IsAllowed(mill));
    // Takes two kinds out of Everything, which leaves Zoom | UI. With clicks free, the mill no
    // longer needs to be listed.
    GameCamera::Allow(&second, Clicks | Move);
    EXPECT_EQ(GameCamera::GetRestrictions(), Zoom | UI);
    EXPECT_TRUE(IsAllowed(mill));
    GameCamera::Disallow(&second);
    EXPECT_EQ(GameCamera::GetRestrictions(), Everything);

    // The owner goes without unblocking. The next frame has to notice that and lift its
    // restriction, or the camera would stay locked.
    first.DestroyNow();
    Step();
    EXPECT_EQ(GameCamera::GetRestrictions(), None);
    EXPECT_EQ(TakeLog(), "Permission owner got destroyed!");
}

TEST_F(CameraRestrictionsTest, AllowsWhateverStandsForSomething) {
    auto& getter = first.Add<Getter>();
    getter.object = &house;
    GameCamera::Block(&first, Clicks);
    GameCamera::Allow(&first, None, std::vector<Ref<IObjectGetter>>{&getter});
    EXPECT_TRUE(IsAllowed(house));
    getter.object = &mill;
    getter.onChanged.Raise();
    EXPECT_FALSE(IsAllowed(house));
    EXPECT_TRUE(IsAllowed(mill));

    // Who keeps the lists may change them.
    const auto allowed = MakeShared<GameCamera::Allowed>();
    GameCamera::Allow(&first, None, allowed);
    EXPECT_FALSE(IsAllowed(house));
    // The list is shared with the camera, so the test can add to it later; UpdateRestrictions then
    // makes the addition count.
    allowed->objects.push_back(&house);
    GameCamera::UpdateRestrictions();
    EXPECT_TRUE(IsAllowed(house));
}

TEST_F(CameraRestrictionsTest, ATapMayMeanSomethingElse) {
    GameCamera::ClickTransfer.Add(&first, [&](Ref<SceneObject>& target) {
        if (target == &house) target = &mill;
    });
    Ref<SceneObject> target = &house;
    EXPECT_TRUE(GameCamera::CheckClickAllowed(target, false));
    EXPECT_EQ(target, &mill);
    // Handlers are asked in the order they were added. Once one sets the target to null, the third
    // must not be called and the click is refused.
    GameCamera::ClickTransfer.Add(&first, [](Ref<SceneObject>& any) { any = nullptr; });
    GameCamera::ClickTransfer.Add(&first, [](Ref<SceneObject>&) { FAIL() << "asked in vain"; });
    EXPECT_FALSE(GameCamera::CheckClickAllowed(target, false));
}

TEST_F(CameraRestrictionsTest, ABlockedPressReachesNothing) {
    int presses = 0, taps = 0;
    auto& button = Button().Add<Engine::Button>();
    button.OnClick.Add(&first, [&] { ++presses; });
    GameCamera::OnClick.Add(&first, [&] { ++taps; });
    struct Case {
        const char* name;
        std::function<void()> restrict;
        int presses, taps;  // of one on the button, and one beside it
    };
    // The cases build on one another and must keep their order. The block from the second case
    // still holds in the last two, where the permission for the house replaces the one for the
    // button's parent, both being owned by second. Allowing the parent lets the button through as
    // well.
    for (const Case& c : {
             Case{"free", [] {}, 1, 1},
             Case{"blocked", [&] { GameCamera::Block(&first, UI); }, 0, 1},
             Case{"allowed", [&] { GameCamera::Allow(&second, None, {Button().Parent()}); }, 1, 1},
             Case{"another allowed", [&] { GameCamera::Allow(&second, None, {&house}); }, 0, 1},
         }) {
        SCOPED_TRACE(c.name);
        presses = taps = 0;
        c.restrict();
        Press(OnButton), Release();
        Press(Middle), Release();
        EXPECT_EQ(presses, c.presses);
        EXPECT_EQ(taps, c.taps);
    }
}

TEST_F(CameraRestrictionsTest, MoveAndClicks) {
    GameCamera::Block(&first, Move | Clicks);
    bool isAllowed = true;
    // A blocked click is still reported, with false as its argument. Starting from true makes the
    // check fail if the handler isn't reached.
    GameCamera::OnClick.Add(&first, [&](bool isFree) { isAllowed = isFree; });
    const Vec3 place = Eye().GetPosition();
    Press(Middle), MoveTo({900, 360}, 9), Release();
    Step(10);
    EXPECT_EQ(Eye().GetPosition(), place);
    Press(Middle), Release();
    EXPECT_FALSE(isAllowed);
}

TEST_F(CameraRestrictionsTest, QueuedCallsWaitForTheInterface) {
    // Provides the queue that Delay::Queue() returns below.
    SceneObject::Create("core").Add<Delay>();
    GameCamera::Block(&first, UI);
    bool isCalled = false;
    Delay::Queue()->CallInQueue(&first, Action(&first, [&] { isCalled = true; }),
                                {MakeShared<QueueConditionRestrictions>()});
    Step(5);
    EXPECT_FALSE(isCalled);
    GameCamera::Unblock(&first);
    Step(5);
    EXPECT_TRUE(isCalled);
}

}  // namespace
}  // namespace Tolvar::SDK
