/*
 * Checks text helpers for signing, Base64, links, paths, prices and Unicode escapes, mostly by
 * comparing fixed inputs with known results.
 */
#include "core/data/StringUtils.h"

#include <gtest/gtest.h>

namespace Tolvar::SDK {
namespace {

TEST(StringUtils, SignsWithTheSaltBehindTheText) {
    EXPECT_EQ(StringUtils::Md5Sum("abc", ""), "900150983cd24fb0d6963f7d28e17f72");
    // The salt is simply appended: "a" with "bc" hashes the same bytes as "abc".
    EXPECT_EQ(StringUtils::Md5Sum("a", "bc"), StringUtils::Md5Sum("abc", ""));
}

TEST(StringUtils, ReadsItsBase64AndWhatMailsMakeOfIt) {
    struct Case {
        std::string_view bytes, base64;
    };
    // The last row gives its length because the text would otherwise end at its first zero byte.
    for (const Case& c : {Case{"", ""}, Case{"f", "Zg=="}, Case{"fo", "Zm8="}, Case{"foo", "Zm9v"},
                          Case{{"\0\xFF\xFE\0", 4}, "AP/+AA=="}}) {
        EXPECT_EQ(StringUtils::Encode(c.bytes), c.base64);
        EXPECT_EQ(StringUtils::Decode(c.base64), c.bytes);
    }
    // Line breaks, spaces, a quoting mark and missing padding don't matter.
    for (const char* text : {"Zm9v\r\n YmE=", "Zm9vYmE", "> Zm9vYmE=\n"}) {
        EXPECT_EQ(StringUtils::Decode(text), "fooba") << text;
    }
    // A single leftover character carries six bits, too few for a byte, and is dropped.
    EXPECT_EQ(StringUtils::Decode("Zm9vY"), "foo");
}

TEST(StringUtils, WritesForLinksPathsAndPrices) {
    // A space becomes %20, not a plus sign, and é is escaped as its two UTF-8 bytes.
    EXPECT_EQ(StringUtils::EscapeURL("a b+c&d=~é"), "a%20b%2Bc%26d%3D~%C3%A9");
    EXPECT_EQ(StringUtils::FixSlashes("a\\b/c\\"), "a/b/c/");
    struct Case {
        int price;
        const char* text;
    };
    for (const Case& c : {Case{0, "0"}, Case{999, "999"}, Case{12045, "12 045"}, Case{3004050, "3 004 050"}}) {
        EXPECT_EQ(StringUtils::formatPrice(c.price), c.text);
    }
}

TEST(StringUtils, ResolvesUnicodeEscapes) {
    // Two surrogate escapes join into one character. Escapes with too few hex digits stay as
    // written.
    for (const auto& [text, resolved] : {std::pair("caf\\u00e9 \\U0416!", "café Ж!"),
                                         {"\\ud83c\\udf3e", "🌾"},
                                         {"\\u12g4 \\u12", "\\u12g4 \\u12"},
                                         {"\\U0416", "\\U0416"}}) {
        EXPECT_EQ(StringUtils::UnicodeToCharacter(text), resolved);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
