/*
 * Ties tutorial stages to map events by GUID, which is resolved when a stage begins. If no event
 * is found, either stage completes at once instead of holding up the tutorial.
 */
#include "characters/events/MapEventStages.h"

#include "characters/events/MapEvent.h"
#include "engine/log/Log.h"
#include "progression/stages/StageTargets.h"

namespace Tolvar::SDK {

void TutorialActionSelectEvent::Describe(TypeBuilder<TutorialActionSelectEvent>& type) {
    type.Name("Tolvar.SDK.Quests.TutorialActionSelectEvent")
        .Base<TutorialAction>()
        .Constant("Name", "Targets/EventSelect")
        .Field("eventGuid", &TutorialActionSelectEvent::eventGuid);
}

void TutorialActionSelectEvent::Begin() {
    if (const Ref<MapEvent> event = MapEvent::FindByGUID(eventGuid)) {
        UITargets().emplace_back(&event->GetObject());
        TargetLists().UpdateRestrictions();
    }
    Complete();
}

void TutorialConditionEvent::Describe(TypeBuilder<TutorialConditionEvent>& type) {
    type.Name("Tolvar.SDK.Quests.TutorialConditionEvent")
        .Base<TutorialCondition>()
        .Constant("Name", "Conditions/CompleteEvent")
        .Field("eventGuid", &TutorialConditionEvent::eventGuid);
}

void TutorialConditionEvent::Begin() {
    Log::Warning("TutorialConditionEvent is obsolete, use QuestLogicEvent instead");
    const Ref<MapEvent> event = MapEvent::FindByGUID(eventGuid);
    // An event that neither runs nor can start may never finish, so the stage doesn't wait for it.
    if (!event || !(event->IsActive() || event->CanBeActivated())) return Complete();
    Listen(MapEvent::OnFinished, [this, event](const MapEvent::RunResult& run) {
        // OnFinished reports runs of other events too, hence the comparison. A failed run leaves
        // the stage waiting for the next one.
        if (event == &run.sender && run.success) Complete();
    });
}

}  // namespace Tolvar::SDK
