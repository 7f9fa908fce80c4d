/*
 * Checks that a font which can't be loaded is named in the error, and that widths add up across a
 * font and its fallback.
 */
#include "engine/fonts/FontFace.h"

#include <gmock/gmock.h>

namespace Engine {
namespace {

TEST(FontFace, NamesAMissingFont) {
    for (const char* file : {"NoSuchFont.ttf", "", "/etc/passwd"}) {
        SCOPED_TRACE(file);
        EXPECT_THROW(
            {
                try {
                    FontFace font(file);
                } catch (const std::runtime_error& error) {
                    // The message is checked here and the exception thrown on, so that
                    // EXPECT_THROW still sees it.
                    EXPECT_THAT(error.what(), testing::HasSubstr(file));
                    throw;
                }
            },
            std::runtime_error);
    }
}

TEST(FontFace, MeasuresLettersWithTheFontThatHasThem) {
    const FontFace fallback("DejaVuSans.ttf");
    // The font comes first and the fallback only fills its gaps: the star has the fallback's
    // width, the letter a doesn't.
    const FontFace font("Comfortaa-Bold.ttf", {&fallback});
    EXPECT_EQ(font.Width("★", 20), fallback.Width("★", 20));
    EXPECT_NE(font.Width("a", 20), fallback.Width("a", 20));
    EXPECT_FLOAT_EQ(font.Width("a★ a", 20), font.Width("a", 20) * 2 + font.Width(" ", 20) + font.Width("★", 20));
    EXPECT_FLOAT_EQ(font.Width("Пекарня", 40), font.Width("Пекарня", 20) * 2);
    EXPECT_EQ(font.Width("", 20), 0);
}

}  // namespace
}  // namespace Engine
