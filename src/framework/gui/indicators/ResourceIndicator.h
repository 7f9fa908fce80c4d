#pragma once

#include <unordered_map>

#include "engine/objects/OwnerKey.h"
#include "gui/controls/Glow.h"
#include "gui/lists/GUIItem.h"

namespace Engine {
class ColorTween;
class Image;
class ScaleTween;
}  // namespace Engine

namespace Tolvar::SDK {

class UIValueSlider;

/// Shows how much the player has of something, and keeps in step with what flies there: each piece that arrives moves
/// the number on and lets the icon pulse. Several flights may be under way at once, each under its own key.
class ResourceIndicator : public GUIItem {
public:
    static void Describe(TypeBuilder<ResourceIndicator>& type);

    using GUIItem::Init;
    void Init(double value);
    virtual void SetValue(double value);
    void SetMax(double maximum);
    void SetTargetValue(double target, int steps);
    /// One step ahead of what it shows.
    virtual double VisualValue() const;

    /// Where things fly to.
    SceneObject& target() const;
    virtual void IconEnable(bool on);

    // A flight: it begins, its pieces arrive, and after the last one it ends by itself. -------------------------------

    virtual void AnimationStart(const OwnerKey& key, double target, int steps);
    virtual void AnimationStep(const OwnerKey& key);
    /// For one that ends before all have arrived.
    void AnimationEnd(const OwnerKey& key);
    Event<const OwnerKey&> OnAnimationStep, OnAnimationFinish;
    Event<> OnAllAnimationsFinished;

    virtual void Pulse();
    virtual void FinalPulse() { FinalPulse(0.2f); }
    void FinalPulse(float seconds);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void OnAnimationStart() {}
    virtual void OnAnimationEnd();
    /// The icon has gone out.
    virtual void ColorTweenerOnFinished();

    double value() const { return shownValue; }
    double targetValue() const { return finalValue; }
    int stepsCount() const { return stepsToTargetValue; }

    Ref<UIValueSlider> slider;
    Ref<Label> label;  // each of them may be missing
    Ref<Image> icon;

private:
    void Shine(float seconds);
    void NoteShone();

    bool shortForm = true;
    int minShort = 0;
    Ref<ScaleTween> iconScaleTweener;
    Ref<ColorTween> iconColorTweener;
    std::string soundOnHit;
    Color defaultColor = Black, targetColor{0.37f, 0.37f, 0.37f};  // from and to which the icon shines

    double shownValue = 0, finalValue = 0;
    int stepsToTargetValue = 0;  // of all flights
    std::unordered_map<OwnerKey, int> usages;
    Glow glow;
    bool isFinalPulse = false;
};

}  // namespace Tolvar::SDK
