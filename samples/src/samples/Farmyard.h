#pragma once

#include "engine/scene/Component.h"

namespace Tolvar::SDK {
class ComponentMapObjectData;
}

namespace Samples {

using namespace Engine;
namespace SDK = Tolvar::SDK;

/// Sample: starts a new game. Tapping a producer collects its products, or else starts the first recipe that the player
/// has the ingredients for.
class Farmyard final : public Component {
public:
    static void Describe(TypeBuilder<Farmyard>& type);

    void OnStart() override;

private:
    void Work(SDK::ComponentMapObjectData& tapped);
};

}  // namespace Samples
