#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/NavSurface.h"
#include "units/TestYard.h"
#include "units/walking/Approach.h"
#include "units/walking/TownUnit.h"

namespace Tolvar::SDK {
namespace {

class TownUnitTest : public testing::Test {
protected:
    TownUnitTest() {
        auto& surface = SceneObject::Create("surface").Add<NavSurface>();
        surface.SetData(surface.Build(std::vector<NavBox>{{{}, {16, 0, 16}}}));
    }

    static TownUnit& Walker(Vec3 position) {
        SceneObject& object = SceneObject::Create("walker");
        object.SetPosition(position);
        return object.Add<TownUnit>();
    }

    TestYard yard;
};

TEST_F(TownUnitTest, GoesAroundAHouseThatIsPutInItsWay) {
    TownUnit& unit = Walker({-4, 0, 0});
    unit.Move(Vec3{4, 0, 0});
    yard.StepSeconds(1);
    SceneObject::Create("house").Add<NavObstacle>().SetBox({}, {2, 1, 2});
    for (int frame = 0; frame < 10 * 64; ++frame) {
        yard.engine.Step();
        ASSERT_FALSE((Bounds{{}, {2, 2, 2}}.Contains(unit.GetObject().Position())));
    }
    EXPECT_LT(Distance(unit.GetObject().Position(), {4, 0, 0}), 0.2f);
}

TEST_F(TownUnitTest, WalksStraightWithoutARouteUnlessToldToGiveUp) {
    for (const bool givesUp : {false, true}) {
        TownUnit& unit = Walker({7, 0, 0});
        unit.BreakMoveOnNoDestination = givesUp;
        unit.Move(Vec3{11, 0, 0});
        yard.StepSeconds(5);
        EXPECT_NEAR(unit.GetObject().Position().x, givesUp ? 7 : 11, 0.25f);
    }
}

TEST_F(TownUnitTest, ApproachStopsInFrontOfTheTarget) {
    TownUnit& unit = Walker({3, 0, 1});
    const auto node = MakeShared<Approach>();
    const RoutineRef<> walk = unit.Start(node->Invoke(&SceneObject::Create("target"), &unit));
    yard.StepSeconds(4);
    EXPECT_FALSE(walk.IsRunning());
    EXPECT_LT(Distance(unit.GetObject().Position(), Forward), 0.2f);
}

}  // namespace
}  // namespace Tolvar::SDK
