#pragma once

#include "gui/pointers/FloatingElement.h"
#include "progression/stages/TutorialStage.h"

// Stages that point at the targets. A root has one pointer at a time, so each replaces the one before.

namespace Tolvar::SDK {

/// Shows an arrow, a hand, a frame or a custom pointer at the targets. The pointer stays after the stage has ended.
class TutorialActionArrow final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionArrow>& type);

    enum class Mode : uint8_t {
        FirstEntity,
        FirstUI,
        UI2Entity,
        Entity2UI,
        Hide,
        UIs,
        Entities,
        SwapClear,
        FrameUI,
        FrameEntity,
        HandUI,
        HandEntity,
        CustomUI,
        CustomEntity
    };

    Mode ArrowMode = Mode::FirstEntity;
    /// The pointer's offset from its target, or the size of the swipe for SwapClear.
    Vec3 Side;
    FramePadding Padding;
    bool handActive = false;  // FrameEntity only
    bool arrowActive = true;  // FrameEntity only
    float ArrowRotation = 0;
    Ref<FloatingElement> customElement;
    /// Waits for `cycles` cycles of an arrow or a hand, then hides it. Without a target, the stage waits for ever.
    bool waitForAnimation = false;
    int cycles = 1;

    std::string Autoname() const override;
    TutorialActionArrow& Set(Mode mode, Vec3 side = {}, float rotation = 0);

private:
    void Begin() override;
    bool WaitsForCycles() const;
    void Show(const OwnerKey& root);
    void ShowSwipe(const OwnerKey& root, const EntityBase& entity) const;
    void ArrowCycleEnded(const OwnerKey& root);

    static constexpr Mode cycleModes[] = {Mode::Entity2UI,   Mode::UI2Entity, Mode::Entities,   Mode::UIs,
                                          Mode::FirstEntity, Mode::FirstUI,   Mode::HandEntity, Mode::HandUI};

    int currentCycle = 0;
};

/// Moves a frame from one interface target to the next, again and again. This outlives the stage and its tutorial,
/// until another stage of this type replaces or hides it.
class TutorialActionAnimatedListArrow final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionAnimatedListArrow>& type);

    enum class Mode : uint8_t { Animation, Hide };

    Mode ArrowMode = Mode::Animation;
    Vec3 Side;
    FramePadding Padding;
    float ArrowRotation = 0;
    float seconds = 2;  // for each target

    static void Reset() { stepping = {}; }

private:
    void Begin() override;

    static inline RoutineRef<> stepping;
};

/// Hides or shows the root's present and future pointers without destroying them.
class QuestActionsArrowsEnable final : public TutorialAction {
public:
    static void Describe(TypeBuilder<QuestActionsArrowsEnable>& type);

    bool IsVisible = true;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
