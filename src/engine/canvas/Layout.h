#pragma once

#include <vector>

#include "engine/canvas/LayoutItem.h"

namespace Engine {

/// Keeps rows, columns and grids in order: whatever changes marks what has to be arranged anew, and the frame's canvas
/// step does it, horizontally first, because the height of a text depends on its width.
class Layout {
public:
    /// To be called when an object wants other sizes than before, or holds other children.
    static void Mark(SceneObject& object);
    /// Arranges an object and all below it at once, also while its canvas is off.
    static void Rebuild(SceneObject& object);

    /// Arranges what is marked and tells who waits for new sizes, until nothing is left to do. What lies on a canvas
    /// that is off stays marked.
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
    /// What it asks for once all below it has been asked.
    static LayoutWish Measure(Rect& rect, Axis axis);
    static void Place(Rect& rect, Axis axis);
    static bool RebuildMarkedBelow(SceneObject& object);
};

}  // namespace Engine
