#pragma once

#include "itemgui/flights/DropAnimator.h"

namespace Tolvar::SDK {

/// Shows a change of an item, once for each time it is taken from the pool.
class IDropAnimation {
public:
    virtual ~IDropAnimation() = default;

    virtual SceneObject& GetObject() const = 0;
    virtual const DropAnimator::Rule& Settings() const = 0;
    virtual void SetSettings(const DropAnimator::Rule& rule) = 0;
    /// Any of the places may be missing, and the counter.
    virtual void Play(const Ref<ItemData>& item, double count, DisplayType type, const Ref<SceneObject>& from,
                      const Ref<SceneObject>& to, const Ref<ResourceIndicator>& indicator) = 0;
};

/// The base of those that are no flight of particles.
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
