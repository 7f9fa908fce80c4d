/*
 * Tests how paths and highways are drawn cell by cell, priced, confirmed, saved and deleted, and
 * how each changes the pieces and node tags of the other. Drawing goes through an edit mode:
 * dropping the first cell opens it, further cells join the preview, and the editor window then
 * buys them together or cancels. A path cell is one node wide and a highway cell three.
 */
#include "engine/drawing/MeshView.h"
#include "engine/navigation/Navigation.h"
#include "town/roads/RoadEditing.h"
#include "town/TestStreets.h"

namespace Tolvar::SDK {

namespace {

class RoadTest : public TestStreets {
protected:
    using enum RoadPointType;

    // The first cell opens the edit mode and has to be accepted; later ones may be refused without
    // failing the test. ASSERT_TRUE leaves only this helper, not its caller.
    static void Draw(std::initializer_list<Cell> cells) {
        for (const Cell cell : cells) {
            if (Path::Instance()->IsEditMode()) {
                Path::Instance()->TryCreatePoint(Spot(cell.x, cell.y));
            } else {
                ASSERT_TRUE(Drop("path", Spot(cell.x, cell.y)));
            }
        }
    }
    static UIRoadEdit& Editor() { return *GUIManager::GetWindow<UIRoadEdit>(); }
    // The price is read before Confirm() and added to the balance, so a purchase leaves the
    // player's coins as they were.
    static void Buy() {
        Give("coin", Path::Instance()->GetPrice()->Count());
        Editor().Confirm();
    }
    void DeleteRun(RoadBase& road, Vec3 position) {
        road.SelectRoadPart(position);
        road.Start(road.Delete());
        Step(2);
    }
    RoadPointType PieceAt(int x, int z) const { return path.GetRoadPoint(Spot(x, z))->Type; }
    RoadPointType MiddleOfHighway() const { return highway.GetRoadPoint(Spot(6, 0))->Type; }

    // Bound once and still used after Restart(), so a load must refill these instances and not
    // replace them.
    Path& path = *Path::Instance();
    Highway& highway = *Highway::Instance();
};

TEST_F(RoadTest, SnapsHalfWayPointsTowardTheOrigin) {
    // Centres lie 3 apart. 4.5 is half way between 3 and 6 and goes to 3, -1.5 is half way between
    // -3 and 0 and goes to 0, and a NaN coordinate ends at 0.
    for (const auto& [offset, centre] :
         {std::pair{4.4f, 3.0f}, {4.5f, 3}, {4.6f, 6}, {-1.5f, 0}, {-1.6f, -3}, {NAN, 0}}) {
        EXPECT_EQ(highway.Snap({6.5f + offset, 0, -2.5f}), (Vec2{centre, 0})) << offset;
    }
}

TEST_F(RoadTest, CellsFindTheirPiecesAndArePaidOnConfirmation) {
    Put("rock", Spot(-3, 0));
    NodeAt(2, 0).SetTags(Node::Tag::Blocked);
    const double coins = Count("coin");
    // Five cells count, at 20 coins each. The second {0, 0} is a repeat, {-3, 0} holds the rock,
    // {2, 0} is blocked and {40, 0} is far outside, so none of them adds to the price of 100.
    Draw({{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}, {0, 0}, {-3, 0}, {2, 0}, {40, 0}});
    EXPECT_EQ(path.GetPrice()->Count(), 100);
    EXPECT_EQ(PieceAt(0, 0), Cross4);
    EXPECT_EQ(PieceAt(-1, 0), Left);
    EXPECT_EQ(PieceAt(0, 1), Top);
    EXPECT_EQ(NodeAt(0, 0).Tags(), Node::Tag::Normal);

    Buy();
    EXPECT_EQ(Count("coin"), coins);
    EXPECT_EQ(NodeAt(0, 0).Tags(), Node::Tag::Path);
    Restart();
    EXPECT_EQ(path.Find<MeshView>()->GetMesh()->Vertices().size(), 20);
}

TEST_F(RoadTest, PeopleUseANewPathAtOnce) {
    // Normal ground is mapped to -1 and cannot be walked on, so the spot opens up only after the
    // purchase changes its tag and the surface is calculated again.
    Write("navigation.json", R"({"object": {"components": [{"type": "NavSurface", "defaultArea": 1},
        {"type": "MapNavigation", "allowRuntimeRecalculation": true, "tags": {"Normal": -1}}]}})");
    Assets::Get<Template>("navigation")->Spawn();
    Step(5);
    const auto isWalkable = [] { return Navigation::Nearest(Spot(1, 0), 0.4f).has_value(); };
    EXPECT_FALSE(isWalkable());
    Draw({{0, 0}, {1, 0}, {2, 0}});
    Buy();
    Step(60);
    EXPECT_TRUE(isWalkable());
}

