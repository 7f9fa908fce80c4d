#include "gui/fonts/FontPrecache.h"

#include "engine/canvas/Canvas.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

void FontPrecache::Describe(TypeBuilder<FontPrecache>& type) {
    type.Name("FontPrecache").Base<Component>().Field("fontsUsed", &FontPrecache::fontsUsed);
}

void FontPrecache::CacheFont::Describe(TypeBuilder<CacheFont>& type) {
    type.Field("theFont", &CacheFont::theFont)
        .Field("size", &CacheFont::size)
        .Field("bold", &CacheFont::bold)
        .Field("italic", &CacheFont::italic);
}

void FontPrecache::OnStart() { Start(CacheAll()); }

Routine<> FontPrecache::CacheAll() {
    for (const CacheFont& font : fontsUsed) {
        Start(Cache(font));
        co_await Seconds(1);
    }
}

Routine<> FontPrecache::Cache(CacheFont font) {
    constexpr std::string_view Glyphs =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ"
        "абвгдеёжзийклмнопрстуфхцчшщъыьэюя"
        "АБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯ"
        "0123456789!@#$%^&*()-_+=~`[]{}|\\:;\"'<>,.?/ ";
    const Ref<Canvas> canvas = GetObject().FindAbove<Canvas>();
    TextFormat format;
    format.font = font.theFont ? &font.theFont->Face() : nullptr;
    constexpr float Finer = 64;  // Size tags take whole numbers, so the text is measured in finer units.
    format.size = font.size * Finer;
    format.bold = font.bold;
    format.italic = font.italic;
    format.wraps = false;
    SetText letters;
    for (size_t position = 0; position < Glyphs.size(); co_await Frame()) {
        std::string letter;
        Utf8::Append(letter, Utf8::Next(Glyphs, position));
        // The atlas keeps a glyph once for each quarter of a pixel at which it can start. Lines start on whole pixels,
        // so a narrow space moves the letter to the other three positions.
        TextSetter& setter = Lettering::Setter();
        const float scale = (canvas ? canvas->ScaleFactor() : 1) / Finer;
        const float spacePixels = (setter.PreferredWidth(" x", format) - setter.PreferredWidth("x", format)) * scale;
        setter.Set(letter, format, {}, scale, letters);
        for (const float shift : {1.25f, 1.5f, 1.75f}) {
            const float spaceSize = format.size * shift / spacePixels;
            setter.Set(fmt::format("<size={:.0f}> </size>{}", spaceSize, letter), format, {}, scale, letters);
        }
    }
}

}  // namespace Tolvar::SDK
