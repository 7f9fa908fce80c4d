/*
 * Tests the vertices, colours and triangles that images and labels produce, and when they produce
 * them anew. A test sets up a graphic, lets engine.Step build it and reads Mesh(), whose positions
 * are relative to the graphic itself. Filled pictures are judged by two helpers, one for the area
 * and one for single points, so those tests don't depend on how a shape is cut into triangles.
 */
#include "engine/canvas/Graphic.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Outline.h"
#include "engine/canvas/Shadow.h"
#include "engine/canvas/TestCanvas.h"

namespace Engine {
namespace {

using GraphicTest = CanvasTest;

/// The area of all triangles.
float AreaOf(const GraphicMesh& mesh) {
    float area = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const Vec3 a = mesh.vertices[mesh.indices[i]].position;
        const Vec3 side = mesh.vertices[mesh.indices[i + 1]].position - a;
        // Half the length of the cross product is the area whichever way the triangle turns; parts
        // that overlap count twice.
        area += Cross(side, mesh.vertices[mesh.indices[i + 2]].position - a).Length() / 2;
    }
    return area;
}

bool Covers(const GraphicMesh& mesh, Vec3 point) {
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        int sides = 0;
        for (size_t k = 0; k < 3; ++k) {
            const Vec3 a = mesh.vertices[mesh.indices[i + k]].position;
            const Vec3 b = mesh.vertices[mesh.indices[i + (k + 1) % 3]].position;
            // A point is inside if it lies on the same side of all three edges, so the sum is 3 or
            // -3 depending on the triangle's direction. A point exactly on an edge counts as being
            // on the negative side.
            sides += Cross(b - a, point - a).z > 0 ? 1 : -1;
        }
        if (sides == 3 || sides == -3) return true;
    }
    return false;
}

TEST_F(GraphicTest, AFillShowsItsShareOfThePicture) {
    using enum Image::Fill;
    struct Case {
        const char* name;
        Image::Fill fill;
        float amount, start;
        Vec3 shown, hidden;
    };
    // The picture reaches from -30 to 30 and from -25 to 25. Filled to the right by 0.3 it shows
    // 18 units, up to x = -12, so -25 is covered and -10 is not. Start angles run clockwise from
    // the top: 90 is the right and 180 the bottom, where the last case leaves a gap of 18 degrees
    // on the right-hand side.
    for (const Case& c : {
             Case{"to the right", ToRight, 0.3f, 0, {-25, 1, 0}, {-10, 1, 0}},
             Case{"to the left", ToLeft, 0.3f, 0, {25, 1, 0}, {10, 1, 0}},
             Case{"up", Up, 0.6f, 0, {0, 5, 0}, {0, 15, 0}},
             Case{"down", Down, 0.6f, 0, {0, -5, 0}, {0, -15, 0}},
             Case{"a quarter clockwise", Clockwise, 0.25f, 0, {10, 5, 0}, {-10, 5, 0}},
             Case{"three quarters clockwise", Clockwise, 0.75f, 0, {-10, -5, 0}, {-10, 5, 0}},
             Case{"a quarter back from the right", CounterClockwise, 0.25f, 90, {10, 5, 0}, {10, -5, 0}},
             Case{"nearly all", Clockwise, 0.95f, 180, {-1, -20, 0}, {1, -20, 0}},
         }) {
        SCOPED_TRACE(c.name);
        auto& image = Add<Image>("bar", root, {}, {60, 50});
        image.SetFill(c.fill, c.start);
        image.SetFillAmount(c.amount);
        engine.Step();
        EXPECT_TRUE(Covers(image.Mesh(), c.shown)) << AreaOf(image.Mesh());
        EXPECT_FALSE(Covers(image.Mesh(), c.hidden)) << AreaOf(image.Mesh());
        // This relies on the straight fills standing before Clockwise in the enum. A share of the
        // turn is not the same share of the area: the missing 18 degrees cut off about 102, while
        // 5 percent of 3000 is 150. Hence the wide tolerance.
        const bool isStraight = c.fill < Clockwise;
        EXPECT_NEAR(AreaOf(image.Mesh()), 60 * 50 * c.amount, isStraight ? 0.1 : 60);
        image.GetObject().DestroyNow();
    }
}

