#pragma once

#include "engine/events/Subscriptions.h"
#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

class InteriorView;

/// Plays effects of the pool "particles" when a look is unlocked or placed, and when a reward is collected.
class RoomEffectsSpawner final : public Component {
public:
    static void Describe(TypeBuilder<RoomEffectsSpawner>& type);

    /// Follows `room` instead of the previous one.
    void Initialize(IRoom& room);
    void DeInitialize() { subscriptions.Clear(); }
    const Shared<IRoom>& CurrentRoom() const { return currentRoom; }

    /// Plays the effects on everything that the first stage named `item` changes, once the view has moved there.
    void SpawnEffect(const std::string& item, const std::string& variant, const std::vector<std::string>& effects);
    /// Plays an effect on each part of a look. An empty variant means the default one.
    void PlayEffect(const RoomData& data, const std::string& item, const std::string& variant,
                    const std::string& effect) const;
    void PlayFinishEffectOnCollectReward();

    void OnDestroy() override { DeInitialize(); }

private:
    std::vector<std::string> unlockEffect{"explosion"}, finalPlacementEffect{"stars"};
    std::string effectOnRewardCollected;
    float effectTime = 1;  // for authoring tools
    Ref<InteriorView> roomView;

    Shared<IRoom> currentRoom;
    Subscriptions subscriptions;
};

/// Plays the sound of each stage that is completed.
class SoundInteriorController final : public Component {
public:
    static void Describe(TypeBuilder<SoundInteriorController>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void PlayStageSound(IRoom& room, const RoomStage& stage);
};

/// Presents the rewards of rooms, which are already in the inventory by then.
class RoomRewardDrop final : public Component {
public:
    static void Describe(TypeBuilder<RoomRewardDrop>& type);

    void OnCreate() override;

private:
    void OnCollectReward(const ItemList& items);
    void ShowLootbox(const ItemList& items);
};

}  // namespace Tolvar::SDK
