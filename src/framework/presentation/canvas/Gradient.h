#pragma once

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Tolvar::SDK {

/// Tints the graphic on the same object with a vertical gradient.
class Gradient final : public MeshEffect {
public:
    static void Describe(TypeBuilder<Gradient>& type);

    void EditMesh(GraphicMesh& mesh) override;

private:
    Color topColor = White, bottomColor = Black;
};

/// Tints the graphic on the same object with a top-to-bottom or right-to-left gradient.
class Gradient2 final : public MeshEffect {
public:
    enum class Type : int { Vertical, Horizontal };

    static void Describe(TypeBuilder<Gradient2>& type);

    void EditMesh(GraphicMesh& mesh) override;

private:
    Type gradientType = Type::Vertical;
    float offset = 0;  // as a share of the graphic's size, towards the start colour
    Color startColor = White, endColor = Black;
};

}  // namespace Tolvar::SDK
