/*
 * Connects an action trigger to the level-up event and shows its description in the interface. The
 * trigger listens from OnInit to OnDeInit, and the drawer fills its label when it is given a
 * trigger.
 */
#include "player/conditions/PlayerLevelUpActionTrigger.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void PlayerLevelUpActionTrigger::Describe(TypeBuilder<PlayerLevelUpActionTrigger>& type) {
    type.Name("TolvarSDK.PlayerCore.ActionTriggers.PlayerLevelUpActionTrigger")
        .Base<ActionTrigger>()
        .Field("TriggerName", &PlayerLevelUpActionTrigger::triggerName);
}

// Nothing here tests whether the player is the current one, unlike in ConditionLevel::CheckLevel.
void PlayerLevelUpActionTrigger::OnInit() { Player::OnLevelUp.Add<&PlayerLevelUpActionTrigger::InvokeTrigger>(this); }

void PlayerLevelUpActionTrigger::OnDeInit() {
    Player::OnLevelUp.Remove<&PlayerLevelUpActionTrigger::InvokeTrigger>(this);
}

void UiPlayerLevelUpActionTriggerDrawer::Describe(TypeBuilder<UiPlayerLevelUpActionTriggerDrawer>& type) {
    type.Name("TolvarSDK.PlayerCore.ActionTriggers.UiPlayerLevelUpActionTriggerDrawer")
        .Base<Component>()
        .Field("descriptionText", &UiPlayerLevelUpActionTriggerDrawer::descriptionText)
        .Field("levelUpTriggerDescriptionTag", &UiPlayerLevelUpActionTriggerDrawer::levelUpTriggerDescriptionTag);
}

void UiPlayerLevelUpActionTriggerDrawer::Init(Shared<IActionTrigger> trigger) {
    // The trigger is moved into the base call, so it must not be read after this line.
    UiActionTriggerDrawerBase::Init(std::move(trigger));
    // The text is looked up once per Init, and the label must be assigned by then.
    descriptionText->SetText(Language::Get(levelUpTriggerDescriptionTag));
}

}  // namespace Tolvar::SDK