TEST_F(RoadTest, EveryOtherWayOutCancelsTheEditAndNothingUnpaidIsSaved) {
    const std::string emptyPath = Text(path.Serialize()), plainHighway = Text(highway.Serialize());
    const std::pair<const char*, std::function<void()>> exits[] = {
        {"cancel", [] { Editor().Cancel(); }},
        {"closed by the game", [] { GUIManager::CloseAllWindows(); }},
        {"no money", [] { Editor().Confirm(); }},
        {"load", [this] { Restart(); }}};
    PlayerItems::Current()->RemoveItems({Some("coin", Count("coin"))}, nullptr);
    for (const auto& [name, leave] : exits) {
        SCOPED_TRACE(name);
        // The end at (5, 0) touches the edge of the highway's cell at (6, 0), so the preview
        // changes a highway piece too, and leaving has to undo both roads.
        Draw({{4, 0}, {5, 0}});
        EXPECT_EQ(MiddleOfHighway(), CrossTB);
        EXPECT_EQ(Text(path.Serialize()), emptyPath);
        EXPECT_EQ(Text(highway.Serialize()), plainHighway);
        leave();
        Step(2);
        EXPECT_FALSE(path.IsEditMode() || Editor().IsOpened());
        EXPECT_TRUE(path.Points().empty());
        EXPECT_EQ(MiddleOfHighway(), LineUD);
    }
}

TEST_F(RoadTest, APathCrossesTheFixedHighwayForFreeAndTheCrossingIsSaved) {
    EXPECT_EQ(NodeAt(6, 1).Tags(), Node::Tag::Road);
    // Of the cells 4 to 8 only the two ends cost 20 each; 5 to 7 lie in the highway's cell and are
    // free, and the repeated {6, 0} is not counted.
    Draw({{4, 0}, {5, 0}, {6, 0}, {6, 0}, {7, 0}, {8, 0}});
    EXPECT_EQ(path.GetPrice()->Count(), 40);
    EXPECT_EQ(path.UnconfirmedPoints().size(), 5);
    int bought = 0;
    RoadBase::OnRoadBuyed.Add(&path, [&](int cells) { bought += cells; });
    Buy();
    EXPECT_EQ(bought, 2) << "The free cells would complete quests for nothing.";
    Restart();
    EXPECT_EQ(MiddleOfHighway(), CrossTB);
    EXPECT_EQ(PieceAt(5, 0), CrossLeft);
    EXPECT_EQ(PieceAt(7, 0), CrossRight);
    EXPECT_FALSE(path.GetRoadPoint(Spot(6, 0)));
    EXPECT_EQ(NodeAt(5, 0).Tags(), Node::Tag::Sidewalk);

    DeleteRun(path, Spot(4, 0));
    EXPECT_EQ(MiddleOfHighway(), CrossTB);
    DeleteRun(path, Spot(8, 0));
    EXPECT_EQ(MiddleOfHighway(), LineUD);
}

