#pragma once

#include <optional>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class EntityBase;
class StageRun;
class StageTargets;
class TutorialStage;

/// Owns stages: it begins them, hears that they have completed, and goes on. Branches and roots implement it.
class ITutorialStageController {
public:
    using StageList = std::vector<Ref<TutorialStage>>;

    virtual ~ITutorialStageController() = default;

    Event<ITutorialStageController&> OnStartEvent, OnStopEvent;

    /// Returns the component that implements this interface. It is the key of camera restrictions and pointers.
    virtual Component& AsComponent() = 0;

    /// Makes this controller the owner of its stages, recursively, and drops missing ones.
    virtual void RefreshLinks() = 0;
    virtual StageList GetStages() const = 0;
    virtual Ref<TutorialStage> currentStage() const = 0;
    virtual int GetCost() const = 0;

    /// Jumps to `stage`. A stage that isn't in this controller's list ends the controller.
    virtual void StateChange(const Ref<TutorialStage>& stage) = 0;
    /// Called when a stage may have completed.
    virtual void TryContinue() = 0;

    /// Returns the controller at the top of the chain, or null for a branch without an owner.
    virtual ITutorialStageController* Root() = 0;
    /// Returns the root's state for its current run.
    virtual StageRun& Run() = 0;
    /// A weak root doesn't hold back saving. Branches forward the flag to their root.
    virtual bool IsWeak() const = 0;
    virtual void SetWeak(bool weak) = 0;
    /// Returns the root's list of predicates, which stages may add to and test.
    virtual std::vector<Action<bool()>>& Conditions() = 0;

    /// Returns the controller that keeps the target lists: the root, or the nearest branch with private storage.
    virtual Component& TargetsKey() = 0;
    virtual StageTargets& TargetLists() = 0;

    /// Returns the prefix with which a root labels its branches in statistics, or none if it has no such label.
    virtual std::optional<std::string> InstancePrefix() const { return {}; }
    /// Called on the root when its stages keep beginning each other without ever waiting. The loop is already broken.
    virtual void OnEndlessLoop() {}

protected:
    /// Returns null if `index` is out of range.
    static Ref<TutorialStage> StageAt(const StageList& stages, int index);
    /// Returns -1 if the stage is missing or isn't in the list.
    static int IndexIn(const StageList& stages, const Ref<TutorialStage>& stage);
    static int TotalCost(const StageList& stages);
    /// Makes the stages from `first` on incomplete, with everything nested in them.
    static void ResetStages(const StageList& stages, int first = 0);

    /// Becomes the owner of `stages`. If the list is empty and this is the first controller on its object, the list is
    /// first filled with the stages on the object's children. Call it from OnFilled, so that templates are linked too.
    void Adopt(StageList& stages);
    /// Makes this controller the owner of `stages` and refreshes the links of those that are controllers.
    void Link(const StageList& stages);
    /// Removes the camera restrictions and permissions registered under this controller.
    void LiftRestrictions();
};

}  // namespace Tolvar::SDK
