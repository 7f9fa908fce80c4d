/*
 * Watches which picture a GifSprite shows after each tenth of a second while it is played,
 * stopped, switched off or given awkward frames. Banner sets up three pictures of different length
 * and turns what is seen into a string of their numbers. Play moves on to the next picture at
 * once, so a fresh start shows picture 1 and not 0.
 */
#include "presentation/images/GifSprite.h"

#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

/// Three pictures for 0.1, 0.2 and 0.3 seconds.
struct Banner {
    Banner() {
        for (const float seconds : {0.1f, 0.2f, 0.3f}) {
            pictures.push_back(MakeOwned<Texture>());
            gif.Textures.push_back({pictures.back().Get(), seconds});
        }
        gif.image = &gif.GetObject().Add<TextureImage>();
    }
    /// Returns the number of the picture after each tenth of a second.
    std::string Watch(int tenths) {
        std::string seen;
        for (int i = 0; i < tenths; ++i) {
            // The millionth carries each step just past the tenth, so that rounding cannot leave a
            // change of picture for the next step.
            engine.Step(1, 0.1 + 1e-6);
            for (size_t k = 0; k < pictures.size(); ++k) {
                if (gif.image->GetTexture() == pictures[k].Get()) seen += std::to_string(k);
            }
        }
        return seen;
    }

    // Members are made in the order of their declaration, so the engine exists before the banner
    // is created.
    TestEngine engine;
    std::vector<Owned<Texture>> pictures;
    GifSprite& gif = SceneObject::Create("banner").Add<GifSprite>();
};

TEST(GifSprite, ShowsEachPictureForItsTime) {
    Banner banner;
    banner.gif.Play();
    banner.gif.Play();
    // Picture 1 begins at once and lasts 0.2 seconds, so it is seen at 0.1 and has given way to 2
    // at 0.2. The second Play must not move on again, or the string would begin with 2.
    EXPECT_EQ(banner.Watch(12), "122201122201");
    banner.gif.Stop();
    EXPECT_EQ(banner.Watch(5), "11111");
    banner.gif.Play();
    // Playing again goes from 1 to 2, which has its full 0.3 seconds before 0 follows.
    EXPECT_EQ(banner.Watch(3), "220");
}

TEST(GifSprite, GoesOnWhenItIsBack) {
    Banner banner;
    banner.gif.Play();
    banner.gif.GetObject().SetActive(false);
    EXPECT_EQ(banner.Watch(5), "11111");
    banner.gif.GetObject().SetActive(true);
    EXPECT_EQ(banner.Watch(3), "220");
}

TEST(GifSprite, NeverHoldsTheGameUp) {
    Banner banner;
    // A step of 0.1 seconds would hold 200 such frames, but the picture moves on by only one per
    // step.
    for (GifSprite::Frame& frame : banner.gif.Textures) frame.seconds = 0.0005f;
    banner.gif.Play();
    EXPECT_EQ(banner.Watch(4), "2012");
    banner.gif.Stop();
    banner.gif.Textures.clear();
    banner.Watch(1);
    banner.gif.Play();
    // With no pictures Play must not start at all.
    EXPECT_FALSE(banner.gif.Playing());
}

}  // namespace
}  // namespace Tolvar::SDK
