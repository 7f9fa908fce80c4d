#pragma once

#include "entities/base/EntityState.h"
#include "progression/stages/TutorialStage.h"

// Stages that block, hide, tap, move or destroy the targets on the map.

namespace Tolvar::SDK {

/// Forbids or allows taps on the targets with a high priority, until the root's run ends.
class TutorialActionBlockEntity final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionBlockEntity>& type);

    enum class Mode { Block, Unblock, Clear };

    Mode BlockMode = Mode::Block;

private:
    void Begin() override;
};

/// Like TutorialActionBlockEntity, with a priority of choice. Both write the root's one vote on each target.
class TutorialActionSetClickable final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetClickable>& type);

    enum class ClickType : uint8_t { No, Yes, Reset };

    ClickType IsClickable = ClickType::No;
    uint8_t Priority = 5;

private:
    void Begin() override;
};

/// Creates or destroys the views of the targets.
class TutorialActonVisibility final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActonVisibility>& type);

    bool IsVisible = false;
    /// A forced hide refuses every new view until the same root forces a show or its run ends.
    bool Forced = false;

    std::string Autoname() const override;

private:
    void Begin() override;
    void KeepHidden(const Ref<EntityBase>& entity);
};

class TutorialActionChangeState final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionChangeState>& type);

    EntityState NewState = EntityState::NONE;

    std::string Autoname() const override;

private:
    void Begin() override;
};

/// Does what a tap on each target does.
class TutorialActionSimulateClick final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSimulateClick>& type);

private:
    void Begin() override;
};

/// Moves the targets to a world position.
class TutorialActionSetPosition final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetPosition>& type);

    /// With several targets, the first one stays and `Position` is relative to it.
    bool FirstEntityAsRoot = false;
    Vec3 Position;
    /// The size of the box around the position over which the targets are scattered.
    Vec3 RandomOffset;

private:
    void Begin() override;
};

/// Destroys the entity targets and the world objects among the interface targets, as they are when the stage begins.
class TutorialActionDestroy final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionDestroy>& type);

    bool FirstTargetOnly = true;
    bool UseAnimation = true;
    /// Without it, the animation and the destruction go on after the stage has ended.
    bool WaitForAnimation = false;
    bool UsePuffEffect = false;

private:
    void Begin() override;
    void End() override;

    RoutineRef<> awaited;
};

}  // namespace Tolvar::SDK
