#pragma once

#include "engine/canvas/Canvas.h"

namespace Engine {

/// Multiplies the alpha of its object and all descendants. Fully transparent graphics receive no touches.
class Opacity final : public Component {
public:
    static void Describe(TypeBuilder<Opacity>& type) {
        type.Name("Opacity").Base<Component>().Field("value", &Opacity::value);
    }

    float Value() const { return value; }
    void Set(float newValue) {
        value = newValue;
        Canvas::NoteLookChange();
    }

    void OnFilled() override { Canvas::NoteLookChange(); }
    void OnEnable() override { Canvas::NoteTreeChange(); }
    void OnDisable() override { Canvas::NoteTreeChange(); }

private:
    float value = 1;
};

}  // namespace Engine
