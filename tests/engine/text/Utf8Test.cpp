/*
 * Checks how UTF-8 text is repaired, cut by UTF-16 units, converted and changed in case. Damage
 * becomes U+FFFD instead of an error, and lengths count a character beyond U+FFFF as two units.
 */
#include "engine/text/Utf8.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Utf8, ReadsDamagedBytesAsReplacements) {
    struct Case {
        const char* name;
        std::string_view text, repaired;
    };
    // Each damaged byte gets a replacement of its own: the first two bytes of a euro sign without
    // the third give two.
    for (const Case& c :
         {Case{"sound", "aб€😀", "aб€😀"}, Case{"stray continuation", "a\x80z", "a\uFFFDz"},
          Case{"cut off", "a\xD0", "a\uFFFD"}, Case{"cut short", "\xE2\x82z", "\uFFFD\uFFFDz"},
          Case{"overlong", "\xC0\xAF", "\uFFFD\uFFFD"}, Case{"half a pair", "\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"}}) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(Utf8::Repair(c.text), c.repaired);
        EXPECT_EQ(Utf8::FindDamage(c.text) == std::string_view::npos, c.text == c.repaired);
    }
    // The letter takes byte 0 and the genuine U+FFFD bytes 1 to 3, so the damage starts at 4.
    EXPECT_EQ(Utf8::FindDamage("a\uFFFD\xFF"), 4u) << "a replacement that was there before is no damage";
}

TEST(Utf8, CountsAndCutsBySixteenBitUnits) {
    const std::string_view text = "aб😀z";
    EXPECT_EQ(Utf8::Length16(text), 5u);
    struct Case {
        size_t first, count;
        std::string_view result;
    };
    // The emoji fills units 2 and 3. A cut that ends between them drops it, and one that starts at
    // unit 3 goes on with "z".
    for (const Case& c : {Case{0, 2, "aб"}, Case{0, 3, "aб"}, Case{0, 4, "aб😀"}, Case{2, 2, "😀"}, Case{3, 9, "z"},
                          Case{1, std::string_view::npos, "б😀z"}, Case{9, 1, ""}, Case{0, 0, ""}}) {
        SCOPED_TRACE(testing::Message() << c.first << ' ' << c.count);
        EXPECT_EQ(Utf8::Cut16(text, c.first, c.count), c.result);
    }
}

TEST(Utf8, GoesThroughSixteenBitUnitsAndBack) {
    EXPECT_EQ(Utf8::ToUtf16("aб😀"), u"aб😀");
    EXPECT_EQ(Utf8::FromUtf16(u"aб😀"), "aб😀");
    const char16_t broken[] = {0xDE00, u'a', 0xD83D};
    EXPECT_EQ(Utf8::FromUtf16({broken, 3}), "\uFFFDa\uFFFD");
}

TEST(Utf8, ChangesTheCaseOfAllAlphabets) {
    EXPECT_EQ(Utf8::ToLower("Shop ЛАВКА Ё 1É"), "shop лавка ё 1é");
    EXPECT_EQ(Utf8::ToUpper("Shop лавка ё 1é"), "SHOP ЛАВКА Ё 1É");
    EXPECT_EQ(Utf8::Capitalize("лавка лавка"), "Лавка лавка");
    EXPECT_EQ(Utf8::Capitalize(" a"), " a");
    EXPECT_EQ(Utf8::Capitalize(""), "");
}
