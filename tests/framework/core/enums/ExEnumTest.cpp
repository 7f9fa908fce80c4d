/*
 * Tests the flag checks of ExEnum with an empty, a single and a combined value.
 */
#include "core/enums/ExEnum.h"

#include <gtest/gtest.h>

namespace Tolvar::SDK {
namespace {

enum class Days : uint8_t { None = 0, Monday = 1, Tuesday = 2, Early = 3 };

TEST(ExEnum, NoneIsInAllAndMeetsNone) {
    EXPECT_TRUE(ExEnum::HasAllFlags(Days::Monday, Days::None));
    EXPECT_FALSE(ExEnum::HasAnyFlags(Days::Monday, Days::None));
    // Early is 1 | 2, so Monday has a part of it but not all.
    EXPECT_FALSE(ExEnum::HasAllFlags(Days::Monday, Days::Early));
    EXPECT_TRUE(ExEnum::HasAnyFlags(Days::Monday, Days::Early));
}

}  // namespace
}  // namespace Tolvar::SDK
