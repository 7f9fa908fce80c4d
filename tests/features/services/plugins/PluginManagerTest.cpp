/*
 * Checks when plugins start, which ones start, and that they are shut down with their manager.
 * Plugins come in two forms, assets in the Plugins folder and child objects with guard components,
 * and both write to one global journal, so a single string shows what ran and in which order.
 * Nothing may start before the profile is first loaded, and later loads must not start anything
 * again.
 */
#include "services/plugins/PluginManager.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {

namespace {

// Global because the plugins are created from JSON and can't be handed a reference. The test
// clears it before use.
std::string pluginJournal;

struct JournalPluginAsset final : ScriptablePlugin {
    static void Describe(TypeBuilder<JournalPluginAsset>& type) {
        type.Name("JournalPluginAsset").Base<ScriptablePlugin>();
    }
    void Initialize() override {
        pluginJournal += '+' + AssetId() + ' ';
        // Throws after the entry is written, so the journal shows the attempt and the log shows
        // the failure.
        if (AssetId().ends_with("broken")) throw std::runtime_error("broken plugin");
    }
    void Dispose() override { pluginJournal += '-' + AssetId() + ' '; }
};

struct JournalPluginPart final : Component {
    static void Describe(TypeBuilder<JournalPluginPart>& type) { type.Name("JournalPluginPart").Base<Component>(); }
    void OnCreate() override { pluginJournal += Name() + ' '; }
};

}  // namespace

TEST(PluginManager, StartsThePluginsOfThisPlatformAfterTheFirstLoadOnly) {
    TestServices game;
    // The JSON below refers to both types by name, so they are registered before it is read.
    Type::Register<JournalPluginAsset>();
    Type::Register<JournalPluginPart>();
    pluginJournal.clear();
    Files::MakeFolder(game.content / "Plugins");
    for (const char* file : {"Plugins/broken.json", "Plugins/sound.json"})
        game.Write(file, R"({"type": "JournalPluginAsset"})");
    const auto child = [](const char* name, const char* guard) {
        return fmt::format(R"({{"name": "{}", "components": [{}, {{"type": "JournalPluginPart", "key": "{}"}}]}})",
                           name, guard, name);
    };
    game.Write("plugins.json",
               fmt::format(R"({{"object": {{"components": [{{"type": "PluginManager"}}], "children": [{}]}}}})",
                           fmt::join({child("everywhere", R"({"type": "Plugin"})"),
                                      child("nowhere", R"({"type": "Plugin", "platforms": []})"),
                                      child("here", R"({"type": "Plugin", "platforms": ["IOS", "ANDROID"]})"),
                                      child("off", R"({"type": "ClassTurner", "actionType": "Deactivate"})"),
                                      child("whole", R"({"type": "ClassTurner", "actionType": "Destruy",
                                                         "_object": "#whole"})")},
                                     ", ")));
    SceneObject& manager = Assets::Get<Template>("plugins")->Spawn();
    game.Step();
    EXPECT_EQ(pluginJournal, "");

    // Two reloads, but one set of entries is expected. "nowhere" has an empty platform list and
    // "off" is deactivated, so neither reaches OnCreate; the broken plugin must not keep "sound"
    // or the children from starting.
    game.Reload();
    game.Reload();
    // Emptying the journal here leaves only the shutdown entries for the last check.
    EXPECT_EQ(std::exchange(pluginJournal, {}), "+Plugins/broken +Plugins/sound whole here everywhere ");
    EXPECT_NE(game.TakeLog().find("broken plugin"), std::string::npos);
    EXPECT_TRUE(game.Get().Loaded());
    EXPECT_EQ(manager.Children().size(), 4);

    manager.DestroyNow();
    // Dispose is also called on the plugin whose Initialize threw.
    EXPECT_EQ(pluginJournal, "-Plugins/broken -Plugins/sound ");
}

}  // namespace Tolvar::SDK
