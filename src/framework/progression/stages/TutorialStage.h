#pragma once

#include "engine/events/Subscriptions.h"
#include "progression/stages/ITutorialStageController.h"

namespace Tolvar::SDK {

class ITutorialStage {
public:
    virtual ~ITutorialStage() = default;
    virtual bool IsComplete() const = 0;
    /// Returns the stage's weight: 0 for an action, 1 for a condition, and the sum of its stages for a branch.
    virtual int GetCost() const = 0;
};

/// One step of a tutorial, a quest or an achievement observer. Its owner begins it, the stage calls Complete, and the
/// owner ends it and goes on. Derive from TutorialAction or TutorialCondition:
///
///     void Begin() override {
///         CompleteWhen(Player::OnLevelUp, [this] { return Player::Current()->Level() >= level; });
///     }
///
/// Complete may end the stage, begin later ones or destroy the whole tree before it returns, so call it last.
/// The type constants "Name" and "Description" hold the stage's catalogue entry and help text.
class TutorialStage : public Component, public ITutorialStage {
public:
    static void Describe(TypeBuilder<TutorialStage>& type);

    /// Raised before a stage's Begin, and after its End.
    static StaticEvent<TutorialStage&> OnStageBegin, OnStageEnd;

    /// Returns null if the stage has no owner, or if the owner was destroyed.
    ITutorialStageController* Owner() const { return ownerComponent ? owner : nullptr; }
    void SetOwner(ITutorialStageController& controller);
    /// Returns null if the stage has no owner.
    virtual ITutorialStageController* Root();

    bool IsComplete() const override { return isComplete; }
    void SetComplete(bool complete) { isComplete = complete; }
    /// Returns whether the stage has begun and not yet ended. A complete stage plays until its owner ends it.
    bool IsPlaying() const { return isPlaying; }
    void SetPlaying(bool playing) { isPlaying = playing; }

    /// Returns the designer's name for the stage, or else its Autoname.
    std::string name() const { return customName.empty() ? Autoname() : customName; }
    void SetCustomName(std::string text) { customName = std::move(text); }
    std::string GetDefaultName() const { return Autoname(); }
    virtual std::string Autoname() const { return {}; }

    // Called by the owner. An exception in Begin or End is logged and doesn't reach the owner. ------------------------

    void StageBegin();
    void StageEnd();
    virtual void ResetComplete() { isComplete = false; }
    /// Destroys the component at once.
    virtual void Destroy() { DestroyNow(); }

    // Completion. Both do nothing if the stage is already complete. ---------------------------------------------------

    void Complete();
    /// Marks the stage complete now and continues the owner after `seconds`, or after one frame if that is negative.
    void CompleteDelayed(float seconds);

    // Targets. These need an owner. -----------------------------------------------------------------------------------

    virtual Component& TargetsKey();
    virtual StageTargets& TargetLists();
    std::vector<Ref<EntityBase>>& Targets();
    std::vector<Ref<SceneObject>>& UITargets();
    /// Returns the living entity targets that are a T, in order.
    template<class T = EntityBase>
    std::vector<Ref<T>> GetTargets() {
        std::vector<Ref<T>> found;
        for (const auto& target : Targets()) {
            if (T* cast = dynamic_cast<T*>(target.Get())) found.emplace_back(cast);
        }
        return found;
    }
    template<class T = EntityBase>
    Ref<T> GetTarget() {
        const std::vector<Ref<T>> found = GetTargets<T>();
        return found.empty() ? nullptr : found.front();
    }

    /// Overrides must call the base.
    void OnDestroy() override;

protected:
    virtual void Begin() {}
    /// Undoes temporary changes. It runs whenever the owner ends the stage, completed or not.
    virtual void End() {}
    /// Runs in every frame after EnableUpdate was called, until the stage ends.
    virtual void StageUpdate() {}
    void EnableUpdate();

    /// Returns the owner. Throws if there is none.
    ITutorialStageController& RequireOwner() const;
    /// Returns the state that lives as long as the root's run.
    StageRun& RootRun() const { return RequireOwner().Run(); }
    /// Returns a number that changes whenever the stage begins or ends. Compare it to detect either in a callback.
    uint32_t Phase() const { return phase; }

    /// Subscribes `handler` to `event` until the stage ends.
    template<class E, class F>
    void Listen(E& event, F handler) {
        subscriptions.Add(event, this, std::move(handler));
    }
    /// Completes the stage the next time that `event` is raised.
    template<class E>
    void CompleteOn(E& event) {
        Listen(event, [this] { Complete(); });
    }
    /// Completes the stage if `isMet` returns true now, or after any later raise of `event`.
    template<class E, class F>
    void CompleteWhen(E& event, F isMet) {
        if (isMet()) return Complete();
        Listen(event, [this, isMet] {
            if (isMet()) Complete();
        });
    }

    /// Cleared when the stage ends or is destroyed.
    Subscriptions subscriptions;

private:
    friend class TutorialParallel;

    static Routine<> ContinueOwnerLater(Ref<TutorialStage> stage, float seconds);
    bool FindOwner();
    void ContinueOwner();

    std::string customName;

    ITutorialStageController* owner = nullptr;
    Ref<Component> ownerComponent;
    uint32_t phase = 0;
    bool isComplete = false, isPlaying = false;
};

/// A stage that does something when it begins and then completes itself.
class TutorialAction : public TutorialStage {
public:
    static void Describe(TypeBuilder<TutorialAction>& type) { type.Base<TutorialStage>(); }
    int GetCost() const override { return 0; }

protected:
    TutorialAction() = default;
};

/// A stage that waits for something to happen in the game.
class TutorialCondition : public TutorialStage {
public:
    static void Describe(TypeBuilder<TutorialCondition>& type) { type.Base<TutorialStage>(); }
    int GetCost() const override { return 1; }

protected:
    TutorialCondition() = default;
};

}  // namespace Tolvar::SDK
