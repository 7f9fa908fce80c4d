/*
 * Runs the content check over the folders in CONTENT_FOLDERS and expects no mistakes, then expects
 * an icon looked up by its id to be the very sprite that the atlas holds.
 */
#include "core/config/IconManager.h"
#include "core/Types.h"
#include "engine/assets/Assets.h"
#include "engine/drawing/Sprite.h"
#include "engine/TestEngine.h"
#include "game/Run.h"

namespace Game {
namespace {

TEST(Content, HasNoMistakes) {
    Engine::TestEngine engine;
    Run::RegisterTypes();
    Engine::Assets::SetFolders(CONTENT_FOLDERS);
    EXPECT_THAT(Engine::Assets::CheckContent(), testing::IsEmpty());
}

TEST(Content, IsFoundThroughTheDataManager) {
    Engine::TestEngine engine;
    Tolvar::SDK::RegisterCoreTypes();
    Engine::Assets::SetFolders(CONTENT_FOLDERS);
    using Tolvar::SDK::IconManager;
    EXPECT_EQ(IconManager::Get(Tolvar::SDK::Icons::time), Engine::Assets::Get<Engine::Sprite>("atlas/ui#clock"));
    // The lookup has to come back empty for this id.
    EXPECT_FALSE(IconManager::Get(Tolvar::SDK::Icons::facebook));
}

}  // namespace
}  // namespace Game
