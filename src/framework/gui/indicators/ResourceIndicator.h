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

/// Shows the player's amount of a resource, in step with the icons that fly to it: each arriving piece advances the
/// number and pulses the icon. Several flights can run at once, each identified by a key.
class ResourceIndicator : public GUIItem {
public:
    static void Describe(TypeBuilder<ResourceIndicator>& type);

    using GUIItem::Init;
    void Init(double value);
    virtual void SetValue(double value);
    /// With Target::Replace, the value also becomes the one that flights count towards.
    enum class Target { Keep, Replace };
    void SetValue(double value, Target target);
    void SetMax(double maximum);
    void SetTargetValue(double target, int steps);
    /// Returns the displayed value advanced by one step.
    virtual double VisualValue() const;

    /// Returns the object that pieces fly to.
    SceneObject& target() const;
    virtual void IconEnable(bool on);

    // Flights. A flight ends automatically when its last piece arrives. -----------------------------------------------

    virtual void AnimationStart(const OwnerKey& key, double target, int steps);
    virtual void AnimationStep(const OwnerKey& key);
    /// Ends a flight before all of its pieces have arrived.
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
    /// Called when the icon's glow has faded.
    virtual void ColorTweenerOnFinished();

    double value() const { return shownValue; }
    double targetValue() const { return finalValue; }
    int stepsCount() const { return stepsToTargetValue; }

    Ref<UIValueSlider> slider;
    Ref<Label> label;  // each of these is optional
    Ref<Image> icon;

private:
    void Shine(float seconds);
    void NoteShone();
    Routine<> WaitWithoutGlow(float seconds);

    bool shortForm = true;
    int minShort = 0;
    Ref<ScaleTween> iconScaleTweener;
    Ref<ColorTween> iconColorTweener;
    std::string soundOnHit;
    bool isCustom = false;  // use the colours below; only the final pulse keeps those of `iconColorTweener`
    Color defaultColor = Black, targetColor{0.37f, 0.37f, 0.37f};  // start and end colours of the icon's glow

    double shownValue = 0, finalValue = 0;
    int stepsToTargetValue = 0;  // summed over all flights
    std::unordered_map<OwnerKey, int> usages;
    Glow glow;
    std::vector<Color> finalColors;  // the stages that were set on `iconColorTweener`
    RoutineRef<> waiting;
    bool isFinalPulse = false;
};

}  // namespace Tolvar::SDK
