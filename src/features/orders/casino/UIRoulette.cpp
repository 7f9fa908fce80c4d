/*
 * Runs the prize wheel's window: it pays for a spin with a chip, a video or a purchase, follows
 * the wheel and hands out the prize. Each way of paying leads back to DoRoll, which starts the
 * wheel after a delay. The wheel's events then drive the window: OnSpinStart marks the spin,
 * OnChangeReward updates the prize shown, and OnFinish stores the prize in the entity, where it
 * waits for TakeReward. The state is derived from that stored prize and `isRoll`, so CheckState
 * and RefreshPrice must follow a change to either. Two small components at the end show the
 * doubling badge and a price.
 */
#include "orders/casino/UIRoulette.h"

#include <cmath>

#include "core/extensions/FlagScope.h"
#include "core/facades/AdsTolvar.h"
#include "core/localisation/Language.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/text/Format.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/texts/TextKinds.h"
#include "gui/toasts/SoaringText.h"
#include "gui/videos/UIVideoButton.h"
#include "itemgui/widgets/ClickableItemPrefab.h"
#include "items/payment/Payment.h"
#include "orders/casino/RouletteBarbViewController.h"
#include "player/effects/EffectData.h"
#include "player/profile/Player.h"
#include "presentation/animators/CounterTextAnimated.h"
#include "presentation/modes/ModeSwitcher.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

namespace {

constexpr float RouletteToastSeconds = 2.5f;

// Returns the count of an item prize, or nothing for other prizes.
std::optional<int> CountOf(const Shared<ICasinoReward>& prize) {
    const auto* reward = dynamic_cast<CasinoTaskReward*>(prize.Get());
    return reward != nullptr ? std::optional(ToInt(reward->Item->Count())) : std::nullopt;
}

}  // namespace

constinit StaticEvent<> UIRoulette::OnRoll;
constinit StaticEvent<const Shared<ICasinoReward>&> UIRoulette::OnRolled, UIRoulette::OnTakeReward;

void UIRoulette::Describe(TypeBuilder<UIRoulette>& type) {
    type.Base<WindowBase>()
        .Field("barbViewController", &UIRoulette::barbViewController)
        .Field("rollButton", &UIRoulette::rollButton)
        .Field("rollButtonMode", &UIRoulette::rollButtonMode)
        .Field("videoCount", &UIRoulette::videoCount)
        .Field("closeButton", &UIRoulette::closeButton)
        .Field("rewardButton", &UIRoulette::rewardButton)
        .Field("bonusButton", &UIRoulette::bonusButton)
        .Field("soundTakeReward", &UIRoulette::soundTakeReward)
        .Field("soundRollButton", &UIRoulette::soundRollButton)
        .Field("rewardIcon", &UIRoulette::rewardIcon)
        .Field("rewardCount", &UIRoulette::rewardCount)
        .Field("pattern", &UIRoulette::pattern)
        .Field("priceItem", &UIRoulette::priceItem)
        .Field("repairErrorLocale", &UIRoulette::repairErrorLocale)
        .Field("rouletteMode", &UIRoulette::rouletteMode)
        .Field("takeRewardOnClose", &UIRoulette::takeRewardOnClose)
        .Field("bonus", &UIRoulette::bonus);
}

Ref<EntityCasino> UIRoulette::Owner() const {
    // The entity is looked up again once the cached one has been destroyed. The result is null if
    // there is none.
    if (!owner || owner->IsDestroyed()) owner = EntityCasino::Find();
    return owner;
}

IBarbViewController* UIRoulette::BarbViewController() const {
    // The layout field holds a plain component, so the interface has to be found by a cast.
    // TryOpen checks the result, and the other methods use it unchecked.
    return dynamic_cast<IBarbViewController*>(barbViewController.Get());
}

int UIRoulette::VIPBonus() const { return bonus && bonus->IsActive() ? 2 : 1; }

UIRoulette::RouletteState UIRoulette::State() const {
    // A stored prize outranks `isRoll`, so a prize left from an earlier visit also opens the
    // window in GetPrize.
    if (Owner()->CurrentReward()) return RouletteState::GetPrize;
    return isRoll ? RouletteState::Rolling : RouletteState::Idle;
}

bool UIRoulette::CanPay() const { return PlayerItems::Current()->CanRemoveItem(*Owner()->RollPrice()); }
// Paying comes first: a player who has enough chips isn't offered a video.
bool UIRoulette::adsEnabled() const { return !CanPay() && AdsTolvar::RewardVideoReady(Owner()->AdTag()); }

