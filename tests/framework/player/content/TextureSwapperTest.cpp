/*
 * Checks that a material's texture can be replaced by a downloaded one and put back. Swappers act
 * on one shared material while enabled. Loading takes several steps, so Shown runs the game for a
 * while before it reads the texture's name. The last tests cover failed loads and references to a
 * component of a template.
 */
#include "player/content/TextureSwapper.h"

#include "engine/gpu/Pixels.h"
#include "player/content/AssetReferences.h"
#include "player/content/TestDelivery.h"

namespace Tolvar::SDK {
namespace {

class TextureSwapperTest : public testing::Test {
protected:
    TextureSwapperTest() {
        Gpu::Pixels(2, 2).SavePng(game.folder / "picture.png");
        // All textures share the same pixels, as the tests tell them apart by name only.
        const std::string picture = Files::ReadText(game.folder / "picture.png");
        game.Offer("snow.png", picture);
        game.Offer("leaves.png", picture);
        game.OpenInstalled();
        game.Ship("grass.png", picture);
        game.Ship("ground.json", R"({"type": "Material", "texture": "grass.png"})");
        ground = Assets::Get<Material>("ground");
    }

    TextureSwapper& Swap(const std::string& texture) {
        return game.Spawn<TextureSwapper>(R"("Material": "ground", "SwapTo": ")" + texture + '"');
    }
    std::string Shown() {
        game.Step(20);
        return ground->GetTexture()->Name();
    }

    TestDelivery game;
    Ref<Material> ground;
};

TEST_F(TextureSwapperTest, RestoresTheTextureWhenTheLastOwnerLetsGo) {
    TextureSwapper& winter = Swap("snow.png");
    EXPECT_EQ(Shown(), "snow");
    TextureSwapper& autumn = Swap("leaves.png");
    EXPECT_EQ(Shown(), "leaves");
    // The newer swap stays in force when the older owner lets go. The original returns with the
    // last one, and both replacements are then unloaded.
    winter.SetEnabled(false);
    EXPECT_EQ(Shown(), "leaves");
    autumn.SetEnabled(false);
    EXPECT_EQ(Shown(), "grass");
    EXPECT_FALSE(Assets::Get<Texture>("snow.png") || Assets::Get<Texture>("leaves.png"));
}

TEST_F(TextureSwapperTest, CanBeSwitchedWhileItLoads) {
    TextureSwapper& winter = Swap("snow.png");
    winter.SetEnabled(false);
    EXPECT_EQ(Shown(), "grass");
    // No steps run between the switches, so unfinished loads overlap and only the last state may
    // count.
    for (const bool isEnabled : {true, false, true}) winter.SetEnabled(isEnabled);
    EXPECT_EQ(Shown(), "snow");
}

TEST_F(TextureSwapperTest, ReportsEveryFailure) {
    std::vector<bool> results;
    const auto missing = MakeShared<AssetReferenceTexture>("lava.png");
    // The second round uses the same reference, to show that an earlier failure doesn't silence
    // the next report or its callback.
    for (int i = 0; i < 2; ++i) {
        TextureSwapUtility::SwapTextureInMaterial(
            ground, missing, Action<bool>(&game.Get(), [&](bool isSuccess) { results.push_back(isSuccess); }));
        EXPECT_EQ(Shown(), "grass");
        EXPECT_EQ(game.TakeLog(),
                  "There was a problem during the swapping (there is no content under the key lava.png).");
    }
    EXPECT_THAT(results, testing::ElementsAre(false, false));
}

TEST(AssetReferenceComponent, FindsItsComponentOnTheTemplatesRoot) {
    TestDelivery game;
    // The wanted component comes second on the root, so taking the first one would not do.
    game.Offer("swapper.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "TextureSwapper"}]}})");
    game.OpenInstalled();
    AssetReferenceComponentValue<TextureSwapper> reference("swapper");
    reference.Load();
    // Load only starts the loading, so there is no component until the game has stepped.
    EXPECT_FALSE(reference.GetComponent());
    game.Step(20);
    EXPECT_TRUE(reference.GetComponent());
}

}  // namespace
}  // namespace Tolvar::SDK
