/*
 * Declares a trigger that fires on level-ups and the component that draws its description.
 */
#pragma once

#include "core/runtime/ActionTrigger.h"
#include "core/runtime/UiActionTriggerDrawer.h"

namespace Tolvar::SDK {

/// Fires whenever a player's level grows.
class PlayerLevelUpActionTrigger final : public ActionTrigger {
public:
    static void Describe(TypeBuilder<PlayerLevelUpActionTrigger>& type);

protected:
    void OnInit() override;
    void OnDeInit() override;

private:
    // This default applies unless the described TriggerName field replaces it.
    std::string triggerName = "On Player Level Up";
};

/// Displays a PlayerLevelUpActionTrigger's requirement to the player.
class UiPlayerLevelUpActionTriggerDrawer final : public UiActionTriggerDrawerBase {
public:
    static void Describe(TypeBuilder<UiPlayerLevelUpActionTriggerDrawer>& type);

    void Init(Shared<IActionTrigger> trigger) override;

private:
    // Init uses this without a null check, so it must be set beforehand.
    Ref<Label> descriptionText;
    // This is a language key, not the displayed text.
    std::string levelUpTriggerDescriptionTag;
};

}  // namespace Tolvar::SDK
