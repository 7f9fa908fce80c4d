/*
 * Shows speeches in one window, with a tail that points at the speaker on the map or at the figure
 * in the panel. Show stores the new callback, cancels a pending close, lays the window out and
 * runs the replaced callback last. Closing takes two frames, and a speech shown in that time keeps
 * the window open. A stored callback is taken out of `OnNext` before it runs, so it can't run
 * twice. OnCreate records the designed layout, which later steps restore or scale.
 */
#include "tutorial/speech/UITutorialInterface.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/StateAnimator.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "tutorial/speech/BubbleDialog.h"
#include "units/appearance/UnitAppearance.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* TalkState = "Talk";

bool IsMapDarkened() {
    return std::ranges::any_of(WindowBase::Opened(), [](const Ref<WindowBase>& window) {
        return window && !window->Has(WindowSettings::HideDarkBack) &&
               !window->Has(WindowSettings::UseTransparentBack) && !window->Has(WindowSettings::UseVignetteBack);
    });
}

}  // namespace

constinit StaticEvent<UITutorialInterface&> UITutorialInterface::onTutorialOpen, UITutorialInterface::onTutorialClose;

void UITutorialInterface::Describe(TypeBuilder<UITutorialInterface>& type) {
    type.Base<WindowBase>()
        .Field("nextButton", &UITutorialInterface::nextButton)
        .Field("nextButtonImage", &UITutorialInterface::nextButtonImage)
        .Field("allowClosingOnMapClick", &UITutorialInterface::allowClosingOnMapClick)
        .Field("text", &UITutorialInterface::text)
        .Field("dialogBubble", &UITutorialInterface::dialogBubble)
        .Field("dialogBubblePrefab", &UITutorialInterface::dialogBubblePrefab)
        .Field("tail", &UITutorialInterface::tail)
        .Field("mobPanel", &UITutorialInterface::mobPanel)
        .Field("mainRect", &UITutorialInterface::mainRect)
        .Field("mainPanel", &UITutorialInterface::mainPanel)
        .Field("position", &UITutorialInterface::position);
}

void UITutorialInterface::OnCreate() {
    instance = this;
    if (dialogBubble) dialogPosition = dialogBubble->LocalPosition();
    if (tail) startTailSize = tail->SizeAgainstAnchors();
    if (mainPanel) defaultPivot = mainPanel->Pivot();
    if (nextButton) nextButton->OnClick.Add<&UITutorialInterface::NextStep>(this);
}

bool UITutorialInterface::IsOpen() { return instance && instance->GetObject().IsActive() && !instance->IsClosing(); }

Ref<Button> UITutorialInterface::NextButton() { return instance ? instance->nextButton : nullptr; }

Ref<BubbleDialog> UITutorialInterface::DialogBubblePrefab() {
    const Ref<UITutorialInterface> window = GUIManager::GetWindow<UITutorialInterface>();
    return window ? window->dialogBubblePrefab : nullptr;
}

// Showing -------------------------------------------------------------------------------------------------------------

void UITutorialInterface::Show(const Speech& speech) {
    const Ref<UITutorialInterface> window = GUIManager::GetWindow<UITutorialInterface>();
    if (!window) Log::Error("The scene has no UITutorialInterface to show a speech in");
    if (!window || (!window->IsOpened() && !window->Open())) {
        if (speech.onNext) speech.onNext();
        return;
    }
    const Action<> replaced = std::exchange(window->OnNext, speech.onNext);
    if (window->text) window->text->SetText(speech.text);
    if (window->nextButton) window->nextButton->GetObject().SetActive(static_cast<bool>(speech.onNext));
    window->ListenToMap(speech);
    // A close asked for during the previous speech may still be waiting, and would shut the window
    // on this one.
    window->CloseCancel();
    window->SetPosition(speech.position);
    window->Start(window->MarkJustShown());
    window->Present(speech);
    // This comes last, because the callback may show yet another speech.
    if (replaced) replaced();
}

