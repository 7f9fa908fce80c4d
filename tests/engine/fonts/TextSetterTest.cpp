/*
 * Sets texts into a box and checks the resulting quads, lines, colours and font size. The
 * fixture's Set fills one SetText that is reused by each call, and Shown turns it back into
 * readable text with bars between lines. An evenly spaced font makes line breaks and shrinking
 * computable by hand. The last test copies the atlas's changed areas into an array that stands in
 * for the texture on the graphics card.
 */
#include "engine/fonts/TextSetter.h"

#include <gmock/gmock.h>

#include "engine/fonts/FontFace.h"
#include "engine/fonts/GlyphAtlas.h"
#include "engine/text/Utf8.h"

namespace Engine {
namespace {

using testing::ElementsAre;

constexpr Color8 Brown{91, 58, 41, 255}, Yellow{255, 255, 0, 255};

class TextSetterTest : public testing::Test {
protected:
    // The default room is large enough that nothing wraps unless a test asks for it. The returned
    // reference shows the latest text, so the next call overwrites it.
    const SetText& Set(std::string_view text, const TextFormat& format = {}, Vec2 room = {1000, 1000},
                       float pixelsPerUnit = 1) {
        // Kept because the set characters are byte offsets into this text, which Shown decodes
        // again.
        source = text;
        setter.Set(text, format, {{}, room}, pixelsPerUnit, set);
        return set;
    }

    /// The letters that the last text shows, with a bar between lines.
    std::string Shown() const {
        std::string shown;
        size_t line = 0;
        for (size_t i = 0; i < set.characters.size(); ++i) {
            // A letter whose upper edge is below a line's baseline belongs to a later line. The
            // loop may pass several lines, so an empty one gives two bars in a row; lines after
            // the last letter give none.
            for (; set.vertices[i * 4].position.y < set.lines[line].baseline; ++line) shown += '|';
            size_t place = set.characters[i];
            Utf8::Append(shown, Utf8::Next(source, place));
        }
        return shown;
    }

