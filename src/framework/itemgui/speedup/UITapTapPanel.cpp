/*
 * Lets the player spend magic on taps and offers a refill once it has run out. Init stores what a
 * tap does in `onTap`, and for a producer also its queue in `boosted`; HandleTap then removes one
 * unit and runs that action. RefreshButton picks the button and the message, and both refill
 * buttons lead to AddTapMagic. Separately, a gain of magic can open the panel without an action,
 * and CloseSoon closes it again. OnClose clears `onTap` and `boosted`, so taps do nothing until
 * the next Init.
 */
#include "itemgui/speedup/UITapTapPanel.h"

#include "core/extensions/Materials.h"
#include "core/facades/AdsTolvar.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Effects.h"
#include "engine/animation/StateAnimator.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/chance/Random.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/particles/Particles.h"
#include "engine/time/Time.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/ComponentJobQueueDataHelper.h"
#include "entities/production/EntityProducer.h"
#include "gui/indicators/ResourceIndicator.h"
#include "gui/videos/WatchVideo.h"
#include "gui/windows/GUIManager.h"
#include "gui/windows/WindowBackground.h"
#include "itemgui/flights/DropAnimator.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* TapVideoTag = "tap-tap";
constexpr double SecondsBeforeRefill = 2;

}  // namespace

void UITapTapPanel::Describe(TypeBuilder<UITapTapPanel>& type) {
    type.Name("UITapTapPanel")
        .Base<WindowBase>()
        .Field("MinLevel", &UITapTapPanel::minLevel)
        .Field("TapMagicItem", &UITapTapPanel::tapMagicItem)
        .Field("TapMagicMaxValue", &UITapTapPanel::tapMagicMaxValue)
        .Field("HardPrice", &UITapTapPanel::hardPrice)
        .Field("DialogBubble", &UITapTapPanel::dialogBubble)
        .Field("DialogText", &UITapTapPanel::dialogText)
        .Field("MessageTap", &UITapTapPanel::messageTap)
        .Field("MessageNoMagic", &UITapTapPanel::messageNoMagic)
        .Field("MessageVideo", &UITapTapPanel::messageVideo)
        .Field("TapTapButton", &UITapTapPanel::tapTapButton)
        .Field("VideoButton", &UITapTapPanel::videoButton)
        .Field("BuyButton", &UITapTapPanel::buyButton)
        .Field("CharAnimator", &UITapTapPanel::charAnimator)
        .Field("Indicator", &UITapTapPanel::indicator)
        .Field("MaxTapIndicator", &UITapTapPanel::maxTapIndicator)
        .Field("TapEffect", &UITapTapPanel::tapEffect)
        .Field("BarImage", &UITapTapPanel::barImage)
        .Field("BarEffect", &UITapTapPanel::barEffect)
        .Field("tutorialWindow", &UITapTapPanel::tutorialWindow)
        .Field("ignoreSilentGains", &UITapTapPanel::ignoreSilentGains);
}

void UITapTapPanel::OnCreate() {
    // This event and the next are followed from creation on, not from opening, since a gain has to
    // reach the closed panel to open it.
    PlayerItems::ItemUpdatedEventEndGlobal.Add<&UITapTapPanel::OpenWhenMagicAdded>(this);
    DropAnimator::OverrideIndicator.Add<&UITapTapPanel::ReceiveFlight>(this);
    tapTapButton->OnClick.Add<&UITapTapPanel::HandleTap>(this);
    videoButton->OnClick.Add<&UITapTapPanel::HandleVideo>(this);
    buyButton->OnClick.Add<&UITapTapPanel::HandleBuy>(this);
    if (barEffect) barEffect->OnFinished.Add<&UITapTapPanel::ContinueFlash>(this);
    if (!indicator) return;
    indicator->SetMax(tapMagicMaxValue);
    indicator->OnAnimationFinish.Add<&UITapTapPanel::ResetCloseTimer>(this);
    indicator->OnAllAnimationsFinished.Add<&UITapTapPanel::ShowMagic>(this);
}

