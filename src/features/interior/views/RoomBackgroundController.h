#pragma once

#include "engine/events/Subscriptions.h"
#include "interior/rooms/InteriorViewController.h"

namespace Tolvar::SDK {

class InteriorBubbles;
class InteriorView;
class Player;
class RoomEffectsSpawner;

/// Shows a room behind the interface of a scene, with its step bubbles, and saves which room that is.
class RoomBackgroundController final : public Component, public IRoomScreen {
public:
    static void Describe(TypeBuilder<RoomBackgroundController>& type);

    /// Returns the controller that was created last, or none.
    static Ref<RoomBackgroundController> Instance();

    const Ref<InteriorView>& RoomView() const { return roomView; }
    const Ref<InteriorBubbles>& Bubbles() const { return bubbles; }
    Shared<IRoom> CurrentRoom() const override { return currentRoom; }
    void SetRoom(const Shared<IRoom>& room) override;
    Event<>& OnRoomLoad() override;

    /// Offers the next stages or, with `repeat`, the finished ones whose look can be changed. Does nothing while
    /// `InteriorViewController::BubbleShow` is off.
    void ShowBubbles(bool repeat = false);
    void BubbleShowModeChange(bool show);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    Value Serialize(Player& player) const;
    void Deserialize(Player& player, const Value& saved);
    void ChooseRoom();
    void RoomWasView(IRoom& room);
    void FollowStage(IRoom& room, const RoomStage& stage);
    void FollowStageDelay(IRoom& room, bool isWaiting);

    Ref<InteriorView> roomView;
    Ref<InteriorBubbles> bubbles;
    Ref<RoomEffectsSpawner> effectsSpawner;

    Shared<IRoom> currentRoom;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
