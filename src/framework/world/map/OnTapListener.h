#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"
#include "engine/types/DesignerEvent.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// Runs the configured actions when its object is tapped.
class OnTapListener final : public Component, public IClickable {
public:
    static void Describe(TypeBuilder<OnTapListener>& type);

    void OnTap() override { onTap.Raise(); }

private:
    DesignerEvent onTap;
};

}  // namespace Tolvar::SDK
