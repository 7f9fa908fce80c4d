/*
 * Shows pointers through FloatingGUI under a key made from the root component, so a later stage of
 * the same root can replace or hide what an earlier one left. An arrow stage hides the old
 * pointer, draws one for its mode, and completes at once or waits for events that carry its key.
 * The list stage starts a coroutine that frames the interface targets in turn, and completes
 * without waiting for it.
 */
#include "tutorial/stages/PointerStages.h"

#include <cmath>
#include <numbers>

#include "core/runtime/Delay.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "gui/pointers/FloatingGUI.h"
#include "progression/stages/StageTargets.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

// Takes its parameters by value, because the coroutine runs on after the `Begin` that started it
// has returned. It ends once `listOwner` is gone.
Routine<> StepThroughTargets(Ref<Component> listOwner, OwnerKey root, FloatingGUI::FrameOptions options,
                             float seconds) {
    while (listOwner) {
        // Copies the list, since other stages may change it during a pause, which would break the
        // loop. A change shows in the next pass.
        const auto widgets = dynamic_cast<ITutorialStageController&>(*listOwner).TargetLists().UI;
        bool hasWaited = false;
        for (const Ref<SceneObject>& widget : widgets) {
            if (!widget) continue;
            FloatingGUI::FrameShow(root, widget, options);
            hasWaited = true;
            co_await Seconds(seconds);
        }
        // A list without live widgets still has to suspend here, or the outer loop would spin
        // without giving back control. With `seconds` at 2, three live widgets make a pass of 6
        // seconds, and none a pass of 2.
        if (!hasWaited) co_await Seconds(seconds);
    }
}

}  // namespace

void TutorialActionArrow::Describe(TypeBuilder<TutorialActionArrow>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/Arrow")
        .Field("ArrowMode", &TutorialActionArrow::ArrowMode)
        .Field("Side", &TutorialActionArrow::Side)
        .Field("Padding", &TutorialActionArrow::Padding)
        .Field("handActive", &TutorialActionArrow::handActive)
        .Field("arrowActive", &TutorialActionArrow::arrowActive)
        .Field("ArrowRotation", &TutorialActionArrow::ArrowRotation)
        .Field("customElement", &TutorialActionArrow::customElement)
        .Field("waitForAnimation", &TutorialActionArrow::waitForAnimation)
        .Field("cycles", &TutorialActionArrow::cycles);
}

TutorialActionArrow& TutorialActionArrow::Set(Mode mode, Vec3 side, float rotation) {
    ArrowMode = mode;
    Side = side;
    ArrowRotation = rotation;
    return *this;
}

std::string TutorialActionArrow::Autoname() const {
    return fmt::format("Arrow: {}{}", Enumeration::Of<Mode>().NameOf(static_cast<int>(ArrowMode)),
                       WaitsForCycles() ? fmt::format(" {} times", cycles) : "");
}

// Frames, custom pointers, SwapClear and Hide are not in `cycleModes`, so for them
// `waitForAnimation` has no effect.
bool TutorialActionArrow::WaitsForCycles() const {
    return waitForAnimation && std::ranges::count(cycleModes, ArrowMode) > 0;
}

void TutorialActionArrow::Begin() {
    const OwnerKey root = &RootComponent(*this);
    // Comes before the listeners are set, so the end of the former pointer can't be taken for the
    // end of this one.
    FloatingGUI::Hide(root);
    Show(root);
    if (!WaitsForCycles() || cycles == 0) return Complete();
    currentCycle = cycles;
    // Something else may hide the pointer before its cycles are over, and the stage must not wait
    // on. Pointers of other roots raise the same event, hence the key.
    Listen(FloatingElement::OnHidden, [this, root](const OwnerKey& key) {
        if (key == root) Complete();
    });
    Listen(FloatingElement::OnCycleEnd, [this, root](const OwnerKey& key) {
        if (key == root) ArrowCycleEnded(root);
    });
}

void TutorialActionArrow::ArrowCycleEnded(const OwnerKey& root) {
    // With `cycles` at 3 the counter goes to 2 and 1, which return, and then to 0, which ends the
    // wait. The listeners go before the pointer is hidden, or OnHidden could complete the stage a
    // second time.
    if (--currentCycle > 0) return;
    subscriptions.Clear();
    FloatingGUI::Hide(root);
    Complete();
}

