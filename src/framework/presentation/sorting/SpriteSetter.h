#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

/// Gives several objects the same picture.
class SpriteSetter final : public Component {
public:
    static void Describe(TypeBuilder<SpriteSetter>& type);

    void Set(Ref<Sprite> sprite);

private:
    std::vector<Ref<SpriteView>> sprites;
};

}  // namespace Tolvar::SDK
