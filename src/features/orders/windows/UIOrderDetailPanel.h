#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "items/tasks/QuestInfo.h"

namespace Engine {
class Button;
class Image;
class Label;
class Particles;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class EffectData;
class EntityDelivery;
class GUIList;
class ModeSwitcher;
class Slider;
class UIOrderHelicopterSlider;
class UIVideoButton;

/// The part of the orders window that shows the selected request, with the buttons to send, drop or speed it up.
class UIOrderDetailPanel final : public Component {
public:
    static void Describe(TypeBuilder<UIOrderDetailPanel>& type);

    const Shared<QuestInfo>& CurrentQuest() const { return currentQuest; }
    /// Returns the effect that makes the speed-up free. It may be null.
    const Ref<EffectData>& EffectSpeedUpData() const { return effectSpeedUpData; }

    void Init(const Shared<QuestInfo>& request);
    void SetActive(bool isActive) { GetObject().SetActive(isActive); }
    /// Shows or hides the button that speeds up the trip.
    void OfferSpeedUp(bool isOffered) const;

    void Send();
    /// Called after a watched video. Doubles the rewards of `request` once its items are paid, and sends it if it is
    /// still selected.
    void SendWithAds(const Shared<QuestInfo>& request);
    void Delete();
    void SpeedUp();

    void OnCreate() override;

private:
    void DoubleRewards(EntityDelivery& board, QuestInfo& request);
    void ShowVideoButton();
    void ShowGiver() const;
    void ShowItems(const EntityDelivery& board) const;
    void ShowBonus(const EntityDelivery& board) const;

    Ref<Label> title;  // optional
    Ref<Image> icon;   // optional
    Ref<GUIList> rewardList, needList;
    Ref<Button> sendButton, deleteButton, speedUpButton;
    Ref<Particles> sendReadyEffect;  // optional
    Ref<UIVideoButton> adsButton;    // optional
    bool doublePremade = true;       // The video is also offered for premade requests.
    Ref<Slider> bonusProgress;       // optional
    Ref<Label> bonusCount;           // optional
    Ref<EffectData> effectSpeedUpData, doubleRewardEffect;
    // Mode 0 of each switcher means that the effect is active, that the request can be sent, and that it is on its way.
    Ref<ModeSwitcher> doubleRewardSwitcher, modeSwitcher, buttonsModeSwitcher;
    Ref<UIOrderHelicopterSlider> returnSlider;
    std::string shipBusyTextTag = "flyingship_busy", questCantSkipTextTag = "questCantSkip";

    Ref<Sprite> baseIcon;
    Shared<QuestInfo> currentQuest;
};

/// The part of the orders window that counts down the wait of a dropped request, and sells the rest of it.
class UIQuestProgressBar final : public Component {
public:
    static void Describe(TypeBuilder<UIQuestProgressBar>& type);

    void Init(const Shared<QuestInfo>& request);
    /// Shows the time and the price until `endTime`.
    void SetProgress(const Deadline& endTime);
    void SpeedUp();
    void SetActive(bool isActive) { GetObject().SetActive(isActive); }

    void OnCreate() override;
    void OnDisable() override { ticking.Clear(); }

private:
    void Tick() { SetProgress(questInfo->time); }

    Ref<Label> timeText, priceText;
    Ref<Button> speedUpButton;
    Shared<QuestInfo> questInfo;
    Subscriptions ticking;
};

/// Shows how far the vehicle's trip has come, and the price of the rest.
class UIOrderHelicopterSlider final : public Component {
public:
    static void Describe(TypeBuilder<UIOrderHelicopterSlider>& type);

    void Init();
    void Deinit() { ticking.Clear(); }

    void OnDisable() override;

private:
    void OnTick();

    Ref<UIOrderDetailPanel> detailPanel;
    Ref<Label> price;
    Ref<Label> timeText;  // optional
    Ref<Slider> timeSlider;
    Subscriptions ticking;
};

/// Returns the price label of a speed-up: the gems for `seconds`, or "free" while the effect is active.
std::string DeliverySpeedUpLabel(int seconds, const Ref<EffectData>& freeEffect);

}  // namespace Tolvar::SDK
