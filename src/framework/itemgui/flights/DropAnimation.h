#pragma once

#include "itemgui/flights/DropAnimator.h"

namespace Tolvar::SDK {

/// Interface of a pooled animation that shows one change in the amount of an item.
class IDropAnimation {
public:
    virtual ~IDropAnimation() = default;

    virtual SceneObject& GetObject() const = 0;
    virtual const DropAnimator::Rule& Settings() const = 0;
    virtual void SetSettings(const DropAnimator::Rule& rule) = 0;
    /// `from`, `to` and `indicator` may each be null.
    virtual void Play(const Ref<ItemData>& item, double count, DisplayType type, const Ref<SceneObject>& from,
                      const Ref<SceneObject>& to, const Ref<ResourceIndicator>& indicator) = 0;
};

/// Base class for drop animations other than `AttractedParticles`.
class DropAnimation : public Component, public IDropAnimation {
public:
    static void Describe(TypeBuilder<DropAnimation>& type);

    SceneObject& GetObject() const override { return Component::GetObject(); }
    const DropAnimator::Rule& Settings() const override { return settings; }
    void SetSettings(const DropAnimator::Rule& rule) override { settings = rule; }
    void Despawn() { DropAnimator::DespawnParticleEffect(this); }

private:
    DropAnimator::Rule settings;
};

}  // namespace Tolvar::SDK
