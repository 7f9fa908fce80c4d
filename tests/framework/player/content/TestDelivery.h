#pragma once

#include "engine/assets/TestOffer.h"
#include "engine/values/Json.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {

/// A player in a game whose shipped and deliverable files are written by the test.
class TestDelivery : public TestPlayer, public TestOffer {
public:
    /// Creates an object with one component, whose fields are given as they are in content files.
    template<class T>
    T& Spawn(const std::string& fields) {
        const std::string id = fmt::format("spawned-{}", ++spawnedCount);
        Ship(id + ".json", fmt::format(R"({{"object": {{"components": [{{"type": "{}", {}}}]}}}})",
                                       Type::Of<T>().ShortName(), fields));
        return *Assets::Get<Template>(id)->Spawn().template Find<T>();
    }

private:
    int spawnedCount = 0;
};

}  // namespace Tolvar::SDK
