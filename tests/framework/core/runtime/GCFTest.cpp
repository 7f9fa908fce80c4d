/*
 * Checks that a collection asked for one second after the last is put off until two seconds lie
 * between them.
 */
#include "core/runtime/GCF.h"

#include "core/TestCore.h"

namespace Tolvar::SDK {
namespace {

TEST(GCF, KeepsCollectionsTwoSecondsApart) {
    TestCore core;
    GCF::Collect();
    const int64_t first = Clocks::time;
    core.PassTime(1);
    core.Step();
    GCF::Collect();
    EXPECT_EQ(GCF::LastCleanTime(), first);
    core.PassTime(1);
    core.Step(8, 0.25);
    EXPECT_EQ(GCF::LastCleanTime(), first + 2);
}

}  // namespace
}  // namespace Tolvar::SDK
