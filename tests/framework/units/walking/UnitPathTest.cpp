/*
 * Checks the choices UnitPath makes among connected places: where one may go next, who has the
 * fewest users and which place a point belongs to. Each yard is built from short strings, two
 * places with an optional sign between them.
 */
#include "units/TestYard.h"

namespace Tolvar::SDK {
namespace {

TEST(UnitPath, KnowsWhereOneCanGo) {
    struct Case {
        const char* name;
        std::vector<std::string> ways;
        char current, previous;
        const char* neighbours;
    };
    // "AB" leads both ways, "A>B" only forwards, and "A~B" forbids turning back. At B of "A~B",
    // "B~C", one who came from A can only go to C, while one from nowhere, written ' ', may choose
    // A or C. Ways given twice count twice, "AAC", unless a "~" way is among them.
    for (const Case& c :
         {Case{"both ways", {"AB", "BC"}, 'B', 'A', "AC"}, Case{"along, not back", {"A~B", "B~C"}, 'B', 'A', "C"},
          Case{"along to the end", {"A~B", "B~C"}, 'C', 'B', ""},
          Case{"along from nowhere", {"A~B", "B~C"}, 'B', ' ', "AC"}, Case{"one way", {"A>B"}, 'A', ' ', "B"},
          Case{"against it", {"A>B"}, 'B', ' ', ""}, Case{"twice as likely", {"AB", "BA", "BC"}, 'B', ' ', "AAC"},
          Case{"once where it depends", {"AB", "BA", "B~C"}, 'B', ' ', "AC"}, Case{"to itself", {"AA"}, 'A', 'A', "A"},
          Case{"strange place", {"AB"}, 'D', ' ', ""}}) {
        SCOPED_TRACE(c.name);
        TestYard yard(c.ways);
        EXPECT_EQ(yard.Names(yard.Path()->GetConnections(yard.Place(c.current), yard.Place(c.previous))), c.neighbours);
    }
}

TEST(UnitPath, SpreadsThoseWhoWalk) {
    TestYard yard({"DB", "BA", "BC"});
    EXPECT_EQ(yard.Path()->GetNext(nullptr, nullptr), yard.Place('D')) << "the first of all";
    yard.Place('A')->Users = 1;
    yard.Place('D')->Users = 2;
    // Of the neighbours D, A and C only C has no users. It is asked repeatedly, so that a choice
    // by chance would show.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(yard.Path()->GetNext(yard.Place('B'), nullptr), yard.Place('C'));
    EXPECT_EQ(yard.Names(yard.Path()->GetLeastUsers()), "BC");
    EXPECT_EQ(UnitPath().GetNext(nullptr, yard.Place('A')), yard.Place('A')) << "no path: where one was";
}

TEST(UnitPath, FindsThePlaceOfAPoint) {
    TestYard yard({"AB"});
    yard.Place('A')->Size = {4, 2};
    yard.Place('A')->GetObject().SetRotation(Quaternion::Euler({0, 90, 0}));
    struct Case {
        Vec3 point;
        char around, nearest;
    };
    // The turn by 90 degrees lays the 4 along z and the 2 along x, so A reaches 1 in x and 2 in z.
    // The first point is exactly on that corner and still inside, and its height of 7 is ignored.
    for (const Case& c : {Case{{1, 7, -2}, 'A', 'A'}, Case{{1.1f, 0, 0}, ' ', 'A'}, Case{{5, 0, 0}, ' ', 'A'},
                          Case{{5.1f, 0, 0}, ' ', 'B'}, Case{{10.5f, 0, 0.5f}, 'B', 'B'}}) {
        SCOPED_TRACE(c.point.x);
        EXPECT_EQ(yard.Path()->GetOverlapping(c.point), yard.Place(c.around));
        EXPECT_EQ(yard.Path()->GetNearest(c.point), yard.Place(c.nearest));
    }
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(yard.Place('A')->IsInside(yard.Place('A')->GetRandomPoint()));
}

}  // namespace
}  // namespace Tolvar::SDK
