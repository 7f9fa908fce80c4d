#pragma once

#include "engine/canvas/Line.h"

namespace Engine {

/// Arranges the children of its object from top to bottom.
class Column : public Line {
public:
    static void Describe(TypeBuilder<Column>& type) { type.Name("Column").Base<Line>(); }

    Column() : Line(Axis::Vertical) {}
};

}  // namespace Engine
