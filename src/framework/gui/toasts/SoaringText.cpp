/*
 * Runs the single toast from its appearance to its fading. The static functions act on the
 * registered instance and do nothing without one. Init places and resets the label, then starts a
 * coroutine that waits for the time to pass or for a touch on the map. After that the two tweens
 * play, and the end of the scale tween leads through Hide to the virtual Deinit, as do hide
 * requests and opening windows.
 */
#include "gui/toasts/SoaringText.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "core/runtime/Messages.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/input/Input.h"
#include "engine/input/Pointers.h"
#include "engine/time/Time.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

namespace {

constexpr float SecondsOfTag = 2.5f, SecondsAfterTouch = 0.1f;
constexpr float HeightOverElement = 20;

}  // namespace

constinit Ref<SoaringText> SoaringText::instance;

void SoaringText::Describe(TypeBuilder<SoaringText>& type) {
    type.Name("SoaringText")
        .Base<Component>()
        .Field("text", &SoaringText::text)
        .Field("ground", &SoaringText::ground)
        .Field("colorTweener", &SoaringText::colorTweener)
        .Field("scaleTweener", &SoaringText::scaleTweener)
        .Field("fadeTime", &SoaringText::fadeTime)
        .Field("defaultPosition", &SoaringText::defaultPosition)
        .Field("defaultWidth", &SoaringText::defaultWidth)
        .Operation("InitTag", &SoaringText::InitTag)
        .Operation("Deinit", &SoaringText::Deinit);
}

void SoaringText::Show(const std::string& text, float seconds) { ShowAnchored(text, seconds, nullptr); }

void SoaringText::Show(int level, float seconds) {
    Show(Language::Get("Level_needed", {std::to_string(level)}), seconds);
}

void SoaringText::ShowAnchored(const std::string& text, float seconds, const Ref<Rect>& element) {
    if (instance) instance->Init(text, seconds, element);
}

void SoaringText::Hide() {
    if (instance) instance->Deinit();
}

void SoaringText::OnEnable() {
    Messages::OnMessageShowRequested.Add<&SoaringText::ShowMessage>(this);
    // Hide is static, so it is added and removed without an object, unlike ShowMessage.
    Messages::OnMessageHideRequested.Add<&SoaringText::Hide>();
    GUIManager::OnWindowOpened.Add<&SoaringText::Hide>();
}

void SoaringText::OnDisable() {
    Messages::OnMessageShowRequested.Remove<&SoaringText::ShowMessage>(this);
    Messages::OnMessageHideRequested.Remove<&SoaringText::Hide>();
    GUIManager::OnWindowOpened.Remove<&SoaringText::Hide>();
}

void SoaringText::InitTag(std::string_view tag) { Init(Language::Get(tag), SecondsOfTag, nullptr); }

// May be called while another toast is showing or fading. Place comes before UpdateText, because
// FitGround limits the panel to the width that Place sets.
void SoaringText::Init(const std::string& newText, float seconds, const Ref<Rect>& element) {
    Place(element);
    text->GetObject().SetActive(true);
    // A toast replaced in the middle of its fading leaves the label partly scaled and coloured, so
    // the tweens are stopped before both values are restored.
    ResetTweens();
    text->GetObject().SetLocalScale({1, 1, 1});
    text->SetColor(White);
    UpdateText(newText);
    // Part of the fading time counts towards the display time.
    Restart(waiting, WaitStart(seconds - 0.75f * fadeTime));
}

void SoaringText::Place(const Ref<Rect>& element) {
    SceneObject& object = text->GetObject();
    Rect& place = *object.Find<Rect>();
    place.SetSize({element ? defaultWidth / 2 : defaultWidth, place.Size().y});
    if (!element) return object.SetLocalPosition(defaultPosition);
    object.SetPosition(element->GetObject().Position());
    const Vec2 size = element->Size(), pivot = element->Pivot();
    // Moves from the element's pivot to the middle of its top edge, plus the gap. For a size of
    // 100 x 40 and a pivot of (0, 0) the offset is (50, 60); for a centred pivot it is (0, 40).
    object.SetLocalPosition(object.LocalPosition() +
                            Vec3(size.x * (0.5f - pivot.x), size.y * (1 - pivot.y) + HeightOverElement, 0));
}

// Both tweeners must be set, as they are dereferenced here.
std::array<Tween*, 2> SoaringText::Tweens() const { return {&*colorTweener, &*scaleTweener}; }

void SoaringText::ResetTweens() {
    for (Tween* tween : Tweens()) {
        tween->Reset();
        tween->SetEnabled(false);
    }
}

Routine<> SoaringText::WaitStart(double seconds) {
    const double end = Time::Now() + seconds;
    const auto isMapTouched = [] {
        // WentDown is tested first, because front() needs at least one touch.
        return Input::WentDown() && !Pointers::BeganOnInterface(Input::Touches().front().finger);
    };
    co_await Until{[=] { return Time::Now() >= end || isMapTouched(); }};
    // Time left over means that a touch ended the wait; only then is there this short pause before
    // the fading.
    if (Time::Now() < end) co_await Seconds(SecondsAfterTouch);
    AnimStart();
}

void SoaringText::AnimStart() {
    ResetTweens();
    // Without clearing, each toast would add another call of Hide.
    scaleTweener->OnFinished.Clear();
    scaleTweener->OnFinished.Add<&SoaringText::Hide>();
    for (Tween* tween : Tweens()) {
        tween->SetDuration(fadeTime);
        tween->PlayForward();
    }
}

void SoaringText::Deinit() {
    // Raised before the label is deactivated, so listeners still see IsActive return true.
    hideMessage.Raise();
    text->GetObject().SetActive(false);
    for (Tween* tween : Tweens()) tween->SetEnabled(false);
    // Otherwise a pending wait would start the tweens on a hidden toast.
    waiting.Stop();
}

void SoaringText::UpdateText(const std::string& newText) {
    text->SetText(newText);
    FitGround();
}

void SoaringText::FitGround() const {
    constexpr Vec2 Margin{56, 28};
    if (!ground) return;
    // A text that would be 900 wide in a box of 600 gets a panel of 656, and one that is 200 wide
    // gets 256.
    const float width = std::min(text->Wish(Axis::Horizontal).preferred, Rect::Of(&text->GetObject())->Size().x);
    ground->SetSize(Vec2(width, text->Wish(Axis::Vertical).preferred) + Margin);
}

bool SoaringText::IsActive() const { return text->GetObject().IsActive(); }

}  // namespace Tolvar::SDK
