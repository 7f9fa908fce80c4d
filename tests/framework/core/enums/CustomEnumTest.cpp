/*
 * Checks that enums backed by strings are read, compared and written by their stored text, and
 * that an index turns an exact key into its number.
 */
#include "core/enums/CustomEnum.h"

#include <gtest/gtest.h>
#include <array>

#include "core/enums/CustomIndex.h"
#include "core/facades/StatEvent.h"

namespace Tolvar::SDK {

namespace {

TEST(CustomEnum, IsStoredAndComparedByValue) {
    StatEvent event;
    EXPECT_EQ(FromValue(event, Value("PRELOAD_STARTED")), nullptr);
    EXPECT_TRUE(event == StatEvent::PRELOAD);
    EXPECT_TRUE(event == StatEvent(*StatEvent::Find("PRELOAD")));
    // PRELOAD is the member's name; the stored text it is compared with is PRELOAD_STARTED.
    EXPECT_TRUE(event != "PRELOAD");
    EXPECT_EQ(event.TypeName(), "PRELOAD");

    EXPECT_EQ(FromValue(event, Value("undeclared")), nullptr);
    EXPECT_EQ(event.TypeName(), "");
    // The number is refused and leaves the event as it was, so the earlier text is written back.
    EXPECT_NE(FromValue(event, Value(5)), nullptr);
    EXPECT_EQ(ToValue(event), Value("undeclared"));
}

struct CoinTag : CustomIndex<CoinTag, int> {
    static auto Members() { return std::array{std::pair("Penny", 1), std::pair("Crown", 60)}; }
};

TEST(CustomIndex, ResolvesExactNamesOnly) {
    CoinTag tag;
    FromValue(tag, Value("Crown"));
    EXPECT_EQ(tag.Get(), 60);
    tag.key = "crown";
    EXPECT_EQ(tag.Get(), 0);
}

}  // namespace

}  // namespace Tolvar::SDK
