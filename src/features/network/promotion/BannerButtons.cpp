/*
 * Shows promotions as buttons with a still or animated picture and, for games that can earn one,
 * an install reward. Init loads the picture, then fills in the reward and announces the promotion;
 * a click goes to the router. One derived button takes a new random promotion on request. The
 * other runs a cycle of its own: wait, choose, grow, stay, shrink, wait again.
 */
#include "network/promotion/BannerButtons.h"

#include <algorithm>

#include "core/facades/Statistics.h"
#include "core/runtime/Delay.h"
#include "engine/animation/Tween.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/TextureImage.h"
#include "engine/log/Log.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/IconPrefab.h"
#include "network/promotion/BannerRouter.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<PromoType, const std::string&> BannerButton::OnShow;

void BannerButton::Describe(TypeBuilder<BannerButton>& type) {
    type.Name("Tolvar.SDK.BannerRouter.BannerButton")
        .Base<Component>()
        .Field("text", &BannerButton::text)
        .Field("img", &BannerButton::img)
        .Field("gif", &BannerButton::gif)
        .Field("rewardsList", &BannerButton::rewardsList)
        .Field("maxRewardsListed", &BannerButton::maxRewardsListed)
        .Field("_modeSwitcher", &BannerButton::modeSwitcher)
        .Field("rewardIcons", &BannerButton::rewardIcons);
}

Routine<> BannerButton::Init(PromoChoice choice) {
    promo = choice;
    if (text) text->SetText(choice.game ? choice.game->DisplayName() : "");
    // OnShow is raised only for a promotion that is still wanted after loading; an overtaken or
    // destroyed button stops here.
    if (!choice.game || !choice.file || !co_await GetTexture(choice.file)) co_return;
    ShowReward();
    OnShow.Raise(choice.file->type, choice.file->Name);
}

Routine<bool> BannerButton::GetTexture(Shared<LoadedBase> file) {
    // Loading takes time, and meanwhile the button may be destroyed or get another promotion. If
    // Init is called with A and then with B, promo.file is B's when A's picture arrives, so A's is
    // dropped.
    const auto isWanted = [self = Ref(this), file] { return self && self->promo.file == file; };
    if (gif) {
        // A running animation would go on putting its old frames into the image that the new
        // picture uses.
        gif->Stop();
        gif->SetEnabled(false);
    }
    // Hides the former promotion's picture while the new one loads.
    ShowPicture(nullptr);
    if (auto* still = dynamic_cast<LoadedPromo*>(file.Get()); still != nullptr && file->format == PromoFormat::jpg) {
        const Ref<Texture> picture = co_await still->GetTextureAsync();
        if (isWanted()) ShowPicture(picture);
    } else if (file->format == PromoFormat::gif) {
        CheckGif();
        if (!gif) {
            Log::Error("Gif not attached in {}", Name());
        } else if (auto* animated = dynamic_cast<LoadedGif*>(file.Get())) {
            std::vector<GifSprite::Frame> frames = co_await animated->GetTexturesAsync();
            if (!isWanted() || frames.empty()) co_return isWanted();
            // The image was disabled above, so the first frame has to enable it before the
            // animation plays.
            ShowPicture(frames.front().texture);
            gif->Textures = std::move(frames);
            gif->SetEnabled(true);
            gif->Play();
        }
    }
    co_return isWanted();
}

void BannerButton::CheckGif() {
    // The template may leave the sprite or its target image unset. The sprite is then looked up,
    // and draws into the button's own image.
    if (!gif) gif = Find<GifSprite>();
    if (gif && !gif->image) gif->image = img;
}

// Without a texture, the image would be a white rectangle.
void BannerButton::ShowPicture(const Ref<Texture>& picture) const {
    if (!img) return;
    img->SetTexture(picture);
    img->SetEnabled(static_cast<bool>(picture));
}

void BannerButton::ShowReward() {
    const Ref<BannerRouter>& router = BannerRouter::Instance();
    // The rewards stay empty without a router, for a game that can't be rewarded and for one
    // already installed. All that follows depends on this list alone.
    ItemList rewards =
        router && promo.game->CanBeRewarded() && !promo.game->Installed ? router->InstallRewards() : ItemList();
    if (rewardsList) {
        rewardsList->Clear();
        rewardsList->GetObject().SetActive(!rewards.empty());
        // A limit of 0 or less means no limit: of 5 rewards, a limit of 3 lists the first 3, and 0
        // lists all 5.
        for (int i = 0; i < std::ssize(rewards) && (maxRewardsListed <= 0 || i < maxRewardsListed); ++i)
            rewardsList->GetItem<IconPrefab>(i)->Init(Shared<ILabeledIcon>(rewards[static_cast<size_t>(i)]));
    } else {
        // Without a list, the template's fixed icons only say whether there is a reward, not
        // which.
        for (const Ref<SceneObject>& icon : rewardIcons) icon->SetActive(!rewards.empty());
    }
    SetMode(rewards.empty() ? RewardModes::NoReward : RewardModes::Reward);
}

