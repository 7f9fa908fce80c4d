/*
 * Follows things on the map from being lifted to being put down. A drag begins with a long press
 * or with StartDrag, and ends by DragAccept, which leaves the thing in its new place, or by
 * DragCancel, which takes it back; the two callbacks given to StartDrag tell which one it was. A
 * released finger may end the drag directly or leave it waiting for an answer, depending on
 * `alwaysShowDragConfirm` and on what happened before. The tests watch this through Map's events
 * and its current mode, and also check the highlights drawn for dragged and tapped things.
 */
#include "core/runtime/Messages.h"
#include "engine/Allocations.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SpriteView.h"
#include "player/scenes/PlayerSceneManager.h"
#include "world/map/CollisionHighlight.h"
#include "world/map/SelectionHighlight.h"
#include "world/map/TestMap.h"

namespace Tolvar::SDK {
namespace {

class MapDraggingTest : public MapTest {
protected:
    // Centres of two cells, five cells apart along x.
    static constexpr Vec3 Here{0.5f, 0, 0.5f}, There{-4.5f, 0, 0.5f};

    /// The finger lifts it and carries it so that it stands at a place.
    void CarryTo(const Thing& thing, Vec3 place) {
        // Lifts the thing only if no drag is running. A second call during the same drag therefore
        // carries on with it, which tests use to visit several places before they let go.
        if (Map::CurrentMode() == MapControlMode::Normal) Hold(thing.Position());
        for (int i = 0; i < 3; ++i) {
            // The finger needn't be at the thing's own position, so it moves by what is still
            // missing between the thing and its goal. Repeating this makes up for what one round
            // leaves over.
            MoveTo(GameCamera::PointMouse() + place - thing.Position());
        }
        EXPECT_EQ(thing.Position(), place);
    }
    // Makes a callback that adds its word to `diary`, so one comparison shows which callbacks ran,
    // how often and in what order.
    Action<> Note(const char* what) {
        return Action(&Grid(), [this, what] { diary += what; });
    }

