/*
 * Fills a list with one bubble for each stage on offer and reports taps through
 * OnOfferVariantSelect. OfferSteps picks the stages and starts the ShowSteps routine, which adds
 * the bubbles one after another; `stepLoading` holds that routine, so a new offer or HideSteps can
 * stop it.
 */
#include "interior/windows/InteriorBubbles.h"

#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"
#include "gui/lists/GUIList.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void AnimatedButton::Describe(TypeBuilder<AnimatedButton>& type) {
    type.Base<SimpleButtonItem>().Field("image", &AnimatedButton::image).Field("animator", &AnimatedButton::animator);
}

void AnimatedButton::Init(const Action<>& onClick, Ref<Sprite> sprite, bool isAnimated) {
    image->SetSprite(sprite);
    InitButton(onClick);
    animator->Play(isAnimated ? "active" : "off");
}

void InteriorBubbles::Describe(TypeBuilder<InteriorBubbles>& type) {
    type.Base<Component>().Field("stepButtons", &InteriorBubbles::stepButtons);
}

void InteriorBubbles::OfferSteps(IRoom& room, bool repeat) {
    // Only this overload records the mode; the one that takes a list of stages leaves it as it
    // was.
    isRepeatModeShow = repeat;
    OfferSteps(room, repeat ? room.GetRepeatable() : room.GetNextSteps(), repeat);
}

void InteriorBubbles::OfferSteps(IRoom& room, IRoom::Stages stages, bool repeat) {
    if (!IsEnabled()) return;
    // Two running routines would both add bubbles to the same list.
    stepLoading.Stop();
    stepLoading = Delay::Coroutine(ShowSteps(Shared<IRoom>(&room), std::move(stages), repeat));
}

void InteriorBubbles::HideSteps() {
    // Stopped before the list is cleared, or the routine would go on adding bubbles to it.
    stepLoading.Stop();
    if (stepButtons) stepButtons->Clear();
}

Routine<> InteriorBubbles::ShowSteps(Shared<IRoom> room, IRoom::Stages stages, bool repeat) {
    OnBubblesShow.Raise();
    stepButtons->Clear();
    for (const RoomStage* stage : stages) {
        AddBubble(room, *stage, repeat);
        // Up to four bubbles follow each other at 0.15 seconds. From five on they share 0.6
        // seconds, so ten come 0.06 apart and a long list takes no longer.
        co_await Seconds(stages.size() < 5 ? 0.15 : 0.6 / static_cast<double>(stages.size()));
    }
}

void InteriorBubbles::AddBubble(const Shared<IRoom>& room, const RoomStage& stage, bool repeat) {
    const RoomItemGroup& group = *room->Data()->GetGroup(stage.name);
    // Stage levels start at 1 and the list at 0, so level 1 reads entry 0. With `at`, a level
    // outside the list throws.
    const Ref<Sprite> picture = repeat ? group.mainIcon() : group.levels.at(stage.level - 1).icon;
    // The handler holds the room itself, since a tap can come long after ShowSteps has ended.
    const Action<> click(this, [this, room, &stage] { OnOfferVariantSelect.Raise(*room, stage); });
    const Ref<GUIItem> bubble = stepButtons->GetItem();
    if (const Ref<AnimatedButton> animated = Cast<AnimatedButton>(bubble)) {
        animated->Init(click, picture, !room->StepComplete(stage));
    } else {
        Cast<SimpleImageButton>(bubble)->Init(click, picture);
    }
    bubble->Find<Rect>()->SetAnchoredPosition(group.bubbleNode);
    // Mode 0 is neutral: it is used for finished stages on repeat and when nobody has set
    // OnCanBeCompleted.
    if (const Ref<ModeSwitcher> modes = bubble->Find<ModeSwitcher>())
        modes->SetMode(repeat || !OnCanBeCompleted ? 0 : OnCanBeCompleted(stage) ? 1 : 2);
}

}  // namespace Tolvar::SDK
