#pragma once

#include <optional>

#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

class ClickerGroup;

/// The taps that the player has spent on each clicker group of the scene. They come back one by one with time, and all
/// at once with a new level or a new day.
class ClickerSavedata final : public PlayerStored<ClickerSavedata> {
public:
    static constexpr const char* NameShort = "cms";
    static constexpr const char* NameFull = "Clickers";

    static void Describe(TypeBuilder<ClickerSavedata>& type);
    /// Start-up hook. Activates the groups after every load and level-up, and on every new day.
    static void SubscribeEvents();

    void AddClick(ClickerGroup& group);
    int GetClicks(const ClickerGroup& group) const;
    /// Returns when the next tap comes back, as `Time::Now` rounded up to a whole minute, or -1 if none is spent.
    double GetNextTimeAppear(const ClickerGroup& group) const;

    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    void Unload() override { clicksList.clear(); }
    Shared<JsonObject> SerializeScene() override;
    void DeserializeScene(const Shared<JsonObject>& saved) override;
    void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData, bool isMainScene,
                                  SerializationSystem previous) override;

    void OnUpdate() override;

private:
    struct ClickInfo {
        Ref<ClickerGroup> Group;
        int Clicks;
        double NextDecrease;  // Comparable with `Time::Now`.

        /// Gives back all taps that are due at `now`.
        void FreeClicks(double now);
    };

    static void Activate();
    static void Refill(Player& player);
    std::optional<size_t> IndexOf(const ClickerGroup& group) const;

    std::vector<ClickInfo> clicksList;
    double lastCheck = 0;
};

}  // namespace Tolvar::SDK
