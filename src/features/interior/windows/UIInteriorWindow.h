#pragma once

#include "gui/videos/SmartVideoButton.h"
#include "gui/windows/WindowBase.h"
#include "interior/rooms/IRoom.h"

namespace Engine {
class Button;
class Rect;
}  // namespace Engine

namespace Tolvar::SDK {

class InteriorBubbles;
class InteriorView;
class ModeSwitcher;
class RoomEffectsSpawner;
class UIInteriorControlPanel;
class UIProgressPanel;

/// The window in which the player renovates a room. Its price is the sum of the stages on offer.
class UIInteriorWindow final : public WindowBase, public IPriceProvider {
public:
    static void Describe(TypeBuilder<UIInteriorWindow>& type);

    enum class InteriorWindowMode { AllHide, Bubbles, Repeat };

    static StaticEvent<> OnRoomLoadedGlobal;

    using WindowBase::Open;
    /// Opens the window on a room. Closes it if the player has no such room.
    void Open(const Ref<RoomData>& data);
    const Ref<InteriorView>& RoomView() const { return roomView; }
    /// With `isRepeat`, offers the finished stages whose look can be changed.
    void ShowBubbles(bool isRepeat = false);
    void SetMode(InteriorWindowMode mode);
    void OnRewarded() override {}

protected:
    bool TryOpen() override { return static_cast<bool>(currentRoom); }
    void OnClose() override;

private:
    void OnRoomLoaded();
    void UpdatePrice();
    void ToggleRepeat() { ShowBubbles(repeat = !repeat); }
    void OpenVariant(IRoom& room, const RoomStage& stage);
    void OnBackPress();
    void FollowStageDelay(IRoom& room, bool isWaiting);
    void Leave() { Close(); }

    Ref<InteriorView> roomView;
    Ref<InteriorBubbles> bubbles;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<UIProgressPanel> progressPanel;
    Ref<RoomEffectsSpawner> effectsSpawner;
    Ref<Button> remake, close;
    Ref<UIInteriorControlPanel> controlPanel;

    Shared<IRoom> currentRoom;
    bool repeat = false, isInStage = false;
};

/// Hosts the control panel for the bubbles of a background room.
class UIInteriorSelectVariantWindow final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIInteriorSelectVariantWindow>& type);

    void OpenStage(IRoom& stageRoom, const RoomStage& stage);

    void OnFilled() override;

protected:
    bool TryOpen() override { return static_cast<bool>(room); }
    void OnClose() override;

private:
    Ref<InteriorView> roomView;
    Ref<InteriorBubbles> bubbles;
    Ref<UIInteriorControlPanel> controlPanel;

    Shared<IRoom> room;
};

/// Divides its rectangle between a room and a panel, which lies to the right or below, whichever leaves more to the
/// room. The supplies become as wide as the room.
class RoomScreenLayout final : public Component {
public:
    static void Describe(TypeBuilder<RoomScreenLayout>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Arrange();

    Ref<Rect> area, room, panel, supplies;
    Vec2 panelSize{320, 640};  // the width on a wide screen and the height on an upright one
    /// The room is scaled so that this much of it fits into the area.
    Vec2 visibleSize{830, 720};
};

}  // namespace Tolvar::SDK