TEST_F(RoadTest, DeletingTakesOneRunAndSparesJunctionsAndFixedCells) {
    // The run through (-1, 0) ends before the turns at (-3, 0) and (1, 0): three of the seven
    // cells go and four stay.
    Draw({{-3, 1}, {-3, 0}, {-2, 0}, {-1, 0}, {0, 0}, {1, 0}, {1, -1}});
    Buy();
    DeleteRun(path, Spot(-1, 0));
    EXPECT_EQ(path.Points().size(), 4);
    EXPECT_EQ(NodeAt(0, 0).Tags(), Node::Tag::Normal);

    // The cell at (6, 0) is fixed and survives, while (6, 6) can go. The road then ends one cell
    // earlier, and the node at (6, 4) becomes sidewalk.
    DeleteRun(highway, Spot(6, 0));
    EXPECT_EQ(highway.Points().size(), 4);
    DeleteRun(highway, Spot(6, 6));
    EXPECT_EQ(NodeAt(6, 4).Tags(), Node::Tag::Sidewalk);
    Restart();
    EXPECT_EQ(highway.Points().size(), 3);
}

TEST_F(RoadTest, BoughtHighwayCellsMoveTheSidewalkAndLeaveTheirPathBehindWhenDeleted) {
    // Pays for exactly two cells at 70 each, because the cell at (6, 0) is there already and costs
    // nothing.
    Give("coin", 140 - Count("coin"));
    ASSERT_TRUE(Drop("highway", Spot(3, 0)));
    highway.TryCreatePoint(Spot(0, 0));
    highway.TryCreatePoint(Spot(6, 0));
    Editor().Confirm();
    EXPECT_EQ(Count("coin"), 0);
    EXPECT_EQ(MiddleOfHighway(), CrossRTB);
    EXPECT_EQ(NodeAt(5, 0).Tags(), Node::Tag::Road);

    Draw({{3, 2}, {3, 1}});
    Buy();
    EXPECT_EQ(PieceAt(3, 1), CrossTop);
    DeleteRun(highway, Spot(3, 0));
    EXPECT_EQ(NodeAt(5, 0).Tags(), Node::Tag::Sidewalk);
    EXPECT_EQ(NodeAt(3, 1).Tags(), Node::Tag::Path);
    EXPECT_EQ(PieceAt(3, 1), Bottom);
}

TEST_F(RoadTest, PiecesAndTagsDependOnlyOnTheCells) {
    const auto describe = [this] {
        std::string town;
        for (int z = 5; z >= -5; --z) {
            for (int x = -5; x < 9; ++x) {
                const Shared<RoadPoint> cell = path.GetRoadPoint(Spot(x, z));
                town += fmt::format("{}{:<3}", static_cast<int>(NodeAt(x, z).Tags()),
                                    cell ? std::to_string(static_cast<int>(cell->Type)) : "");
            }
            town += '\n';
        }
        return town;
    };
    const auto buyHighway = [this](std::initializer_list<Cell> cells) {
        Drop("highway", Spot(cells.begin()->x, cells.begin()->y));
        for (const Cell cell : cells) highway.TryCreatePoint(Spot(cell.x, cell.y));
        Give("coin", highway.GetPrice()->Count());
        Editor().Confirm();
    };
    struct Case {
        const char* name;
        std::function<void()> change;
    };
    // The cases run in this order on one town, each building on the roads left by the one before.
    // Loading both roads or just one must then give the same town, so the result can't depend on
    // which was laid or loaded first.
    for (const Case& c : {
             Case{"path over the highway", [&] { Draw({{3, 0}, {4, 0}, {5, 0}, {6, 0}, {7, 0}, {8, 0}}), Buy(); }},
             Case{"highway beside a crossing", [&] { buyHighway({{3, 3}, {0, 3}}); }},
             Case{"highway over the path", [&] { buyHighway({{3, 0}}); }},
             Case{"path beside the new highway", [&] { Draw({{1, 0}, {0, 0}, {0, 1}, {0, 2}}), Buy(); }},
             Case{"highway deleted", [&] { DeleteRun(highway, Spot(3, 0)); }},
             Case{"path deleted", [&] { DeleteRun(path, Spot(8, 0)); }},
         }) {
        SCOPED_TRACE(c.name);
        c.change();
        const std::string before = describe();
        Restart();
        EXPECT_EQ(describe(), before) << "after a load";
        const Value cells = path.Serialize();
        path.Deserialize(Get(), cells);
        EXPECT_EQ(describe(), before) << "after a load of the path alone";
        highway.Deserialize(Get(), highway.Serialize());
        EXPECT_EQ(describe(), before) << "after a load of the highway alone";
    }
}

