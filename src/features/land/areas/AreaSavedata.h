#pragma once

#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// Saves which areas of each scene have been bought, and their timers. Its folder must come after that of the entities.
class AreaSavedata final : public PlayerStored<AreaSavedata> {
public:
    static constexpr const char* NameShort = "zn";
    static constexpr const char* NameFull = "Zones";
    static void Describe(TypeBuilder<AreaSavedata>& type);

    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    Shared<JsonObject> SerializeScene() override;
    void DeserializeScene(const Shared<JsonObject>& saved) override;
    void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData, bool isMainScene,
                                  SerializationSystem previous) override;
    bool LaunchPadTest() override;
};

}  // namespace Tolvar::SDK
