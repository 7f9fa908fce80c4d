#pragma once

#include <string>

#include "gui/windows/WindowBase.h"
#include "offers/special/OfferCountdown.h"

namespace Engine {
class Image;
class Particles;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;
class UITimeSlider;

/// The button on the heads-up display that counts down the running special offer. It queues the offer's window when
/// an offer begins.
class UISpecialOfferButton final : public Component {
public:
    static void Describe(TypeBuilder<UISpecialOfferButton>& type);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { whileEnabled.Clear(); }

private:
    void OnOfferBegin();
    void OnOfferRefresh();
    void OnOfferEnd() { GetObject().SetActive(false); }
    void OnTick();
    bool ShowTime();

    Ref<Label> Timer;
    int LastSecondsLength = 600;
    Ref<Particles> LastSecondsEffect;  // optional
    int LastSecondsEmit = 3;
    Color ColorNormal = White, ColorLastSeconds = White;

    OfferCountdown countdown;
    Subscriptions whileEnabled;
};

/// The window of the running special offer: its items, its price and discount, and the time left.
class UISuperOfferInterface final : public WindowBase {
public:
    static void Describe(TypeBuilder<UISuperOfferInterface>& type);

    /// Starts the purchase and closes the window.
    void BuyOffer();

private:
    bool TryOpen() override;
    void OnOpen() override;
    void ShowItems();
    void OnTick();

    Ref<Label> oldPrice;  // optional
    Ref<Label> newPrice, discountText, countText;
    std::string discountPattern = "-{0}%";
    Ref<Image> icon;
    Ref<UITimeSlider> slider;
    Ref<GUIList> items;
    bool useCountRestrictions = false;  // accepted in content, without effect
    int maxItemCount = 4;
    Ref<ModeSwitcher> modes;  // optional; its modes are named after bundles
};

}  // namespace Tolvar::SDK
