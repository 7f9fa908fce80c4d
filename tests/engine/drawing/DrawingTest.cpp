/*
 * Renders small scenes into a hidden 8 × 8 window and compares the result as text, so that a
 * failing test prints the picture itself. The fixture builds window, engine and camera; Place adds
 * objects, and Picture steps the engine once and reads the window back. FromText and ToText use
 * the same letters and both put the top row first, so textures and expected pictures are written
 * alike. Several tests change or destroy something between two calls of Picture and check that the
 * next frame follows, some also that nothing was logged.
 */
#include "engine/drawing/Drawing.h"

#include <filesystem>
#include <fstream>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SpriteView.h"
#include "engine/gpu/Pixels.h"
#include "engine/gpu/Shader.h"
#include "engine/gpu/Window.h"
#include "engine/particles/Particles.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

/// Pictures as text: one letter a pixel, one line a row.
std::string ToText(const Gpu::Pixels& pixels) {
    std::string text;
    // Row 0 is the bottom one, so y runs downwards to put the top of the picture on the first
    // line.
    for (int y = pixels.height - 1; y >= 0; --y) {
        for (int x = 0; x < pixels.width; ++x) {
            const Color8 color = pixels.At(x, y);
            // A channel counts as on from 128 up, and the three flags add up to an index from 0 to
            // 7: red and green give 1 + 2 = 3, which is 'y'. Alpha plays no part.
            const int bits = (color.r > 127) + (color.g > 127) * 2 + (color.b > 127) * 4;
            text += ".rgybmcw"[bits];
        }
        text += '\n';
    }
    return text;
}

// The inverse of ToText. The first row sets the width, so there must be at least one row, the
// others must be as long, and the letters must come from the alphabet.
Owned<Texture> FromText(const std::vector<std::string>& rows) {
    constexpr std::string_view Letters = ".rgybmcw";
    const int height = static_cast<int>(rows.size());
    Gpu::Pixels pixels(static_cast<int>(rows[0].size()), height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            const size_t bits = Letters.find(rows[static_cast<size_t>(height - 1 - y)][static_cast<size_t>(x)]);
            const auto channel = [&](size_t bit) { return static_cast<uint8_t>(bits & bit ? 255 : 0); };
            // '.' has index 0 and is the one letter that becomes transparent, so it leaves a hole
            // in a sprite.
            pixels.Set(x, y, {channel(1), channel(2), channel(4), static_cast<uint8_t>(bits != 0 ? 255 : 0)});
        }
    }
    // Without blending between neighbours, a stretched texture keeps pure colours that ToText can
    // name.
    return MakeOwned<Texture>(Gpu::Texture(pixels, {.filter = Gpu::Filter::Nearest}));
}

/// A window of 8 × 8 pixels, each of them one unit of the world, from (0, 0) on.
class DrawingTest : public testing::Test {
protected:
    // The camera stands over the middle of the picture, and size 4 is half the visible height, so
    // the view runs from 0 to 8 both ways. It looks along +z: a greater z is farther away.
    DrawingTest() {
        camera.GetObject().SetPosition({4, 4, -10});
        camera.SetSize(4);
    }

    template<class T = SpriteView>
    T& Place(float x, float y, float z = 0) {
        SceneObject& object = SceneObject::Create("object");
        object.SetPosition({x, y, z});
        return object.Add<T>();
    }
    SpriteView& Place(const Owned<Sprite>& sprite, float x, float y, float z = 0) {
        SpriteView& view = Place(x, y, z);
        view.SetSprite(sprite);
        return view;
    }
    // What a test changes in the scene shows from the next call on, since the frame is drawn by
    // the step.
    std::string Picture() {
        engine.Step();
        return ToText(window.Read());
    }

    // Members are built in this order and destroyed in reverse: the engine must exist before the
    // camera is created, and the window outlives both.
    Gpu::Window window{{.width = 8, .height = 8, .visible = false}};
    TestEngine engine;
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
};

TEST_F(DrawingTest, ShowsASceneAndOutlivesATexture) {
    Owned<Texture> dying = FromText({"rg", "b."}), frame = FromText({"rgr", "gbg", "rgr"});
    // The last argument is a border of one pixel on each side that isn't stretched. At 5 × 4 the
    // corners stay single pixels while the middle grows to 3 × 2.
    const Owned<Sprite> corner = Sprite::Make(*dying, 1, {0, 0}),
                        panel = Sprite::Make(*frame, {{0, 0}, {3, 3}}, 1, {0, 0}, {1, 1, 1, 1});
    Place(corner, 0, 0);
    // The pivot is the lower left corner, so mirroring folds the sprite over x = 4 into columns 2
    // and 3.
    Place(corner, 4, 0).SetMirrored(true);
    // Tinted red, the blue pixel at (1, 1) turns black. It lies behind the first sprite, whose
    // green must still show there.
    Place(corner, 1, 1, 1).SetColor(Color::FromHex(0xff0000));
    Place(panel, 3, 4).SetSize({5, 4});
    EXPECT_EQ(Picture(),
              "...rgggr\n"
              "...gbbbg\n"
              "...gbbbg\n"
              "...rgggr\n"
              "........\n"
              ".r......\n"
              "rggr....\n"
              "b..b....\n");
    EXPECT_EQ(engine.TakeLog(), "");

    // The sprite outlives its texture. The views that show it must vanish quietly, and the panel
    // must stay.
    dying = {};
    EXPECT_EQ(Picture(),
              "...rgggr\n"
              "...gbbbg\n"
              "...gbbbg\n"
              "...rgggr\n"
              "........\n"
              "........\n"
              "........\n"
              "........\n");
    EXPECT_EQ(engine.TakeLog(), "");
}

