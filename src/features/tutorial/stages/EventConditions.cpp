/*
 * Waits for a click or an unlock, or passes straight through. The interface click condition adds a
 * trigger to each live interface target in Begin and destroys those triggers in End. The unlock
 * condition follows the same pattern: Begin initialises and watches its IUnlockCondition, and End
 * unsubscribes it.
 */
#include "tutorial/stages/EventConditions.h"

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "player/profile/Player.h"
#include "progression/stages/StageTargets.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

void TutorialConditionAnyclick::Describe(TypeBuilder<TutorialConditionAnyclick>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/AnyClick")
        .Constant("Description", "Срабатывает при любом клике");
}

void TutorialConditionAnyclick::Begin() { CompleteOn(GameCamera::OnPreClick); }

void TutorialConditionClickUI::Describe(TypeBuilder<TutorialConditionClickUI>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/UIClicked")
        .Constant("Description", "Срабатывает при нажатии на определенный объект");
}

void TutorialConditionClickUI::Begin() {
    // The permission is filed under this stage, the same key that End hands to Disallow.
    TargetLists().Allow(this, Restrictions::None, StageTargets::Kinds::UI);
    for (const Ref<SceneObject>& object : LiveUITargets(*this)) {
        auto& trigger = object->Add<StageClickTrigger>();
        // The delay lets the target handle the click before the next stage begins.
        Listen(trigger.OnClick, [this] { CompleteDelayed(0.04f); });
        triggers.emplace_back(&trigger);
    }
}

void TutorialConditionClickUI::End() {
    // Emptying the member first means that a second End, such as the one from OnDestroy, finds no
    // triggers. A trigger may already be gone together with its object, hence the test.
    for (const Ref<StageClickTrigger>& trigger : std::exchange(triggers, {})) {
        if (trigger) trigger->DestroyNow();
    }
    GameCamera::Disallow(this);
}

void TutorialConditionClickUI::OnDestroy() {
    TutorialCondition::OnDestroy();
    // The triggers sit on other objects, so they wouldn't go away with the stage.
    End();
}

void TutorialConditionOnUnlocked::Describe(TypeBuilder<TutorialConditionOnUnlocked>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/OnUnlocked")
        .Field("condition", &TutorialConditionOnUnlocked::condition);
}

std::string TutorialConditionOnUnlocked::Autoname() const {
    return fmt::format(": {}", condition ? Type::Of(*condition).ShortName() : "null");
}

void TutorialConditionOnUnlocked::Begin() {
    // Completing here keeps a tutorial with an empty condition from getting stuck.
    if (!condition) {
        Log::Error("Unlock condition is empty");
        return Complete();
    }
    // Init hands over the player, so it has to come before the test and the subscription.
    condition->Init(Player::Current());
    if (condition->IsUnlocked()) return Complete();
    CompleteOn(condition->OnUnlocked());
}

void TutorialConditionOnUnlocked::End() {
    if (condition) condition->Unsubscribe();
}

void TutorialConditionCustomParameter::Describe(TypeBuilder<TutorialConditionCustomParameter>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/CustomParameter")
        .Field("parameterNeeded", &TutorialConditionCustomParameter::parameterNeeded);
}

std::string TutorialConditionCustomParameter::Autoname() const { return ": " + parameterNeeded; }

// The value of `parameterNeeded` plays no part here.
void TutorialConditionCustomParameter::Begin() { Complete(); }

}  // namespace Tolvar::SDK
