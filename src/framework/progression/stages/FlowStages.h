#pragma once

#include <unordered_map>

#include "core/runtime/Condition.h"
#include "progression/stages/TutorialStage.h"
#include "world/camera/GameCamera.h"

// Stages that steer the tree of stages rather than the game.

namespace Tolvar::SDK {

class Tutorial;

/// Waits for `Seconds`, or for one frame if that isn't positive.
class TutorialActionWait final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionWait>& type);

    float Seconds = 1;
    /// Empties the target lists for the time of the wait, so that the targets can't be touched.
    bool TemporaryRemoveTargets = false;

    std::string Autoname() const override;

private:
    void Begin() override;
    void End() override;
    Routine<> WaitAndComplete();

    std::vector<Ref<EntityBase>> targets;
    std::vector<Ref<SceneObject>> uiTargets;
};

/// Calls a function that code has set.
class TutorialActionExecute final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionExecute>& type) { type.Base<TutorialAction>(); }

    Engine::Action<> Action;

    void OnDestroy() override;

private:
    void Begin() override;
};

/// Holds its owner until code completes it or jumps past it.
class TutorialActionPause final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionPause>& type) {
        type.Base<TutorialAction>().Constant("Name", "Misc/Pause");
    }
};

/// Makes the owner of `Target` jump to it. This stage never completes by itself.
class TutorialActionGoTo final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionGoTo>& type);

    Ref<TutorialStage> Target;

    std::string Autoname() const override;

private:
    void Begin() override;
};

/// Makes the root weak, so that the game can be saved, or strong again.
class TutorialActionSetWeak final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetWeak>& type);

    bool IsWeak = true;

private:
    void Begin() override;
};

/// Restricts the player's input until the owner ends. A later one under the same owner replaces it.
class TutorialActionCtrl final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionCtrl>& type);

    SDK::Restrictions Restrictions = SDK::Restrictions::Everything, Permissions = SDK::Restrictions::None;
    bool AllowTargets = true, AllowUITargets = true;

private:
    void Begin() override;
};

/// Begins another tutorial when the root raises its stop event. A Tutorial raises that only when it refuses to begin.
class TutorialActionExecuteOnEnd final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionExecuteOnEnd>& type);
    static void Reset() { Registered.clear(); }

    Ref<Tutorial> Actions;

private:
    static void RunFollowUp(ITutorialStageController& root);
    void Begin() override;

    static inline std::unordered_map<Ref<Component>, Ref<Tutorial>> Registered;  // by root
};

/// Waits until a game condition has the value `isTrue`.
class TutorialOnCondition final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialOnCondition>& type);

    Shared<ICondition> condition;
    bool isTrue = true;

    std::string Autoname() const override;
    void OnDestroy() override;

private:
    void Begin() override;
    void End() override;

    bool isObserving = false;
};

}  // namespace Tolvar::SDK
