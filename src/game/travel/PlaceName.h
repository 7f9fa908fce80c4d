#pragma once

#include "engine/scene/Component.h"

namespace Tolvar::SDK {
class UILocale;
}

namespace Game {

using namespace Engine;

/// Shows the name of the current location. The name of a scene is also its text key.
class PlaceName final : public Component {
public:
    static void Describe(TypeBuilder<PlaceName>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();

    Ref<Tolvar::SDK::UILocale> place;
};

}  // namespace Game