TEST_F(GraphicTest, ASpriteKeepsItsEdgesAndItsShape) {
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(100, 50));
    const Owned<Sprite> panel = Sprite::Make(*texture, {{0, 0}, {100, 50}}, 200, {}, {10, 10, 20, 10});
    const Owned<Sprite> icon = Sprite::Make(*texture);
    auto& image = Add<Image>("image", root, {}, {300, 300});
    image.SetSprite(panel);
    engine.Step();
    // Twice as fine as a unit: the left edge takes 5 units of the width, and a tenth of the texture.
    EXPECT_EQ(image.Mesh().vertices.size(), 36);
    EXPECT_EQ(image.Mesh().vertices[1].position, (Vec3{-145, -150, 0}));
    EXPECT_EQ(image.Mesh().vertices[1].uv, (Vec2{0.1f, 0}));

    // Without room for the edges they shrink, but the corners stay as round as they were.
    image.Find<Rect>()->SetSize({300, 5});
    engine.Step();
    // The lower and upper edges want 5 units each but have 5 together, so they are halved. The
    // left edge is halved with them, from 5 to 2.5, although there is width enough.
    EXPECT_EQ(image.Mesh().vertices[1].position, (Vec3{-147.5f, -2.5f, 0}));

    image.Find<Rect>()->SetSize({300, 300});
    image.SetSprite(icon);
    image.SetKeepsShape(true);
    engine.Step();
    // The picture is twice as wide as high, so a width of 300 allows a height of 150, in the
    // middle of the square.
    EXPECT_EQ(image.Mesh().Extent(), (Rectangle{{-150, -75}, {300, 150}}));
}

TEST_F(GraphicTest, EffectsEditEachNewMesh) {
    struct Bend final : MeshEffect {
        // This adds to what it finds, so a mesh edited twice would be off by 14 instead of 7.
        void EditMesh(GraphicMesh& mesh) override { mesh.vertices[0].position.x += 7; }
    };
    auto& image = Add<Image>("image", root);
    auto& bend = image.GetObject().Add<Bend>();
    auto& shadow = image.GetObject().Add<Shadow>();
    shadow.SetShift({3, -4});
    shadow.SetColor({0, 0, 1, 0.5f});
    image.SetColor({1, 1, 1, 0.5f});
    engine.Step();
    const GraphicMesh& mesh = image.Mesh();
    ASSERT_EQ(mesh.vertices.size(), 8);
    EXPECT_EQ(mesh.vertices[0].position, (Vec3{-43, -50, 0}));
    // The shadow copies the corner already bent: -43 + 3 and -50 - 4. Its alpha is multiplied by
    // the image's, and 0.5 * 0.5 * 255 rounds to 64.
    EXPECT_EQ(mesh.vertices[4].position, (Vec3{-40, -54, 0}));
    EXPECT_EQ(mesh.vertices[4].color, (Color8{0, 0, 255, 64}));
    EXPECT_EQ(mesh.indices.front(), 4) << "the shadow is drawn first";

    bend.SetEnabled(false);
    shadow.SetEnabled(false);
    // The new mesh starts from the plain picture, so nothing of the earlier edits is left. The
    // reference taken above shows it too.
    image.MarkMesh();
    engine.Step();
    EXPECT_EQ(mesh.vertices.size(), 4);
    EXPECT_EQ(mesh.vertices[0].position, (Vec3{-50, -50, 0}));
}

TEST_F(GraphicTest, ALabelHasFourVerticesForEachVisibleLetterInItsRectangle) {
    auto& label = Add<Label>("label", root, {100, 100}, {200, 50});
    label.SetText("Моя <b>фе</b>рма");
    label.SetColor({1, 0, 0, 0});
    engine.Step();
    // Three letters and five make eight; the space and the tags take no vertices.
    EXPECT_EQ(label.Mesh().vertices.size(), 8 * 4);
    EXPECT_EQ(label.Mesh().indices.size(), 8 * 6);
    const Rectangle extent = label.Mesh().Extent();
    EXPECT_NEAR(extent.Center().x, 0, 2);
    EXPECT_NEAR(extent.size.x, label.PreferredWidth(), 3);
    EXPECT_GT(extent.Bottom(), -25);
    EXPECT_LT(extent.Top(), 25);
}

TEST_F(GraphicTest, ATextIsSetForItsSizeOnTheScreenOnceThatRests) {
    auto& label = Add<Label>("label", root);
    label.SetText("12");
    SceneObject& object = label.GetObject();
    object.SetLocalScale({0.1f, 0.1f, 1});
    engine.Step();
    const int builds = Graphic::BuildsSoFar();
    const auto width = [&] { return label.Mesh().Extent().size.x; };
    const float usual = width();
    // The scale grows from 0.2 to 2 with a change in each step, so it never rests and the old mesh
    // has to serve, with exactly the same width.
    for (int i = 2; i <= 20; ++i) {
        const float scale = 0.1f * static_cast<float>(i);
        object.SetLocalScale({scale, scale, 1});
        engine.Step();
        EXPECT_EQ(width(), usual);
    }
    EXPECT_EQ(Graphic::BuildsSoFar(), builds);
    engine.Step(3);
    EXPECT_EQ(Graphic::BuildsSoFar(), builds + 1);
    // Letters set for another size may differ a little in width, so this one is not exact.
    EXPECT_NEAR(width(), usual, 1);
}

}  // namespace
}  // namespace Engine
