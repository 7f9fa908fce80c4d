#pragma once

#include "core/localisation/StringLocale.h"
#include "progression/stages/TutorialPrefab.h"
#include "tutorial/speech/DialogStages.h"
#include "world/camera/GameCamera.h"

// The branches that teach starting a job and collecting its product.

namespace Tolvar::SDK {

class ComponentJobQueueData;
class EntityData;
class ItemData;
class UIFeedBase;
class WindowBase;

/// Leads the player to open a target's production panel and to drag a card onto it. The branch builds its stages when
/// it begins, and jumps back to an earlier one whenever an attempt fails, until enough targets are done.
class TutorialPrefabJobAction : public TutorialPrefab {
public:
    static void Describe(TypeBuilder<TutorialPrefabJobAction>& type);

    /// Both are raised with the branch's instance name. The number is that of the targets that are still not done.
    static StaticEvent<const std::string&> TutorialJobActionFail;
    static StaticEvent<const std::string&, int> TutorialJobActionSuccess;

    /// The product whose card the player is to drag.
    Ref<ItemData> Item;
    StringLocale TextTap, TextAction, TextFail;
    Ref<EntityData> SpeakerObject;
    /// Allows all input while the player is asked to open the panel.
    bool UnblockOpenPart = false;
    /// An older way to write a `RequiredActions` of 1. It takes precedence.
    bool OneIsEnough = true;
    ZoomLevel zoomLevel = ZoomLevel::Normal;
    /// How many targets must be done. Below 1, all of them.
    int RequiredActions = -1;
    bool DoNotCloseWindow = false;

    std::string Autoname() const override;

protected:
    TutorialPrefabJobAction() = default;

    /// Returns true if no production panel is open for any of the targets.
    virtual bool CheckFailed();
    /// Returns whether a target's queue counts as done.
    virtual bool CheckComplete(const ComponentJobQueueData& queue) const = 0;
    /// Arranges for `callThis` to be called whenever the queues may have changed, until the branch ends.
    virtual void Subscribe(Action<> callThis) = 0;
    /// Appends the stage that points at the building.
    virtual void ShowTapArrow();
    /// Returns whether the branch's action is possible in the panel.
    virtual bool IsUsable(const UIFeedBase&) const { return true; }

private:
    void OnBegin() override;
    void OnEnd() override;

    void AddOpeningStages();
    void AddDraggingStages();
    void AddFailureStages();
    TutorialStage& AddSpeech(const StringLocale& text, TutorialPosition position, bool hideNextButton, bool doNotWait);

    bool IsRightWindow(const WindowBase& window);
    void CloseRightWindows();
    /// Closes all windows without taking that for a step of the player.
    void CloseWindows();
    void FilterTargets();
    /// Makes the entity that is marked on the map the first target, where a drag has to begin.
    void PutMarkedFirst();
    void FollowAll();
    bool CheckConditions();
    void Fail(bool isEpic);
    /// Judges the attempt if the branch is waiting for one. Returns false if it isn't.
    bool CheckWindow();
    void OnWindowChanged(WindowBase& window);
    /// Lets the player use a panel that has nothing to do with the lesson, such as a ripe field's during sowing.
    void AllowOtherWork(const UIFeedBase& panel);

    std::vector<Ref<EntityBase>> inTargets;        // the targets as they were at the beginning
    std::vector<Ref<ComponentJobQueueData>> jobs;  // the queues of those that aren't done
    int requiredTargetCount = 0;                   // how many targets may stay undone
    bool isEpicFail = false;                       // whether the player has to open the panel again
    bool isClosingWindows = false;
    Ref<TutorialStage> waitStage, failStage, repeatStageLater, repeatStage;
};

/// Teaches starting a job.
class TutorialPrefabJobStart final : public TutorialPrefabJobAction {
public:
    static void Describe(TypeBuilder<TutorialPrefabJobStart>& type);

    /// Silently gives the player the ingredients that are missing for all targets together.
    bool AddLacking = false;

private:
    bool CheckComplete(const ComponentJobQueueData& queue) const override;
    void Subscribe(Action<> callThis) override;
    bool IsUsable(const UIFeedBase& panel) const override;
};

/// Teaches collecting a product.
class TutorialPrefabJobCollect final : public TutorialPrefabJobAction {
public:
    static void Describe(TypeBuilder<TutorialPrefabJobCollect>& type);

    Vec3 arrowDirection = Up;
    float arrowRotation = 0;

private:
    bool CheckComplete(const ComponentJobQueueData& queue) const override;
    void Subscribe(Action<> callThis) override;
    void ShowTapArrow() override;
};

/// Makes a card of the open production panel the only interface target: the card for `Data`, or else the first.
class TutorialActionSelectReceipe final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSelectReceipe>& type);

    Ref<ItemData> Data;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
