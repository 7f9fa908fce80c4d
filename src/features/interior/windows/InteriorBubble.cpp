/*
 * Keeps at most one bubble over a house, in step with whether some room has a stage that can be
 * completed. Item changes, picks and a finished profile load all go through RefreshLater, which
 * merges them into one Refresh; `bubbleTicket` records whether the bubble is there.
 */
#include "interior/windows/InteriorBubble.h"

#include "core/runtime/Delay.h"
#include "engine/drawing/Sprite.h"
#include "interior/rooms/InteriorController.h"
#include "player/profile/Player.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void InteriorBubble::Describe(TypeBuilder<InteriorBubble>& type) {
    type.Base<Component>()
        .Field("bubbleNode", &InteriorBubble::bubbleNode)
        .Field("icon", &InteriorBubble::icon)
        .Field("groupKey", &InteriorBubble::groupKey);
}

void InteriorBubble::OnEnable() {
    // The event is global, so changes to the items of other players are filtered out.
    subscriptions.Add(PlayerItems::ItemsUpdatedEventGlobal, this, [this](const ItemChange& change) {
        if (change.player.IsCurrent()) RefreshLater();
    });
    subscriptions.Add<&InteriorBubble::RefreshLater>(InteriorController::OnVariantPicked, this);
    subscriptions.Add<&InteriorBubble::RefreshLater>(Player::OnLoadFinished, this);
    // Catches up with changes that happened while the component was disabled.
    RefreshLater();
}

// A stage is paid before it is applied, and a new level unlocks rooms after the experience has changed, so the answer
// is right only in the next frame.
void InteriorBubble::RefreshLater() {
    if (std::exchange(isRefreshDue, true)) return;
    Delay::Call(Action<>(this, [this] {
        // Reset before the test, so that a refresh skipped while disabled or away from home
        // doesn't block later requests.
        isRefreshDue = false;
        if (IsActiveAndEnabled() && Player::IsAtHome()) Refresh();
    }));
}

void InteriorBubble::Refresh() {
    const Ref<InteriorController> interiors = InteriorController::Current();
    if (!bubbleNode || !interiors) return;
    if (interiors->Availiable() && interiors->GetRoomWithCompletableAction()) {
        // An existing ticket means the bubble is already shown, so repeated refreshes don't stack
        // bubbles.
        if (!bubbleTicket)
            bubbleTicket = ExBubbleIcon::Icon(bubbleNode->GroupFindOrAdd(groupKey), icon, BubbleType::Drop);
    } else if (bubbleTicket) {
        std::exchange(bubbleTicket, {})->Remove();
    }
}

}  // namespace Tolvar::SDK
