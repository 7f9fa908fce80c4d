/*
 * Tests the free flag functions on an empty, a single and a combined value.
 */
#include "core/enums/Flags.h"

#include <gtest/gtest.h>

namespace Tolvar::SDK {
namespace {

enum class Days : uint8_t { None = 0, Monday = 1, Tuesday = 2, Early = 3 };

TEST(Flags, NoneIsInAllAndMeetsNone) {
    EXPECT_TRUE(HasAllFlags(Days::Monday, Days::None));
    EXPECT_FALSE(HasAnyFlags(Days::Monday, Days::None));
    // Monday (1) lacks bit 2 of Early (3) but shares bit 1.
    EXPECT_FALSE(HasAllFlags(Days::Monday, Days::Early));
    EXPECT_TRUE(HasAnyFlags(Days::Monday, Days::Early));
}

}  // namespace
}  // namespace Tolvar::SDK
