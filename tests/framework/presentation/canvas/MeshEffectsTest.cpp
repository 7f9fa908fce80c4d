/*
 * Checks effects that change the mesh of a canvas image after it is built, by comparing corner
 * positions, texture coordinates, colours and counts with numbers worked out by hand. Effects are
 * added by type name and filled from JSON or field lists, then a step builds the mesh. The images
 * lie around the middle of their object, so one of 100 units reaches from -50 to 50. Fill is
 * tested apart, since it depends on the canvas and on where the image is, and also for how often
 * it causes a build.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/input/Screen.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "presentation/canvas/Fill.h"
#include "presentation/Types.h"

namespace Tolvar::SDK {
namespace {

class MeshEffectsTest : public CanvasTest {
protected:
    // The types have to be registered before Type::Find can look an effect up by its name.
    MeshEffectsTest() { RegisterPresentationTypes(); }

    /// The mesh of an image of 100 × 100 units with an effect, as files describe that.
    const GraphicMesh& MeshWith(std::string_view effect, std::string_view fields) {
        // Each call adds an image of its own, so a mesh from an earlier call is not touched by the
        // next effect. The reference is good as long as that image exists.
        auto& image = Add<Image>("image", root);
        FieldContext context;
        ReadFields(image.GetObject().Add(*Type::Find(effect)), *Json::Read(fields).Map(), context);
        // The mesh is built in the step, so the fields have to be set before it.
        engine.Step();
        return image.Mesh();
    }
};

TEST_F(MeshEffectsTest, MoveTheCornersAndTurnThePicture) {
    struct Case {
        const char *name, *effect, *fields;
        Vec2 Gpu::Vertex::* uv;     // null: the places count
        std::vector<Vec2> corners;  // from the lower left counter-clockwise
    };
    // In the wave each side moves as a whole: the right one by 15 · sin(-0.4), about -5.84, and
    // the left one by 15 · sin(3.6), about -6.64.
    const float right = 15 * std::sin(-0.4f), left = 15 * std::sin(-0.4f + 4);
    // The first measure of heelX is for the right half and the second for the left: 50 · 0.1 moves
    // the right corners by 5, 50 · 0.2 the left ones by 10, with top and bottom going opposite
    // ways. The first of heelY is for the top and uses the x already moved: 50 + 55 · 0.1 = 55.5
    // and 50 - 60 · 0.1 = 44. Texture corners come to lie 0.5 from the middle, 0.5 - 0.5 · cos 45°
    // = 0.146447, and 45 degrees turn them counter-clockwise, the lower left one to (0.5, 0).
    for (const Case& c : {
             Case{"halves that slant by measures of their own",
                  "Heeling",
                  R"({"heelX": [0.1, 0.2]})",
                  nullptr,
                  {{-40, -50}, {45, -50}, {55, 50}, {-60, 50}}},
             Case{"upwards, from where they have come to sideways",
                  "Heeling",
                  R"({"heelX": [0.1, 0.2], "heelY": [0.1, 0]})",
                  nullptr,
                  {{-40, -50}, {45, -50}, {55, 55.5f}, {-60, 44}}},
             Case{"along a wave",
                  "Radios",
                  "{}",
                  nullptr,
                  {{-50, -50 + left}, {50, -50 + right}, {50, 50 + right}, {-50, 50 + left}}},
             Case{"onto the ellipse within the picture",
                  "RotateUV",
                  "{}",
                  &Gpu::Vertex::uv,
                  {{0.146447f, 0.146447f}, {0.853553f, 0.146447f}, {0.853553f, 0.853553f}, {0.146447f, 0.853553f}}},
             Case{"an eighth of a turn",
                  "RotateUV",
                  R"({"angle": 45})",
                  &Gpu::Vertex::uv,
                  {{0.5f, 0}, {1, 0.5f}, {0.5f, 1}, {0, 0.5f}}},
         }) {
        SCOPED_TRACE(c.name);
        std::vector<Vec2> corners;
        for (const Gpu::Vertex& vertex : MeshWith(c.effect, c.fields).vertices) {
            corners.push_back(c.uv != nullptr ? vertex.*c.uv : Vec2{vertex.position.x, vertex.position.y});
        }
        // Without this the loop could read past the end, and an effect that adds vertices would go
        // unnoticed.
        ASSERT_EQ(corners.size(), 4);
        for (size_t i = 0; i < 4; ++i)
            EXPECT_LT(Distance(corners[i], c.corners[i]), 1e-3f) << corners[i].x << ' ' << corners[i].y;
    }
}

TEST_F(MeshEffectsTest, ColourAlongAnAxis) {
    const Color8 red{255, 0, 0, 255}, blue{0, 0, 255, 255}, between{127, 0, 127, 255};
    struct Case {
        const char *name, *effect, *fields;
        Color8 lowerLeft, upperLeft, upperRight;
    };
    // With an offset of 0.5 the top has come halfway from red to blue, and 127.5 is cut to 127.
    // The bottom would be past the end colour and stays blue. In the horizontal case the start
    // colour is on the right.
    for (const Case& c : {
             Case{"top to bottom", "Gradient", R"({"topColor": "#ff0000", "bottomColor": "#0000ff"})", blue, red, red},
             Case{"the same, half a picture further", "Gradient2",
                  R"({"offset": 0.5, "startColor": "#ff0000", "endColor": "#0000ff"})", blue, between, between},
             Case{"right to left", "Gradient2",
                  R"({"gradientType": "Horizontal", "startColor": "#ff0000", "endColor": "#0000ff"})", blue, blue, red},
         }) {
        SCOPED_TRACE(c.name);
        const GraphicMesh& mesh = MeshWith(c.effect, c.fields);
        // Corners run counter-clockwise from the lower left, so 3 is the upper left and 2 the
        // upper right.
        EXPECT_EQ(mesh.vertices[0].color, c.lowerLeft);
        EXPECT_EQ(mesh.vertices[3].color, c.upperLeft);
        EXPECT_EQ(mesh.vertices[2].color, c.upperRight);
    }
}

TEST_F(MeshEffectsTest, LeaveAGraphicAloneThatShowsNothing) {
    auto& image = Add<Image>("image", root);
    image.SetFill(Image::Fill::Up);
    // A fill of nothing leaves no triangles. All the effects then sit on this one image and must
    // cope with an empty mesh without logging.
    image.SetFillAmount(0);
    for (const char* effect : {"Fill", "Gradient", "Gradient2", "Heeling", "Radial", "Radios", "RotateUV"}) {
        image.GetObject().Add(*Type::Find(effect));
    }
    engine.Step();
    EXPECT_TRUE(image.Mesh().indices.empty());
    EXPECT_EQ(engine.TakeLog(), "");
}

TEST_F(MeshEffectsTest, RadialShowsAStripInTheSameBounds) {
    const GraphicMesh& arc = MeshWith("Radial", R"({"segments": 2, "angle": 90, "offset": 0.5})");
    // Two segments have three edges of two vertices each, and two triangles per segment make 12
    // indices. Even vertices are on the inner edge, at 0.5 · 50 = 25, and odd ones on the outer,
    // at 50. Vertex 5 ends the quarter circle at the top, and vertex 3 is halfway along, so its u
    // is 0.5.
    ASSERT_EQ(arc.vertices.size(), 6);
    EXPECT_EQ(arc.indices.size(), 4 * 3);
    EXPECT_EQ(arc.vertices[0].position, (Vec3{25, 0, 0}));
    EXPECT_EQ(arc.vertices[1].position, (Vec3{50, 0, 0}));
    EXPECT_EQ(arc.vertices[5].position, (Vec3{0, 50, 0}));
    EXPECT_EQ(arc.vertices[3].uv, (Vec2{0.5f, 1}));

    // Points given in the fields replace the arc. Positions run from 0 to 1 across the image, so
    // (1, 0.5) becomes (50, 0), while texture coordinates are used as they are.
    const GraphicMesh& own = MeshWith("Radial", R"({"normalizedPos": [[0, 0], [0, 1], [1, 0.5], [1, 1]],
                                                    "normalizedUV": [[0, 0], [0, 1], [0.5, 0], [0.5, 1]]})");
    ASSERT_EQ(own.vertices.size(), 4);
    EXPECT_EQ(own.vertices[2].position, (Vec3{50, 0, 0}));
    EXPECT_EQ(own.vertices[2].uv, (Vec2{0.5f, 0}));
}

TEST_F(MeshEffectsTest, FillCoversTheRestOfTheCanvas) {
    // Ten pixels a side put the middle of the first at 0.05 and that of the last at 0.95.
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(10, 10));
    const Owned<Sprite> sprite = Sprite::Make(*texture);
    struct Case {
        const char* name;
        Vec2 size, position;
        float borders;
        size_t quads;
        Rectangle covered;  // around the object's place
    };
    // The canvas is 1280 × 720. An image as tall as that needs a quad only to the left and right,
    // so 3 with its own; one that is short both ways gets a ring of eight. The margin here adds 75
    // units on each side: 1280 + 150 and 720 + 150. For the image at (40, 10) the canvas begins at
    // -640 - 40 = -680 and -360 - 10 = -370, as the mesh is relative to the object.
    for (const Case& c : {
             Case{"covers all itself", {1280, 720}, {}, 0, 1, {{-640, -360}, {1280, 720}}},
             Case{"as tall as the canvas", {800, 720}, {}, 0, 3, {{-640, -360}, {1280, 720}}},
             Case{"with a margin", {1280, 720}, {}, 1, 9, {{-715, -435}, {1430, 870}}},
             Case{"out of the middle", {100, 100}, {40, 10}, 0, 9, {{-680, -370}, {1280, 720}}},
         }) {
        SCOPED_TRACE(c.name);
        auto& image = Add<Image>("image", root, c.position, c.size);
        image.SetSprite(sprite);
        FieldContext context;
        ReadFields(image.GetObject().Add<Fill>(), {{"ownerImage", Ref(&image)}, {"borders", c.borders}}, context);
        engine.Step();
        EXPECT_EQ(image.Mesh().vertices.size(), c.quads * 4);
        EXPECT_EQ(image.Mesh().Extent(), c.covered);
        // All that was added repeats the middle of an outermost pixel.
        for (size_t i = 4; i < image.Mesh().vertices.size(); ++i) {
            const Vec2 uv = image.Mesh().vertices[i].uv;
            EXPECT_TRUE(uv.x == 0.05f || uv.x == 0.95f || uv.y == 0.05f || uv.y == 0.95f) << uv.x << ' ' << uv.y;
        }
        image.GetObject().DestroyNow();
    }
}

TEST_F(MeshEffectsTest, FillIsBuiltAnewOnlyWhenMuchHasChanged) {
    auto& image = Add<Image>("image", root);
    FieldContext context;
    auto& fill = image.GetObject().Add<Fill>();
    // The first two steps let builds that are already due happen before the count is taken. The
    // counter belongs to all graphics, so only the difference says anything.
    const auto buildsAfter = [&](auto&& change) {
        engine.Step(2);
        const int before = Graphic::BuildsSoFar();
        change();
        engine.Step(2);
        return Graphic::BuildsSoFar() - before;
    };
    const auto moveBy = [&](float x) {
        return [&image, x] { image.GetObject().SetPosition(image.GetObject().Position() + Vec3{x, 0, 0}); };
    };
    ReadFields(fill, {{"ownerImage", Ref(&image)}, {"borders", 10.0f}}, context);
    EXPECT_EQ(buildsAfter(moveBy(6)), 0);
    // Moves add up from the last build: 6 units alone are let pass, but 12 lead to one build.
    EXPECT_EQ(buildsAfter(moveBy(6)), 1) << "both ways together";
    EXPECT_EQ(buildsAfter([] { Screen::Resize({1000, 1000}); }), 1) << "the canvas has another shape";
    ReadFields(fill, {{"borders", 0.0f}}, context);
    // The new borders may cause a build themselves, which falls into the steps before the count.
    // After that an unmoved image must not be built again.
    EXPECT_EQ(buildsAfter([] {}), 0) << "nothing moves";
}

}  // namespace
}  // namespace Tolvar::SDK
