#pragma once

#include "engine/canvas/Rect.h"
#include "engine/input/PointerEvent.h"

namespace Engine {

/// Shows part of a larger content rectangle and scrolls it by dragging or with the mouse wheel.
///
/// The content is a child of the view. It has inertia, springs back when pulled past an end, and comes to rest on whole
/// units.
class ScrollView : public Component, public IPointerDrag, public IPointerWheel {
public:
    static void Describe(TypeBuilder<ScrollView>& type);

    Ref<Rect> Content() const { return content; }
    void SetContent(Ref<Rect> newContent) { content = newContent; }
    /// Returns the viewport, which defaults to the scroll view's own rectangle.
    Rect& View() const { return view ? *view : *Find<Rect>(); }

    /// Returns the normalised scroll position: (0, 0) shows the lower left of the content, (1, 1) the upper right. It
    /// exceeds that range during overscroll, and is (0, 1) when there is nothing to scroll.
    Vec2 Position() const;
    void SetPosition(Vec2 position);
    /// Raised after animation in a frame in which the position has changed, whatever the reason.
    Event<Vec2> OnMoved;

    /// Returns the content's velocity in units per second.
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
    /// Returns the correction to add to `move` to prevent overscroll.
    Vec2 WayBack(Vec2 move = {}) const;
    void Move(Vec2 way);
    Vec2 Allowed(Vec2 way) const { return {horizontal ? way.x : 0, vertical ? way.y : 0}; }
    float Glide(float Vec2::* axis, float seconds);

    Ref<Rect> content, view;
    bool horizontal = true, vertical = true, inertia = true;

    int finger = -1;   // the dragging finger, or -1
    Vec2 grip, start;  // the finger and content positions at the start of the drag
    bool isResting = true;
    Vec2 speed, lastPlace, toldPosition;
};

}  // namespace Engine