// Opening and closing -------------------------------------------------------------------------------------------------

bool UITapTapPanel::Follow(const Ref<ComponentJobQueueData>& jobs) {
    const Ref<UITapTapPanel> panel = GUIManager::GetWindow<UITapTapPanel>();
    if (!panel) return false;
    const bool isShown = jobs && jobs->GotJob() && panel->TryOpen() && (panel->IsOpened() || panel->Open());
    if (isShown) {
        panel->Init(jobs);
    } else if (panel->boosted) {
        // Only a panel that follows a queue is closed here. One that runs a plain action, or that
        // appeared for a gain, has no `boosted` and stays.
        panel->Close();
    }
    return isShown;
}

bool UITapTapPanel::TryOpen() { return Player::Current()->Level() >= minLevel; }

void UITapTapPanel::OnOpen() {
    HideControls();
    ShowMagic();
}

// Leaves `refillFrom` as it is, so a panel that reopens within two seconds of the last tap still
// holds back the refill buttons.
void UITapTapPanel::OnClose() {
    HideControls();
    SetTrigger({});
    StopAll();
    onTap = {};
    boosted.reset();
}

void UITapTapPanel::Init(const Ref<ComponentJobQueueData>& jobs) {
    if (!jobs) {
        Log::Error("Jobs is null");
        return Close();
    }
    Init(jobs->GotJob() ? Action<>(Bind<&UITapTapPanel::SpeedUpJob>(this)) : Action<>());
    // Has to follow the inner Init, which resets `boosted` for plain actions.
    boosted = jobs;
}

void UITapTapPanel::Init(Action<> action) {
    boosted.reset();
    onTap = std::move(action);
    // A panel that had opened for a gain is in use from now on and must not be closed by its
    // timer.
    closeRoutine.Stop();
    if (!RefreshButton()) SetTrigger("failed");
}

std::vector<Ref<EntityBase>> UITapTapPanel::GetTargets() const {
    if (!boosted || !*boosted) return {};
    return {(*boosted)->Entity()};
}

// Display -------------------------------------------------------------------------------------------------------------

double UITapTapPanel::Magic() const { return PlayerItems::Current()->ItemCount(tapMagicItem->ID()); }

void UITapTapPanel::ShowMagic() const {
    if (maxTapIndicator) maxTapIndicator->SetActive(Magic() >= tapMagicMaxValue);
    if (indicator) indicator->Init(Magic());
}

void UITapTapPanel::HideControls() const {
    dialogBubble->SetActive(false);
    for (const Ref<Button>& button : {tapTapButton, videoButton, buyButton}) button->GetObject().SetActive(false);
}

// Shows at most one of the three buttons: tapping while there is magic, else the video if one is
// ready, else the purchase, and none without an action. If a tap at second 10 spends the last
// magic, calls before second 12 hide the controls and leave the choice to RefreshAfterTaps, which
// calls this again.
bool UITapTapPanel::RefreshButton() {
    const bool hasMagic = Magic() > 0;
    if (!hasMagic && Time::Now() < refillFrom) {
        HideControls();
        Restart(refreshing, RefreshAfterTaps());
        return false;
    }
    const bool hasVideo = !hasMagic && AdsTolvar::RewardVideoReady(TapVideoTag);
    tapTapButton->GetObject().SetActive(onTap && hasMagic);
    videoButton->GetObject().SetActive(onTap && hasVideo);
    buyButton->GetObject().SetActive(onTap && !hasMagic && !hasVideo);

    const std::vector<StringLocale>& messages = hasMagic ? messageTap : hasVideo ? messageVideo : messageNoMagic;
    const bool isTutorialOpen = tutorialWindow != nullptr && GUIManager::IsWindowOpened(*tutorialWindow);
    const bool speaks = onTap && !isTutorialOpen && !messages.empty();
    if (speaks) dialogText->SetText(Random::Shared().Pick(messages).Text());
    dialogBubble->SetActive(speaks);
    ShowMagic();
    return hasMagic;
}

