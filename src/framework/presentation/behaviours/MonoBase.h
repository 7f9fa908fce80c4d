#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Does nothing: marks an object, or hosts routines that must outlive those of its neighbours.
class MonoBase final : public Component {
public:
    static void Describe(TypeBuilder<MonoBase>& type) { type.Name("Tolvar.SDK.MonoBase").Base<Component>(); }
};

}  // namespace Tolvar::SDK
