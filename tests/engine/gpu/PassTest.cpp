/*
 * Draws rectangles and meshes through Pass into the small window of the fixture, then checks
 * single pixels or the number of draw calls. Most passes stand in a block or are temporaries,
 * because a pass has to end before its pixels are read or its calls are counted. The call counts
 * show which draws may be joined, and the pixels show that joining them does not change the
 * picture.
 */
#include "engine/gpu/Pass.h"

#include "engine/gpu/Mesh.h"
#include "engine/gpu/Picture.h"
#include "engine/gpu/Shader.h"

namespace Engine::Gpu {

using PassTest = PictureTest;

constexpr Rectangle Everywhere{{0, 0}, {8, 8}};

// Each texel covers 2 × 2 pixels, and the fourth is never set, so the black of the clear shows
// through it. Half white gives 128, and adding blue at opacity 64 raises the blue channel to 128 +
// 64 = 192. The clip spans x from 0 to 2 and y from 5 to 7, and the cases probe it inside and on
// three sides.
TEST_F(PassTest, DrawsBackToFrontFromTheLowerLeft) {
    Pixels corners(2, 2);
    corners.Set(0, 0, Red8);
    corners.Set(1, 0, Green8);
    corners.Set(0, 1, Blue8);
    const Texture texture(corners, {.filter = Filter::Nearest});
    {
        Pass pass({.clear = Black});
        pass.Draw({.texture = &texture}, {{0, 0}, {4, 4}});
        pass.Draw({}, {{4, 0}, {4, 4}}, {}, {255, 255, 255, 128});
        pass.Draw({.blend = AdditiveBlend}, {{6, 0}, {2, 4}}, {}, {0, 0, 255, 64});
        pass.Draw({.clip = Rectangle{{0, 5}, {2, 2}}}, Everywhere, {}, Green8);
    }
    const Pixels picture = window.Read();
    struct Case {
        const char* name;
        int x, y;
        Color8 color;
    };
    for (const Case& c : {Case{"lower left of the texture", 0, 0, Red8}, Case{"its lower right", 3, 1, Green8},
                          Case{"its upper left", 1, 3, Blue8}, Case{"its transparent part", 3, 3, Black8},
                          Case{"half white on black", 5, 2, {128, 128, 128, 255}},
                          Case{"light added to it", 7, 2, {128, 128, 192, 255}}, Case{"in the clip", 1, 6, Green8},
                          Case{"beside the clip", 2, 6, Black8}, Case{"below the clip", 1, 4, Black8},
                          Case{"above the clip", 1, 7, Black8}}) {
        EXPECT_TRUE(Near(picture.At(c.x, c.y), c.color))
            << c.name << ": " << testing::PrintToString(picture.At(c.x, c.y));
    }
}

TEST_F(PassTest, DrawsIntoTexturesAlsoInTheMiddleOfAnotherPass) {
    Texture target(4, 4);
    {
        Pass pass({.clear = Black});
        pass.Draw({}, Everywhere, {}, Blue8);
        // The inner pass is a temporary that ends with this statement, so the texture is painted
        // before the outer pass samples it in the next one. Its right half stays transparent,
        // which is why pixel (2, 3) of the window keeps the blue drawn earlier.
        Pass({.target = &target, .clear = Transparent}).Draw({}, {{0, 0}, {2, 4}}, {}, Red8);
        pass.Draw({.texture = &target}, {{0, 0}, {4, 4}});
    }
    EXPECT_EQ(target.Read().At(1, 3), Red8);
    EXPECT_EQ(target.Read().At(2, 3), (Color8{0, 0, 0, 0}));
    const Pixels picture = window.Read();
    EXPECT_EQ(picture.At(1, 3), Red8);
    EXPECT_EQ(picture.At(2, 3), Blue8);
    EXPECT_EQ(picture.At(1, 4), Blue8);
}

TEST_F(PassTest, StaysInItsArea) {
    Pass({.clear = Black});
    const Matrix4 unit = Matrix4::Orthographic(-1, 1, -1, 1, -1, 1);
    // The view maps -1 to 1 onto the area from 4 to 8, so a rectangle starting at y = 0 begins at
    // pixel row 6. The clip counts in window pixels instead and cuts the red at x = 6. Pixel (3,
    // 7) shows that the clear keeps to the area too.
    Pass({.view = unit, .area = Rectangle{{4, 4}, {4, 4}}, .clear = Color::FromHex(0x0000ff)})
        .Draw({.clip = Rectangle{{0, 0}, {6, 8}}}, {{-1, 0}, {2, 9}}, {}, Red8);
    const Pixels picture = window.Read();
    EXPECT_EQ(picture.At(3, 7), Black8);
    EXPECT_EQ(picture.At(4, 4), Blue8);
    EXPECT_EQ(picture.At(4, 6), Red8);
    EXPECT_EQ(picture.At(6, 6), Blue8);
}

TEST_F(PassTest, NeighboursPaintedAlikeAreOneCall) {
    const Texture texture(Pixels(1, 1));
    std::array<ShaderValue, 1> value{ShaderValue(ShaderValue::Name("strength"), 1.0f)};
    // A copy at another address, so the two paints can share a call only if their values are
    // compared by content.
    const auto same = value;
    const Paint plain, textured{.texture = &texture}, valued{.values = value}, valuedAlike{.values = same},
        own{.ownValues = value}, clipped{.clip = Everywhere}, added{.blend = AdditiveBlend};
    struct Case {
        const char* name;
        std::vector<const Paint*> paints;
        int calls;
    };
    // All rectangles cover the same place, so a later draw cannot slip past a different one to
    // join an earlier call: plain, valued, plain stays at 3. A clip that covers the whole window
    // still differs from no clip.
    for (const Case& c :
         {Case{"all alike", {&plain, &plain, &plain}, 1}, Case{"several textures", {&plain, &textured, &plain}, 1},
          Case{"equal values", {&valued, &valuedAlike}, 1}, Case{"values or none", {&plain, &valued, &plain}, 3},
          Case{"equal values, own or shared", {&valued, &own}, 1}, Case{"clips", {&clipped, &clipped, &plain}, 2},
          Case{"blends", {&plain, &added}, 2}}) {
        SCOPED_TRACE(c.name);
        const int before = Pass::CallsSoFar();
        {
            Pass pass({});
            for (const Paint* paint : c.paints) pass.Draw(*paint, Everywhere);
        }
        EXPECT_EQ(Pass::CallsSoFar() - before, c.calls);
    }
}

TEST_F(PassTest, EachRectangleOfOneCallHasItsOwnTexture) {
    // Two more than fit into one call.
    std::vector<Texture> textures;
    // The red values of neighbours differ by far more than the tolerance of Near, so a mixed-up
    // texture is noticed. Past 255 the cast wraps, 20 × 13 giving 4, and the check below wraps the
    // same way.
    for (int i = 0; i < static_cast<int>(Shader::MostPictures) + 2; ++i)
        textures.emplace_back(Pixels(1, 1, PixelFormat::Rgba8, {static_cast<uint8_t>(20 * i), 0, 0, 255}));
    const auto placeOf = [](int i) {
        return Rectangle{{static_cast<float>(i % 8), static_cast<float>(i / 8)}, {1, 1}};
    };
    const int before = Pass::CallsSoFar();
    {
        Pass pass({.clear = Black});
        // The vector is complete before the first address is taken, since growing it would move
        // the textures.
        for (int i = 0; const Texture& texture : textures) pass.Draw({.texture = &texture}, placeOf(i++));
    }
    EXPECT_EQ(Pass::CallsSoFar() - before, 2);
    const Pixels picture = window.Read();
    for (int i = 0; i < static_cast<int>(textures.size()); ++i)
        EXPECT_TRUE(Near(picture.At(i % 8, i / 8), {static_cast<uint8_t>(20 * i), 0, 0, 255})) << i;
}

TEST_F(PassTest, ADrawJoinsAnEarlierCallOnlyPastWhatItDoesNotOverlap) {
    const Paint plain, clipped{.clip = Everywhere};
    struct Case {
        const char* name;
        float left;  // of the last rectangle
        int calls;
    };
    // At 3 the last rectangle touches neither of the clipped ones, at 0 to 2 and 6 to 8, so it can
    // join the first plain draw and makes 2 calls. At 6 it lies over the second clipped one and
    // must be drawn after it, which takes a third call. Being 1 wide, it leaves pixel 7 blue in
    // both cases.
    for (const Case& c : {Case{"between the two", 3, 2}, Case{"over the second", 6, 3}}) {
        SCOPED_TRACE(c.name);
        const int before = Pass::CallsSoFar();
        {
            Pass pass({.clear = Color::FromHex(0)});
            pass.Draw(plain, {{0, 0}, {8, 8}});
            pass.Draw(clipped, {{0, 0}, {2, 8}}, {}, Blue8);
            pass.Draw(clipped, {{6, 0}, {2, 8}}, {}, Blue8);
            pass.Draw(plain, {{c.left, 0}, {1, 8}}, {}, Red8);
        }
        EXPECT_EQ(Pass::CallsSoFar() - before, c.calls);
        const Pixels picture = window.Read();
        EXPECT_EQ(picture.At(static_cast<int>(c.left), 4), Red8);
        EXPECT_EQ(picture.At(7, 4), Blue8);
    }
}

TEST_F(PassTest, MeshesStandWhereTheyArePlaced) {
    const std::vector<MeshVertex> corners{
        {.position = {0, 0, 0}, .color = Red8},   {.position = {1, 0, 0}, .color = Red8},
        {.position = {0, 1, 0}, .color = Red8},   {.position = {1, 1, 0}, .color = Green8},
        {.position = {2, 1, 0}, .color = Green8}, {.position = {1, 2, 0}, .color = Green8}};
    Mesh mesh;
    mesh.Fill(corners, std::vector<uint32_t>{0, 1, 2, 3, 4, 5});
    // Scaled by four, the red triangle has its corners at (0, 0), (4, 0) and (0, 4), and the green
    // one at (4, 4), (8, 4) and (4, 8). Pixels (1, 1) and (5, 5) lie inside them.
    const Matrix4 fourfold = Matrix4::Placement({0, 0, 0}, {}, {4, 4, 1});
    {
        Pass pass({.clear = Black});
        pass.Draw({}, {{7, 0}, {1, 1}}, {}, Blue8);
        pass.Draw({}, mesh, fourfold);
        pass.Draw({}, mesh, Matrix4::Placement({4, -4, 0}, {}, {4, 4, 1}), 3, 3);
    }
    const Pixels picture = window.Read();
    EXPECT_EQ(picture.At(1, 1), Red8);
    EXPECT_EQ(picture.At(5, 5), Green8);
    EXPECT_EQ(picture.At(7, 0), Blue8);
    EXPECT_EQ(picture.At(5, 1), Black8);
}

}  // namespace Engine::Gpu