    /// Its letters are all 0.602 ems wide.
    FontFace even{"DejaVuSansMono.ttf"};
    // The font keeps a pointer to the fallback, and the setter uses atlas and font, so these must
    // be built in this order.
    FontFace fallback{"DejaVuSans.ttf"};
    FontFace font{"Comfortaa-Bold.ttf", {&fallback}};
    GlyphAtlas atlas{1024};
    TextSetter setter{atlas, font};
    SetText set;
    std::string source;
};

TEST_F(TextSetterTest, HasFourVerticesForEachVisibleCharacter) {
    struct Case {
        const char *name, *text, *shown;
        bool markup = true;
        // An underline is a quad of its own behind those of the letters, and has no entry among
        // the characters.
        size_t underlines = 0;
    };
    for (const Case& c : {
             Case{"spaces", " a b\tc ", "abc"},
             Case{"Cyrillic", "Съешь ещё щи", "Съешьещёщи"},
             Case{"letters that fonts like to join", "fi ffl", "fiffl"},
             Case{"an accent on its own joins its letter", "и\u0306a", "иa"},
             Case{"tags", "<b>a</b><color=#ff0000>b</color> <size=40><i>c</i></size>", "abc"},
             Case{"hidden letters", "a<color=#00000000>bc</color>", "abc"},
             Case{"underlined stretches come last", "<u>not now</u> b <u>c</u>", "notnowbc", true, 2},
             Case{"an open tag reaches to the end", "a <b>b", "ab"},
             Case{"what isn't a tag", "1 < 2 <3> </b> <color=#12> <size=-4>", "1<2<3></b><color=#12><size=-4>"},
             Case{"a tag closed in the wrong order", "<b><i>a</b>", "a</b>"},
             Case{"a player's name", "<b>Max</b>", "<b>Max</b>", false},
             Case{"a letter that only the fallback has", "a★", "a★"},
             Case{"a letter that no font has", "a漢", "a漢"},
             Case{"a damaged byte", "a\xFFz", "a\uFFFDz"},
             Case{"nothing", "", ""},
         }) {
        SCOPED_TRACE(c.name);
        Set(c.text, {.markup = c.markup});
        EXPECT_EQ(Shown(), c.shown);
        EXPECT_EQ(set.vertices.size(), 4 * (set.characters.size() + c.underlines));
        // Each quad starts at the upper left corner and goes round clockwise: upper right, lower
        // right, lower left. The y axis points up.
        for (size_t i = 0; i < set.vertices.size(); i += 4) {
            const Vec2 corner = set.vertices[i].position, opposite = set.vertices[i + 2].position;
            EXPECT_TRUE(corner.x < opposite.x && corner.y > opposite.y);
            EXPECT_EQ(set.vertices[i + 1].position, Vec2(opposite.x, corner.y));
            EXPECT_EQ(set.vertices[i + 3].position, Vec2(corner.x, opposite.y));
        }
    }
}

TEST_F(TextSetterTest, ColorsLetters) {
    const auto colors = [&](std::string_view text, Color8 color) {
        std::vector<Color8> result;
        Set(text, {.color = color});
        // The first vertex stands for the whole quad.
        for (size_t i = 0; i < set.vertices.size(); i += 4) result.push_back(set.vertices[i].color);
        return result;
    };
    // Colour tags nest: closing the inner one returns to yellow, and closing the outer one to the
    // colour of the format.
    EXPECT_THAT(colors("a<color=yellow>b<color=#01020304>c</color>d</color>e", Brown),
                ElementsAre(Brown, Yellow, Color8(1, 2, 3, 4), Yellow, Brown));
    // What a text hides while it is typed stays hidden, whatever its own colours.
    EXPECT_THAT(colors("<color=#00000000>a<color=yellow>b</color></color>", Brown),
                ElementsAre(Color8(0, 0, 0, 0), Color8(255, 255, 0, 0)));
    // The tag replaces the colour, but its opacity is multiplied by the format's: 255 × 100 / 255
    // = 100.
    EXPECT_THAT(colors("<color=yellow>a</color>", {0, 0, 0, 100}), ElementsAre(Color8(255, 255, 0, 100)));
}

TEST_F(TextSetterTest, LettersStandStillWhileColorsMoveOn) {
    const std::vector<TextVertex> finished = Set("AVATAR Тата", {}, {100, 100}).vertices;
    // The tags cut the word between letters that may be kerned against each other. Spacing has to
    // reach across them, and invisible letters must keep their quads, or the text would jump while
    // it is typed out.
    Set("AV<color=#ffffff80>A</color><color=#ffffff00>TAR Тата</color>", {}, {100, 100});
    // The loop below indexes both lists, so it must not run on different lengths.
    ASSERT_EQ(set.vertices.size(), finished.size());
    for (size_t i = 0; i < finished.size(); ++i) EXPECT_EQ(set.vertices[i].position, finished[i].position);
}

TEST_F(TextSetterTest, PreferredSizeIsTheDrawnSize) {
    const TextFormat plain{.size = 20}, bold{.size = 17, .bold = true}, shrinking{.size = 33, .smallestSize = 10};
    for (const char* text : {"Bakery", "Пекарня, жёлтый щёголь", "1 240", "a<size=50>b</size> c\nsecond line "}) {
        for (const TextFormat& format : {plain, bold, shrinking}) {
            for (const float pixelsPerUnit : {1.0f, 1.37f}) {
                SCOPED_TRACE(testing::Message() << text << ' ' << format.size << ' ' << pixelsPerUnit);
                const float width = setter.PreferredWidth(text, format);
                const float height = setter.HeightAt(width, text, format);
                // The measured size is used as the box without any slack. A rounding difference
                // between measuring and setting, above all at 1.37 pixels a unit, would wrap the
                // text or shrink it.
                Set(text, format, {width, height}, pixelsPerUnit);

                float drawn = 0;
                for (const TextLine& line : set.lines) drawn = std::max(drawn, line.right - line.left);
                EXPECT_NEAR(drawn, width, 0.01f);
                EXPECT_EQ(set.size, format.size);
                // Only a line break in the text itself may start a second line.
                EXPECT_EQ(set.lines.size(), std::string_view(text).find('\n') == std::string_view::npos ? 1 : 2);
                for (const TextVertex& vertex : set.vertices) {
                    // One unit of tolerance leaves room for letters that reach slightly past their
                    // advance.
                    EXPECT_TRUE(vertex.position.x > -1 && vertex.position.x < width + 1);
                    EXPECT_TRUE(vertex.position.y > -1 && vertex.position.y < height + 1);
                }
            }
        }
    }
}

TEST_F(TextSetterTest, BreaksLines) {
    struct Case {
        const char* text;
        float letters;  // that fit in a line
        const char* shown;
        size_t lines;
    };
    // Lines break at spaces, which take no room at the end of a line, and after a hyphen between
    // letters, but not at one before a digit or at a no-break space. A word longer than the line
    // is cut where it must be: 21 letters at 8 a line give 8, 8 and 5. Even without any room, each
    // line takes one letter.
    for (const Case& c : {
             Case{"one two three", 7, "onetwo|three", 2},
             Case{"one two   three", 7, "onetwo|three", 2},
             Case{"one <b>t</b>wo three", 6, "one|two|three", 3},
             Case{"a well-known fox", 7, "awell-|known|fox", 3},
             Case{"from -5 to 5-10", 7, "from-5|to5-10", 2},
             Case{"or 5\u00A0000", 6, "or|5000", 2},
             Case{"Достопримечательность", 8, "Достопри|мечатель|ность", 3},
             Case{"one\r\ntwo\n\nthree\n", 20, "one|two||three", 5},
             Case{"abc", 0, "a|b|c", 3},
         }) {
        SCOPED_TRACE(c.text);
        // At size 10 a letter is 6.02 wide, so 7 letters make 42.14: "one two" just fits and
        // "three" moves on.
        Set(c.text, {.font = &even, .size = 10}, {c.letters * 6.02f, 1000});
        EXPECT_EQ(Shown(), c.shown);
        // Counted separately because Shown can't see the empty line that a final line break opens.
        EXPECT_EQ(set.lines.size(), c.lines);
    }
    Set("one two three", {.font = &even, .wraps = false}, {10, 10});
    EXPECT_EQ(Shown(), "onetwothree");
}

TEST_F(TextSetterTest, ShrinksToFit) {
    struct Case {
        const char *name, *text;
        Vec2 room;
        float size;
        bool wraps = true;
    };
    // The size goes down in whole steps until the text fits. Ten letters take 6.02 times the size,
    // so a width of 100 allows 16.6 and gives 16. Words aren't cut to save a larger size, and at
    // the smallest size the text stays even if it is too big.
    for (const Case& c : {
             Case{"large enough", "abc", {100, 100}, 40},
             Case{"words stay whole", "abcdefghij", {100, 100}, 16},
             Case{"more lines", "abcdefghij abcdefghij", {100, 100}, 16},
             Case{"the height decides", "a b c", {1000, 25}, 21},
             Case{"one line only", "abcde abcd", {100, 100}, 16, false},
             Case{"never below the smallest", "abcdefghij", {10, 10}, 8},
         }) {
        SCOPED_TRACE(c.name);
        Set(c.text, {.font = &even, .size = 40, .smallestSize = 8, .wraps = c.wraps}, c.room);
        EXPECT_EQ(set.size, c.size);
    }
}

TEST_F(TextSetterTest, LeavesOutLinesBelowTheBox) {
    const TextFormat format{.size = 20, .cuts = true};
    const float line = font.LineHeight(20);
    // There is room for 2.9 lines, and a line that fits only in part is left out entirely.
    Set("one\n<u>two</u>\nthree", format, {100, line * 2.9f});
    EXPECT_EQ(Shown(), "one|two");
    // Six letters and the underline of the second line.
    EXPECT_EQ(set.vertices.size(), 4 * 7);
    EXPECT_TRUE(Set("one", format, {100, line * 0.9f}).vertices.empty());
}

TEST_F(TextSetterTest, AlignsInNinePlaces) {
    const Vec2 room{300, 200};
    const float width = setter.PreferredWidth("Bakery", {}), height = font.LineHeight(24);
    for (int place = 0; place < 9; ++place) {
        SCOPED_TRACE(place);
        // The places count from the upper left, row by row. Place 5 is column 2 and row 1: all of
        // the spare width lies to the left, and half of the spare height above.
        const TextLine line = Set("Bakery", {.alignment = static_cast<TextAlignment>(place)}, room).lines[0];
        EXPECT_NEAR(line.left, (room.x - width) * (place % 3) / 2, 0.51f);
        // Baseline plus ascent is the top of the line. The tolerance allows a shift of half a
        // pixel.
        EXPECT_NEAR(line.baseline + font.Ascent(24), room.y - (room.y - height) * (place / 3) / 2, 0.51f);
    }
}

// What a full atlas and the uploading of changed areas alone must not do: show other letters, or none.
TEST_F(TextSetterTest, LettersAreOnTheCardHoweverFullTheAtlas) {
    // So small that a few words fill it and the atlas has to start over.
    GlyphAtlas small{64};
    TextSetter cramped{small, font};
    std::vector<uint8_t> card(64 * 64);
    const auto picture = [&](std::string_view text) {
        cramped.Set(text, {.size = 20}, {{}, {1000, 30}}, 1, set);
        // Only the reported area is copied, so a letter drawn outside it would be missing from the
        // card.
        const PixelArea area = small.TakeChanges();
        for (int y = area.top; y < area.bottom; ++y) {
            std::copy(small.Pixels() + y * 64 + area.left, small.Pixels() + y * 64 + area.right,
                      &card[y * 64 + area.left]);
        }
        std::vector<std::vector<uint8_t>> letters;
        for (size_t i = 0; i < set.vertices.size(); i += 4) {
            // Texture coordinates run from 0 to 1, so times 64 they are pixels of the atlas.
            // Letters are compared by their pixels, as their place may differ after a restart.
            const Vec2 start = set.vertices[i].uv * 64, end = set.vertices[i + 2].uv * 64;
            std::vector<uint8_t>& letter = letters.emplace_back();
            for (int y = std::lround(start.y); y < std::lround(end.y); ++y) {
                letter.insert(letter.end(), &card[y * 64 + std::lround(start.x)], &card[y * 64 + std::lround(end.x)]);
            }
        }
        return letters;
    };

    const auto first = picture("Bakery");
    const uint32_t generation = set.generation;
    for (const char* other : {"Пекарня", "QWOPXZ", "12345678", "милый"}) picture(other);
    // Makes sure that the atlas did start over; otherwise the comparison below would prove
    // nothing.
    EXPECT_NE(small.Generation(), generation);
    EXPECT_EQ(picture("Bakery"), first);
    // The text records the generation that its coordinates belong to, by which a stale one can be
    // told.
    EXPECT_EQ(set.generation, small.Generation());

    // More than there is room for: effects still find every letter.
    picture("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
    // Each letter keeps its quad, whether or not its picture found a place.
    EXPECT_EQ(set.vertices.size(), 4 * 26);
}

}  // namespace
}  // namespace Engine
