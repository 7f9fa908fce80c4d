/*
 * Chooses the room shown in the background, loads it into the view and offers its next steps as
 * bubbles. The room comes from the saved profile or, failing that, from ChooseRoom; both go
 * through SetRoom. Once the view reports the room as shown, the effects are prepared and the
 * bubbles appear. Later stage events refresh or hide the bubbles. The newest controller registers
 * itself as the shared screen and takes over the profile section.
 */
#include "interior/views/RoomBackgroundController.h"

#include "core/data/JSONHelper.h"
#include "interior/rooms/InteriorController.h"
#include "interior/views/InteriorView.h"
#include "interior/views/RoomEffectsSpawner.h"
#include "interior/windows/InteriorBubbles.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {
// Names the section in the saved profile, so changing it would leave rooms saved earlier unread.
constexpr const char* BackgroundRoomSection = "room_ctrl";
}

void RoomBackgroundController::Describe(TypeBuilder<RoomBackgroundController>& type) {
    type.Base<Component>()
        .Field("roomView", &RoomBackgroundController::roomView)
        .Field("bubbles", &RoomBackgroundController::bubbles)
        .Field("_effectsSpawner", &RoomBackgroundController::effectsSpawner);
}

Ref<RoomBackgroundController> RoomBackgroundController::Instance() {
    // Gives null if the registered screen is of another type.
    return dynamic_cast<RoomBackgroundController*>(InteriorViewController::Screen.Get());
}

void RoomBackgroundController::OnCreate() {
    InteriorViewController::Screen = this;
    subscriptions.Add<&RoomBackgroundController::ChooseRoom>(Player::OnLoaded, this);
    subscriptions.Add<&RoomBackgroundController::BubbleShowModeChange>(InteriorViewController::OnBubbleShowModeChange,
                                                                       this);
    subscriptions.Add<&RoomBackgroundController::FollowStage>(InteriorViewController::OnStageComplete, this);
    subscriptions.Add<&RoomBackgroundController::FollowStageDelay>(InteriorViewController::OnStageDelay, this);
    // The controller of the previous scene may still hold the section.
    PlayerData::SerializationUnsubscribe(BackgroundRoomSection);
    PlayerData::SerializationSubscribe(BackgroundRoomSection, Bind<&RoomBackgroundController::Serialize>(this),
                                       Bind<&RoomBackgroundController::Deserialize>(this));
}

// The profile may have loaded before this scene did.
void RoomBackgroundController::OnStart() {
    if (Player::Current() && Player::Current()->IsLoaded()) ChooseRoom();
}

void RoomBackgroundController::OnDestroy() {
    subscriptions.Clear();
    const Ref<RoomBackgroundController> newest = Instance();
    // If a newer controller has become the screen, the section is already its own, and
    // unsubscribing here would stop it from saving its room.
    if (!newest || newest.Get() == this) PlayerData::SerializationUnsubscribe(BackgroundRoomSection);
}

Value RoomBackgroundController::Serialize(Player&) const {
    const auto saved = MakeShared<JsonObject>();
    if (currentRoom) saved->Set("cr", currentRoom->Data()->Name());
    return saved;
}

void RoomBackgroundController::Deserialize(Player&, const Value& saved) {
    currentRoom = nullptr;
    const auto name = JSONHelper::Get<std::string>(JSONHelper::GetRecord(saved), "cr");
    // If no room has the saved name, currentRoom stays null, which leaves the choice to
    // ChooseRoom.
    if (const Shared<IRoom> room = InteriorController::Current()->GetRoomByName(name)) SetRoom(room);
}

void RoomBackgroundController::ChooseRoom() {
    const InteriorController& interiors = *InteriorController::Current();
    // Keeps a room that is already set, so it doesn't matter that both OnStart and the profile
    // event can lead here. The check for an empty list protects the front() below.
    if (currentRoom || interiors.Rooms().empty()) return;
    const Shared<IRoom> unfinished = interiors.GetUncompletedRoom();
    SetRoom(unfinished ? unfinished : interiors.Rooms().front());
}

Event<>& RoomBackgroundController::OnRoomLoad() { return roomView->OnRoomLoad; }

void RoomBackgroundController::SetRoom(const Shared<IRoom>& room) {
    // The room and the subscription have to be in place before LoadRoom, which can finish within
    // the call for a locked room. RoomWasView then runs at once, and ShowBubbles reads
    // currentRoom.
    currentRoom = room;
    subscriptions.Add<&RoomBackgroundController::RoomWasView>(InteriorViewController::OnRoomWasView, this);
    roomView->LoadRoom(room);
}

void RoomBackgroundController::RoomWasView(IRoom& room) {
    if (effectsSpawner) effectsSpawner->Initialize(room);
    ShowBubbles();
}

void RoomBackgroundController::ShowBubbles(bool repeat) {
    if (currentRoom && InteriorViewController::BubbleShow()) bubbles->OfferSteps(*currentRoom, repeat);
}

void RoomBackgroundController::BubbleShowModeChange(bool show) {
    if (show) {
        ShowBubbles();
    } else {
        bubbles->HideSteps();
    }
}

// A stage with a delay isn't complete yet.
void RoomBackgroundController::FollowStage(IRoom& room, const RoomStage& stage) {
    // Passes the current repeat mode on, so that refreshing the bubbles doesn't change it.
    if (currentRoom.Get() == &room && room.StepComplete(stage)) ShowBubbles(bubbles->IsRepeatModeShow());
}

// Waiting hides the bubbles, and its end brings them back, provided that BubbleShow() still allows
// them.
void RoomBackgroundController::FollowStageDelay(IRoom&, bool isWaiting) { BubbleShowModeChange(!isWaiting); }

}  // namespace Tolvar::SDK
