/*
 * Runs the banner cycle and makes room for the banner in the UI. A loaded banner leads to
 * ShowBanner, whose Shown event starts the nextShow deadline and schedules Hide. Hide goes through
 * LoadAds back to ShowBanner, which queues itself while the deadline runs. Heights travel from the
 * wrapper through Resise to the static events, to which UIBannerSpace listens.
 */
#include "services/ads/BannersTolvar.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rect.h"
#include "player/effects/EffectData.h"
#include "player/profile/Player.h"
#include "services/ads/PlayerSegment.h"

namespace Tolvar::SDK {

// With constinit the events exist before any dynamic initialisation, so static initialisers
// elsewhere can already subscribe.
constinit StaticEvent<float> BannersTolvar::OnShown;
constinit StaticEvent<> BannersTolvar::OnHidden, BannersTolvar::onReady;

void BannersTolvar::FilteredAdSettings::Describe(TypeBuilder<FilteredAdSettings>& type) {
    type.Field("spendingMask", &FilteredAdSettings::spendingMask)
        .Field("stayingMask", &FilteredAdSettings::stayingMask)
        .Field("disabled", &FilteredAdSettings::disabled)
        .Field("cooldownTime", &FilteredAdSettings::cooldownTime);
}

void BannersTolvar::Describe(TypeBuilder<BannersTolvar>& type) {
    type.Base<Component>()
        .Field("minLevel", &BannersTolvar::minLevel)
        .Field("disabled", &BannersTolvar::disabled)
        .Field("showTime", &BannersTolvar::showTime)
        .Field("cooldownTime", &BannersTolvar::cooldownTime)
        .Field("backgroundColor", &BannersTolvar::backgroundColor)
        .Field("filteredSettings", &BannersTolvar::filteredSettings)
        .Field("disableEffect", &BannersTolvar::disableEffect);
}

void BannersTolvar::OnCreate() {
    if (instance) return DestroyNow();
    instance = this;
}

void BannersTolvar::OnStart() {
    // Build connects the handlers before it initialises a wrapper, so its first events aren't
    // lost.
    bannerSources.Build(*this, &BundleDataAds::BannerAdPlacements, &AdNetwork::BannerType,
                        [this](BannersWrapper& wrapper) {
                            wrapper.Loaded.Add<&BannersTolvar::Loaded>(this);
                            wrapper.Shown.Add<&BannersTolvar::Shown>(this);
                            wrapper.Resize.Add<&BannersTolvar::Resise>(this);
                        });
    if (bannerSources.IsEmpty()) return;
    LoadAds();
    Player::OnAfterLoaded.Add<&BannersTolvar::ShowBanner>(this);
    // A level-up may reach minLevel, which blocked the banner before.
    Player::OnLevelUp.Add<&BannersTolvar::ShowBanner>(this);
}

bool BannersTolvar::Disabled() const {
    // An active effect beats all settings. After that a matching segment replaces the manager's
    // flag both ways, so it can also enable banners that the manager disables.
    if (disableEffect && disableEffect->IsActive()) return true;
    const FilteredAdSettings* segment = FindForPlayerSegment(filteredSettings);
    return segment != nullptr ? segment->disabled : disabled;
}

int BannersTolvar::CoolDownTime() const {
    const FilteredAdSettings* segment = FindForPlayerSegment(filteredSettings);
    return segment != nullptr ? segment->cooldownTime : cooldownTime;
}

void BannersTolvar::ShowBanner() {
    if (bannerSources.IsEmpty() || Disabled() || !Player::Current() || Player::Current()->Level() < minLevel) return;
    // The deadline covers both the visible time and the cooldown, so extra calls can't show a
    // second banner early. The queued call repeats all the checks above, as level or settings may
    // have changed.
    if (nextShow.IsRunning()) return QueueShow();
    // Takes the first ready banner in placement order, not the one with the highest price.
    if (const Ref<BannersWrapper> wrapper = bannerSources.FirstReady()) wrapper->Show();
}

void BannersTolvar::QueueShow() {
    Delay::CallInQueueAt(nextShow, Bind<&BannersTolvar::ShowBanner>(this), this, Delay::Conditions());
}

void BannersTolvar::Shown() {
    // With the defaults the deadline is 10 + 120 = 130 seconds away and Hide comes after 120,
    // which leaves 10 hidden. The cast keeps the sum from overflowing an int.
    nextShow = Deadline::In(int64_t{cooldownTime} + showTime);
    Delay::CallIn(Bind<&BannersTolvar::Hide>(this), showTime);
}

void BannersTolvar::Hide() {
    // Hides all wrappers, as the one on show isn't remembered.
    for (const Ref<BannersWrapper>& wrapper : bannerSources.All()) wrapper->Hide();
    LoadAds();
}

void BannersTolvar::Hidden() {
    OnHidden.Raise();
    QueueShow();
}

void BannersTolvar::LoadAds() {
    if (Disabled()) return;
    if (bannerSources.AreAllReady()) return ShowBanner();
    bannerSources.LoadMissing(*this, Bind<&BannersTolvar::LoadAds>(this));
}

void BannersTolvar::Loaded(bool isOK) {
    if (isOK) onReady.Raise();
    LoadAds();
    // LoadAds shows a banner only if all are ready, so this call covers the case where just some
    // are. If one was shown already, the deadline is running and this only queues the next.
    ShowBanner();
}

void BannersTolvar::Resise(float size) {
    if (size <= 0) return OnHidden.Raise();
    Delay::Call(Action<>(this, [size] { OnShown.Raise(size); }));
}

void UIBannerSpace::Describe(TypeBuilder<UIBannerSpace>& type) {
    type.Base<Component>().Field("_scaler", &UIBannerSpace::scaler);
}

void UIBannerSpace::OnStart() {
    // MakeSpace uses both without a check, so it is subscribed only if both exist.
    if (!Find<Rect>() || !scaler) return;
    BannersTolvar::OnShown.Add<&UIBannerSpace::MakeSpace>(this);
    BannersTolvar::OnHidden.Add<&UIBannerSpace::MakeNormal>(this);
}

void UIBannerSpace::MakeSpace(float size) {
    // A size of 100 at a scale factor of 2 gives a height of 50, so the rectangle shrinks by 50
    // and moves by 25. A size of 0 restores the full size. The position is overwritten, so an
    // offset of the object's own is lost.
    const float height = size / scaler->ScaleFactor();
    Find<Rect>()->SetSizeAgainstAnchors({0, -height});
    GetObject().SetLocalPosition({0, -height / 2, 0});
}

}  // namespace Tolvar::SDK
