#pragma once

#include "gui/controls/ButtonKinds.h"
#include "interior/rooms/IRoom.h"

namespace Engine {
class Image;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;

/// An image button whose animator plays the state "active" or "off".
class AnimatedButton final : public SimpleButtonItem {
public:
    static void Describe(TypeBuilder<AnimatedButton>& type);

    using GUIItem::Init;
    void Init(const Action<>& onClick, Ref<Sprite> sprite, bool isAnimated);

private:
    Ref<Image> image;
    Ref<StateAnimator> animator;
};

/// Shows a bubble in the room for each stage on offer, and none while it is disabled. The list's items are
/// AnimatedButtons or SimpleImageButtons.
class InteriorBubbles final : public Component {
public:
    static void Describe(TypeBuilder<InteriorBubbles>& type);

    /// Raised when a bubble is tapped.
    Event<IRoom&, const RoomStage&> OnOfferVariantSelect;
    Event<> OnBubblesShow;
    /// If set, a bubble's ModeSwitcher shows whether its stage can be completed (1) or not (2).
    Action<bool(const RoomStage&)> OnCanBeCompleted;

    const Ref<GUIList>& StepButtons() const { return stepButtons; }
    bool IsRepeatModeShow() const { return isRepeatModeShow; }

    /// Offers the next stages or, with `repeat`, the finished ones whose look can be changed.
    void OfferSteps(IRoom& room, bool repeat);
    void OfferSteps(IRoom& room, IRoom::Stages stages, bool repeat);
    void HideSteps();

    void OnDisable() override { HideSteps(); }
    void OnDestroy() override { OnCanBeCompleted = {}; }

private:
    Routine<> ShowSteps(Shared<IRoom> room, IRoom::Stages stages, bool repeat);
    void AddBubble(const Shared<IRoom>& room, const RoomStage& stage, bool repeat);

    Ref<GUIList> stepButtons;

    RoutineRef<> stepLoading;
    bool isRepeatModeShow = false;
};

}  // namespace Tolvar::SDK