TEST_F(RoadTest, AHighwayHidesThePathUnderIt) {
    const auto drawnCells = [this] { return path.Find<MeshView>()->GetMesh()->Vertices().size() / 4; };
    // The highway at (3, 0) covers x 2 to 4 and hides the cells 2 and 3 without deleting them, so
    // they return when it is removed.
    Draw({{0, 0}, {1, 0}, {2, 0}, {3, 0}});
    Buy();
    EXPECT_EQ(drawnCells(), 4);
    ASSERT_TRUE(Drop("highway", Spot(3, 0)));
    Give("coin", 70);
    Editor().Confirm();
    EXPECT_EQ(drawnCells(), 2);
    DeleteRun(highway, Spot(3, 0));
    EXPECT_EQ(drawnCells(), 4);

    Draw({{4, 0}, {5, 0}, {6, 0}, {7, 0}, {8, 0}});
    Buy();
    EXPECT_EQ(drawnCells(), 8) << "the crossing has a kerb on each side";
    ASSERT_TRUE(Drop("highway", Spot(3, 0)));
    Give("coin", 70);
    Editor().Confirm();
    EXPECT_EQ(drawnCells(), 3) << "no kerb stays in the middle of the new junction";
}

TEST_F(RoadTest, LoadingSkipsDamagedCells) {
    // Only [-3, 0] is usable: the second entry lacks a value, and the third gets an infinite x,
    // set by hand as JSON cannot express it. With the three fixed cells that makes 4. The cell (6,
    // 6) is not listed and loses its road until the empty value brings it back.
    const Value section = Json::Read(R"({"highway": [[-3, 0, false], [-6, 0], [0, 0, false]]})");
    (*section.Map()->Get("highway").List()->back().List())[0] = INFINITY;
    highway.Deserialize(Get(), section);
    EXPECT_NE(TakeLog().find("Point doesn't have 3 values: [-6,0]"), std::string::npos);
    EXPECT_EQ(highway.Points().size(), 4);
    EXPECT_EQ(NodeAt(6, 6).Tags(), Node::Tag::Normal);
    highway.Deserialize(Get(), {});
    EXPECT_EQ(NodeAt(6, 6).Tags(), Node::Tag::Road);
}

TEST_F(RoadTest, APieceIsTurnedBeforeItIsMirrored) {
    path.Init(std::vector<Vec2>(1));
    // Turning and mirroring do not commute: the other order would give each vertex the opposite
    // corner, {1, 1} in place of {0, 0}.
    path.ReBuild({{.Name = {}, .Type = Cross4, .sprite = {}, .rotateRight = true, .flipX = true}});
    const auto& vertices = path.Find<MeshView>()->GetMesh()->Vertices();
    const Vec2 expected[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (size_t i = 0; i < 4; ++i) EXPECT_EQ(vertices.at(i).uv, expected[i]) << i;
}

TEST_F(RoadTest, ALongHintIsDrawnWithinASecondAndThenDisappears) {
    HelpPath& hint = SceneObject::Create("hint").Add<HelpPath>();
    Step();
    std::vector<Vec3> route;
    for (int x = 0; x < 200; ++x) route.push_back({static_cast<float>(x), 0, 0});
    Map::OnShowRoute.Raise(route);
    // Half a second draws about half of the 200 points; after 1.1 seconds the route is complete.
    Step(5, 0.1);
    EXPECT_NEAR(static_cast<double>(hint.Points().size()), 100, 2);
    Step(6, 0.1);
    EXPECT_EQ(hint.Points().size(), 200);
    Wait(6);
    EXPECT_TRUE(hint.Points().empty());
}

}  // namespace

}  // namespace Tolvar::SDK
