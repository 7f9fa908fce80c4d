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
    format.size = font.size;
    format.bold = font.bold;
    format.italic = font.italic;
    format.markup = false;
    SetText letters;
    for (size_t position = 0; position < Glyphs.size(); co_await Frame()) {
        std::string letter;
        Utf8::Append(letter, Utf8::Next(Glyphs, position));
        Lettering::Setter().Set(letter, format, {}, canvas ? canvas->ScaleFactor() : 1, letters);
    }
}

}  // namespace Tolvar::SDK
