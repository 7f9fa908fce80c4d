#pragma once

#include "characters/events/MapEvent.h"
#include "units/walking/Approach.h"

namespace Tolvar::SDK {

/// A part of a map event that is shown only on some of its pages. It also defines where approaching units stand.
class EventAppearance final : public Component, public IEventAppearance, public IGotOffset {
public:
    static void Describe(TypeBuilder<EventAppearance>& type);

    /// Animates the showing and hiding of an appearance.
    class IAnimation : public Counted {
    public:
        Ref<EventAppearance> Owner;

        virtual void Init() {}
        virtual void DeInit() {}
        virtual void SetVisible(bool isVisible) = 0;
    };

    void Init(MapEvent& event) override;
    void DeInit(MapEvent& event) override;

    /// An appearance on the event's own object is never hidden.
    bool CanBeHidden() const { return Owner && &Owner->GetObject() != &GetObject(); }
    /// `page` is null for the state without an active page.
    bool IsVisible(const Ref<EventPage>& page) const;

    // The place of interaction. Angles are in degrees about the vertical axis. ----------------------------------------

    float InteractionDistance() const { return interactionDistance; }
    float InteractionAngle() const { return interactionAngle; }
    float InteractionAngleMin() const { return forwardDirection - interactionAngle; }
    float InteractionAngleMax() const { return forwardDirection + interactionAngle; }
    /// Returns the object's forward direction laid flat, or zero if it points straight up or down.
    Vec3 ForwardDirection() const;
    Vec3 InteractionDirection() const { return Quaternion::AxisAngle(Up, forwardDirection) * ForwardDirection(); }
    Vec3 InteractionPoint() const;
    Vec3 Offset() const override { return InteractionDirection() * interactionDistance; }
    float OffsetRange() const override { return interactionAngle; }

    void OnDestroy() override;

private:
    void UpdateVisibility(Ref<EventPage> page);

    int pageMask = -1;  // Bit i stands for page i.
    bool visibleWhenNoPagesActive = false;
    Shared<IAnimation> animation;
    float interactionDistance = 1, forwardDirection = 0, interactionAngle = 0;
};

/// Grows an appearance from nothing, or shrinks it away, in half a second.
class EventAppearancePop final : public EventAppearance::IAnimation {
public:
    static void Describe(TypeBuilder<EventAppearancePop>&) {}

    void DeInit() override { routine.Stop(); }
    void SetVisible(bool isVisible) override;

private:
    static Routine<> Pop(Ref<SceneObject> object, bool isVisible);

    RoutineRef<> routine;
};

}  // namespace Tolvar::SDK
