#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/TestEngine.h"

namespace Engine {

inline void PrintTo(Vec2 point, std::ostream* out) { *out << '(' << point.x << ", " << point.y << ')'; }

/// A fixture with a canvas of 1280 × 720 units, at one pixel per unit.
class CanvasTest : public testing::Test {
protected:
    CanvasTest() { canvas.SetCamera(&SceneObject::Create("eye").Add<Camera>()); }

    /// Adds an object whose centre is at `position` relative to its parent's centre.
    template<class T = Rect>
    T& Add(std::string name, SceneObject& parent, Vec2 position = {}, Vec2 size = {100, 100}) {
        SceneObject& object = SceneObject::Create(std::move(name), &parent);
        Rect& rect = object.Add<Rect>();
        rect.SetAnchoredPosition(position);
        rect.SetSize(size);
        return object.FindOrAdd<T>();
    }

    TestEngine engine;
    SceneObject& root = SceneObject::Create("canvas");
    Canvas& canvas = root.Add<Canvas>();
};

}  // namespace Engine
