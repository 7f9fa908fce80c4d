#pragma once

#include "engine/canvas/Rect.h"
#include "engine/input/PointerEvent.h"

namespace Engine {

/// Shows a part of a content that is larger than its view, and lets fingers and the wheel move it.
///
/// The content is a child of the view. Let go, it glides on; pulled beyond an end, it gives way a little and comes
/// back. It comes to rest on whole units.
class ScrollView : public Component, public IPointerDrag, public IPointerWheel {
public:
    static void Describe(TypeBuilder<ScrollView>& type);

    Ref<Rect> Content() const { return content; }
    void SetContent(Ref<Rect> newContent) { content = newContent; }
    /// What the content shows through: the scroll view's own rectangle when it has no other.
    Rect& View() const { return view ? *view : *Find<Rect>(); }

    /// How far it is scrolled: (0, 0) shows the lower left end of the content, (1, 1) the upper right one. Beyond that
    /// while an end is pulled inwards; (0, 1) when there is nothing to scroll.
    Vec2 Position() const;
    void SetPosition(Vec2 position);
    /// Raised after animation in a frame in which the position has changed, whatever the reason.
    Event<Vec2> OnMoved;

    /// Of the content, in units per second.
    Vec2 Speed() const { return speed; }
    void SetSpeed(Vec2 newSpeed);
    bool HasInertia() const { return inertia; }
    void SetInertia(bool hasInertia) { inertia = hasInertia; }

    bool IsDragging() const { return finger >= 0; }
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent* event) override;
    void OnPointerWheel(PointerEvent& event) override;

    void OnLateUpdate() override;
    void OnDisable() override;

private:
    Rectangle ContentArea() const;
    /// What has to be added to a move so that no end of the content stands inside the view.
    Vec2 WayBack(Vec2 move = {}) const;
    void Move(Vec2 way);
    Vec2 Allowed(Vec2 way) const { return {horizontal ? way.x : 0, vertical ? way.y : 0}; }
    float Glide(float Vec2::* axis, float seconds);

    Ref<Rect> content, view;
    bool horizontal = true, vertical = true, inertia = true;

    int finger = -1;   // that drags it
    Vec2 grip, start;  // where the finger and the content were when it began
    bool isResting = true;
    Vec2 speed, lastPlace, toldPosition;
};

}  // namespace Engine
