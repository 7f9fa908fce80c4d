#pragma once

#include <vector>

#include "engine/canvas/LayoutItem.h"

namespace Engine {

/// Runs the layout of rows, columns and grids. Changes mark objects as dirty, and the frame's canvas step arranges
/// them. Widths come first, because the height of a text depends on its width.
class Layout {
public:
    /// Marks the layout as dirty. Call it when an object's desired size or its children have changed.
    static void Mark(SceneObject& object);
    /// Lays out the object and its descendants immediately, even if its canvas is disabled.
    static void Rebuild(SceneObject& object);

    /// Lays out dirty objects and raises resize events until nothing is dirty. Objects on a disabled canvas stay dirty.
    static void RunMarked();
    static void Reset();

private:
    friend class Rect;

    static void NoteResized(Rect& rect);
    static void NoteEnabled(Rect& rect);
    static void NoteDisabled(Rect& rect);
    static void List(Rect& rect);

    static bool RunRound();
    static void Arrange(Rect& rect);
    /// Measures the descendants, then returns the rectangle's own desired size.
    static LayoutWish Measure(Rect& rect, Axis axis);
    static void Place(Rect& rect, Axis axis);
    static bool RebuildMarkedBelow(SceneObject& object);
};

}  // namespace Engine
