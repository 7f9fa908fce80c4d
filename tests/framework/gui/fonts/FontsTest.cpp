/*
 * Checks how labels get their font and size from settings. One test loads a font and a swapper
 * table from a temporary asset folder and announces language changes through LanguageReciever; the
 * other passes sizes through FontSizeSettings::Normalize.
 */
#include "core/localisation/LanguageReciever.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Font.h"
#include "engine/canvas/Label.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "gui/fonts/FontSizeSettings.h"
#include "gui/fonts/LanguageFontSwapper.h"
#include "gui/fonts/LanguageFontSwapperSettings.h"
#include "gui/lists/TestLists.h"

namespace Tolvar::SDK {
namespace {

class FontsTest : public GUITest {};

TEST_F(FontsTest, ALanguageMayHaveOtherFonts) {
    const TemporaryFolder folder;
    // Both types must be registered before the assets are read, because the JSON names them only
    // by their type string.
    Type::Register<LanguageFontSwapperSettings>();
    Type::Register<Font>();
    Assets::SetFolders(folder.path);
    Files::Write(folder / "hangul.json", R"({"type": "Font", "file": "DejaVuSans-Bold.ttf"})");
    Files::Write(folder / "LanguageFontSwapperSettings.json",
                 R"({"type": "LanguageFontSwapperSettings", "swappers": [{"Code": "KO", "Swaps": [
                    {"Target": "hangul", "fontResize": 1.25, "spacingResize": 1.5}]}]})");
    auto& label = Add<Label>("label", root);
    label.SetFontSize(30);
    Fill(Add<LanguageFontSwapper>("swapper", root), {{"possibleTargets", ListOf({Ref(&label)})}});
    // The second round proves that the resize starts from the original size: 30 * 1.25 is 37.5,
    // cut to 37, while resizing the 37 again would give 46.
    for (int i = 0; i < 2; ++i) {
        LanguageReciever::OnChangedLanguage(LanguageCode::KO);
        EXPECT_EQ(label.GetFont(), Assets::Get<Font>("hangul"));
        EXPECT_EQ(label.FontSize(), 37);
        EXPECT_EQ(label.LineSpacing(), 1.5f);
    }
    // The table has no entry for EN, so the label's own font, size and spacing come back.
    LanguageReciever::OnChangedLanguage(LanguageCode::EN);
    EXPECT_EQ(label.GetFont(), nullptr);
    EXPECT_EQ(label.FontSize(), 30);
    EXPECT_EQ(label.LineSpacing(), 1);
}

TEST_F(FontsTest, TextsGetTheNearestSize) {
    const auto& sizes =
        Fill(Add<FontSizeSettings>("sizes", root), {{"Settings", Json::Read(R"([{"AllowedSizes": [24, 28, 32]}])")}});
    auto& label = Add<Label>("label", root);
    // A tie goes to the smaller size: 26 lies midway between 24 and 28 and becomes 24. Sizes above
    // the list end at its largest, so 99 becomes 32.
    for (const auto& [size, nearest] : {std::pair{26, 24}, {30, 28}, {31, 32}, {99, 32}}) {
        label.SetFontSize(static_cast<float>(size));
        sizes.Normalize(label);
        EXPECT_EQ(label.FontSize(), nearest);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
