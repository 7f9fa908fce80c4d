/*
 * These tutorial stages watch the target trains and call in the airport's plane. Each condition
 * hooks its completion to one event of every target train, so a single train is enough to finish
 * it. The action doesn't wait for the plane: it completes in the same call, while a pending
 * summons lives on in waitForView until the airport gets a view.
 */
#include "town/transport/TransportStages.h"

#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"
#include "town/transport/EntityAirport.h"
#include "town/transport/EntityTrain.h"

namespace Tolvar::SDK {

namespace {

// Without targets there would be no event to complete the stage, so the callers complete it at
// once and the tutorial doesn't get stuck.
bool RequireTargets(TutorialStage& stage) {
    if (stage.Targets().empty()) Log::Error("No targets selected.");
    return !stage.Targets().empty();
}

}  // namespace

void TutorialConditionTrainArrived::Describe(TypeBuilder<TutorialConditionTrainArrived>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/Train_Arrived");
}

void TutorialConditionTrainArrived::Begin() {
    if (!RequireTargets(*this)) return Complete();
    for (const Ref<EntityTrain>& train : GetTargets<EntityTrain>()) CompleteOn(train->OnThisAvailable);
}

void TutorialConditionTrainTakeReward::Describe(TypeBuilder<TutorialConditionTrainTakeReward>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/Train_TakeReward");
}

void TutorialConditionTrainTakeReward::Begin() {
    if (!RequireTargets(*this)) return Complete();
    for (const Ref<EntityTrain>& train : GetTargets<EntityTrain>()) CompleteOn(train->OnCollectReward);
}

void TutorialActionStartShip::Describe(TypeBuilder<TutorialActionStartShip>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/StartVehicle")
        .Field("DeskType", &TutorialActionStartShip::DeskType);
}

void TutorialActionStartShip::Begin() {
    if (DeskType == Kind::Airplane) SummonPlane();
    Complete();
}

void TutorialActionStartShip::SummonPlane() {
    // Ends the earlier wait, so that the airport's view doesn't summon the plane again each time
    // it reappears.
    waitForView.Clear();
    const Ref<EntityAirport> airport = PlayerEntities::Current()->FindFirst<EntityAirport>();
    if (!airport) return Log::Error("Airport is not found!");
    if (airport->ViewObject()) return airport->SummonForce();
    // The event also reports that the view is hidden, so only a visible one tries again.
    waitForView.Add(airport->OnThisEntityVisibility, this, [this](EntityView&, bool isVisible) {
        if (isVisible) SummonPlane();
    });
}

}  // namespace Tolvar::SDK
