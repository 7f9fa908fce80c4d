#pragma once

#include "engine/canvas/Graphic.h"

namespace Engine {

/// Takes touches in its rectangle without showing anything.
class HitArea final : public Graphic {
public:
    static void Describe(TypeBuilder<HitArea>& type) { type.Name("HitArea").Base<Graphic>(); }

    bool IsVisible() const override { return true; }

protected:
    void Build(GraphicMesh&, const Rectangle&) override {}
};

}  // namespace Engine