TEST_F(DrawingTest, MeshesHavePartsAndColours) {
    const Owned<Texture> green = FromText({"g"});
    Owned<Texture> dying = FromText({"b"});
    const Owned<Material> first = MakeOwned<Material>(), second = MakeOwned<Material>();
    first->SetTexture(green);
    second->SetTexture(dying);
    const Owned<Mesh> mesh = MakeOwned<Mesh>();
    const auto fill = [&](float height) {
        // Two parts share corners 1 and 2: the first covers x from 0 to 2, the second from 2 to 4.
        // The first part takes the view's material, the second the first of the other materials.
        mesh->Fill({{.position = {0, 0, 0}},
                    {.position = {2, 0, 0}},
                    {.position = {2, height, 0}},
                    {.position = {0, height, 0}},
                    {.position = {4, 0, 0}},
                    {.position = {4, height, 0}}},
                   {{0, 1, 2, 0, 2, 3}, {1, 4, 5, 1, 5, 2}});
    };
    fill(1);
    MeshView& view = Place<MeshView>(1, 0);
    view.SetMesh(mesh);
    view.SetMaterial(first);
    view.SetOtherMaterials({second});
    const std::string above = "........\n........\n........\n........\n........\n........\n";
    EXPECT_EQ(Picture(), above + "........\n.ggbb...\n");
    // Refilling the mesh must reach the view without another SetMesh.
    fill(2);
    EXPECT_EQ(Picture(), above + ".ggbb...\n.ggbb...\n");
    // At an opacity of 0.3, green over black ends near 77 of 255, below the limit in ToText, so it
    // reads as '.'.
    view.SetColor(Color::FromHex(0x00ffff, 0.3f));
    dying = {};
    EXPECT_EQ(Picture(), above + "........\n........\n");
    view.SetColor(Color::FromHex(0x00ff00));
    EXPECT_EQ(Picture(), above + ".gg.....\n.gg.....\n");
}

TEST_F(DrawingTest, MaterialsBringShadersAndEachOneItsValues) {
    // The process number keeps test runs at the same time out of each other's folder.
    const auto folder = std::filesystem::path(testing::TempDir()) / ("drawing" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "shaders");
    // Leans more the higher a corner stands, as a tree in the wind.
    std::ofstream(folder / "shaders/lean.glsl") << R"(uniform float lean;
#ifdef VERTEX
void main() { Place(vertexPosition + vec3(lean * vertexPosition.y, 0, 0)); }
#else
void main() { pixel = Picture() * tint; }
#endif)";
    Gpu::Shader::SetFolders(folder);
    const Owned<Texture> texture = FromText({"r", "g", "b"});
    const Owned<Sprite> sprite = Sprite::Make(*texture, 1, {0, 0});
    const Owned<Material> leaning = MakeOwned<Material>();
    leaning->SetShader("lean");
    const int lean = Gpu::ShaderValue::Name("lean");
    Place(sprite, 0, 0).SetMaterial(leaning);
    SpriteView& own = Place(sprite, 4, 0);
    own.SetMaterial(leaning);
    // A value on the view wins over the material's, and the material's over the global one. This
    // sprite therefore stays upright throughout.
    own.Values().Set({lean, 0.0f});
    const std::string above = "........\n........\n........\n........\n........\n";
    EXPECT_EQ(Picture(), above + "r...r...\ng...g...\nb...b...\n") << "a value that nobody has set is 0";
    // The middle of row 2 is at y = 2.5 and moves by 0.5 × 2.5 = 1.25, which puts it in column 1;
    // row 0 moves by 0.25 and stays.
    Drawing::Globals().Set({lean, 0.5f});
    EXPECT_EQ(Picture(), above + ".r..r...\n.g..g...\nb...b...\n");
    leaning->Values().Set({lean, 1.0f});
    EXPECT_EQ(Picture(), above + "..r.r...\n.g..g...\nb...b...\n");
    EXPECT_EQ(engine.TakeLog(), "");
    // The folders are a global setting that would otherwise reach into later tests.
    Gpu::Shader::SetFolders({});
    std::filesystem::remove_all(folder);
}

