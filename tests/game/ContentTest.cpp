#include "core/Types.h"
#include "engine/assets/Assets.h"
#include "engine/TestEngine.h"
#include "engine/Types.h"
#include "game/Types.h"

namespace Game {
namespace {

TEST(Content, HasNoMistakes) {
    Engine::TestEngine engine;
    Engine::RegisterEngineTypes();
    Tolvar::SDK::RegisterCoreTypes();
    RegisterGameTypes();
    Engine::Assets::SetFolders(CONTENT_FOLDERS);
    EXPECT_THAT(Engine::Assets::CheckContent(), testing::IsEmpty());
}

}  // namespace
}  // namespace Game
