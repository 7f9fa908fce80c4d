/*
 * Turns text into positioned glyphs with HarfBuzz and single glyphs into pixels with FreeType,
 * both reading the same font data. Shape looks a word up in a cache and on a miss has ShapeAnew
 * split it into runs of one font each, which ShapeRun shapes and appends. Lengths are stored in
 * ems, so one cached word serves every size. Draw must be called on the face named in the shaped
 * glyph, because glyph indexes differ between fonts.
 */
#include "engine/fonts/FontFace.h"

#include <fmt/format.h>
#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include <utf8proc.h>

#include <stdexcept>

#include "engine/assets/ContentFolders.h"
#include "engine/files/Files.h"
#include "engine/text/Utf8.h"

#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace Engine {

namespace {

// A file found at the path as given wins over one of that name in the generated fonts folder.
std::string FindFontFile(const std::string& file) {
    if (Files::Exists(file)) return file;
    std::string path = ContentFolders::Generated() + "/fonts/" + file;
    if (!Files::Exists(path)) throw std::runtime_error(fmt::format("The font {} is missing", path));
    return path;
}

uint32_t NextId() {
    static constinit uint32_t last = 0;
    return ++last;
}

}  // namespace

// FreeType reads the blob's bytes in place instead of copying them. Members are destroyed in
// reverse order of declaration, so `drawer` goes before `library`, and both go before `data`.
FontFace::FontFace(const std::string& file, std::vector<const FontFace*> others)
    : id(NextId()),
      fallbacks(std::move(others)),
      data(hb_blob_create_from_file(FindFontFile(file).c_str()), hb_blob_destroy),
      shaper(nullptr, hb_font_destroy),
      buffer(hb_buffer_create(), hb_buffer_destroy),
      library(nullptr, FT_Done_FreeType),
      drawer(nullptr, FT_Done_Face) {
    unsigned length = 0;
    const auto* bytes = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(data.get(), &length));
    FT_Library newLibrary = nullptr;
    FT_Init_FreeType(&newLibrary);
    library.reset(newLibrary);
    FT_Face face = nullptr;
    if (FT_New_Memory_Face(newLibrary, bytes, length, 0, &face) != 0 || !FT_IS_SCALABLE(face)) {
        FT_Done_Face(face);
        throw std::runtime_error(fmt::format("{} isn't a font with outlines", file));
    }
    drawer.reset(face);

    hb_face_t* shapes = hb_face_create(data.get(), 0);
    shaper.reset(hb_font_create(shapes));
    // The font holds its own reference to the face, so this one can be dropped.
    hb_face_destroy(shapes);

    // Stored as a float, so the divisions below keep their fractions.
    unitsPerEm = face->units_per_EM;
    ascent = face->ascender / unitsPerEm;
    lineHeight = face->height / unitsPerEm;
    underlinePlace = face->underline_position / unitsPerEm;
    underlineThickness = face->underline_thickness / unitsPerEm;
}

FontFace::~FontFace() = default;

float FontFace::Width(std::string_view text, float size) const {
    float width = 0;
    for (const ShapedGlyph& glyph : Shape(text)) width += glyph.advance;
    return width * size;
}

std::span<const ShapedGlyph> FontFace::Shape(std::string_view word) const {
    // Each hash has one slot, and a new word overwrites the one before. This is why a returned
    // span lasts only until the next call.
    ShapedWord& kept = words[std::hash<std::string_view>{}(word) % words.size()];
    if (kept.text != word) {
        kept.text = word;
        ShapeAnew(kept);
    }
    return kept.glyphs;
}

// Without a match this font is returned, and shaping then yields its box for missing characters.
// The fallbacks' own fallbacks aren't asked.
const FontFace& FontFace::FaceFor(char32_t character) const {
    hb_codepoint_t glyph = 0;
    if (hb_font_get_nominal_glyph(shaper.get(), character, &glyph)) return *this;
    for (const FontFace* fallback : fallbacks) {
        if (hb_font_get_nominal_glyph(fallback->shaper.get(), character, &glyph)) return *fallback;
    }
    return *this;
}

