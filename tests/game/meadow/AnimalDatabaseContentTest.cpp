/*
 * Loads the shipped content with the real types and looks up animal 3, its category and two icons.
 * The types must be registered and the folders set before the database is first asked for.
 */
#include "game/meadow/AnimalDatabase.h"

#include "core/config/IconManager.h"
#include "core/Types.h"
#include "engine/drawing/Sprite.h"
#include "engine/TestEngine.h"
#include "engine/Types.h"
#include "game/Types.h"

namespace Game {
namespace {

TEST(AnimalDatabaseContent, IsFoundThroughTheDataManager) {
    TestEngine engine;
    RegisterEngineTypes();
    RegisterCoreTypes();
    RegisterGameTypes();
    Assets::SetFolders(CONTENT_FOLDERS);
    const Ref<AnimalDatabase> animals = AnimalDatabase::Instance();
    const Ref<AnimalData> hen = animals->Get(3);
    EXPECT_EQ(hen->Name(), "hen");
    EXPECT_TRUE(hen->Icon());
    EXPECT_EQ(animals->GetCategoryName(hen->Category()), "bird");
    EXPECT_EQ(animals->GetByCategory(Database::GetCategoryHash("cattle")).size(), 2);
    EXPECT_EQ(IconManager::Get(Icons::time), Assets::Get<Sprite>("atlas/ui#clock"));
    // An icon without a sprite comes back empty.
    EXPECT_FALSE(IconManager::Get(Icons::facebook));
}

}  // namespace
}  // namespace Game