// Opening and closing -------------------------------------------------------------------------------------------------

void UIRoulette::OnCreate() {
    if (closeButton) closeButton->OnClick.Add(this, [this] { Close(); });
    if (rollButton) rollButton->OnClick.Add<&UIRoulette::DoRoll>(this);
    if (rewardButton) rewardButton->OnClick.Add(this, [this] { TakeReward(1); });
    // A prize may depend on the level, so it is taken before it changes any further.
    Player::OnLevelUp.Add(this, [this] {
        // IsOpened is tested last on purpose: the prize is taken even while the window is closed,
        // and only the redrawing is left out.
        if (!Owner() || !Owner()->TakeReward(VIPBonus()) || !IsOpened()) return;
        CheckState();
        RefreshPrice();
    });
    EntityCasino::OnGenerateRewards.Add(this, [this](EntityCasino& entity) {
        // Compares with the cached entity, so lists made for other entities, or before this window
        // has looked its own up, are ignored.
        if (owner == &entity) RefreshPrizes();
    });
}

bool UIRoulette::TryOpen() {
    // The rest of the window uses the entity and the wheel without null checks, and relies on this
    // one.
    if (!Owner() || BarbViewController() == nullptr) return false;
    if (Owner()->IsBroken()) SoaringText::Show(repairErrorLocale, RouletteToastSeconds);
    return !Owner()->IsBroken();
}

void UIRoulette::OnOpen() {
    IBarbViewController& wheel = *BarbViewController();
    isRoll = false;
    // The prizes must be on the wheel before it is positioned, because the prize under the pointer
    // is read from them below.
    RefreshPrizes();
    RefreshPrice();
    const int waiting = Owner()->CurrentRewardIndex();
    // A waiting prize is turned back under the pointer, and a negative index means that there is
    // none. The wheel raises no event for this, so the prize is shown by hand afterwards.
    wheel.SetPosition(waiting >= 0 ? waiting : Random::Shared().Whole(0, wheel.GetPrizesCount()));
    // A prize that was won on another day may no longer be on the wheel.
    RefreshReward(Owner()->CurrentReward() ? Owner()->CurrentReward() : wheel.GetReward());
    // Undoes the colour that CountUpToDouble may have left on the label.
    if (rewardCount) rewardCount->SetColor(FontColorSettings::StandartColor());
    subscriptions.Add(AdsTolvar::OnVideoReady, this, [this] {
        // With a prize waiting, CheckState would announce it again through OnRolled.
        if (State() == RouletteState::Idle) CheckState();
    });
    subscriptions.Add<&UIRoulette::StopRolling>(wheel.OnFinish, this);
    subscriptions.Add<&UIRoulette::RefreshReward>(wheel.OnChangeReward, this);
    subscriptions.Add(wheel.OnSpinStart, this, [this] {
        isRoll = true;
        OnRoll.Raise();
        RefreshPrice();
    });
}

void UIRoulette::OnClose() {
    // Also cancels a start that DoRoll has scheduled but that hasn't happened yet.
    isRoll = false;
    if (takeRewardOnClose) TakeReward(1);
}

// Spinning ------------------------------------------------------------------------------------------------------------

void UIRoulette::DoRoll() {
    // Drops second clicks, and also the calls from RollForVideo and BuyChips if the window isn't
    // open by then.
    if (isRoll || !IsOpened()) return;
    if (!soundRollButton.empty()) Sound::Play(soundRollButton);
    if (State() == RouletteState::GetPrize) {
        // By default, closing takes the prize.
        Close();
    } else if (adsEnabled()) {
        return RollForVideo();
    } else if (!CanPay()) {
        return BuyChips();
    } else {
        // Set before the delay, so that until the wheel starts no second click counts and TryClose
        // refuses. The delayed call tests it again, in case OnClose or OnOpen has reset it
        // meanwhile.
        isRoll = true;
        Delay::Call(Action<>(this, [this] {
            if (isRoll) BarbViewController()->Run();
        }));
    }
    CheckState();
    RefreshPrice();
}

