/*
 * Checks that a bit field reads, writes and compares only its own bits: `field` has 4 bits from
 * bit 20, so 16 is refused.
 */
#include <gtest/gtest.h>
#include "entities/base/PackedLayoutPosition.h"

namespace Tolvar::SDK {
namespace {

TEST(PackedLayoutPosition, TouchesOnlyItsOwnBits) {
    constexpr PackedLayoutPosition_UINT field(4, 20), widest(31, 1);
    EXPECT_EQ(field.Set(~0u, 9), 0xFF9FFFFFu);
    EXPECT_EQ(widest.Get(~0u), 0x7FFFFFFFu);
    EXPECT_TRUE(field.Compare(0xFF9FFFFF, 0x00900000));
    EXPECT_THROW((void)field.Set(0, 16), std::out_of_range);
}

}  // namespace
}  // namespace Tolvar::SDK