TEST_F(DrawingTest, CamerasStackAndDrawIntoTextures) {
    const Owned<Texture> red = FromText({"r"}), green = FromText({"g"});
    const Owned<Sprite> map = Sprite::Make(*red, 1, {0, 0}), button = Sprite::Make(*green, 1, {0, 0});
    constexpr int Interface = 5;
    Place(map, 0, 0).SetSize({2, 2});
    // The button is farther away than the map and overlaps it at (1, 0). It shows only because its
    // camera draws later, on top.
    Place(button, 1, 0, 50).GetObject().SetLayer(Interface);
    // The two masks are complements, so each object belongs to exactly one of the cameras.
    camera.SetLayerMask(~(1u << Interface));
    camera.SetBackground(Color::FromHex(0x0000ff));
    Camera& overlay = SceneObject::Create("overlay").Add<Camera>();
    overlay.GetObject().SetPosition({4, 4, -10});
    overlay.SetSize(4);
    overlay.SetLayerMask(1u << Interface);
    overlay.SetOverlay(true);
    overlay.SetOrder(1);
    const std::string above = "bbbbbbbb\nbbbbbbbb\nbbbbbbbb\nbbbbbbbb\nbbbbbbbb\nbbbbbbbb\n";
    EXPECT_EQ(Picture(), above + "rrbbbbbb\nrgbbbbbb\n");

    // Drawn without a texture, the rectangle comes out white. It is there until the token ends.
    Token mark = Drawing::OnOverlay.Add(&camera, [](Gpu::Pass& pass) { pass.Draw({}, {{7, 0}, {1, 1}}); });
    EXPECT_EQ(Picture(), above + "rrbbbbbb\nrgbbbbbw\n");
    mark.End();

    Texture shot(Gpu::Texture(4, 4));
    // Eight units now fall on four pixels, so the 2 × 2 map shrinks to one. The button is missing
    // because the overlay camera takes no part.
    camera.DrawInto(shot);
    EXPECT_EQ(ToText(shot.Picture().Read()), "bbbb\nbbbb\nbbbb\nrbbb\n");
    // The viewport is given in fractions of the window: here the lower right 4 × 4 pixels, into
    // which the whole view is squeezed.
    camera.SetViewport({{0.5f, 0}, {0.5f, 0.5f}});
    EXPECT_EQ(Picture(), above + "rrbbbbbb\nrgbbrbbb\n") << "only its own part is drawn anew";
}

TEST_F(DrawingTest, TheGroundIsDrawnSofter) {
    Gpu::Pixels stripes(8, 8, Gpu::PixelFormat::Rgba8, {0, 0, 0, 255});
    // The 32 steps visit columns 0, 2, 4 and 6 in each of the eight rows; i = 5 is column 2 of row
    // 1. The columns between stay black.
    for (int i = 0; i < 32; ++i) stripes.Set(i % 4 * 2, i / 4, {});
    Texture texture(Gpu::Texture(stripes, {.mipmaps = true}));
    // 8 pixels at 1.6 a unit make 5 units, so the texture is shrunk on screen and the choice of
    // mipmap matters.
    const Owned<Sprite> sprite = Sprite::Make(texture, 1.6f, {0, 0});
    SpriteView& view = Place(sprite, 0, 0);
    const auto contrast = [&](SortingLayer layer) {
        view.SetSortingLayer(layer);
        engine.Step();
        const Gpu::Pixels picture = window.Read();
        int lowest = 255, highest = 0;
        for (int x = 0; x < 5; ++x) {
            lowest = std::min<int>(lowest, picture.At(x, 2).r);
            highest = std::max<int>(highest, picture.At(x, 2).r);
        }
        return highest - lowest;
    };
    EXPECT_LT(contrast(SortingLayer::Ground) * 2, contrast(SortingLayer::Objects));
}

TEST_F(DrawingTest, ParticlesFaceTheCamera) {
    const Owned<Texture> red = FromText({"r"});
    const Owned<Sprite> sprite = Sprite::Make(*red, 1);
    camera.GetObject().SetPosition({4, 14, 0});
    // The camera looks straight down, so world z runs up the picture. A quad that stayed in the xy
    // plane would be seen edge-on and show nothing.
    camera.GetObject().SetRotation(Quaternion::Euler({90, 0, 0}));
    Particles& particles = Place<Particles>(2, 0);
    particles.SetSprite(sprite);
    particles.Stop();
    // The particle stands at x = 2 + 0.5 and z = 3.5, which is column 2 of the top row.
    particles.Emit(1, {0.5f, 0, 3.5f});
    EXPECT_EQ(Picture(),
              "..r.....\n" + std::string("........\n........\n........\n........\n........\n........\n........\n"));
}

}  // namespace
}  // namespace Engine
