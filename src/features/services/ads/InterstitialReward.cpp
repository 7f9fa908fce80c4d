/*
 * Gives the player items after a successful interstitial and announces them in a dialog. The items
 * are added at once, but their visual effects are held back and handed to the dialog, which waits
 * in a queue until its conditions are met.
 */
#include "services/ads/InterstitialReward.h"

#include "core/facades/InterstitialsTolvar.h"
#include "core/localisation/Language.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

void InterstitialReward::Describe(TypeBuilder<InterstitialReward>& type) {
    type.Base<Component>()
        .Field("rewardItems", &InterstitialReward::rewardItems)
        .Field("title", &InterstitialReward::title)
        .Field("message", &InterstitialReward::message)
        .Field("button", &InterstitialReward::button);
}

void InterstitialReward::OnStart() {
    // With no items configured there is no subscription, so neither gift nor dialog appears.
    if (!rewardItems.empty()) InterstitialsTolvar::OnInterShown.Add<&InterstitialReward::GiveGift>(this);
}

void InterstitialReward::GiveGift(const AdResult& result) {
    if (!result.isOK) return;
    const ItemList gift = ItemLight::AsItems(rewardItems);
    // The effects of AddItems are collected between Begin and End, so AddItems must stay between
    // the two calls; the returned batch is played later through the dialog or its button.
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems(gift, nullptr, ProcessMethod::NoCheck, DisplayType::Drop);
    const auto playEffects = [effects = PlayerItems::EffectDelayEnd()] { PlayerItems::EffectDelayExecute(effects); };
    const auto openBank = [playEffects] {
        playEffects();
        GUIController::ShowBank(Item::GemID(), GUIController::AdsSticker::Shown);
    };
    const GUIController::Elements elements{
        GUIController::AddItemsList(Language::Get(message), gift),
        GUIController::AddButtonDefault(Language::Get(button), Action<>(this, openBank))};
    const auto showDialog = [this, elements, playEffects] {
        GUIController::ShowDialog(Language::Get(title), elements, Action<>(this, playEffects));
    };
    ExQueueConditions::CallInQueue(Action<>(this, showDialog), QueueConditions::UIClickable | QueueConditions::Windows);
}

}  // namespace Tolvar::SDK