void UITutorialInterface::ListenToMap(const Speech& speech) {
    mapInput.Clear();
    const bool hasNext = static_cast<bool>(speech.onNext);
    // `closeOnAnyClick` is enough by itself. Otherwise the layout's flag decides: if it is set,
    // only a speech with a callback listens; if not, only one without a callback but with
    // `forceButton`. A speech of the latter kind thus closes on a tap while the flag is unset, and
    // ignores taps once it is set.
    if (!speech.closeOnAnyClick && !(allowClosingOnMapClick ? hasNext : !hasNext && speech.forceButton)) return;
    mapInput.Add(GameCamera::OnClick, this, [this] { Close(); });
    if (allowClosingOnMapClick) mapInput.Add(GameCamera::OnScrollBegin, this, [this] { Close(); });
}

Routine<> UITutorialInterface::MarkJustShown() {
    justShown = true;
    co_await Frame();
    justShown = false;
}

void UITutorialInterface::Present(const Speech& speech) {
    StopMobTalking();
    Ref<Template> figure;
    Ref<SceneObject> target;
    if (const auto* entity = std::get_if<Ref<EntityBase>>(&speech.speaker); entity != nullptr && *entity) {
        if (!(*entity)->ViewObject()) (*entity)->ViewObjectCreate();
        // Only characters fit into the panel. A building would cover the text.
        if ((*entity)->GetViewComponentInChildren<UnitAppearance>()) figure = (*entity)->EntityData().ViewTemplate();
        // With a target, the tail follows the speaker on the map and the panel is hidden. Without
        // one, the panel takes over and shows the figure. An entity without a UnitAppearance has
        // no figure, so on a darkened map it gets no tail either.
        if (!IsMapDarkened()) target = (*entity)->ViewGameObject();
        if (target) StartMobTalking(**entity);
    } else if (const auto* record = std::get_if<Ref<EntityData>>(&speech.speaker); record != nullptr && *record) {
        figure = (*record)->ViewTemplate();
    } else if (const auto* model = std::get_if<Ref<Template>>(&speech.speaker)) {
        figure = *model;
    }

    if (tail) tail->GetObject().SetActive(target || figure);
    AttachTail(target);
    if (!mobPanel) return;
    if (target) mobPanel->Deinit();
    mobPanel->GetObject().SetActive(!target);
    if (target) return;
    if (figure) mobPanel->Init(figure);
    if (!speech.animation.empty()) mobPanel->RestartClickerAnim(speech.animation);
}

void UITutorialInterface::OnOpen() {
    CloseCancel();
    subscriptions.Add<&UITutorialInterface::CheckWindow>(OnOpened, this);
    subscriptions.Add<&UITutorialInterface::CheckWindow>(OnClosed, this);
    // The load stops the lesson or quest that speaks.
    subscriptions.Add(Player::OnBeforeLoad, this, [this] { Close(); });
    onTutorialOpen.Raise(*this);
    if (mobPanel) mobPanel->GetObject().SetActive(true);
    if (dialogBubble) dialogBubble->SetLocalPosition(dialogPosition);
}

// Layout --------------------------------------------------------------------------------------------------------------

void UITutorialInterface::SetPosition(TutorialPosition newPosition) {
    using enum TutorialPosition;
    if (std::exchange(position, newPosition) == newPosition || !mainPanel) return;
    if (position == BottomCommon) {
        mainPanel->SetAnchors({0.5f, 0}, {0.5f, 0});
        mainPanel->SetPivot({0.5f, 0.5f});
        mainPanel->SetAnchoredPosition({});
        return;
    }
    // Top and Bottom start from the left corner, because MoveTail slides the panel from there by
    // an x of 0 or more.
    const bool isLeft = position == TopLeft || position == BottomLeft || position == Top || position == Bottom;
    const bool isTop = position == TopLeft || position == TopRight || position == Top;
    const Vec2 corner{isLeft ? 0.0f : 1.0f, isTop ? 1.0f : 0.0f};
    mainPanel->SetAnchors(corner, corner);
    // The text and the button are mirrored a second time, so that they stay readable.
    const Vec3 mirror{isLeft ? 1.0f : -1.0f, 1, 1};
    mainPanel->GetObject().SetLocalScale(mirror);
    if (text) text->GetObject().SetLocalScale(mirror);
    if (nextButtonImage) nextButtonImage->SetLocalScale(mirror);
    // The anchored position runs from the anchor to the pivot, so this lines the panel's edge up
    // with the corner. With a pivot y of 0 and a height of 200, a top corner gives (0 - 1) * 200 =
    // -200, and the panel reaches from there up to the anchor.
    mainPanel->SetAnchoredPosition({0, (mainPanel->Pivot().y - corner.y) * mainPanel->Size().y});
    mainPanel->SetPivot(defaultPivot);
}

