#pragma once

#include <array>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {
class ColorTween;
class Label;
class Rect;
class ScaleTween;
class Tween;
}  // namespace Engine

namespace Tolvar::SDK {

/// The toast: a short message that fades out after a while. There is only one, so a new message replaces the old one. A
/// touch on the map or an opening window dismisses it early.
class SoaringText : public Component {
public:
    static void Describe(TypeBuilder<SoaringText>& type);

    static const Ref<SoaringText>& Instance() { return instance; }
    static void Show(const std::string& text, float seconds);
    /// Shows the message that `level` is required.
    static void Show(int level, float seconds);
    /// Shows the toast above a UI element.
    static void ShowAnchored(const std::string& text, float seconds, const Ref<Rect>& element);
    static void Hide();

    virtual void Init(const std::string& newText, float seconds, const Ref<Rect>& element);
    virtual void Deinit();
    /// Changes the text without restarting the toast, for example for a countdown.
    void UpdateText(const std::string& newText);
    /// Returns whether the toast is visible.
    bool IsActive() const;
    /// Raised whenever the toast is hidden.
    Event<> hideMessage;

    void OnCreate() override { instance = this; }
    void OnEnable() override;
    void OnDisable() override;

protected:
    static constinit Ref<SoaringText> instance;

private:
    void InitTag(std::string_view tag);
    void ShowMessage(const std::string& message, float seconds) { Init(message, seconds, nullptr); }
    void Place(const Ref<Rect>& element);
    /// Fits the ground to the lines of the text.
    void FitGround() const;
    std::array<Tween*, 2> Tweens() const;
    void ResetTweens();
    Routine<> WaitStart(double seconds);
    void AnimStart();

    Ref<Label> text;
    Ref<Rect> ground;  // optional; the panel behind the text
    Ref<ColorTween> colorTweener;
    Ref<ScaleTween> scaleTweener;
    float fadeTime = 1;
    Vec3 defaultPosition;
    float defaultWidth = 600;
    RoutineRef<> waiting;
};

}  // namespace Tolvar::SDK
