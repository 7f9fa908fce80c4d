/*
 * Runs a box panel as one coroutine: it waits for a tap, opens the box, lets a particle flight
 * count up each reward's widget, waits for another tap, hides the panel and calls the take action.
 * State follows these stages for the bindings. Clicks only set a flag, which the coroutine polls
 * once per frame. The flights report back through a shared counter, which must reach zero before
 * the second tap counts.
 */
#include "itemgui/lootboxes/UIBoxReward.h"

#include "core/data/NumberShortener.h"
#include "core/extensions/ExAnimator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "gui/lists/GUIList.h"
#include "itemgui/flights/AttractedParticles.h"
#include "itemgui/lootboxes/RewardFlights.h"

namespace Tolvar::SDK {

void UIBoxRewardItem::Describe(TypeBuilder<UIBoxRewardItem>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.UIBoxRewardItem").Base<ItemPrefabCustom>();
}

void UIBoxRewardItem::OnEnable() {
    useAnimDelay = false;
    // Freezes the animation until ShowHit sets the speed back to 1.
    SetAnimSpeed(0);
    ItemPrefabCustom::OnEnable();
    visibleCount = 1;
}

// With an actual count of 101, the shown number goes from 1 to 21 and then to 37; LastHit makes it
// exact.
void UIBoxRewardItem::Hit(double actualCount) { ShowHit(RewardFlights::Approach(visibleCount, actualCount)); }

void UIBoxRewardItem::ShowHit(double count) {
    SetAnimSpeed(1);
    if (itemAnim) itemAnim->SetTrigger("Hit");
    visibleCount = count;
    if (text) text->SetText(Masked({ToStringShortened(visibleCount)}));
}

void UIBoxReward::Describe(TypeBuilder<UIBoxReward>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.UIBoxReward")
        .Base<Component>()
        .Field("particles", &UIBoxReward::particles)
        .Field("boxAnimation", &UIBoxReward::boxAnimation)
        .Field("windowAnimation", &UIBoxReward::windowAnimation)
        .Field("items", &UIBoxReward::items)
        .Property("State", &UIBoxReward::State);
}

void UIBoxReward::Init(const ItemList& rewards, Action<> takeAction) {
    // A second Init drops a show that is still running, so two cycles don't drive the same
    // widgets.
    StopAll();
    Start(Cycle(rewards, std::move(takeAction)));
}

Routine<> UIBoxReward::Cycle(ItemList rewards, Action<> takeAction) {
    items->Clear();
    boxAnimation->SetBool("isOpen", false);
    windowAnimation->Play("Show");
    State.SetValue(WindowState::Idle);
    co_await WaitForTap();

    State.SetValue(WindowState::Opening);
    boxAnimation->SetBool("isOpen", true);
    co_await ExAnimator::WaitForAnimationEnd(boxAnimation);
    co_await Reveal(std::move(rewards));

    State.SetValue(WindowState::Open);
    co_await WaitForTap();
    if (windowAnimation->Play("Hide")) co_await Seconds(windowAnimation->Find("Hide")->Length());
    if (takeAction.IsLiving()) takeAction();
}

Routine<> UIBoxReward::Reveal(ItemList rewards) {
    for (const Shared<Item>& reward : rewards) items->GetItem<UIBoxRewardItem>()->Init(reward, std::string());
    co_await Frame();  // The layout places the widgets.
    // Set before the loop, because Send can report the last hit, and so lower the counter, before
    // it returns.
    flights = static_cast<int>(rewards.size());
    const std::vector<Ref<UIBoxRewardItem>> widgets = items->Items<UIBoxRewardItem>();
    for (size_t i = 0; i < rewards.size(); ++i) {
        const auto hit = [this, widget = widgets[i], count = rewards[i]->Count()](bool isLast) {
            if (!isLast) return widget->Hit(count);
            widget->LastHit(count);
            --flights;
        };
        RewardFlights::Send(particles, *rewards[i], boxAnimation->GetObject().Position(), widgets[i]->GetObject(),
                            Action<bool>(this, hit));
    }
    while (flights > 0) co_await Frame();
}

Routine<> UIBoxReward::WaitForTap() {
    // Forgets taps made during the animations, so that they can't take the rewards early.
    isTapped = false;
    while (!isTapped) co_await Frame();
}

}  // namespace Tolvar::SDK