// Moves the upper right corner of `mainRect` to make room for the window, and keeps its lower left corner in place.
void UITutorialInterface::CheckWindow(WindowBase& window) {
    if (!mainRect) return;
    constexpr float Room = 256;
    const Vec2 pivot = mainRect->Pivot();
    const Vec2 lower = mainRect->AnchoredPosition() - pivot * mainRect->SizeAgainstAnchors();
    // The upper right offset is -256 or 0 in x and 0 in y, and the size is the difference between
    // it and `lower`. For a `lower` of (10, 20), an open window and a pivot of 0.5, the size is
    // (-266, -20) and the position (-123, 10), which puts the upper corner at (-256, 0).
    const Vec2 size = Vec2{window.IsOpened() ? -Room : 0, 0} - lower;
    mainRect->SetSizeAgainstAnchors(size);
    mainRect->SetAnchoredPosition(lower + pivot * size);
}

void UITutorialInterface::AttachTail(const Ref<SceneObject>& target) {
    tailRoutine.Stop();
    if (!tail) return;
    if (target) return Restart(tailRoutine, FollowWithTail(target));
    tail->SetSizeAgainstAnchors(startTailSize);
    if (!mobPanel) return;
    SceneObject& object = tail->GetObject();
    const float x = object.Parent()->ToLocal().Point(mobPanel->GetObject().Position()).x;
    object.SetLocalPosition({x, object.LocalPosition().y, 0});
}

// `target` is taken by value because the routine outlives the call that starts it. The reference
// turns null when the speaker's object is destroyed, which ends the loop.
Routine<> UITutorialInterface::FollowWithTail(Ref<SceneObject> target) {
    // The first time step is long enough for everything to reach its place at once.
    for (float seconds = 1000; target; seconds = static_cast<float>(Time::Delta())) {
        MoveTail(*target, seconds);
        co_await Frame();
    }
    co_await Frame();
    tail->GetObject().SetActive(false);
}

void UITutorialInterface::MoveTail(const SceneObject& target, float seconds) {
    SceneObject& object = tail->GetObject();
    const Rect* track = Rect::Of(object.Parent());
    if (track == nullptr || track->Size().x <= 0 || !GameCamera::Camera() || !GUIManager::Camera()) return;
    const Vec3 onScreen = GameCamera::Camera()->WorldToScreen(target.Position());
    const Vec3 point = GUIManager::Camera()->ScreenToWorld(onScreen);
    // Measured anew at each call, because sliding the panel below may move the track along with
    // it.
    const auto alongTrack = [&] { return object.Parent()->ToLocal().Point(point).x; };

    const Rect* around = mainPanel ? Rect::Of(mainPanel->GetObject().Parent()) : nullptr;
    if (around != nullptr && (position == TutorialPosition::Top || position == TutorialPosition::Bottom)) {
        // The inner maximum keeps the range valid when the panel is wider than its parent. With a
        // parent of 1000 and a panel of 600, the panel can slide from 0 to 400.
        const float goal = Clamp(alongTrack(), 0, std::max(0.0f, around->Size().x - mainPanel->Size().x));
        const Vec2 now = mainPanel->AnchoredPosition();
        mainPanel->SetAnchoredPosition({Lerp(now.x, goal, Clamp01(seconds * 10)), now.y});
    }

    const float x = alongTrack(), width = track->Size().x;
    const Vec3 now = object.LocalPosition();
    object.SetLocalPosition(Lerp(now, Vec3{Clamp(x, 0, width), now.y, 0}, Clamp01(seconds * 25)));

    // The tail shrinks and then vanishes as the speaker leaves the width of the panel or the height of the screen.
    const float share =
        Clamp01((1.5f - std::abs(2 * x / width - 1)) * (2 - std::abs(2 * onScreen.y / Screen::Size().y - 1)));
    // At half the screen's height, a speaker at the end of the track gives 0.5 * 2 = 1, a full
    // tail. At 1.2 times the track's width it gives 0.1 * 2 = 0.2, which is under a half and
    // becomes 0.
    const Vec2 size = startTailSize * (share < 0.5f ? 0 : share);
    tail->SetSizeAgainstAnchors(Lerp(tail->SizeAgainstAnchors(), size, Clamp01(seconds * 10)));
}

