#pragma once

#include "core/Core.h"
#include "engine/animation/Curve.h"
#include "engine/canvas/widgets/ScrollView.h"

namespace Tolvar::SDK {

/// A scroll view that reports its drags.
class CustomScrollRect final : public ScrollView {
public:
    static void Describe(TypeBuilder<CustomScrollRect>& type) { type.Base<ScrollView>(); }

    Event<> OnDragEvent, OnEndDragEvent;

    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent* event) override;
};

/// An element of an EnhancedScrollRect. The effects apply to its first child, so that the layout stays the same.
class ScrollRectElement final : public Component {
public:
    static void Describe(TypeBuilder<ScrollRectElement>& type) { type.Base<Component>(); }

    /// Returns 1 at the centre of the focus zone and 0 outside it.
    float EffectPower() const { return effectPower; }

private:
    friend class EnhancedScrollRect;

    float effectPower = 0;
    Vec2 approach;  // like effectPower, but for each axis separately
    bool isRightOfCenter = false, isAboveCenter = false;
};

/// A carousel. Its elements change their look as they near the centre, and after a drag the nearest one glides there.
class EnhancedScrollRect final : public Component {
public:
    static void Describe(TypeBuilder<EnhancedScrollRect>& type);

    const Ref<ScrollRectElement>& SelectedElement() const { return selectedElement; }
    bool IsSnapped() const { return isSnapped; }
    void AddElement(ScrollRectElement& element);
    void RemoveElement(ScrollRectElement& element);
    /// Returns the normalised scroll position that centres a point of the content; 0 on an axis that can't scroll.
    Vec2 CenterOnPoint(Vec2 point) const;
    static float FindApproachPercentage(float part, float full) {
        return full > 0 ? std::max(0.0f, 1 - part / full) : 0;
    }

    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void GetAllChild();
    void SetScrollRectSize() const;
    void StartDrag();
    Vec2 OffsetOf(const ScrollRectElement& element) const;
    Vec2 PositionOfSelected() const;
    void SelectNearest();
    Routine<> Snap();
    void UpdateView();
    void MeasureApproach(ScrollRectElement& element) const;
    Vec2 PositionFor(const ScrollRectElement& element) const;
    Vec3 RotationFor(const ScrollRectElement& element) const;

    Ref<CustomScrollRect> scrollRect;
    Ref<Rect> grabPanel;  // catches drags over the whole carousel
    Vec2 focusZoneSize{100, 100};
    bool enableSnapping = false;
    float snapStartVelocity = 500, snapDuration = 0.5f;
    Curve snapCurve{{{0, 0}, {1, 1}}};

    // "Inactive" values apply outside the focus zone, "active" ones at its centre. A symmetry mirrors the value for
    // elements to the right of the centre (horizontal) or above it (vertical).
    bool changeSize = false, changePosition = false, changeRotation = false, changeScale = false;
    Vec2 inactiveSize{50, 50}, activeSize{100, 100}, inactivePosition, activePosition;
    Vec3 inactiveRotation, activeRotation;
    Vec2 inactiveScale{1, 1}, activeScale{1, 1};
    Curve sizeCurve = snapCurve, positionCurve = snapCurve, rotationCurve = snapCurve, scaleCurve = snapCurve;
    bool horizontalPositionSymmetry = false, verticalPositionSymmetry = false;
    std::array<bool, 3> horizontalRotationSymmetry{}, verticalRotationSymmetry{};  // about x, y and z

    std::vector<Ref<ScrollRectElement>> elements;
    Ref<ScrollRectElement> selectedElement;
    bool isSnapped = false;
    RoutineRef<> snapping;
};

}  // namespace Tolvar::SDK