BannerButton::RewardModes BannerButton::Mode() const {
    return modeSwitcher ? static_cast<RewardModes>(modeSwitcher->Mode()) : RewardModes::NoReward;
}

void BannerButton::SetMode(RewardModes mode) {
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

void BannerButton::OnPointerClick(PointerEvent&) { BannerRouter::Click(promo); }

void BannerButton::OnDisable() {
    if (rewardsList) rewardsList->Clear();
}

// BannerRotatingButton ------------------------------------------------------------------------------------------------

void BannerRotatingButton::Describe(TypeBuilder<BannerRotatingButton>& type) {
    type.Name("Tolvar.SDK.BannerRouter.BannerRotatingButton").Base<BannerButton>();
}

bool BannerRotatingButton::IsReady() const { return BannerRouter::Initialized(); }

void BannerRotatingButton::RefreshRotating() { Delay::Coroutine(Refresh()); }

Routine<> BannerRotatingButton::Refresh() {
    // The button may be destroyed while Init waits for its picture, so it is checked before its
    // object is handed on.
    const Ref self(this);
    co_await Init(BannerRouter::GetRandomIcon());
    if (self) OnRefreshed.RaiseOnce(&GetObject());
}

// BannerRouterButton --------------------------------------------------------------------------------------------------

void BannerRouterButton::Describe(TypeBuilder<BannerRouterButton>& type) {
    type.Name("Tolvar.SDK.BannerRouter.BannerRouterButton")
        .Base<BannerButton>()
        .Field("rotationPeriod", &BannerRouterButton::rotationPeriod)
        .Field("firstShowDelay", &BannerRouterButton::firstShowDelay)
        .Field("delayPeriod", &BannerRouterButton::delayPeriod)
        .Field("scaler", &BannerRouterButton::scaler);
}

void BannerRouterButton::OnCreate() {
    // The whole cycle is played through the scaler, so without one it never starts.
    if (!scaler) return;
    scaler->GetObject().SetActive(false);
    // If the router is ready already, its event can't be relied on to come again, so the handler
    // is called directly.
    if (BannerRouter::Initialized()) return HandleInitialized();
    BannerRouter::OnInitialized.Add<&BannerRouterButton::HandleInitialized>(this);
}

void BannerRouterButton::OnDestroy() {
    // Both are needed: the cycle is either inside the ShowIcon coroutine or waiting in the queue
    // for its next step.
    Delay::StopCoroutineNow(show);
    Delay::RemoveQueue(this);
}

void BannerRouterButton::HandleInitialized() {
    Log::Info("initialized");
    // The cycle must start once only; a second start would run two timers side by side.
    BannerRouter::OnInitialized.Remove<&BannerRouterButton::HandleInitialized>(this);
    StartTimer(firstShowDelay);
}

void BannerRouterButton::StartTimer(int seconds) {
    Delay::CallInQueueLate(Bind<&BannerRouterButton::ChooseIcon>(this), this, seconds);
}

void BannerRouterButton::ChooseIcon() {
    constexpr int ShortestRetrySeconds = 10;
    promo = BannerRouter::GetRandomIcon();
    // With nothing to show, it tries again later. The lower limit keeps a short period from
    // causing constant retries: a delayPeriod of 0 waits 10 seconds, one of 60 waits 60.
    if (!promo.file) return StartTimer(std::max(delayPeriod, ShortestRetrySeconds));
    // The handle is kept so that OnDestroy can stop the coroutine.
    Delay::CallInQueueLate(Action<>(this, [this] { show = Delay::Coroutine(ShowIcon()); }), this);
}

Routine<> BannerRouterButton::ShowIcon() {
    constexpr double PollSeconds = 0.1;
    while (GameCamera::GetRestrictions() != Restrictions::None) co_await RealSeconds(1);
    // The picture is loaded while the button is still hidden, so that it doesn't grow as an empty
    // frame.
    co_await Init(promo);
    scaler->GetObject().SetActive(true);
    // Starts the growth from nothing, wherever the last run of the tween ended.
    scaler->SetFactor(0);
    scaler->PlayForward();
    Statistics::SetEvent(StatEvent::ICON_SHOW, {promo.file->Name});
    co_await RealSeconds(rotationPeriod);
    scaler->PlayReverse();
    while (scaler->IsActiveAndEnabled()) co_await RealSeconds(PollSeconds);
    co_await RealSeconds(PollSeconds);
    StartTimer(delayPeriod);
    // Hidden until the next ShowIcon, which the timer above leads to through ChooseIcon.
    scaler->GetObject().SetActive(false);
}

}  // namespace Tolvar::SDK
