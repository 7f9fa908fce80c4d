#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/objects/Ref.h"

namespace Engine {
class Texture;
}

namespace Tolvar::SDK {

class IPaintedTextureProvider;

/// Raises an event when a painted texture changes.
class TexturePainterUtilities {
public:
    static StaticEvent<Ref<Texture>> OnTextureChanged;

    static void CallTextureChanged(const IPaintedTextureProvider& provider);
};

}  // namespace Tolvar::SDK
