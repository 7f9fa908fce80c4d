#pragma once

#include "gui/videos/ButtonsBox.h"
#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

class InteriorBubbles;
class UIInteriorControlPanel;
class WindowBase;

/// Offers one missing item of the tapped stage's price for a video, until nothing is missing. It never offers a
/// currency.
class InteriorVideoButton final : public UIVideoButton {
public:
    static void Describe(TypeBuilder<InteriorVideoButton>& type);

    void Offer(IRoom& room, const RoomStage& stage);
    void Hide() { GetObject().SetActive(false); }

    void OnCreate() override;

private:
    void OfferAgain();
    void WindowBaseOnClosed(WindowBase& window);

    Ref<InteriorBubbles> bubbles;
    Ref<UIInteriorControlPanel> controlPanel;

    Shared<IRoom> offeredRoom;
    const RoomStage* offeredStage = nullptr;
};

/// A rotating video button that is ready only while one of its rooms is the background room.
class UIRoomDependentVideoButton final : public VideoRotatingButton {
public:
    static void Describe(TypeBuilder<UIRoomDependentVideoButton>& type);

    bool IsReady() const override;

    void OnCreate() override;

private:
    std::vector<Ref<RoomData>> roomData;
};

}  // namespace Tolvar::SDK
