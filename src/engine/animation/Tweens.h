#pragma once

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/math/Math.h"

namespace Engine {

/// Tweens a value through two or more stages. Every segment takes the same time.
template<class T>
class TweenOf : public Tween {
public:
    const std::vector<T>& Stages() const { return stages; }
    void SetStages(std::vector<T> newStages) { stages = std::move(newStages); }

    virtual T Value() const = 0;
    /// Sets the animated value directly; allowed at any time.
    virtual void SetValue(T value) = 0;

protected:
    void Show(float share) override {
        if (!stages.empty()) SetValue(At(share));
    }
    T At(float share) const {
        if (stages.size() == 1) return stages[0];
        const auto last = static_cast<float>(stages.size() - 1);
        const float way = Clamp(std::floor(share * last), 0, last - 1);
        const T* from = &stages[static_cast<size_t>(way)];
        return Lerp(from[0], from[1], share * last - way);
    }

    std::vector<T> stages;
};

/// Tweens the local scale of its object.
class ScaleTween : public TweenOf<Vec3> {
public:
    static void Describe(TypeBuilder<ScaleTween>& type);

    Vec3 Value() const override;
    void SetValue(Vec3 scale) override;
};

/// Tweens the local position of its object.
class PositionTween : public TweenOf<Vec3> {
public:
    static void Describe(TypeBuilder<PositionTween>& type);

    Vec3 Value() const override;
    void SetValue(Vec3 position) override;
};

/// Tweens the colour of the UI graphic, sprite or mesh on its object.
class ColorTween : public TweenOf<Color> {
public:
    static void Describe(TypeBuilder<ColorTween>& type);

    /// Returns white if the object has nothing to colour.
    Color Value() const override;
    void SetValue(Color color) override;
};

/// Tweens the object's Opacity component, which also affects its children, or else the alpha of its colour.
class AlphaTween : public TweenOf<float> {
public:
    static void Describe(TypeBuilder<AlphaTween>& type);

    float Value() const override;
    void SetValue(float alpha) override;
};

/// Tweens a rectangle's pivot and both anchors together: (0, 0.5) is inside the left edge, (1, 0.5) inside the right.
class AnchorTween : public TweenOf<Vec2> {
public:
    static void Describe(TypeBuilder<AnchorTween>& type);

    Vec2 Value() const override;
    void SetValue(Vec2 anchor) override;
};

}  // namespace Engine
