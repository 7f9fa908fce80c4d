#pragma once

#include "engine/assets/Assets.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/ContentFolders.h"
#include "game/Types.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {

/// Sets the content folders. It is a base class so that this happens before the start-up hooks run.
struct TestShippedFolders {
    TestShippedFolders() {
        Assets::SetFolders(ContentFolders::Shipped());
        Catalogue::OpenInstalled(ContentFolders::Installed("delivery"));
    }
};

/// A new player with all of the game's types and its shipped content, but without any scene of it.
class TestShippedContent : private TestShippedFolders, public TestPlayer {
public:
    TestShippedContent() : TestPlayer({}, Game::RegisterGameTypes) {}
};

}  // namespace Tolvar::SDK
