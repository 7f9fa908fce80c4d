#pragma once

#include "engine/canvas/Line.h"

namespace Engine {

/// Arranges the children of its object from left to right.
class Row : public Line {
public:
    static void Describe(TypeBuilder<Row>& type) { type.Name("Row").Base<Line>(); }

    Row() : Line(Axis::Horizontal) {}
};

}  // namespace Engine
