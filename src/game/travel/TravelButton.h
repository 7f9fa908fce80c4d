#pragma once

#include "engine/scene/Component.h"

namespace Tolvar::SDK {
class UILocale;
}

namespace Game {

using namespace Engine;

/// A button that travels to the next location and shows the name of the current one.
class TravelButton final : public Component {
public:
    static void Describe(TypeBuilder<TravelButton>& type);

    void Travel();

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowPlace(const std::string& scene);

    Ref<Tolvar::SDK::UILocale> place;
};

}  // namespace Game
