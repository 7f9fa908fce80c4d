/*
 * Gives the player experience and waits for levels. The action turns its settings into one amount,
 * adds it as an inventory item and may then wait for the experience bar to finish. The condition
 * tests the level either when that animation ends or when the level rises.
 */
#include "tutorial/stages/ExperienceStages.h"

#include <cmath>

#include "gui/sliders/UIExpSlider.h"
#include "items/experience/PlayerExperience.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void TutorialActionGiveExp::Describe(TypeBuilder<TutorialActionGiveExp>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Player/GiveEXP")
        .Field("GiveType", &TutorialActionGiveExp::GiveType)
        .Field("Level", &TutorialActionGiveExp::Level)
        .Field("GiveExp", &TutorialActionGiveExp::GiveExp)
        .Field("WaitForAnim", &TutorialActionGiveExp::WaitForAnim);
}

// Turns the target modes into a difference from what the player has, which can be negative.
// ToExactValue with `GiveExp` 500 and 120 held gives 380.
double TutorialActionGiveExp::Amount() const {
    Player& player = *Player::Current();
    const double current = PlayerItems::Current()->ItemCount(Item::ExperienceID());
    const double need = PlayerExperienceHelper::ExpNeedToLevel(player);
    switch (GiveType) {
        case Type::ToLevel:
            return PlayerExperienceHelper::ExpNeedToLevel(player, Level);
        case Type::ToNextLevel:
            return need;
        case Type::ToPercentage:
            // With 40 held, 60 needed and `GiveExp` 50, the goal is 50 of 100, so 10 is given.
            // With 70 held and 30 needed, the result is -20 and Begin adds nothing.
            return std::nearbyint((need + current) * (static_cast<float>(GiveExp) / 100)) - current;
        case Type::ToExactValue:
            return GiveExp - current;
        case Type::ExactValue:
            break;
    }
    return GiveExp;
}

void TutorialActionGiveExp::Begin() {
    const double amount = Amount();
    if (amount > 0) PlayerItems::Current()->AddItem(Item::ExperienceID(), amount, nullptr, ProcessMethod::NoCheck);
    // If the player isn't loaded, the stage completes without waiting for the bar.
    if (amount > 0 && WaitForAnim && Player::Current()->IsLoaded()) return CompleteOn(UIExpSlider::OnAnimationEnd);
    Complete();
}

void TutorialConditionOnLevel::Describe(TypeBuilder<TutorialConditionOnLevel>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/OnLevel")
        .Field("Level", &TutorialConditionOnLevel::Level)
        .Field("WaitForAnimation", &TutorialConditionOnLevel::WaitForAnimation);
}

void TutorialConditionOnLevel::Begin() {
    // A missing player counts as not having reached the level.
    const auto isReached = [this] { return Player::Current() && Player::Current()->Level() >= Level; };
    if (WaitForAnimation) return CompleteWhen(UIExpSlider::OnAnimationEnd, isReached);
    CompleteWhen(Player::OnLevelUp, isReached);
}

}  // namespace Tolvar::SDK