void FontFace::ShapeAnew(ShapedWord& word) const {
    word.glyphs.clear();
    const FontFace* face = nullptr;
    for (size_t at = 0; at < word.text.size();) {
        // Taken before Next moves `at` on, so that the cluster is the offset of the character's
        // first byte.
        const auto begin = static_cast<unsigned>(at);
        char32_t character = Utf8::Next(word.text, at);
        // Must come before the category test, which would drop a tab as a control character.
        if (character == '\t') character = ' ';
        const utf8proc_category_t category = utf8proc_category(static_cast<utf8proc_int32_t>(character));
        if (category == UTF8PROC_CATEGORY_CC) continue;

        // Accents and invisible joiners stay with their letter, which then finds its accented shape.
        const bool joined = category == UTF8PROC_CATEGORY_MN || category == UTF8PROC_CATEGORY_CF;
        const FontFace* next = joined && face != nullptr ? face : &FaceFor(character);
        // The buffer holds characters of one font at a time, so it is shaped and emptied before
        // the font changes.
        if (face != next && face != nullptr) ShapeRun(*face, word.glyphs);
        face = next;
        hb_buffer_add(buffer.get(), character, begin);
    }
    if (face != nullptr) ShapeRun(*face, word.glyphs);
}

void FontFace::ShapeRun(const FontFace& face, std::vector<ShapedGlyph>& glyphs) const {
    // Ligatures are disabled because effects and colours work per letter. The first stylistic set is enabled because
    // only it has the standard font's upright Cyrillic "г".
    static constexpr hb_feature_t Features[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('s', 's', '0', '1'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
    };
    // hb_buffer_add leaves the content type unset, and guessing the script and direction requires
    // it.
    hb_buffer_set_content_type(buffer.get(), HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_guess_segment_properties(buffer.get());
    hb_shape(face.shaper.get(), buffer.get(), Features, std::size(Features));

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &count);
    // A new HarfBuzz font is scaled to its units per em, so this division gives ems.
    const float em = face.unitsPerEm;
    for (unsigned i = 0; i < count; ++i) {
        glyphs.push_back({&face, infos[i].codepoint, infos[i].cluster, places[i].x_advance / em,
                          Vec2{places[i].x_offset / em, places[i].y_offset / em}});
    }
    // Also forgets the guessed script and direction, so the next run gets its own.
    hb_buffer_reset(buffer.get());
}

GlyphPicture FontFace::Draw(uint32_t glyph, GlyphLook look) const {
    FT_Face face = drawer.get();
    // FreeType counts in 64ths of a pixel, so a quarter is 16. A quarterSize of 48 gives 768,
    // which is 12 pixels.
    const FT_F26Dot6 size = look.quarterSize * 16;
    // Light hinting moves outlines up and down only: lines are sharp and letters keep their distances.
    if (FT_Set_Char_Size(face, 0, size, 0, 0) != 0 ||
        FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) {
        return {};
    }
    FT_Outline& outline = face->glyph->outline;
    // Widens the outline sideways only, so heights stay as hinted. At 12 pixels it adds 768 / 30,
    // rounded to 26 units or about 0.4 pixels.
    if (look.bold) FT_Outline_EmboldenXY(&outline, std::lround(size * ExtraBoldness), 0);
    if (look.italic) {
        // In 16.16 fixed point 0x3800 is 0.21875: a point 16 pixels above the baseline moves 3.5
        // pixels to the right.
        const FT_Matrix slanted{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&outline, &slanted);
    }
    FT_Outline_Translate(&outline, look.quarterShift * 16, 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    return {bitmap.buffer, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows),
            bitmap.pitch,  face->glyph->bitmap_left,       face->glyph->bitmap_top};
}

}  // namespace Engine
