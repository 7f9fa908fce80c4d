/*
 * Tests which rules let a map object stand on a node, and which of those rules a category's mask
 * picks. The first test makes each rule by name, fills it from JSON and asks it about the same
 * object on three cells. The second lists rules in the settings file and selects among them by
 * bits.
 */
#include "entities/map/NodeCheckers.h"

#include <gmock/gmock.h>

#include "entities/map/TestMapObjects.h"

namespace Tolvar::SDK {
namespace {

using testing::ElementsAre;

TEST(NodeCheckers, SayWhereSomethingMayStand) {
    TestMapObjects town;
    // The map spans 20 cells around the origin, so world 0 is where cell 10 begins. Two cells wide
    // and centred on x = 1, this house covers columns 10 and 11, and with them the cell {10, 10}
    // that is asked about below.
    ComponentMapObjectData& house = town.Put("house", {1, 0, 0.5f});
    ComponentMapObjectData& other = town.Put("house", {5, 0, 5.5f});
    Map::Instance()->At(Cell{0, 0})->SetTags(Node::Tag::Road);
    struct Case {
        const char *rule, *fields;
        bool onHouse, onGrass, onRoad;
    };
    for (const Case& c : {
             Case{"NodeCheckerFree", R"({})", false, true, true},
             Case{"NodeCheckerSafety", R"({})", true, true, true},
             Case{"NodeCheckerTag", R"({})", true, true, true},
             Case{"NodeCheckerTag", R"({"tags": ["Road", "Path"]})", false, false, true},
             Case{"NodeCheckerCategory", R"({"allowedCategories": ["buildings"]})", true, false, false},
             Case{"NodeCheckerCategory", R"({"allowedCategories": ["animals"], "allowNoObject": true})", false, true,
                  true},
         }) {
        SCOPED_TRACE(std::string(c.rule) + c.fields);
        const Shared<Counted> made = Type::Find(c.rule)->MakeCounted();
        TestItems::Fill(*made, c.fields);
        const auto& rule = dynamic_cast<const NodeCheckerBase&>(*made);
        const auto isAvailable = [&](Cell cell) {
            return rule.IsAvailable(*other.GetMapObject(), *Map::Instance()->At(cell));
        };
        EXPECT_EQ(isAvailable({10, 10}), c.onHouse);
        EXPECT_EQ(isAvailable({3, 3}), c.onGrass);
        EXPECT_EQ(isAvailable({0, 0}), c.onRoad);
    }
    // An object isn't in its own way: the same spot is free for the house that stands there and
    // taken for the other.
    EXPECT_TRUE(Map::CheckFreeSpace(*house.GetMapObject(), Vec3{1, 0, 0.5f})) << "it may stay where it is";
    EXPECT_FALSE(Map::CheckFreeSpace(*other.GetMapObject(), Vec3{1, 0, 0.5f}));
}

TEST(NodeCheckers, AreChosenByTheMaskOfACategory) {
    const TestMapObjects town;
    town.Write("NodeCheckers.json", R"({"type": "Tolvar.SDK.Entities.NodeCheckers",
        "all": [{"type": "NodeCheckerFree"}, {"type": "NodeCheckerTag"}, {"type": "NodeCheckerSafety"}]})");
    ComponentMapObjectSettings settings;
    const auto& all = NodeCheckers::All();
    EXPECT_THAT(settings.GetNodeCheckers(), ElementsAre(all[0].Get(), all[1].Get(), all[2].Get()));
    // Bit i stands for the rule at index i: 0b101 keeps all[0] and all[2] and leaves out all[1].
    settings.SetNodeCheckerMask(0b101);
    EXPECT_THAT(settings.GetNodeCheckers(), ElementsAre(all[0].Get(), all[2].Get()));
    settings.SetNodeCheckerMask(0);
    EXPECT_THAT(settings.GetNodeCheckers(), ElementsAre());
}

}  // namespace
}  // namespace Tolvar::SDK
