#include "engine/text/NameHash.h"

#include <gtest/gtest.h>

using Engine::NameHash;

// Files hold these numbers: a test that fails here means that they can't be read any more.
TEST(NameHash, IsFixedForGood) {
    EXPECT_EQ(NameHash(""), -2128831035);
    EXPECT_EQ(NameHash("a"), -468965076);
    EXPECT_EQ(NameHash("foobar"), -1080231576);
}

TEST(NameHash, IsNeverZeroOrMinusOne) {
    // Names whose plain hash is just that.
    EXPECT_EQ(NameHash("4vjivjb"), 1);
    EXPECT_EQ(NameHash("prezece"), 1);
}
