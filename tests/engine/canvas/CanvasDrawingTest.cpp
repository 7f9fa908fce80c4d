/*
 * Draws canvases and world labels into a hidden window and checks the pixels that come out. Tests
 * build objects, call Draw to step the engine and read the window back, then look at single pixels
 * with At or count bright ones with Lit. Both use the last picture, so a change shows only after
 * another Draw.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Opacity.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/gpu/Pixels.h"
#include "engine/gpu/Window.h"
#include "engine/types/Fields.h"

namespace Engine {
namespace {

/// A canvas that is really drawn: 90 × 72 pixels, each ten units wide.
class CanvasDrawingTest : public testing::Test {
protected:
    CanvasDrawingTest() {
        camera.SetBackground(Black);
        canvas.SetCamera(&camera);
    }

    Image& AddImage(SceneObject& parent, Vec2 position, Vec2 size, Color color) {
        SceneObject& object = SceneObject::Create("image", &parent);
        Rect& rect = object.Add<Rect>();
        rect.SetSize(size * 10);
        rect.SetAnchoredPosition(position * 10);
        auto& image = object.Add<Image>();
        image.SetColor(color);
        return image;
    }

    /// From the middle of the picture.
    Color8 At(int x, int y) const { return picture.At(45 + x, 36 + y); }
    // The result refers to the one picture that the next Draw overwrites; a test that compares two
    // has to copy the first.
    const Gpu::Pixels& Draw(int frames = 1) {
        engine.Step(frames);
        return picture = window.Read();
    }
    /// How many pixels are brighter than the background.
    int Lit() const {
        int lit = 0;
        for (int y = 0; y < picture.height; ++y) {
            // Looks at green only, so white text counts and pure red doesn't.
            for (int x = 0; x < picture.width; ++x) lit += picture.At(x, y).g > 100;
        }
        return lit;
    }

    Gpu::Window window{{.width = 90, .height = 72, .visible = false}};
    TestEngine engine;
    SceneObject& root = SceneObject::Create("canvas");
    Canvas& canvas = root.Add<Canvas>();
    Camera& camera = SceneObject::Create("eye").Add<Camera>();
    Gpu::Pixels picture;
};

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1};
constexpr Color8 Black8{0, 0, 0, 255}, Red8{255, 0, 0, 255}, Green8{0, 255, 0, 255};

TEST_F(CanvasDrawingTest, DrawsTheTreeInOrderWithMasksAndOpacities) {
    SceneObject& view = AddImage(root, {0, 0}, {40, 40}, Red).GetObject();
    view.Find<Rect>()->SetClips(true);
    // Covers x from 0 to 29, of which the view, from -20 to 19, lets through 0 to 19.
    AddImage(view, {15, 0}, {30, 10}, Green);
    Draw();
    EXPECT_EQ(At(-19, -19), Red8);
    EXPECT_EQ(At(-1, 0), Red8);
    EXPECT_EQ(At(1, 4), Green8);
    EXPECT_EQ(At(1, 6), Red8);
    EXPECT_EQ(At(19, 0), Green8);
    EXPECT_EQ(At(20, 0), Black8) << "cut off by the mask";

    // Red over black gives 128. Where green lies on top at half strength too, that red halves to
    // 64 and green comes to 128.
    view.Add<Opacity>().Set(0.5f);
    Draw();
    EXPECT_NEAR(At(-1, 0).r, 128, 2);
    EXPECT_NEAR(At(1, 0).r, 64, 2);
    EXPECT_NEAR(At(1, 0).g, 128, 2);

    canvas.SetEnabled(false);
    EXPECT_EQ(Draw().At(45, 36), Black8);
}

TEST_F(CanvasDrawingTest, PartsTiltedOutOfThePlaneAreWholeInThePicture) {
    SceneObject& card = AddImage(root, {0, 0}, {40, 40}, Green).GetObject();
    // Turned by 60 degrees, 40 pixels look 40 × 0.5 = 20 wide, so x = 9 is inside and 11 outside.
    // One half tilts away from the viewer and the other towards, and both have to show.
    card.SetLocalRotation(Quaternion::Euler({0, 60, 0}));
    Draw();
    EXPECT_EQ(At(-9, 0), Green8);
    EXPECT_EQ(At(9, 0), Green8);
    EXPECT_EQ(At(11, 0), Black8);
}

TEST_F(CanvasDrawingTest, TextsStayOnWholePixels) {
    SceneObject& object = SceneObject::Create("label", &root);
    Rect& rect = object.Add<Rect>();
    rect.SetSize({600, 300});
    auto& label = object.Add<Label>();
    label.SetFontSize(200);
    label.SetText("15");
    const Gpu::Pixels sharp = Draw();
    EXPECT_GT(Lit(), 20);
    // 0.3 and 0.4 of a pixel are rounded away; the 6 units below are 0.6 and move the text by one
    // whole pixel.
    rect.SetAnchoredPosition({3, -4});
    EXPECT_EQ(Draw().bytes, sharp.bytes);
    rect.SetAnchoredPosition({6, 0});
    EXPECT_EQ(Draw().At(45, 36), sharp.At(44, 36));
    EXPECT_NE(picture.bytes, sharp.bytes);
}

TEST_F(CanvasDrawingTest, TextsAreSharpWhileTheyGrow) {
    SceneObject& object = SceneObject::Create("label", &root);
    object.Add<Rect>().SetSize({600, 300});
    auto& label = object.Add<Label>();
    label.SetFontSize(200);
    label.SetText("15");
    const Gpu::Pixels sharp = Draw();
    // Grows through small sizes; at full size a single frame must give the very picture of a text
    // that was never scaled.
    object.SetLocalScale({0.1f, 0.1f, 1});
    Draw(2);
    object.SetLocalScale({0.5f, 0.5f, 1});
    Draw();
    object.SetLocalScale({1, 1, 1});
    EXPECT_EQ(Draw().bytes, sharp.bytes);
}

TEST_F(CanvasDrawingTest, ATextureMayDieWhileItIsShown) {
    Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(Gpu::Pixels(4, 4, Gpu::PixelFormat::Rgba8, Green8)));
    Owned<Sprite> sprite = Sprite::Make(*texture);
    AddImage(root, {0, 0}, {40, 40}, White).SetSprite(sprite);
    Draw();
    EXPECT_EQ(At(0, 0), Green8);
    // The sprite doesn't keep its texture alive. The image then draws nothing, rather than a plain
    // white area.
    texture = {};
    Draw();
    EXPECT_EQ(At(0, 0), Black8);
    sprite = {};
    Draw();
    EXPECT_EQ(At(0, 0), Black8);
}

TEST_F(CanvasDrawingTest, AWorldLabelStandsAmongTheThingsOfTheWorld) {
    SceneObject& sign = SceneObject::Create("sign");
    auto& label = sign.Add<WorldLabel>();
    label.SetText("Farm");
    label.SetFontSize(250);
    Draw();
    const int lit = Lit();
    EXPECT_GT(lit, 50);
    sign.SetLocalScale({0.5f, 0.5f, 0.5f});
    Draw(3);
    EXPECT_NEAR(Lit(), lit / 4, lit / 8);

    FieldContext context;
    // Sets the text as content does, without SetText, and the picture must still follow. One
    // letter of four at half scale covers about a sixteenth, well below an eighth.
    ReadFields(label, *MakeShared<ValueMap>(std::initializer_list<ValueMap::Member>{{"text", "F"}}), context);
    Draw();
    EXPECT_LT(Lit(), lit / 8);
    EXPECT_GT(Lit(), 0);

    label.SetColor(Transparent);
    Draw();
    EXPECT_EQ(Lit(), 0);
}

}  // namespace
}  // namespace Engine
