#include "gui/fonts/FontPrecache.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Lettering.h"
#include "engine/gpu/Picture.h"
#include "gui/TestWidgets.h"

namespace Tolvar::SDK {
namespace {

/// A base class, so that the window outlives the fixture's textures.
struct WindowForGlyphs {
    Gpu::Window window{{.width = 320, .height = 180, .visible = false}};
};

class FontPrecacheTest : protected WindowForGlyphs, public WidgetTest {
protected:
    /// Shows a label and returns whether it had to add glyphs to the atlas.
    bool AddsGlyphs(const std::string& text, float size) {
        const Gpu::Pixels before = Lettering::Picture().Read();
        auto& label = Build<Label>(R"({"components": [{"type": "Rect"}, {"type": "Label"}]})");
        label.SetFontSize(size);
        label.SetText(text);
        Step();
        return Lettering::Picture().Read().bytes != before.bytes;
    }
};

TEST_F(FontPrecacheTest, LabelsOfTheListedSizesFindTheirGlyphsReady) {
    Build(R"({"components": [{"type": "FontPrecache", "fontsUsed": [{"size": 40}, {"size": 80}]}]})");
    Step(64 + 170);
    EXPECT_FALSE(AddsGlyphs("Sixty jars <of> ёлки & Яблоки, 1990?", 40));
    EXPECT_FALSE(AddsGlyphs("Sixty jars <of> ёлки & Яблоки, 1990?", 80));
    EXPECT_TRUE(AddsGlyphs("a", 120));
}

}  // namespace
}  // namespace Tolvar::SDK