/// Resets all triggers of the character and sets `trigger`, unless that is empty.
void UITapTapPanel::SetTrigger(std::string_view trigger) const {
    if (!charAnimator) return;
    for (const char* name : {"magic", "failed", "happy"}) charAnimator->ResetTrigger(name);
    if (!trigger.empty()) charAnimator->SetTrigger(trigger);
}

void UITapTapPanel::FlashBar() const {
    if (!barImage || !barEffect) return;
    barImage->SetMaterial(Materials::Get(MaterialType::UIAdditive));
    barEffect->PlayForward();
    barEffect->Reset();
}

// Runs twice in a full flash: the end of the forward run starts the reverse one, and the end of
// that restores the normal material and colour.
void UITapTapPanel::ContinueFlash() const {
    if (barEffect->IsForward()) return barEffect->PlayReverse();
    barImage->SetMaterial(nullptr);
    barImage->SetColor(White);
}

// Tapping -------------------------------------------------------------------------------------------------------------

void UITapTapPanel::HandleTap() {
    const Action<> action = onTap;  // It may close the panel.
    // Keeps a tap from costing magic when the followed queue has no job left to shorten. A plain
    // action has no such condition.
    const bool hasNoJob = boosted && (!*boosted || !(*boosted)->GotJob() || (*boosted)->Timer() <= 0);
    if (!action || hasNoJob) return;
    if (!PlayerItems::Current()->RemoveItem(tapMagicItem->ID(), 1, nullptr, DisplayType::DoNotShow)) {
        SetTrigger("failed");
        RefreshButton();
        return;
    }
    // Set before the action runs, because that may bring up the panel for another building, and
    // RefreshButton must already hold back the refill buttons then.
    refillFrom = Time::Now() + SecondsBeforeRefill;
    if (tapEffect) tapEffect->Play();
    FlashBar();
    ShowMagic();
    action();
    if (!IsOpened()) return;
    if (Magic() >= 0.1) return SetTrigger("magic");
    SetTrigger("failed");
    RefreshButton();
}

Routine<> UITapTapPanel::RefreshAfterTaps() {
    while (Time::Now() < refillFrom) {
        if (Input::IsHeld()) refillFrom = Time::Now() + SecondsBeforeRefill;
        co_await Frame();
    }
    RefreshButton();
}

// Reads the front of the job list unchecked, so it relies on HandleTap having found a queue with a
// job in `boosted`.
void UITapTapPanel::SpeedUpJob() const {
    const Ref<ComponentJobQueueData> jobs = *boosted;
    const Ref<EntityBase> entity = jobs->Entity();
    const Shared<EntityJob> job = jobs->GetJobs().front();
    // Both are taken before SpeedUpSeconds, which may finish the job. With 30 seconds left, a step
    // of 40 ends it and leads on to the next building below, while a step of 20 returns early.
    const int secondsLeft = jobs->Timer(), seconds = GamePricing::TapSpeedUpTime(job->Length, jobs->Entry());
    jobs->SpeedUpSeconds(seconds);

    const Vec3 size = entity->GetData<ComponentMapObjectData>()->MapSize();
    const auto across = [](float extent) { return (Random::Shared().Unit() - 0.5f) * extent; };
    const Vec3 offset{across(size.x), size.y / 2 + across(size.y), across(size.z)};
    Effects::PlayPuff(entity->ViewObjectWorldPosition() + offset, "PuffOrangeTiny");

    if (seconds < secondsLeft) return;
    if (const Ref<EntityBase> next = ComponentJobQueueDataHelper::GetNextByCategory(entity, true, job->id)) {
        // A building with finished goods would only hand them over, and neither the view nor the panel would go there.
        if (const Ref<EntityProducer> producer = dynamic_cast<EntityProducer*>(next.Get())) producer->TryCollect();
        next->GetData<ComponentMapObjectData>()->OnObjectSelect();
    }
}

