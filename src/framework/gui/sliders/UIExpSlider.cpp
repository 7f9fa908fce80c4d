#include "gui/sliders/UIExpSlider.h"

#include "engine/canvas/Label.h"
#include "items/experience/PlayerExperience.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<> UIExpSlider::OnAnimationEnd;

void UIExpSlider::Describe(TypeBuilder<UIExpSlider>& type) {
    type.Name("Tolvar.SDK.GUI.UIExpSlider")
        .Base<UIValueSlider>()
        .Field("levelText", &UIExpSlider::levelText)
        .Field("maxText", &UIExpSlider::maxText);
}

void UIExpSlider::OnCreate() {
    instance = this;
    Player::OnLoaded.Add<&UIExpSlider::HandleLoaded>(this);
}

void UIExpSlider::OnDestroy() { Player::OnLoaded.Remove<&UIExpSlider::HandleLoaded>(this); }

void UIExpSlider::HandleLoaded(Player& player) {
    if (player.IsCurrent()) levelLoaded = player.Level();
}

// The level of a profile that has just been loaded is shown without an animation.
bool UIExpSlider::IsUpdating() {
    if (!instance || instance->levelLoaded >= 0) return false;
    return instance->IsCounting() || instance->level < Player::Current()->Level();
}

void UIExpSlider::Refresh() {
    if (instance) instance->LevelUp();
}

void UIExpSlider::Init(double experience) {
    level = Player::Current()->Level();
    SetInstant(experience, PlayerExperience::MaxExp());
    RefreshMaxIndicator();
    // Handle levels that were gained before the bar was first shown.
    const int before = std::exchange(levelLoaded, -1);
    if (before > 0 && before < level) PlayerExperience::LevelUpAnimationFinished(level);
}

// The target includes the experience of all levels that the bar has yet to pass.
void UIExpSlider::SetTargetValue(double) {
    valueTarget = PlayerItems::Current()->ItemCount(Item::ExperienceID()) +
                  PlayerExperience::ExpBetweenLevels(level, Player::Current()->Level());
}

void UIExpSlider::SetValue(double value) {
    UIValueSlider::SetValue(value);
    if (maxValue > 0 && value >= maxValue) LevelUp();
}

void UIExpSlider::LevelUp() {
    if (Player::Current() && level < Player::Current()->Level()) {
        ++level;
        valueCurrent = 0;
        Set(0, PlayerExperience::ExpAtLevel(level));
        RefreshMaxIndicator();
        PlayerExperience::LevelUpAnimationFinished(level);
    } else {
        RefreshMaxIndicator();
    }
}

void UIExpSlider::AnimationFinish() {
    UIValueSlider::AnimationFinish();
    // The animation is also finished when the game quits, after the player is gone.
    if (Player::Current() && level == Player::Current()->Level()) OnAnimationEnd.Raise();
}

void UIExpSlider::RefreshMaxIndicator() {
    const bool isMaxed = maxValue <= valueCurrent;
    if (maxText) maxText->SetActive(isMaxed);
    SetActiveCount(!isMaxed);
    if (levelText) levelText->SetText(std::to_string(level));
}

}  // namespace Tolvar::SDK
