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

/// The toast: a short line of text that shows for a while and fades away. There is one for the whole game; a new text
/// replaces the old one, and a touch or a window that opens takes it away early.
class SoaringText : public Component {
public:
    static void Describe(TypeBuilder<SoaringText>& type);

    static void Show(const std::string& text, float seconds);
    /// That a level is needed.
    static void Show(int level, float seconds);
    /// Over something of the interface.
    static void ShowAnchored(const std::string& text, float seconds, const Ref<Rect>& element);
    static void Hide();

    virtual void Init(const std::string& newText, float seconds, const Ref<Rect>& element);
    virtual void Deinit();
    /// Only the words change: for countdowns.
    void UpdateText(const std::string& newText);
    /// While it is seen.
    bool IsActive() const;
    /// Whenever it is taken away.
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
    std::array<Tween*, 2> Tweens() const;
    void ResetTweens();
    Routine<> WaitStart(double seconds);
    void AnimStart();

    Ref<Label> text;
    Ref<ColorTween> colorTweener;
    Ref<ScaleTween> scaleTweener;
    float fadeTime = 1;
    Vec3 defaultPosition;
    float defaultWidth = 600;
    RoutineRef<> waiting;
};

}  // namespace Tolvar::SDK
