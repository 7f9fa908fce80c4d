/*
 * Runs a train and separate vehicle parts in a small test town and reads what their views show:
 * how many carriages are active, where they stand and which mode their ModeSwitchers are in. The
 * tests describe the view as JSON, then summon the vehicle or hand over slots. Movement takes
 * time, so they play some seconds before they look at anything that depends on it.
 */
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "orders/TestOrders.h"
#include "presentation/modes/ModeSwitcher.h"
#include "town/transport/Train.h"
#include "town/transport/VehicleParts.h"
#include "town/Types.h"

namespace Tolvar::SDK {

TEST(Train, PullsOneCarriageForEachSlotOfItsBoard) {
    TestOrders town({.viewChildren = R"(
        {"components": [{"type": "BezierPath", "key": "track"}], "children": [{"position": [6, 0, 0]}, {}]},
        {"key": "spare", "active": false, "components": [
            {"type": "ModeSwitcher", "key": "load", "ModeObjects": [{}, {}, {}]},
            {"type": "Carriage", "key": "carriage", "modeSwitcher": "#load"}]},
        {"components": [{"type": "Train", "PathIn": "#track", "defaultCarriage": "#carriage", "carriageSpacing": [2, 0, 0]},
            {"type": "SpriteView", "key": "paint"},
            {"type": "VehicleMaterialSwapper", "Renderers": ["#paint"]}]})",
                     .registerTypes = RegisterTownTypes});
    auto& train = town.ViewPart<Train>();
    const auto shown = [&] {
        return std::ranges::count_if(train.Carriages(), [](const auto& each) { return each->GetObject().IsActive(); });
    };
    train.Summon();
    town.Play(3);
    ASSERT_EQ(shown(), 3);
    // The third carriage stands two spacings away from the train: 2 * 2 = 4, with a little
    // tolerance for the position on the curve.
    EXPECT_NEAR(train.Carriages()[2]->GetObject().Position().x - train.GetObject().Position().x, 4, 0.01);

    train.Send();
    town.Play(5);
    EXPECT_EQ(shown(), 0);
    EXPECT_FALSE(train.Available()) << "it doesn't come back by itself";
    train.Summon();
    town.Play(3);
    EXPECT_EQ(shown(), 3);
    // Still three after the second call: the train brings back the carriages it has instead of
    // copying the spare again.
    EXPECT_EQ(train.Carriages().size(), 3u);

    const auto loads = [&] {
        std::string digits;
        for (const auto& each : train.Carriages()) digits += std::to_string(each->Find<ModeSwitcher>()->Mode());
        return digits;
    };
    // Slot 1 alone is handed over, so only the second carriage changes to mode 2. After the train
    // has left and come back, all loads must read 0 again.
    town.HandOver({1});
    EXPECT_EQ(loads(), "020");
    train.Send();
    town.Play(5);
    train.Summon();
    town.Play(3);
    EXPECT_EQ(loads(), "000");
}

TEST(Carriage, ShowsItsOwnSlotAndTheMotionOfTheVehicle) {
    // Doubled braces are literal ones for fmt::format. The key goes in twice, as the switcher's
    // own key and as the reference to it, so that each part drives its own switcher.
    const auto part = [](const std::string& key, const std::string& fields) {
        return fmt::format(
            R"({{"components": [{{"type": "ModeSwitcher", "key": "{0}", "ModeObjects": [{{}}, {{}}, {{}}]}},
                                               {{{1}, "modeSwitcher": "#{0}"}}]}})",
            key, fields);
    };
    const std::string carriage = R"("type": "Carriage", "vehicle": "#vehicle")";
    TestOrders town({.board = TestOrders::Timed,
                     .viewChildren = part("a", carriage) + ", " + part("b", carriage) + ", " +
                                     part("c", R"("type": "VehicleViewControllerAnimator")"),
                     .registerTypes = RegisterTownTypes});
    const auto modes = [&] {
        std::string digits;
        for (const auto& each : town.Board().ViewGameObject()->FindAllBelow<ModeSwitcher>()) {
            digits += std::to_string(each->Mode());
        }
        return digits.substr(1);  // The first belongs to the van.
    };
    town.HandOver({1});
    // The digits stand for a, b and c. Slot 1 belongs to b, the second carriage; the animator in c
    // shows no slot and stays at 0.
    EXPECT_EQ(modes(), "020");
    // With slots 0 and 2 handed over as well, the motion decides the mode: two seconds later all
    // three parts read 1, and after five more they are back at 0.
    town.HandOver({0, 2});
    town.Play(2);
    EXPECT_EQ(modes(), "111");
    town.Play(5);
    EXPECT_EQ(modes(), "000");
}

}  // namespace Tolvar::SDK
