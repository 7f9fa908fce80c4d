/*
 * Runs a chest through its life by setting animator parameters and waiting for the clips to answer
 * with named events. In the reward chest, Init stores the items and starts the show. Each
 * recognised event then goes through ChestRewardController to Handle, which requests the next
 * step. With the default settings the chain is show, open, ready, tap, a delay of 2 seconds,
 * close, hide and finish. Only a tap moves the chest on from ready, and the clips must raise the
 * events or the chain stands still.
 */
#include "orders/boards/Chests.h"

#include <algorithm>
#include <cctype>

#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "items/inventory/PlayerItems.h"
#include "presentation/animators/AnimatorEventReciever.h"

namespace Tolvar::SDK {

void ChestViewController::Describe(TypeBuilder<ChestViewController>& type) {
    type.Name("ChestViewController")
        .Base<Component>()
        .Field("_animator", &ChestViewController::stateAnimator)
        .Field("tagIsVisible", &ChestViewController::tagIsVisible)
        .Field("tagIsOpen", &ChestViewController::tagIsOpen)
        .Field("tagIsReady", &ChestViewController::tagIsReady)
        .Field("tagMakeShow", &ChestViewController::tagMakeShow)
        .Field("tagMakeHide", &ChestViewController::tagMakeHide)
        .Field("tagMakeReady", &ChestViewController::tagMakeReady)
        .Field("tagMakeOpen", &ChestViewController::tagMakeOpen)
        .Field("tagMakeClose", &ChestViewController::tagMakeClose);
}

// Only a flag that differs from the wish is changed, so a chest that already looks right gets no
// trigger. The kind of change is passed explicitly because default arguments do not apply to calls
// through a function pointer.
void ChestViewController::Init(bool show, bool open) {
    if (show != ChestController::IsVisible(*this)) {
        (show ? ChestController::Show : ChestController::Hide)(*this, ChestChange::Forced);
    }
    if (show && open != ChestController::IsOpen(*this)) {
        (open ? ChestController::Open : ChestController::Close)(*this, ChestChange::Forced);
    }
}

void ChestController::Set(Chest chest, std::string_view flag, bool value, std::string_view trigger, ChestChange how) {
    chest.animator()->SetBool(flag, value);
    if (how == ChestChange::Forced) chest.animator()->SetTrigger(trigger);
}

bool ChestController::IsVisible(Chest chest) { return chest.animator()->GetBool(chest.tagIsVisible); }

bool ChestController::IsOpen(Chest chest) { return chest.animator()->GetBool(chest.tagIsOpen); }

// Names of different length never match: "onshow" equals "OnShow", but "OnShown" does not. The
// characters are taken as unsigned because std::tolower is undefined for negative values other
// than EOF.
bool ChestController::IsEvent(std::string_view eventName, std::string_view wanted) {
    return std::ranges::equal(eventName, wanted,
                              [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
}

// The reward chest ----------------------------------------------------------------------------------------------------

StaticEvent<ChestRewardViewController&> ChestRewardController::OnReady, ChestRewardController::OnFinish;
StaticEvent<ChestRewardViewController&, const ItemList&> ChestRewardController::OnTakeReward;

void ChestRewardController::OnAnimatorEvent(ChestRewardViewController& chest, const std::string& eventName) {
    if (const auto event = ParseChestEvent<ChestRewardViewController::ChestEvent>(eventName)) chest.Handle(*event);
}

void ChestRewardViewController::Describe(TypeBuilder<ChestRewardViewController>& type) {
    using Self = ChestRewardViewController;
    type.Name("ChestRewardViewController")
        .Base<Component>()
        .Field("chest", &Self::chest)
        .Field("_animatorEventReciever", &Self::animatorEventReciever)
        .Field("_hideBeforeStart", &Self::hideBeforeStart)
        .Field("_openBeforeTake", &Self::openBeforeTake)
        .Field("_closeAfterTake", &Self::closeAfterTake)
        .Field("_hideOnFinished", &Self::hideOnFinished)
        .Field("delayAfterTake", &Self::delayAfterTake)
        .Field("_displayType", &Self::displayType);
}

void ChestRewardViewController::Init(ItemList items, bool hideWhenFinished) {
    hideOnFinished = hideWhenFinished;
    Init(std::move(items));
}

// The list is taken by value because OnEnable passes the member rewards itself; the copy is
// complete before the member is overwritten. With hideBeforeStart, the chest is first hidden by
// force and then shown with animation, so that the show clip plays.
void ChestRewardViewController::Init(ItemList items) {
    rewards = std::move(items);
    hasRewards = IsClickable = true;
    readyForTake = false;
    chest->Init(!hideBeforeStart, false);
    if (hideBeforeStart) ChestController::Show(*chest);
}

void ChestRewardViewController::OnEnable() {
    // Enabling the object again restarts the sequence from the beginning with the stored items.
    if (hasRewards) Init(rewards);
    if (!animatorEventReciever) return;
    subscriptions.Add(animatorEventReciever->onEvent, this, [this](const std::string& eventName) {
        ChestRewardController::OnAnimatorEvent(*this, eventName);
    });
}

void ChestRewardViewController::OnDisable() {
    readyForTake = false;
    // Drops the step that OnTap has queued, so that a disabled chest is not closed or hidden
    // later.
    Delay::RemoveQueue(this);
    subscriptions.Clear();
}

void ChestRewardViewController::Handle(ChestEvent event) {
    switch (event) {
        case ChestEvent::OnShow:
            return openBeforeTake ? ChestController::Open(*chest) : BecomeReady();
        case ChestEvent::OnOpen:
            if (openBeforeTake) BecomeReady();
            return;
        case ChestEvent::OnDrop:
            PlayerItems::EffectDelayExecute(rewards, &GetObject(), displayType);
            // Listeners get their own copy, so one that calls Init again does not change the list
            // it is reading.
            return ChestRewardController::OnTakeReward.Raise(*this, ItemList(rewards));
        case ChestEvent::OnClose:
            return HideOrFinish();
        case ChestEvent::OnHide:
            // Without hideOnFinished, HideOrFinish has already reported the finish, and a later
            // hide must not report it twice.
            if (hideOnFinished) ChestRewardController::MakeFinish(*this);
            return;
    }
}

void ChestRewardViewController::BecomeReady() {
    readyForTake = true;
    ChestRewardController::OnReady.Raise(*this);
}

void ChestRewardViewController::HideOrFinish() {
    if (hideOnFinished) return ChestController::Hide(*chest);
    ChestRewardController::MakeFinish(*this);
}

void ChestRewardViewController::OnTap() {
    // The listeners are asked last, so they are not consulted about a tap on a chest that is not
    // ready. Clearing readyForTake afterwards makes a second tap during the delay do nothing.
    if (!readyForTake || !IsClickable || !OnTapDelegate.Any()) return;
    readyForTake = false;
    if (!openBeforeTake) ChestController::Open(*chest);
    const auto leave = [this] { closeAfterTake ? ChestController::Close(*chest) : HideOrFinish(); };
    Delay::CallInQueueLate(Action(this, leave), this, delayAfterTake);
}

}  // namespace Tolvar::SDK
