#pragma once

#include "gui/windows/WindowBase.h"
#include "orders/casino/EntityCasino.h"

namespace Engine {
class Button;
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class ClickableItemPrefab;
class CounterText;
class EffectData;
class IBarbViewController;
class ModeSwitcher;
class UIVideoButton;

/// The window of the prize wheel. It can't be closed during a spin, and by default closing takes the prize.
class UIRoulette final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIRoulette>& type);

    enum class ButtonState { Roll, Watch, Loading };
    enum class RouletteState { Idle, GetPrize, Rolling };

    static StaticEvent<> OnRoll;
    /// These are raised with the prize that was won, and with a copy of the prize that was taken.
    static StaticEvent<const Shared<ICasinoReward>&> OnRolled, OnTakeReward;

    Ref<EntityCasino> Owner() const;
    /// Returns null if the designer's component is not a wheel.
    IBarbViewController* BarbViewController() const;
    /// Returns 2 while the bonus effect is active, and otherwise 1.
    int VIPBonus() const;
    RouletteState State() const;
    /// Returns whether the player can't pay for a spin, but can watch a video for one.
    bool adsEnabled() const;

    /// Does what the main button offers: spinning, a video, buying chips or closing.
    void DoRoll();
    /// Takes the prize `kBonus` times, and fills the wheel again. Returns false if there is no prize.
    bool TakeReward(int kBonus);

    void OnCreate() override;

private:
    bool TryOpen() override;
    void OnOpen() override;
    bool TryClose() override { return !isRoll; }
    void OnClose() override;

    bool CanPay() const;
    void RollForVideo();
    void BuyChips();
    void StopRolling(const Shared<ICasinoReward>& prize);
    void CountUpToDouble() const;
    void RefreshPrizes();
    void RefreshReward(const Shared<ICasinoReward>& prize) const;
    void RefreshPrice() const;
    void CheckState();

    Ref<Component> barbViewController;
    Ref<Button> rollButton;
    Ref<ClickableItemPrefab> priceItem;
    Ref<ModeSwitcher> rollButtonMode, rouletteMode;
    // The other parts of the layout are optional.
    Ref<Button> closeButton, rewardButton;
    Ref<UIVideoButton> bonusButton;
    Ref<Label> videoCount, rewardCount;
    Ref<Image> rewardIcon;
    std::string soundTakeReward, soundRollButton = "spin_button_tap";
    std::string pattern = "x{0}";
    std::string repairErrorLocale;  // The message for a broken wheel. It is not translated.
    bool takeRewardOnClose = true;
    Ref<EffectData> bonus;  // Doubles every prize while it is active.

    bool isRoll = false, isGenerating = false;
    mutable Ref<EntityCasino> owner;
};

/// A badge that appears when a prize is doubled by the window's bonus effect.
class RouletteVIPIndikator final : public Component {
public:
    static void Describe(TypeBuilder<RouletteVIPIndikator>& type);

    void OnCreate() override;

private:
    void OnRolled(const Shared<ICasinoReward>& prize);

    Ref<CounterText> counterText;
    Ref<StateAnimator> badge;
    Ref<UIRoulette> roulette;
};

/// Shows the player's stock of an item against a price.
class PriceItemView final : public Component {
public:
    static void Describe(TypeBuilder<PriceItemView>& type);

    /// Nothing raises this event.
    Event<> ItemCountUpdate;

    void Init(const Item& newPrice);
    void UpdateView() const;

private:
    Ref<ClickableItemPrefab> priceItem;
    Ref<Label> textX;

    ItemLight price;
};

}  // namespace Tolvar::SDK