void TutorialActionArrow::Show(const OwnerKey& root) {
    const Vec3 middle{0, 0.5f, 0};
    const std::vector<Ref<EntityBase>> entities = GetTargets();
    const std::vector<Ref<SceneObject>> widgets = LiveUITargets(*this);
    const Ref<EntityBase> entity = GetTarget();
    const Ref<SceneObject> widget = widgets.empty() ? nullptr : widgets.front();
    switch (ArrowMode) {
        case Mode::FirstEntity:
            if (entity) FloatingGUI::ArrowShow(root, *entity, Side, ArrowRotation);
            break;
        case Mode::FirstUI:
            if (widget) FloatingGUI::ArrowShow(root, widget, Side, ArrowRotation);
            break;
        // Starts the hand's path at the widget, then falls through to add the entities. Without a
        // widget it does the same as Entities.
        case Mode::UI2Entity:
            if (widget) FloatingGUI::HandBegin(root, widget, Ease::easeInOutBack);
            [[fallthrough]];
        case Mode::Entities:
            for (const auto& each : entities) FloatingGUI::HandAppend(root, *each, Ease::easeInOutCirc, middle);
            break;
        case Mode::Entity2UI:
            if (entity) FloatingGUI::HandBegin(root, entity->ViewGameObject(), Ease::easeInOutBack);
            for (const auto& each : widgets) FloatingGUI::HandAppend(root, each);
            break;
        case Mode::Hide:
            break;
        case Mode::UIs:
            for (const auto& each : widgets) FloatingGUI::HandAppend(root, each, Ease::easeInOutBack);
            break;
        case Mode::SwapClear:
            if (widget) FloatingGUI::HandBegin(root, widget, Ease::easeInOutBack);
            if (entity && Targets().front() == entity) ShowSwipe(root, *entity);
            break;
        case Mode::FrameUI:
            // The arrow is fixed to on and the hand to off here, so `arrowActive` and `handActive`
            // are not read.
            if (widget) FloatingGUI::FrameShow(root, widget, {Side, Padding, ArrowRotation, true, false});
            break;
        case Mode::FrameEntity:
            if (entity) FloatingGUI::FrameShow(root, *entity, {Side, Padding, ArrowRotation, arrowActive, handActive});
            break;
        case Mode::HandUI:
            if (widget) FloatingGUI::HandBegin(root, widget, Ease::easeInOutBack);
            for (size_t i = 1; i < widgets.size(); ++i) FloatingGUI::HandAppend(root, widgets[i], Ease::easeInOutCirc);
            break;
        case Mode::HandEntity:
            if (entity) FloatingGUI::HandBegin(root, entities.back()->ViewGameObject(), Ease::easeInOutCirc, middle);
            break;
        case Mode::CustomUI:
            if (widget && customElement)
                FloatingGUI::CustomShow(*customElement, root, widget, Side, ArrowRotation, Padding);
            break;
        case Mode::CustomEntity:
            if (entity && customElement)
                FloatingGUI::CustomShow(*customElement, root, *entity, Side, ArrowRotation, Padding);
            break;
    }
}

// The hand zigzags across the entity from top to bottom.
void TutorialActionArrow::ShowSwipe(const OwnerKey& root, const EntityBase& entity) const {
    constexpr float HalfTurn = std::numbers::pi_v<float>;
    for (int stroke = 0; stroke < 5; ++stroke) {
        const float angle = static_cast<float>(stroke) * HalfTurn;
        // Half a turn per stroke makes x alternate between about 0.71 and -0.71, with z of the
        // opposite sign. The height follows cos(angle / 5): 1, 0.81, 0.31, -0.31 and -0.81 for
        // strokes 0 to 4. A zero `Side` would put all five points on one spot.
        const Vec3 offset{std::cos(angle - HalfTurn / 4), std::cos(angle / 5), std::sin(angle - HalfTurn / 4)};
        FloatingGUI::HandAppend(root, entity, Ease::easeInOutCirc, offset * Side);
    }
}

void TutorialActionAnimatedListArrow::Describe(TypeBuilder<TutorialActionAnimatedListArrow>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/AnimatedListArrow")
        .Field("ArrowMode", &TutorialActionAnimatedListArrow::ArrowMode)
        .Field("Side", &TutorialActionAnimatedListArrow::Side)
        .Field("Padding", &TutorialActionAnimatedListArrow::Padding)
        .Field("ArrowRotation", &TutorialActionAnimatedListArrow::ArrowRotation)
        .Field("seconds", &TutorialActionAnimatedListArrow::seconds);
}

void TutorialActionAnimatedListArrow::Begin() {
    const OwnerKey root = &RootComponent(*this);
    FloatingGUI::Hide(root);
    // Empties the shared reference before stopping the old coroutine, so Hide leaves nothing in
    // it. That coroutine may have been started by another root, while the hide above is given this
    // root's key.
    std::exchange(stepping, {}).Stop();
    if (ArrowMode == Mode::Animation) {
        stepping = Delay::Coroutine(
            StepThroughTargets(&TargetsKey(), root, {Side, Padding, ArrowRotation, true, false}, seconds));
    }
    Complete();
}

void QuestActionsArrowsEnable::Describe(TypeBuilder<QuestActionsArrowsEnable>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/ArrowsEnable")
        .Field("IsVisible", &QuestActionsArrowsEnable::IsVisible);
}

void QuestActionsArrowsEnable::Begin() {
    FloatingGUI::SetVisible(&RootComponent(*this), IsVisible);
    Complete();
}

}  // namespace Tolvar::SDK
