/*
 * Checks the shipped content and the samples as data: references, view bindings, type names, icons
 * and window classes. Each test starts its own engine, registers the types and then sets the
 * content folders, from which the assets are read. Folder lists are joined with a colon, and the
 * two full checks append a temporary folder that holds the delivered atlases.
 */
#include <filesystem>
#include <set>

#include "core/config/IconManager.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ContentFolders.h"
#include "engine/assets/Template.h"
#include "engine/drawing/Sprite.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/TestEngine.h"
#include "engine/text/Split.h"
#include "game/Types.h"
#include "gui/binding/BindLabel.h"
#include "gui/windows/WindowBase.h"
#include "samples/Types.h"

namespace Game {
namespace {

/// A content folder with the delivered atlases, so that references into them are checked too.
struct DeliveredAsShipped : Engine::TemporaryFolder {
    DeliveredAsShipped() {
        // A link avoids copying the atlases. Its name matters, because asset ids such as
        // "atlas/ui#clock" start with it.
        std::filesystem::create_directory_symlink(Engine::ContentFolders::Installed("delivery/atlas"), path + "/atlas");
    }
};

TEST(Content, HasNoMistakes) {
    Engine::TestEngine engine;
    RegisterGameTypes();
    const DeliveredAsShipped delivered;
    Engine::Assets::SetFolders(Engine::ContentFolders::Shipped() + ':' + delivered.path);
    EXPECT_THAT(Engine::Assets::CheckContent(), testing::IsEmpty());
    for (const auto& layout : Engine::Assets::GetAll<Engine::Template>("")) {
        // The search for mistakes in bindings is told whether the layout is a whole scene or a
        // template.
        const bool isScene = layout->AssetId().starts_with("scenes/");
        EXPECT_THAT(Tolvar::SDK::BoundView::FindMistakes(layout->Root(), isScene), testing::IsEmpty())
            << layout->AssetId();
    }
}

TEST(SampleContent, HasNoMistakes) {
    Engine::TestEngine engine;
    Samples::RegisterSampleTypes();
    const DeliveredAsShipped delivered;
    Engine::Assets::SetFolders(Engine::ContentFolders::WithSamples() + ':' + delivered.path);
    EXPECT_THAT(Engine::Assets::CheckContent(), testing::IsEmpty());
}

TEST(Content, QualifiesATypeOnlyWhereItsNameIsAmbiguous) {
    Engine::TestEngine engine;
    // With the sample types registered, a short name is judged against them as well.
    Samples::RegisterSampleTypes();
    constexpr std::string_view Key = R"("type": ")";
    const std::string folder(Engine::SplitAt(Engine::ContentFolders::Shipped(), ':').first);
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.path().extension() != ".json") continue;
        const std::string text = Engine::Files::ReadText(file.path());
        // The search resumes behind each match, so a file with several types has all of them
        // checked.
        for (size_t at = 0; (at = text.find(Key, at)) != std::string::npos;) {
            at += Key.size();
            const std::string name = text.substr(at, text.find('"', at) - at);
            // "A.B" becomes "B". Without a dot, rfind returns npos, and npos + 1 wraps to 0, so
            // the whole name is kept.
            const std::string shortName = name.substr(name.rfind('.') + 1);
            // A name without a qualifier passes at once. A qualified one passes only if its short
            // form finds no type.
            EXPECT_TRUE(name == shortName || Engine::Type::Find(shortName) == nullptr)
                << file.path() << ": write " << shortName << " for " << name;
        }
    }
}

TEST(Content, IsFoundThroughTheDataManager) {
    Engine::TestEngine engine;
    RegisterGameTypes();
    Engine::Assets::SetFolders(Engine::ContentFolders::Shipped());
    using Tolvar::SDK::IconManager;
    EXPECT_EQ(IconManager::Get(Tolvar::SDK::Icons::time), Engine::Assets::Get<Engine::Sprite>("atlas/ui#clock"));
    EXPECT_FALSE(IconManager::Get(Tolvar::SDK::Icons::facebook));
}

// The game looks up its windows by class, so it would never find a second window of the same class.
TEST(Content, HasOneWindowOfEachClass) {
    Engine::TestEngine engine;
    RegisterGameTypes();
    Engine::Assets::SetFolders(Engine::ContentFolders::Shipped());
    std::set<const Engine::Type*> classes;
    const Engine::SceneObject& game = Engine::Assets::Get<Engine::Template>("scenes/game")->Root();
    for (const auto& window : game.FindAllBelow<Tolvar::SDK::WindowBase>(Engine::Search::All)) {
        // The insertion fails for a class that is already in the set, which reports the second
        // window.
        EXPECT_TRUE(classes.insert(&window->GetType()).second) << window->ToString();
    }
    // Without this bound the test would also pass if the search found no windows.
    EXPECT_GT(classes.size(), 40u);
}

}  // namespace
}  // namespace Game