void UIRoulette::RollForVideo() {
    // The price is captured when the video is requested, and that same item is credited
    // afterwards.
    const auto finish = [this, price = Owner()->RollPrice()](bool isWatched) {
        if (!isWatched) {
            SoaringText::Show(Language::Get("ads_skipped"), RouletteToastSeconds);
            return Close();
        }
        // The full price is added, not just the missing part: with 1 chip and a price of 2, the
        // player has 3 and keeps 1 after the spin. DoRoll then finds that the player can pay and
        // starts the wheel.
        PlayerItems::Current()->AddItem(*price, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
        DoRoll();
    };
    AdsTolvar::ShowRewardVideo(Action<bool>(this, finish), Owner()->AdTag());
}

void UIRoulette::BuyChips() {
    if (!Owner()->CanRollByCurrency()) return;
    Close();
    const auto resume = [this] {
        Open();
        DoRoll();
    };
    // After the purchase, the window reopens and DoRoll is called as if the button had been
    // pressed. If TryOpen refuses, the chips stay with the player and no spin starts.
    Payment::PurchaseShortage({Owner()->RollPrice()}, Action<>(this, resume), {},
                              Owner()->EntityData().Settings().PaymentTag, &GetObject());
}

void UIRoulette::StopRolling(const Shared<ICasinoReward>& prize) {
    isRoll = false;
    if (VIPBonus() > 1) CountUpToDouble();
    // The prize is only stored here. It has to be set before CheckState, which reads it through
    // State to switch to GetPrize and raise OnRolled.
    Owner()->SetReward(prize);
    CheckState();
}

void UIRoulette::CountUpToDouble() const {
    const Ref<UIRouletteSector>& sector = UIRouletteSector::CurrentlySelected();
    const std::optional<int> count = sector ? CountOf(sector->Reward()) : std::nullopt;
    const Ref<CounterTextAnimated> counter = rewardCount ? rewardCount->Find<CounterTextAnimated>() : nullptr;
    // Prizes without an item count, and layouts without a counter, keep the plain text.
    if (!count || !counter) return;
    const auto celebrate = [this](Label& label) {
        label.SetColor(FontColorSettings::GoodColor());
        // Puts the prefix back in front of the finished number, so that 10 reads x10.
        label.SetText("x" + label.Text());
        for (const Ref<Component>& part : {Ref<Component>(&label), Ref<Component>(rewardIcon)}) {
            if (const auto animator = part ? part->Find<StateAnimator>() : nullptr) animator->Fade("pulse", 0);
        }
    };
    // Only the display is doubled, as in 5 counting up to 10. The amount itself is multiplied in
    // TakeReward.
    counter->Set(*count, 2.0 * *count, Action<Label&>(this, celebrate));
}

bool UIRoulette::TakeReward(int kBonus) {
    const Ref<EntityCasino> casino = Owner();
    if (!casino || !casino->CurrentReward()) return false;
    // Cloned before the entity hands the prize over, so that listeners get it whatever the entity
    // does with its own.
    const Shared<ICasinoReward> copy = casino->CurrentReward()->Clone();
    // The factors multiply: a doubling video (2) during the bonus effect (2) gives the prize 4
    // times. On failure there is no sound or event, and the wheel isn't refilled.
    if (!casino->TakeReward(kBonus * VIPBonus())) return false;
    if (!soundTakeReward.empty()) Sound::Play(soundTakeReward);
    OnTakeReward.Raise(copy);
    // The new list isn't passed to the wheel here; that is the job of the OnGenerateRewards
    // handler added in OnCreate.
    casino->GenerateRewards(BarbViewController()->GetPrizesCount());
    RefreshPrice();
    return true;
}

// Display -------------------------------------------------------------------------------------------------------------

void UIRoulette::RefreshPrizes() {
    IBarbViewController& wheel = *BarbViewController();
    EntityCasino& casino = *Owner();
    // A list that already fits the wheel is kept, so reopening the window doesn't reroll the
    // prizes. The flag stops the OnGenerateRewards handler, which calls this method, from
    // generating again while a list is being made.
    if (std::ssize(casino.CurrentPrizes()) != wheel.GetPrizesCount() && !isGenerating) {
        const FlagScope generating(isGenerating);
        casino.GenerateRewards(wheel.GetPrizesCount());
    }
    wheel.SetRewards(casino.CurrentPrizes());
    // Must follow SetRewards, since the wheel looks the prize up in its new list.
    RefreshReward(wheel.GetReward());
    wheel.UsePresetReward(casino);
    CheckState();
}

void UIRoulette::RefreshReward(const Shared<ICasinoReward>& prize) const {
    if (!prize) return;
    if (rewardIcon) rewardIcon->SetSprite(prize->GetIcon());
    if (rewardCount) rewardCount->SetText(Format(pattern, {prize->GetText()}));
}

// From the start of a spin, the label shows what will be left after paying.
void UIRoulette::RefreshPrice() const {
    const Shared<Item> price = Owner()->RollPrice();
    double have = PlayerItems::Current()->ItemCount(price->ID());
    // With 5 chips and a price of 3, the label reads 3/5 when idle and 3/2 in the bad colour from
    // the start of the spin. The result is kept from going below 0.
    if (State() != RouletteState::Idle) have = std::max(std::trunc(have - price->Count()), 0.0);
    priceItem->Init(price->Data(),
                    price->Count() != 1 ? fmt::format("{}/{}", price->Count(), have) : fmt::format("{}", have),
                    have >= price->Count() ? FontColorSettings::GoodColor() : FontColorSettings::BadColor());
}

void UIRoulette::CheckState() {
    const RouletteState state = State();
    rouletteMode->SetMode(state);
    rollButton->GetObject().SetActive(state != RouletteState::Rolling);
    if (state == RouletteState::GetPrize) {
        if (bonusButton) {
            bonusButton->Init(Action<>(this, [this] { TakeReward(2); }), Owner()->AdTagDB());
            // The video that doubles the prize is offered only for prizes that can be multiplied.
            bonusButton->GetObject().SetActive(Owner()->CurrentReward()->CanMultiply());
        }
        // Raised on every call in this state, including when the window opens on a waiting prize,
        // so listeners may hear of one prize more than once.
        return OnRolled.Raise(Owner()->CurrentReward());
    }
    const bool offersVideo = adsEnabled();
    rollButtonMode->SetMode(offersVideo ? ButtonState::Watch : ButtonState::Roll);
    if (offersVideo && videoCount) {
        const int pool = AdsTolvar::GetPoolSize(Owner()->AdTag());
        // Counts the videos already used: with a pool of 5 and 3 left, it shows 2/5.
        videoCount->SetText(fmt::format("{}/{}", pool - AdsTolvar::GetLeftCount(Owner()->AdTag()), pool));
    }
}

// Small widgets -------------------------------------------------------------------------------------------------------

void RouletteVIPIndikator::Describe(TypeBuilder<RouletteVIPIndikator>& type) {
    type.Base<Component>()
        .Field("counterText", &RouletteVIPIndikator::counterText)
        .Field("badge", &RouletteVIPIndikator::badge)
        .Field("roulette", &RouletteVIPIndikator::roulette);
}

void RouletteVIPIndikator::OnCreate() {
    // These events are static, so the badge reacts to every roulette window, while the bonus is
    // read from the one set in `roulette`.
    UIRoulette::OnRolled.Add<&RouletteVIPIndikator::OnRolled>(this);
    UIRoulette::OnRoll.Add(this, [this] { badge->GetObject().SetActive(false); });
}

void RouletteVIPIndikator::OnRolled(const Shared<ICasinoReward>& prize) {
    const bool isDoubled = roulette->VIPBonus() > 1;
    badge->GetObject().SetActive(isDoubled);
    if (!isDoubled) return;
    badge->Play("appear");
    // Counts from the plain amount to the doubled one, as in 5 to 10. Prizes without a count show
    // just the badge.
    if (const auto count = CountOf(prize); count && counterText) counterText->RunCounter(*count, 2 * *count);
}

void PriceItemView::Describe(TypeBuilder<PriceItemView>& type) {
    type.Base<Component>().Field("priceItem", &PriceItemView::priceItem).Field("textX", &PriceItemView::textX);
}

void PriceItemView::Init(const Item& newPrice) {
    // Keeps the item's data and count rather than the item, so a later change of its count shows
    // only after another Init.
    price = {newPrice.Data(), newPrice.Count()};
    UpdateView();
}

void PriceItemView::UpdateView() const {
    // Without a price, before the first Init, there is nothing to show.
    if (!price.data) return;
    const double have = PlayerItems::Current()->ItemCount(price.ID());
    const Color color = have >= price.count ? FontColorSettings::StandartColor() : FontColorSettings::BadColor();
    if (textX) textX->SetColor(color);
    // The stock comes first here, unlike in RefreshPrice: 5 items against a price of 3 read 5/3.
    // For a price of 1, only the stock is shown.
    priceItem->Init(price.data, price.count != 1 ? fmt::format("{}/{}", have, price.count) : fmt::format("{}", have),
                    color);
}

}  // namespace Tolvar::SDK
