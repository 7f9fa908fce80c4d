#pragma once

#include "core/Core.h"
#include "engine/objects/Shared.h"

namespace Tolvar::SDK {

class IPaintedTextureProvider;

/// What a painter hands its texture to for as long as it is on.
class ITexturePainterTarget : public Counted {
public:
    virtual void Init(IPaintedTextureProvider& painter) = 0;
    virtual void DeInit(IPaintedTextureProvider& painter) = 0;
};

}  // namespace Tolvar::SDK
