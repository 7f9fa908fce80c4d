#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

class MobPrefabPool;

/// Fills the pool of figures at start-up, so that no window has to copy one while it opens. It then deactivates itself.
class PreloadCharactersController final : public Component {
public:
    static void Describe(TypeBuilder<PreloadCharactersController>& type);

    void OnEnable() override;

private:
    Ref<MobPrefabPool> pool;
    std::vector<Ref<Template>> list;
};

}  // namespace Tolvar::SDK
