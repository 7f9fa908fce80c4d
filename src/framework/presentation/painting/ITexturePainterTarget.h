#pragma once

#include "core/Core.h"
#include "engine/objects/Shared.h"

namespace Tolvar::SDK {

class IPaintedTextureProvider;

/// Receives a painter's texture while the painter is enabled.
class ITexturePainterTarget : public Counted {
public:
    virtual void Init(IPaintedTextureProvider& painter) = 0;
    virtual void DeInit(IPaintedTextureProvider& painter) = 0;
};

}  // namespace Tolvar::SDK
