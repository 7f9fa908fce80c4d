#pragma once

#include "itemgui/lootboxes/LootboxController.h"
#include "items/stacks/ItemLight.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Opens a lootbox and waits until the player has collected it. If the box can't be opened, it completes at once.
class TutorialActionOpenLootbox final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionOpenLootbox>& type);

private:
    void Begin() override;

    int lootbox = 0;
    LootboxLevel level = LootboxLevel::Normal;
    ProcessMethod addMethod = ProcessMethod::NoCheck;
    std::vector<ItemLight> presetReward;
    int ownerId = -1;  // the entity record whose character presents the box
    bool overrideMajorCharacter = false, overrideMinorCharacter = false;
    LootboxFigure majorCharacter, minorCharacter;
    bool inQueue = false, playDropEffect = true;
};

}  // namespace Tolvar::SDK
