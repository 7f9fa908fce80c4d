/*
 * Checks how an id and two flags share 16 bits: the default flag is bit 0, the id takes the 14
 * bits above it, and the global flag is bit 15. For id 3 with both flags that is 6 + 1 + 32768 =
 * 32775. The largest id is 16383, and a larger one throws.
 */
#include "entities/base/EntityID.h"

#include <gmock/gmock.h>

namespace Tolvar::SDK {
namespace {

TEST(EntityID, PacksThreeFactsIntoSixteenBits) {
    struct Case {
        int id;
        bool isDefault, isGlobal;
        int packed;
    };
    for (const Case& c : {Case{0, false, false, 0}, Case{10, false, false, 20}, Case{10, true, false, 21},
                          Case{3, true, true, 32775}, Case{16383, true, true, 65535}}) {
        SCOPED_TRACE(c.packed);
        const EntityID id(c.id, {.isDefault = c.isDefault, .isGlobal = c.isGlobal});
        EXPECT_EQ(id.GetValue(), c.packed);
        EXPECT_EQ(id.GetID(), c.id);
        EXPECT_EQ(id.GetDefault(), c.isDefault);
        EXPECT_EQ(id.GetGlobal(), c.isGlobal);
    }
    EXPECT_EQ(EntityID(32775).AsText(), "Packed ID: 32775. ID: 3. IsDefault: true. IsGlobal: true");
    EXPECT_EQ(EntityID(32775).AsBinary(), "1000000000000111");
    EXPECT_THROW(EntityID(16384, {}), std::out_of_range);
}

// The setters return a changed copy, so `id` stays 21 throughout and each line starts from it.
TEST(EntityID, ChangesAndComparesOnePartAtATime) {
    const EntityID id(10, {.isDefault = true});
    EXPECT_EQ(id.SetID(3).SetGlobal(true).GetValue(), 32775);
    EXPECT_EQ(id.SetDefault(false).GetValue(), 20);
    EXPECT_THROW((void)id.SetID(16384), std::out_of_range);
    EXPECT_TRUE(id.IsSameID(EntityID(20)) && id.IsSameGlobal(EntityID(20)));
    EXPECT_FALSE(id.IsSameDefault(EntityID(20)));
}

}  // namespace
}  // namespace Tolvar::SDK
