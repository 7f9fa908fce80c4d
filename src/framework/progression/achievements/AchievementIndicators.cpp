/*
 * Shows the player that achievement rewards are waiting, as a numbered badge and as a bubble over
 * a map object. Both components subscribe to the static events of AchievementManager while they
 * are enabled and read the state from the manager again when one is raised. The badge counts all
 * waiting rewards. The bubble first waits until achievements are available to the player, then
 * shows the picture of one level.
 */
#include "progression/achievements/AchievementIndicators.h"

#include <algorithm>

#include "engine/canvas/Label.h"
#include "engine/drawing/Sprite.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"
#include "progression/achievements/AchievementManager.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

// The badge -----------------------------------------------------------------------------------------------------------

void UIAchievementNotificationMarker::Describe(TypeBuilder<UIAchievementNotificationMarker>& type) {
    type.Base<Component>()
        .Field("markerText", &UIAchievementNotificationMarker::markerText)
        .Field("modeSwitcher", &UIAchievementNotificationMarker::modeSwitcher);
}

UIAchievementNotificationMarker::MarkerViewMode UIAchievementNotificationMarker::Mode() const {
    // The enum values double as the switcher's mode numbers: Show is 0 and Hide is 1. Their order
    // must match the modes set up in the switcher.
    return static_cast<MarkerViewMode>(modeSwitcher->Mode());
}

void UIAchievementNotificationMarker::SetMode(MarkerViewMode mode) { modeSwitcher->SetMode(mode); }

void UIAchievementNotificationMarker::OnEnable() {
    if (!modeSwitcher) modeSwitcher = Find<ModeSwitcher>();
    // These four events share one type and fit in a loop. OnRefresh has no argument and is
    // subscribed separately.
    for (auto* event : {&AchievementManager::OnUnlocked, &AchievementManager::OnCompleted,
                        &AchievementManager::OnRewardReceived, &AchievementManager::OnRewardReady}) {
        subscriptions.Add<&UIAchievementNotificationMarker::Refresh>(*event, this);
    }
    subscriptions.Add<&UIAchievementNotificationMarker::Refresh>(AchievementManager::OnRefresh, this);
    // Events raised while the badge was disabled were missed, so it catches up here.
    Refresh();
}

void UIAchievementNotificationMarker::Refresh() {
    const Ref<AchievementManager>& manager = AchievementManager::Current();
    const auto isWaiting = [](const Shared<Achievement>& achievement) { return achievement->IsRewardReady(); };
    // Without a manager the number is 0, which hides the badge. With two rewards waiting it is
    // shown with the text "2".
    const auto waiting = manager ? std::ranges::count_if(manager->Achievements(), isWaiting) : 0;
    SetMode(waiting > 0 ? MarkerViewMode::Show : MarkerViewMode::Hide);
    markerText->SetText(std::to_string(waiting));
}

// The bubble ----------------------------------------------------------------------------------------------------------

void AchievementBubble::Describe(TypeBuilder<AchievementBubble>& type) {
    type.Name("Tolvar.SDK.Achievements.AchievementBubble")
        .Base<Component>()
        .Field("bubbleNode", &AchievementBubble::bubbleNode)
        .Field("groupKey", &AchievementBubble::groupKey)
        .Field("levelSprites", &AchievementBubble::levelSprites);
}

void AchievementBubble::OnEnable() {
    // The bubble belongs to the player's own town, so it stays idle while another player is the
    // active one.
    if (!AchievementManager::Current() || Player::Active() != Player::Current()) return;
    subscriptions.Add<&AchievementBubble::StartIfAvailable>(Player::OnLevelUp, this);
    // A profile may be loaded at the required level, without any level-up.
    subscriptions.Add<&AchievementBubble::StartIfAvailable>(AchievementManager::OnRefresh, this);
    StartIfAvailable();
}

void AchievementBubble::StartIfAvailable() {
    if (!AchievementManager::Current()->IsAvailable()) return;
    // Drops the subscriptions that led here. Otherwise the next level-up would run this method
    // again and subscribe the handlers below a second time.
    subscriptions.Clear();
    subscriptions.Add(AchievementManager::OnRewardReady, this, [this](Achievement& ready) {
        // Unlimited achievements share the last picture: with three sprites that is index 2,
        // whatever their level.
        Refresh(ready.IsUnlimited() ? static_cast<int>(levelSprites.size()) - 1 : ready.LevelIndex());
    });
    subscriptions.Add<&AchievementBubble::ShowHighest>(AchievementManager::OnUnlocked, this);
    subscriptions.Add<&AchievementBubble::ShowHighest>(AchievementManager::OnRefresh, this);
    ShowHighest();
}

void AchievementBubble::ShowHighest() { Refresh(AchievementManager::Current()->GetRewardReadyLevel()); }

void AchievementBubble::Refresh(int levelIndex) {
    // The new level is stored even when the method returns early. A repeated level is skipped only
    // if a bubble exists, so a bubble that couldn't be created before is tried again.
    if (std::exchange(currentLevel, levelIndex) == levelIndex && bubble) return;
    // A level of -1 means that no reward is waiting. With three sprites, 3 and above have no
    // picture either.
    if (levelIndex < 0 || levelIndex >= std::ssize(levelSprites)) {
        if (const Ref<BubbleIcon> shown = std::exchange(bubble, nullptr)) shown->Remove();
        return;
    }
    // A bubble that is already leaving can't be reused, so a new one takes its place.
    if (!bubble || bubble->IsLeaving()) {
        if (!bubbleNode) bubbleNode = Bubbles::GetBubbleNode(GetObject());
        if (bubbleNode) bubble = bubbleNode->GroupFindOrAdd(groupKey).AddPrefab<BubbleIcon>(BubbleType::Drop);
    }
    if (bubble) bubble->Set(levelSprites[levelIndex]);
}

}  // namespace Tolvar::SDK
