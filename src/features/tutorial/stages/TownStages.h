#pragma once

#include "core/runtime/Condition.h"
#include "progression/stages/TargetSelectionStages.h"

// Stages and conditions about the town as a whole.

namespace Tolvar::SDK {

/// An entity that a lesson can hide.
class IEntityHidden {
public:
    virtual ~IEntityHidden() = default;
    virtual void SetForcedHidden(bool isHidden) = 0;
};

/// Hides or shows the targets that implement IEntityHidden.
class TutorialActionEntityDailyToggle final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionEntityDailyToggle>& type);

    bool IsHidden = false;

private:
    void Begin() override;
};

/// Opens the shop: as it was left, at an entity record, or at a category.
class TutorialActionOpenShop final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionOpenShop>& type);

    enum class Type { Normal, Entity, Category };

    Type targetType = Type::Normal;
    TargetSelector targetIndex;

private:
    void Begin() override;
};

/// Hides or shows the parts of the heads-up display, except for `parts`, until the root's run ends.
class TutorialActionMainUI final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionMainUI>& type);

    bool show = false;
    std::vector<std::string> parts;

    /// Returns what `parts` means with the current setting, for tools.
    const char* GetPartsLabel() const { return show ? "Ignored Parts" : "Remaining Parts"; }

private:
    void Begin() override;
};

/// Starts the firework show, which refuses during the first seconds of a scene.
class TutorialActionPlayFireworks final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPlayFireworks>& type);

private:
    void Begin() override;
};

class TutorialActionSendStatisticEvent final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSendStatisticEvent>& type);

    std::string eventName;

private:
    void Begin() override;
};

/// True while the player has the entity whose id is `data`. It is evaluated whenever an entity is created or built.
class EventGotCondition final : public Condition {
public:
    static void Describe(TypeBuilder<EventGotCondition>& type);

    int data = 0;
    bool onlyCompleted = false;

private:
    void OnInit() override;
    void OnDeInit() override { subscriptions.Clear(); }
    void Evaluate();

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK

namespace Game {

/// Plays an effect of the pool "particles" at the foot of the first target, or of all targets. The framework has a
/// stage of the same name, so content writes both with their namespaces.
class TutorialActionPlayEffect final : public Tolvar::SDK::TutorialAction {
public:
    static void Describe(Engine::TypeBuilder<TutorialActionPlayEffect>& type);

    std::string EffectName = "Puff";
    bool OnAllTargets = false;

    std::string Autoname() const override { return "PlayEffect: " + EffectName; }

private:
    void Begin() override;
};

}  // namespace Game