// Closing -------------------------------------------------------------------------------------------------------------

void UITutorialInterface::Hide(Hiding hiding) {
    if (instance && instance->IsOpened() && !(hiding == Hiding::Weak && instance->justShown)) instance->Close();
}

void UITutorialInterface::NextStep() {
    // Close only starts the two-frame wait, and the callback runs within it. If the callback shows
    // the next speech, Show cancels the wait and the window stays open. If not, the window closes
    // with `OnNext` already empty.
    Close();
    RunNext();
}

void UITutorialInterface::RunNext() {
    // Emptied before the call, since the callback may store a new one through Show, and clearing
    // afterwards would lose it.
    if (const Action<> next = std::exchange(OnNext, {})) next();
}

bool UITutorialInterface::TryClose() {
    if (!CloseRoutine.IsRunning()) Restart(CloseRoutine, CloseLater());
    return false;
}

Routine<> UITutorialInterface::CloseLater() {
    co_await Frame();
    co_await Frame();
    // Taken out before CloseForced, so that OnClose finds nothing to run and the callback comes
    // after the window has closed.
    const Action<> next = std::exchange(OnNext, {});
    // Without this, a CloseCancel reached through the calls below would stop this very routine.
    CloseRoutine = {};
    CloseForced();
    if (next) next();
}

void UITutorialInterface::OnClose() {
    StopMobTalking();
    if (mobPanel) mobPanel->Deinit();
    mapInput.Clear();
    // This serves closes that don't come through CloseLater. Listeners of the close event are told
    // before the callback runs.
    const Action<> next = std::exchange(OnNext, {});
    onTutorialClose.Raise(*this);
    if (next) next();
}

// The talk animation --------------------------------------------------------------------------------------------------

void UITutorialInterface::StartMobTalking(const Ref<StateAnimator>& speaker) {
    StopMobTalking();
    if (!speaker || !speaker->HasState(TalkState, 0)) return;
    speaker->Advance(0);
    const StateAnimator::StateInfo state = speaker->Current();
    constexpr std::string_view IdleStates[] = {"Idle1", "Idle2", "Idle3", "Idle4"};
    // A character in "Idle2" talks and later returns to that state, while one in a state outside
    // the list isn't interrupted.
    if (std::ranges::count(IdleStates, state.name) == 0) return;
    activeUnit = speaker;
    activeAnimation = state.hash;
    speaker->Play(TalkState);
    speaker->Advance(0);
}

void UITutorialInterface::StartMobTalking(const EntityBase& entity) {
    // Without an appearance nothing happens here and an earlier speaker goes on talking, which is
    // why Present calls StopMobTalking itself.
    if (const auto appearance = entity.GetViewComponentInChildren<UnitAppearance>()) {
        StartMobTalking(appearance->Animator());
    }
}

void UITutorialInterface::StopMobTalking() {
    if (activeUnit && activeUnit->Current().name == TalkState) activeUnit->Play(activeAnimation);
    activeUnit = nullptr;
}

}  // namespace Tolvar::SDK
