/*
 * Runs the boot screen as two routines side by side: one switches on the extra objects in batches,
 * the other fades in the bar, loads the game scene and follows its progress. The profile's loaded
 * event only sets a flag, which the second routine polls. Once it is set, the screen fades out and
 * destroys itself, and that reports the loading time.
 */
#include "game/boot/Preloader.h"

#include <algorithm>
#include <cmath>

#include "core/facades/Statistics.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Opacity.h"
#include "engine/chance/Random.h"
#include "engine/device/Device.h"
#include "engine/frame/Application.h"
#include "engine/text/NumberText.h"
#include "engine/time/Time.h"
#include "gui/sliders/Slider.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// Removes a random element and returns it, so repeated calls give a random order without repeats.
// The list mustn't be empty; both callers make sure of that.
template<class T>
T TakeAny(std::vector<T>& items) {
    const auto taken = items.begin() + Random::Shared().Whole(0, static_cast<int>(items.size()));
    T item = std::move(*taken);
    items.erase(taken);
    return item;
}

// A window that nobody looks at mustn't keep the screen from being locked.
void KeepScreenOn(bool hasFocus) { Device::Current().KeepAwake(hasFocus); }

}  // namespace

void Preloader::Describe(TypeBuilder<Preloader>& type) {
    type.Name("Preloader")
        .Base<Component>()
        .Field("RoomName", &Preloader::roomName)
        .Field("LoadingText", &Preloader::loadingText)
        .Field("Progressbar", &Preloader::progressbar)
        .Field("LoadingIcon", &Preloader::loadingIcon)
        .Field("Background", &Preloader::background)
        .Field("AlphaCanvas", &Preloader::alphaCanvas)
        .Field("AlphaProgressbar", &Preloader::alphaProgressbar)
        .Field("deltaTime", &Preloader::deltaTime)
        .Field("LoadingMessages", &Preloader::loadingMessages)
        .Field("DefaultLoadMessage", &Preloader::defaultLoadMessage)
        .Field("percentText", &Preloader::percentText)
        .Field("additionalObjects", &Preloader::additionalObjects);
}

void Preloader::OnCreate() {
    KeepScreenOn(Application::HasFocus());
    // Added without an owner, so focus changes still have this effect after the boot screen is
    // gone.
    Application::OnFocus.Add<&KeepScreenOn>();
    Statistics::SetEvent(StatEvent::PRELOAD);
    startTime = Time::RealNow();
    for (const Ref<SceneObject>& object : additionalObjects) object->SetActive(false);
    Player::OnAfterLoaded.Add<&Preloader::FinishLoading>(this);
}

void Preloader::OnStart() {
    // Loading the game scene makes the other scenes go. Without this, the boot screen would go
    // with its own scene before it could fade out.
    GetObject().SurviveSceneLoads();
    Start(SwitchOn());
    Start(Run());
}

void Preloader::OnDestroy() {
    // Rounds to hundredths: 3.14159 becomes 314.159, then 314, then 3.14.
    const double seconds = std::nearbyint((Time::RealNow() - startTime) * 100) / 100;
    Statistics::SetEvent(StatEvent::PRELOAD_COMPLETED, {NumberText(seconds).ToString() + "s"});
}

Routine<> Preloader::Run() {
    messagesLeft = loadingMessages;
    progressbar->SetValue(0);
    ShowPercent(0);
    ShowNextMessage();
    nextMessageTime = 0;  // Show the first message as soon as the bar is visible.
    constexpr float FadeInSpeed = 3;
    for (float alpha = 0; alpha < 1; alpha += FadeInSpeed * static_cast<float>(Time::Delta())) {
        alphaProgressbar->Set(alpha);
        co_await FixedStep();
    }
    // The loop ends before it sets full opacity: with steps of 0.02 s, alpha rises by 0.06, the
    // last value set is 0.96, and 1.02 ends it.
    alphaProgressbar->Set(1);

    loader = Scenes::LoadInBackground(roomName, Scenes::Others::Go);
    loader->SetPriority(1);
    // The profile's flag ends this wait; the scene loader only drives the bar.
    while (!isProfileLoaded) {
        FollowLoading();
        co_await FixedStep();
    }
    for (float alpha = 1; alpha > 0; alpha -= static_cast<float>(Time::Delta())) {
        alphaCanvas->Set(alpha);
        co_await FixedStep();
    }
    background->SetActive(false);
    GetObject().Destroy();
}

void Preloader::FollowLoading() {
    constexpr float PulseSize = 0.04f;
    if (Time::RealNow() >= nextMessageTime) {
        ShowNextMessage();
        nextMessageTime = Time::RealNow() + deltaTime;
    }
    pulse += Time::Delta();
    if (loadingIcon) loadingIcon->SetLocalScale(Vec3{1, 1, 1} * (1 + PulseSize * static_cast<float>(std::sin(pulse))));
    // Checked only here, so that messages and the pulse go on after the scene has loaded.
    if (!loader) return;
    if (loader->IsOver()) {
        // Dropping the loader makes this branch run only once.
        loader = nullptr;
        progressbar->SetAnimated(1, 1, Ease::easeInOutSine, true);
        return ShowPercent(1);
    }
    // Squaring holds the bar back early on: half the progress gives a target of 0.25. From 0, the
    // bar then moves to 0.1875 and next to about 0.234, while the text shows 25% at once. The bar
    // never moves backwards here.
    const auto target = static_cast<float>(loader->Progress() * loader->Progress());
    const float shown = progressbar->Value();
    if (shown >= target) return;
    progressbar->SetValue(shown + (target - shown) * 0.75f);
    ShowPercent(target);
}

void Preloader::ShowNextMessage() {
    loadingText->SetText((messagesLeft.empty() ? defaultLoadMessage : TakeAny(messagesLeft)).Text());
}

// Cuts off the fraction, so 0.999 still shows 99% and 100% appears only at a full share.
void Preloader::ShowPercent(float share) { percentText->SetText(std::to_string(static_cast<int>(share * 100)) + "%"); }

// Activates a few objects per frame, so that the screen doesn't freeze.
Routine<> Preloader::SwitchOn() {
    constexpr size_t AtOnce = 7;
    std::vector<Ref<SceneObject>> left = additionalObjects;
    while (!left.empty()) {
        // The batch size is fixed before the loop, since each call shortens the list. Sixteen
        // objects go on as 7, 7 and 2.
        for (size_t i = std::min(AtOnce, left.size()); i > 0; --i) TakeAny(left)->SetActive(true);
        co_await Seconds(0.01);
    }
}

}  // namespace Tolvar::SDK
