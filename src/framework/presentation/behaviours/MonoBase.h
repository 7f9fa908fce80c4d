#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// An empty component that marks an object or hosts routines that must outlive its other components.
class MonoBase final : public Component {
public:
    static void Describe(TypeBuilder<MonoBase>& type) { type.Name("Tolvar.SDK.MonoBase").Base<Component>(); }
};

}  // namespace Tolvar::SDK