    std::string diary;
};

TEST_F(MapDraggingTest, CarriesAThingToAnotherPlace) {
    Load(R"(, "alwaysShowDragConfirm": false)");
    Thing& tree = Put(Here);
    // Valid while nothing is being dragged, so whatever waits for this condition is held up from
    // the lift until the thing is put down.
    QueueConditionMap isQuiet;
    std::vector<float> filled;
    Map::OnLongPressProgress.Add(&Grid(), [&](SceneObject&, float share) { filled.push_back(share); });
    Hold(Here);
    EXPECT_EQ(Map::DraggedObject(), &tree);
    EXPECT_EQ(tree.lifted, 1);
    EXPECT_FALSE(isQuiet.IsValid());
    // The progress of the long press starts close to 0 and reaches exactly 1 when the thing is
    // lifted.
    EXPECT_LT(filled.front(), 0.05f);
    EXPECT_EQ(filled.back(), 1);

    CarryTo(tree, There);
    // The old cell is free as soon as the thing is carried away, while the origin is kept in case
    // the drag is cancelled.
    EXPECT_TRUE(Grid().At(Here)->IsFree(nullptr));
    EXPECT_EQ(Map::DraggedObjectPositionOrigin(), Here);
    Release();
    EXPECT_EQ(tree.Position(), There);
    EXPECT_EQ(Grid().At(There)->GetObject(), &tree);
    EXPECT_EQ(tree.lifted, 0);
    EXPECT_TRUE(isQuiet.IsValid());
    EXPECT_EQ(Map::CurrentSelected(), nullptr);
}

TEST_F(MapDraggingTest, LiftsOnlyWhatMayBeLifted) {
    Load();
    Thing& tree = Put(Here);
    const auto isLifted = [&] {
        Hold(Here);
        const bool lifted = Map::CurrentMode() == MapControlMode::Drag;
        Release();
        // Clears up after each attempt, so that the next one starts in normal mode. It is forced,
        // and if nothing was lifted it does nothing.
        Grid().DragCancel(true);
        Step(64);
        return lifted;
    };
    EXPECT_TRUE(isLifted());
    tree.draggable = false;
    EXPECT_FALSE(isLifted());
    // Made draggable again first, so that the veto alone can be the reason for the last refusal.
    tree.draggable = true;
    const Token veto = Map::IsDragAllowed.Add(&Grid(), [](IMapObject&, bool& isAllowed) { isAllowed = false; });
    EXPECT_FALSE(isLifted());
}

TEST_F(MapDraggingTest, PutsItDownWhereItFits) {
    Load(R"(, "alwaysShowDragConfirm": false)");
    Put(There);
    Thing& tree = Put(Here);
    std::string shown;
    Messages::OnMessageShowRequested.Add(&Grid(), [&](const std::string& text) { shown = text; });
    CarryTo(tree, There);
    EXPECT_NE(shown, "") << "the place is taken";
    Release();
    // Allows 0.5 to 1.5 units, which covers a neighbouring cell at a distance of 1 and a diagonal
    // one at about 1.41.
    EXPECT_NEAR(Distance(tree.Position(), There), 1, 0.5f) << "beside it";
    EXPECT_TRUE(Map::CheckFreeSpace(tree, tree.Position()));

    // From here on confirmations are refused, so the release can't settle on a free cell beside
    // the taken one. The thing then goes to the last place on its way that fitted, neither back to
    // where this drag began nor onto the taken cell.
    Map::OnDragConfirm.Add(&Grid(), [](IMapObject&, bool& isAllowed) { isAllowed = false; });
    const Vec3 before = tree.Position();
    CarryTo(tree, Here);
    const Vec3 last = tree.Position();
    CarryTo(tree, There);
    Release();
    EXPECT_NE(tree.Position(), before);
    EXPECT_NE(tree.Position(), There);
    EXPECT_TRUE(Map::CheckFreeSpace(tree, tree.Position())) << "where it fitted last, on its way from " << last.x;
}

TEST_F(MapDraggingTest, APressWithoutMovementOnlyShowsTheButtons) {
    Load(R"(, "alwaysShowDragConfirm": false)");
    Thing& tree = Put(Here);
    bool isAsked = false;
    Map::OnConfirmUIRequested.Add(&Grid(), [&](bool isShown) { isAsked = isShown; });
    Hold(Here);
    Step(64);
    // The setting would put the thing down at once after a movement. Without one, the release
    // leaves it lifted and asks, so that a long press can be used just to reach the buttons.
    Release();
    EXPECT_EQ(tree.Position(), Here);
    EXPECT_TRUE(isAsked);
}

TEST_F(MapDraggingTest, AsksBeforeItStays) {
    Load();
    Thing& house = Put(Here, {2, 1, 1});
    bool isAsked = false;
    Map::OnConfirmUIRequested.Add(&Grid(), [&](bool isShown) { isAsked = isShown; });
    // Read back rather than taken from Here: a thing two cells wide is centred on the border
    // between two cells, so its x is a whole number. At -4 it covers the cells from -5 to -3.
    const Vec3 start = house.Position();
    Hold(start);
    CarryTo(house, {-4, 0, 0.5f});
    // Here the release doesn't end the drag. The house stands in its new place but remains the
    // dragged object until there is an answer.
    Release();
    EXPECT_TRUE(isAsked);
    EXPECT_EQ(Map::DraggedObject(), &house);

    CarryTo(house, {-4, 0, 0.5f});  // a finger elsewhere leaves it alone
    // While the question is open, a press on the thing itself picks it up again without another
    // long press.
    Press(house.Position());
    CarryTo(house, {-4, 0, 3.5f});
    EXPECT_EQ(house.lifted, 1) << "picked up again";
    Release();
    // Flipped in the middle of the drag, to show that cancelling undoes this along with the
    // position.
    house.SetFlipped(true);
    EXPECT_TRUE(Grid().DragCancel());
    EXPECT_FALSE(isAsked);
    EXPECT_EQ(house.Position(), start);
    EXPECT_FALSE(house.IsFlipped());
    EXPECT_EQ(Map::CurrentMode(), MapControlMode::Normal);
    EXPECT_TRUE(Grid().DragCancel()) << "nothing to do";
}

// While it waits for an answer, nothing else on the map can be tapped.
TEST_F(MapDraggingTest, ATapBringsAForgottenThingBackIntoView) {
    Load();
    // Stands for a question that is shown but stays unanswered, so the drag remains open
    // throughout.
    Map::OnConfirmUIRequested.Add(&Grid(), [](bool) {});
    Grid().StartDrag(Put(Here));
    // Looks at a place, taps the ground 2 units beside its middle and tells where the camera looks
    // a second later.
    const auto tapAt = [this](Vec3 view) {
        GameCamera::Instance()->ShowInstant(view);
        Step();
        Tap(view + Vec3(2, 0, 0));
        Step(64);
        return GameCamera::PointCamera();
    };
    // From the near place the thing is still on the screen, so the camera stays. The far one is
    // about 27.6 units away from it, and there the tap brings the camera back.
    const Vec3 near{2, 0, 2}, far{20, 0, 20};
    EXPECT_EQ(tapAt(near), near);
    EXPECT_LT(Distance(tapAt(far), Here), 1);
}

TEST_F(MapDraggingTest, OnlyTheFingerThatCarriesItPutsItDown) {
    Load(R"(, "alwaysShowDragConfirm": false)");
    Thing& tree = Put(Here);
    bool isAsked = false;
    Map::OnConfirmUIRequested.Add(&Grid(), [&](bool isShown) { isAsked = isShown; });
    CarryTo(tree, There);
    // The second finger comes down during the drag. When the first one is lifted, the thing must
    // stay at There and not follow the finger that remains.
    hand.Press(1, {100, 100}), Step();
    Release();
    EXPECT_EQ(tree.Position(), There) << "it doesn't jump to the other finger";
    EXPECT_EQ(Map::CurrentMode(), MapControlMode::Normal);
    hand.Release(1), Step();

    CarryTo(tree, Here);
    // A cancelled touch is no release: although the setting would put the thing down at once, the
    // drag stays open and the question appears.
    hand.Cancel(0), Step();
    EXPECT_EQ(Map::DraggedObject(), &tree);
    EXPECT_TRUE(isAsked) << "the player didn't let go";
}

TEST_F(MapDraggingTest, RespectsVetoesUnlessForced) {
    Load();
    Thing& tree = Put(Here);
    bool isAgreed = false;
    // Both listeners answer with `isAgreed`, which stays false. Unforced calls therefore fail, run
    // neither callback and leave the drag open; `true` as argument overrules the listeners.
    Map::BeforeDragConfirm.Add(&Grid(), [&](IMapObject&, bool& answer) { answer = isAgreed; });
    Map::BeforeDragCancel.Add(&Grid(), [&](bool& answer) { answer = isAgreed; });
    Grid().StartDrag(tree, Note("stays "), Note("back "));
    EXPECT_FALSE(Grid().DragAccept());
    EXPECT_FALSE(Grid().DragCancel());
    EXPECT_EQ(diary, "");
    EXPECT_TRUE(Grid().DragAccept(true));
    EXPECT_EQ(diary, "stays ");
    Grid().StartDrag(tree, Note("stays "), Note("back "));
    EXPECT_TRUE(Grid().DragCancel(true));
    EXPECT_EQ(diary, "stays back ");
}

TEST_F(MapDraggingTest, MayBeginAnewAtTheEnd) {
    Load();
    Map::OnConfirmUIRequested.Add(&Grid(), [](bool) {});
    Thing& first = Put(Here);
    Thing& second = Put(There);
    Map::OnDragFinalize.Add(&Grid(), [this](IMapObject&) { diary += "over "; });
    // The callback of the first drag starts the second one. The first must be completely over
    // before its callback runs, or finishing it would wipe out the drag that has just begun.
    Grid().StartDrag(first, Action(&Grid(), [&] { Grid().StartDrag(second, Note("second "), {}); }), {});
    // Deselecting accepts the drag, which runs the first callback. The diary shows the order:
    // OnDragFinalize writes "over " before the callback writes its word.
    Grid().DeselectCurrentMapObject(false);
    EXPECT_EQ(Map::DraggedObject(), &second);
    EXPECT_TRUE(Grid().DragAccept());
    EXPECT_EQ(diary, "over over second ");
}

TEST_F(MapDraggingTest, EndsWhenThePlayerTravels) {
    Load();
    Map::OnConfirmUIRequested.Add(&Grid(), [](bool) {});
    Grid().StartDrag(Put(Here), Note("stays "), Note("back "));
    // Raises the event of a beginning journey without loading a scene. The flag tells whether it
    // leads somewhere else; arriving on the same map again leaves the drag alone.
    const auto travel = [](bool isOther) { PlayerSceneManager::OnLoadBegin.Each([](const auto&) {}, "map", isOther); };
    travel(false);
    EXPECT_EQ(diary, "");
    // A veto can't hold the drag open when the player leaves: the thing still goes back and its
    // callback runs.
    Map::BeforeDragCancel.Add(&Grid(), [](bool& isAllowed) { isAllowed = false; });
    travel(true);
    EXPECT_EQ(diary, "back ");
}

// Otherwise nothing could be tapped any more.
TEST_F(MapDraggingTest, EndsWhenTheThingDies) {
    Load();
    Thing& tree = Put(Here);
    Map::OnConfirmUIRequested.Add(&Grid(), [](bool) {});
    Grid().StartDrag(tree, Note("stays "), Note("gone "));
    // The thing is gone without an answer, but the cancel callback must still run, since whoever
    // started the drag may be waiting for it.
    tree.GetObject().DestroyNow();
    Step();
    EXPECT_EQ(Map::CurrentMode(), MapControlMode::Normal);
    EXPECT_EQ(diary, "gone ");
    Scenes::Unload(*Scenes::Find("map"));
    Step();
    EXPECT_FALSE(Map::Instance());
    EXPECT_FALSE(Map::IsInitialized());
}

#ifdef TOWN_SANITIZED
TEST_F(MapDraggingTest, AllocatesNothingWhileItHovers) {
    Load();
    // Outside the count, because lifting and carrying may allocate. The four frames of hovering
    // after it may not.
    CarryTo(Put(Here), There);
    EXPECT_EQ(CountAllocations([&] { Step(4); }), 0);
    EXPECT_EQ(Map::CurrentMode(), MapControlMode::Drag);
}
#endif

TEST_F(MapDraggingTest, TintsTheCellsBelow) {
    Load();
    Put({-0.5f, 0, 0.5f});
    auto& overlay = SceneObject::Create("overlay").Add<CollisionHighlight>();
    const auto shown = [&](Color8 color) {
        // Waits 20 seconds, long enough for the colours to stop changing before they are compared.
        Step(20 * 64);
        int corners = 0;
        for (const Gpu::MeshVertex& vertex : overlay.Find<MeshView>()->GetMesh()->Vertices()) {
            // In the world, and as colours that one sees.
            if (vertex.color.r == color.r && vertex.color.g == color.g && vertex.color.a > 0) ++corners;
        }
        // Four corners make one cell. Invisible ones, with an alpha of 0, were left out above.
        return corners / 4;
    };
    const Color8 free{255, 255, 255}, taken = ToColor8(Color::FromHex(0xe8604c));
    Map::OnConfirmUIRequested.Add(&Grid(), [](bool) {});
    Thing& house = Put({6, 0, 0.5f}, {2, 1, 1});
    Grid().StartDrag(house);
    EXPECT_EQ(shown(free), 2);
    // At x = 0 the house covers the cells at -0.5 and 0.5. The first belongs to the thing put
    // there at the start, so one cell is shown as taken and one as free.
    house.GetObject().SetPosition({0, 0, 0.5f});
    Grid().StartDrag(house);
    EXPECT_EQ(shown(free), 1);
    EXPECT_EQ(shown(taken), 1);
    const Bounds box = overlay.Find<MeshView>()->WorldBounds();
    EXPECT_EQ(box.Minimum(), (Vec3{-1, 0, 0}));
    EXPECT_EQ(box.Maximum(), (Vec3{1, 0, 1}));
    overlay.Show(house, true);
    // Two more cells on each side make 2 x 1 into 6 x 5, which is 30. Without the 4 corners and
    // the 2 cells of the house, 24 remain.
    EXPECT_EQ(shown(ToColor8(Color::FromHex(0x4aa3e0))), 24) << "two rows around, without the corners";
    Grid().DragCancel();
    Step(20 * 64);
    EXPECT_TRUE(overlay.Find<MeshView>()->GetMesh()->Vertices().empty());
}

TEST_F(MapDraggingTest, FramesTheTappedThing) {
    Load();
    SceneObject::Create("core").Add<Delay>();
    content.Write("frame.json", R"({"object": {"name": "frame", "components": [{"type": "SelectionHighlight",
        "highlight": "#frame", "sprite": "#frame", "alphaTweener": "#frame", "Offset": [0, 0, 0]}],
        "children": [{"name": "sprite", "key": "frame", "components": [
            {"type": "SpriteView"}, {"type": "AlphaTween", "enabled": false}]}]}})");
    SceneObject& sprite = *Assets::Get<Template>("frame")->Spawn().Child("sprite");
    Thing& tree = Put(Here);
    Thing& house = Put(There, {2, 1, 3});
    EXPECT_FALSE(sprite.IsActive());
    Tap(Here);
    Step(20);
    EXPECT_TRUE(sprite.IsActive());
    EXPECT_EQ(sprite.Position(), tree.Position());
    Tap(house.Position());
    // Twice as long as for the first tap, as the frame has to leave the tree before it appears
    // around the house.
    Step(40);
    EXPECT_TRUE(sprite.IsActive());
    EXPECT_EQ(sprite.Position(), house.Position());
    // The frame is 0.1 larger than the ground the house covers, 2 by 3 units.
    EXPECT_EQ(sprite.Find<SpriteView>()->Size(), (Vec2{2.1f, 3.1f}));
    EXPECT_EQ(sprite.Find<SpriteView>()->GetColor().a, 1);
    Tap({-3, 0, -3});
    Step(40);
    EXPECT_FALSE(sprite.IsActive());

    Tap(Here);
    Step(20);
    // The selected thing disappears without a tap elsewhere, and the frame has to go with it.
    tree.GetObject().SetActive(false);
    Step(20);
    EXPECT_FALSE(sprite.IsActive());
}

TEST_F(MapDraggingTest, AWaitingThingThatIsGrabbedAgainDropsAtOnce) {
    Load(R"(, "alwaysShowDragConfirm": false)");
    Thing& house = Put(Here, {1, 1, 1});
    Map::OnConfirmUIRequested.Add(&Grid(), [](bool) {});
    Grid().StartDrag(house);
    Step(2);
    ASSERT_EQ(Map::DraggedObject(), &house);
    // The drag was started by the game, so no finger holds the thing yet. Grabbed, moved and
    // released, it is put down like one lifted by hand, and the open question goes away with it.
    Press(house.Position());
    CarryTo(house, There);
    Release();
    EXPECT_EQ(Map::CurrentMode(), MapControlMode::Normal);
}

}  // namespace
}  // namespace Tolvar::SDK
