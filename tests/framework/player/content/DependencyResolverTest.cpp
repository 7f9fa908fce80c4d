/*
 * Checks which content packs stay loaded as scenes and profiles change. The wanted labels come
 * from a default list, the current scene and the profile; each load of a profile compares them
 * with what is loaded. Packs log "+" when registered and "-" when unregistered, so the log shows
 * every change and its order. A scene has to be entered before the profile is loaded for its
 * labels to count.
 */
#include "player/content/DependencyResolver.h"

#include "core/config/SceneData.h"
#include "core/Interfaces.h"
#include "player/content/PlayerDependencies.h"
#include "player/content/TestDelivery.h"

namespace Tolvar::SDK {
namespace {

class RegisteredPack final : public Asset, public IRegistrable {
public:
    static void Describe(TypeBuilder<RegisteredPack>& type) { type.Name("RegisteredPack").Base<Asset>(); }
    void Register() override { Log::Info("+{}", Name()); }
    void Unregister() override { Log::Info("-{}", Name()); }
};

class DependencyResolverTest : public testing::Test {
protected:
    DependencyResolverTest() {
        Type::Register<RegisteredPack>();
        for (const std::string name : {"base", "beach", "cave", "pets"}) {
            game.Offer(name + "-pack.json", R"({"type": "RegisteredPack"})", name);
        }
        game.OpenInstalled();
        game.Ship("DependencyResolver.json", R"({"type": "DependencyResolver", "providers": [
            {"type": "DefaultDependenciesProvider", "defaultLabels": ["base"]}, {"type": "PlayerDependenciesProvider"}]})");
        // The fixture's base has already loaded a profile, so a resolver kept from then would hide
        // the file just written.
        Assets::Unload("DependencyResolver");
        game.TakeInfo();
    }

    void EnterScene(const std::string& key, const std::string& labels) {
        // The old scene goes first, so that the new one can become the main instance.
        if (const Ref<SceneData> old = SceneData::InstanceMain()) old->GetObject().DestroyNow();
        game.Spawn<SceneData>(
            fmt::format(R"("key": "{}", "data": {{"dpds": {{"type": "DependencyData", {}}}}})", key, labels));
    }
    static std::string LoadedKeys() {
        std::string keys;
        for (const auto& [key, load] : DependencyResolver::CurrentlyLoaded()) keys += key + ' ';
        return keys;
    }

    TestDelivery game;
};

TEST_F(DependencyResolverTest, FollowsTheSceneAndTheProfile) {
    EnterScene("island", R"("requiredForScene": ["beach", "base"], "addedToProfile": ["pets"])");
    game.Reload();
    // The label base is wanted by both the defaults and the scene, yet its pack is registered
    // once.
    EXPECT_EQ(game.TakeInfo(), "+base-pack\n+beach-pack\n+pets-pack");
    EXPECT_TRUE(PlayerDependencies::Current()->AddSceneDependency("cave"));
    EXPECT_FALSE(PlayerDependencies::Current()->AddSceneDependency("cave"));
    const ProfileDictionary saved = game.Save();
    EXPECT_EQ(saved.at("dpds"), R"({"req":["pets"]})");
    // A scene dependency is saved under the scene's key, so it returns only with that scene.
    EXPECT_EQ(saved.at("dpds_island"), R"({"req":["cave"]})");

    game.Get().Unload();
    EnterScene("town", R"("requiredForScene": [])");
    game.Load(saved);
    // The defaults keep base and the profile keeps pets, so only beach goes. No line for cave
    // appears, since adding it had not loaded it yet.
    EXPECT_EQ(game.TakeInfo(), "-beach-pack");
    EXPECT_FALSE(Assets::Get<Asset>("beach-pack"));

    game.Get().Unload();
    EnterScene("island", R"("requiredForScene": [])");
    game.Load(saved);
    EXPECT_EQ(LoadedKeys(), "base cave pets ");
    game.Load({});
    EXPECT_EQ(LoadedKeys(), "base ");
}

TEST_F(DependencyResolverTest, TakesOnlyCataloguedLabelsFromASave) {
    game.Ship("inside.json", R"({"type": "RegisteredPack"})");
    game.Write("outside.json", R"({"type": "RegisteredPack"})");
    // Neither a path out of the content folder nor the name of a shipped file is a label, so both
    // are passed over. Blank text must not stop the load either.
    game.Load({{"dpds", R"({"req": ["../outside", "inside", "cave"]})"}, {"dpds_", "  "}});
    EXPECT_EQ(LoadedKeys(), "base cave ");
}

TEST_F(DependencyResolverTest, AFailureDoesNotHoldUpTheProfile) {
    EnterScene("town", R"("requiredForScene": ["desert"])");
    game.Reload();
    EXPECT_THAT(game.TakeLog(), testing::HasSubstr("The content desert can't be loaded"));
    game.Reload();
    // The failed label stays among the loaded keys, so the next load doesn't report it again.
    EXPECT_EQ(game.TakeLog(), "");

    game.Load({{"dpds", R"({"req": ["cave", 5]})"}});
    EXPECT_THAT(game.TakeLog(), testing::HasSubstr("not a text"));
    EXPECT_TRUE(game.Get().Loaded());
    // One entry that isn't a text discards the whole list, so cave is missing too.
    EXPECT_EQ(LoadedKeys(), "base desert ");
}

TEST_F(DependencyResolverTest, RunsOverlappingValidationsInTurn) {
    // The first validation is still running when the second starts; even so, the pack is
    // registered only once.
    DependencyResolver::ValidateLoadedDependencies();
    game.Finish(DependencyResolver::ValidateLoadedDependencies());
    EXPECT_EQ(game.TakeInfo(), "+base-pack");
}

}  // namespace
}  // namespace Tolvar::SDK
