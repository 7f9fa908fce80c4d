/*
 * Checks formulas that are given as text and evaluated with named arguments. The tests cover
 * operator order and functions, how broken formulas and missing arguments are reported, how long
 * arguments are remembered, which of several lists wins and how results become integers. An
 * expression keeps state between calls: its arguments, and the fact that it has already logged a
 * problem.
 */
#include "core/data/Expression.h"

#include <limits>

#include "core/TestCore.h"

namespace Tolvar::SDK {
namespace {

TEST(Expression, Evaluates) {
    struct Case {
        const char* formula;
        double l;
        double value;
    };
    const double infinity = std::numeric_limits<double>::infinity();
    TestCore core;
    // Minus and division group from the left, powers from the right: 2 ^ 3 ^ 2 is 2 ^ 9 = 512. A
    // leading minus binds weaker than a power, so -2 ^ 2 is -4. A second argument to floor or
    // ceiling is a step: 7.5 goes down to 6 in steps of 2, 7.1 up to 10 in steps of 5. With four
    // arguments ifelse compares the first two. Mod keeps the sign of its first argument.
    for (const Case& c : std::initializer_list<Case>{
             {"L * 100", 3, 300},
             {"30 + L * 10", 2, 50},
             {"10 - 2 - 3", 0, 5},
             {"10 - 2 + 3", 0, 11},
             {"-3 + 5", 0, 2},
             {"2 ^ 3 ^ 2", 0, 512},
             {"-2 ^ 2", 0, -4},
             {"8 / 2 / 2", 0, 2},
             {"6 / 2 * 3", 0, 9},
             {"2 * (-3)", 0, -6},
             {"2 * (3 + (4 - 1)) ^ 2", 0, 72},
             {"1 / 0", 0, infinity},
             {"floor(7.5, 2)", 0, 6},
             {"round(2.5)", 0, 2},
             {"ceil(7.1)", 0, 8},
             {"ceiling(7.1, 5)", 0, 10},
             {"ifelse(L, 5, 7)", 1, 5},
             {"ifelse(L, 5, 7)", 0, 7},
             {"ifelse(L, 2, 10, 20)", 2, 10},
             {"min(3)", 0, 0},
             {"max(L, sqrt(9)) * 2", 1, 6},
             {"atan2(1, 0) * 2", 0, 3.141592653589793},
             {"lerp(2, 4, 0.5)", 0, 3},
             {"mod(-7, 3)", 0, -1},
             {"compar(1, 2, 10, 20)", 0, 20},
             {"equals(1, 1, 10, 20)", 0, 10},
             {"rnd(5, 5)", 0, 5},
             {"PI", 0, 3.141592653589793},
         }) {
        EXPECT_DOUBLE_EQ(Expression(c.formula).Evaluate({{"L", c.l}}), c.value) << c.formula;
    }
    // Nothing is logged for any row: dividing by zero gives infinity and counts as a result, and
    // an L the formula doesn't use is no mistake.
    EXPECT_EQ(core.TakeLog(), "");
}

TEST(Expression, GivesZeroForABrokenFormulaAndLogsItOnce) {
    TestCore core;
    // A signed factor needs parentheses: "2 * -3" is refused, while "2 * (-3)" works above. A
    // function name without its call is refused too.
    for (const char* broken : {"max(1, 2", "rnd()", "2 * -3", "5 @", "sqrt", "a b", "(&0;)"}) {
        const Expression expression(broken);
        EXPECT_EQ(expression.Evaluate(), 0) << broken;
        EXPECT_THAT(core.TakeLog(), testing::HasSubstr(broken));
        // The second evaluation gives zero again but stays silent, so a formula evaluated every
        // frame can't flood the log.
        EXPECT_EQ(expression.EvaluateToInt(), 0);
        EXPECT_EQ(core.TakeLog(), "");
    }
    EXPECT_EQ(Expression().Evaluate(), 0);
    EXPECT_EQ(core.TakeLog(), "");
}

TEST(Expression, ReportsAnArgumentThatItWasNeverGiven) {
    TestCore core;
    const Expression expression("2 + 2 * r");
    // Names are case-sensitive, so "R" doesn't supply "r". The missing argument counts as 0: 2 + 2
    // * 0 = 2.
    EXPECT_EQ(expression.Evaluate({{"R", 1}}), 2);
    EXPECT_THAT(core.TakeLog(), testing::HasSubstr("isn't given \"r\""));
    EXPECT_EQ(expression.Evaluate(), 2);
    EXPECT_EQ(core.TakeLog(), "");
}

TEST(Expression, KeepsArgumentsUntilItsTextChanges) {
    Expression expression("L * 100 + S");
    // S has no value yet and counts as 0; the name the formula doesn't know is ignored.
    EXPECT_EQ(expression.Evaluate({{"L", 3}, {"unknown", 1}}), 300);
    // L is still 3 from the call before, so the result is 300 + 5.
    EXPECT_EQ(expression.Evaluate({{"S", 5}}), 305);
    // Setting the same text again keeps the arguments; a different text drops them, and L falls
    // back to 0.
    expression.SetFormula("L * 100 + S");
    EXPECT_EQ(expression.Evaluate(), 305);
    expression.SetFormula("L");
    EXPECT_EQ(expression.Evaluate(), 0);

    ExpressionSavedArgs saved("L * 2");
    saved.SavedArguments = {{"L", 5}};
    EXPECT_EQ(saved.Evaluate(), 10);
    // An argument given with the call overrides the saved one: 7 * 2.
    EXPECT_EQ(saved.Evaluate({{"L", 7}}), 14);
    ExpressionSavedArgs read;
    // FromValue returns null on success. The saved argument survives the round trip.
    EXPECT_EQ(FromValue(read, ToValue(saved)), nullptr);
    EXPECT_EQ(read.Evaluate(), 10);
    // Reading plain text replaces the saved arguments as well, so L is 0 afterwards.
    EXPECT_EQ(FromValue(read, "L * 3"), nullptr);
    EXPECT_EQ(read.Evaluate(), 0);
}

TEST(Expression, LaterArgumentListsWin) {
    // Each argument fills its own decimal digit, so the result shows which list supplied it.
    ExpressionSavedArgs digits("A * 100 + B * 10 + C + 0.5");
    digits.SavedArguments = {{"A", 1}, {"B", 1}, {"C", 1}};
    const std::vector<Expression::Arg> first{{"B", 2}, {"C", 2}}, second{{"C", 3}}, none;
    // A is saved as 1, B is 2 from the first list, and C is 3 because the second list comes later.
    EXPECT_EQ(digits.Evaluate(first, second), 123.5);
    // Now the list with C = 2 comes last, giving 122.5, and the half rounds to the even 122.
    EXPECT_EQ(digits.EvaluateToInt(second, none, first), 122);
}

TEST(Expression, ReadsPlainNumbersOfAnySize) {
    for (const double number : {0.00001, -2.5, 3e15, 0.0}) {
        Expression expression;
        EXPECT_EQ(FromValue(expression, number), nullptr);
        EXPECT_DOUBLE_EQ(expression.Evaluate(), number);
    }
}

TEST(Expression, RoundsInSinglePrecision) {
    struct Case {
        const char* formula;
        int value;
    };
    // Halves go to the even neighbour. A float can't hold 16777217 and takes 16777216; 0.49999999
    // becomes exactly 0.5 and then 0. Infinity ends at the smallest int, a finite number that is
    // too large at the biggest.
    for (const Case& c :
         {Case{"2.5", 2}, Case{"3.5", 4}, Case{"-2.5", -2}, Case{"16777217", 16777216}, Case{"0.49999999", 0},
          Case{"1 / 0", std::numeric_limits<int>::min()}, Case{"10000000000", std::numeric_limits<int>::max()}}) {
        EXPECT_EQ(Expression(c.formula).EvaluateToInt(), c.value) << c.formula;
    }
}

}  // namespace
}  // namespace Tolvar::SDK