// Refilling -----------------------------------------------------------------------------------------------------------

void UITapTapPanel::HandleVideo() { WatchVideo(TapVideoTag, Bind<&UITapTapPanel::AddTapMagic>(this)); }

void UITapTapPanel::HandleBuy() {
    Payment::Pay(*hardPrice.AsItem(), Bind<&UITapTapPanel::AddTapMagic>(this), {}, {}, &GetObject());
}

void UITapTapPanel::AddTapMagic() {
    // Only the difference is added: with a maximum of 20 and 5 left, that is 15. At or above the
    // maximum nothing is added, but the character is still happy.
    if (const double missing = tapMagicMaxValue - Magic(); missing > 0) {
        PlayerItems::EffectDelayBegin();
        PlayerItems::Current()->AddItem(tapMagicItem->ID(), missing, nullptr, ProcessMethod::NoCheck);
        PlayerItems::EffectDelayExecute(PlayerItems::EffectDelayEnd(), 0.5);
    }
    SetTrigger("happy");
    RefreshButton();
}

void UITapTapPanel::OpenWhenMagicAdded(const ItemChange& change) {
    if (change.count <= 0 || change.id != tapMagicItem->ID()) return;
    // A panel in use just updates its buttons. One that is open without an action, after an
    // earlier gain, takes the other branch and starts its closing timer anew.
    if (IsOpened() && onTap) {
        RefreshButton();
    } else {
        const bool isSilent = change.display == DisplayType::Hidden || change.display == DisplayType::DoNotShow;
        if (isSilent && ignoreSilentGains) return;
        OpenForced();
        gainedAt = Time::Now();
        // With 12 units after a gain of 5, this is 7. LeaveToFlight comes after OpenForced, since
        // ShowMagic in OnOpen sets the bar to the full 12.
        countBefore = Magic() - change.count;
        LeaveToFlight();
        if (const Ref<WindowBackground> background = WindowBackground::Instance()) {
            subscriptions.Add<&UITapTapPanel::ForceClose>(background->OnClick, this);
        }
        closeRoutine.Stop();
        closeRoutine = Start(CloseSoon());
    }
    SetTrigger("happy");
}

// Sends magic to the bar of this panel instead of the counter of a storage. The magic of a present first bounces on the
// ground for some seconds.
void UITapTapPanel::ReceiveFlight(int itemId, Ref<ResourceIndicator>& target) {
    constexpr double LongestHop = 6;
    if (itemId != tapMagicItem->ID() || !indicator) return;
    target = indicator;
    flightsUntil = Time::Now() + LongestHop;
    LeaveToFlight();
}

// The bar first shows the count from before the gain, and the magic that arrives raises it. The gain and its flight can
// be announced in either order.
void UITapTapPanel::LeaveToFlight() const {
    // The second condition can hold only after ReceiveFlight has found an indicator, so the bar
    // needs no null check here.
    if (gainedAt == Time::Now() && Time::Now() < flightsUntil) indicator->Init(countBefore);
}

// Gives the player three more seconds after an animation of the bar, but only while the timer
// runs; Init stops it for a panel in use.
void UITapTapPanel::ResetCloseTimer() {
    if (!closeRoutine.IsRunning()) return;
    closeRoutine.Stop();
    closeRoutine = Start(CloseSoon());
}

// After three seconds, waits on while the bar shows less than the player has, for example 7 of 12,
// but not beyond `flightsUntil`. Without an indicator that time stays 0 and the bar isn't read.
Routine<> UITapTapPanel::CloseSoon() {
    co_await Seconds(3);
    while (Time::Now() < flightsUntil && indicator->VisualValue() < Magic()) co_await Frame();
    Close();
}

}  // namespace Tolvar::SDK
