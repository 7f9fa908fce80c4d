/*
 * Tests the snapshot that a blurred image puts into its material. It is taken with the render
 * camera below the main camera, at half the window's size, and the test reads its pixels back to
 * see when it changes. Taking it again reuses the same texture, and destroying the image gets rid
 * of it.
 */
#include "presentation/behaviours/BlurImage.h"

#include "engine/canvas/Image.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"
#include "engine/gpu/Picture.h"
#include "presentation/BuiltObjects.h"

namespace Tolvar::SDK {
namespace {

/// A base class, so that the window outlives the fixture's textures.
struct WindowForSnapshots {
    Gpu::Window window{{.width = 16, .height = 8, .visible = false}};
};

class BlurImageTest : protected WindowForSnapshots, public BuiltObjects {};

TEST_F(BlurImageTest, KeepsAHalfSizeSnapshotUntilItIsRetakenOrDestroyed) {
    content.Write("blur.json", R"({"type": "Material"})");
    // The values belong to the material, so they show what the image has put there.
    const ShaderValues& values = Assets::Get<Material>("blur")->Values();
    auto& blur = *Build(R"({"components": [{"type": "Rect"}, {"type": "Image", "key": "image", "material": "blur"},
                                           {"type": "BlurImage", "image": "#image"}]})")
                      .Find<BlurImage>();
    EXPECT_TRUE(values.Textures().empty()) << "there is no camera yet";

    SceneObject& view = Build(R"({"tag": "MainCamera", "components": [{"type": "Camera"}], "children": [
        {"name": "RenderCamera", "components": [{"type": "Camera", "enabled": false}]}]})");
    Camera& camera = *view.Child("RenderCamera")->Find<Camera>();
    camera.SetBackground({1, 0, 0, 1});
    blur.SeturTexture();
    ASSERT_EQ(values.Textures().size(), 1);
    const Ref<Texture> snapshot = values.Textures()[0];
    // The window is 16 × 8, so (7, 3) below is the last pixel of the snapshot.
    EXPECT_EQ(snapshot->Picture().Area().size, (Vec2{8, 4}));

    camera.SetBackground({0, 0, 1, 1});
    Step();
    // The background is blue by now, but a frame alone doesn't retake the snapshot.
    EXPECT_EQ(snapshot->Picture().Read().At(7, 3), Gpu::Red8);
    blur.SeturTexture();
    // The old reference sees the new colour, so the texture was drawn over and not replaced.
    EXPECT_EQ(snapshot->Picture().Read().At(7, 3), Gpu::Blue8);

    blur.GetObject().DestroyNow();
    Step();
    EXPECT_FALSE(snapshot);
}

}  // namespace
}  // namespace Tolvar::SDK
