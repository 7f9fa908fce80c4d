#pragma once

#include "core/localisation/StringLocale.h"
#include "progression/stages/TutorialPrefab.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;
class EntityData;

/// Teaches speeding up the job of the first target that has one and, if that target is under construction, opening it.
class TutorialPrefabSpeedup final : public TutorialPrefab {
public:
    static void Describe(TypeBuilder<TutorialPrefabSpeedup>& type);

    /// The speeches for opening the finished site, for tapping the building and for pressing the button.
    StringLocale TextNoJobs, TextTap, TextSpeedup;
    /// These allow all input while the player is asked to tap the building, and to press the button.
    bool UnblockOpenPart = false, UnblockSpeedUpPart = false;
    /// Waits until a finished construction site is opened.
    bool OpenTents = true;
    /// Finishes the job or the construction as the branch begins.
    bool InstantComplete = false;
    /// Makes all speed-ups free while the branch runs.
    bool FreeSpeedup = false;
    bool UseSecondarySpeedupButton = false;
    Ref<EntityData> SpeakerObject;

private:
    enum class StageType { Select, DoSpeedup, OpenUp };

    void OnBegin() override;
    void OnEnd() override;

    void MakeFree(double& price) { price = -1; }
    bool IsButtonAimedAtJob() const;
    StageType StageWithoutButton() const;
    void OnButtonShown();
    void UpdateStage(StageType next);
    void AskToTap(EntityBase& entity);
    void AskToSpeedUp();
    void AskToOpen(EntityBase& entity);

    StageType stage = StageType::Select;
    Ref<ComponentJobQueueData> job;
};

}  // namespace Tolvar::SDK
