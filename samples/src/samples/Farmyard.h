#pragma once

#include "engine/scene/Component.h"

namespace Tolvar::SDK {
class ComponentMapObjectData;
}

namespace Samples {

using namespace Engine;
namespace SDK = Tolvar::SDK;

/// A new game in a scene of its own. A tap on a producer collects what is done, or else begins with the first recipe
/// for which the player has all.
class Farmyard final : public Component {
public:
    static void Describe(TypeBuilder<Farmyard>& type);

    void OnStart() override;

private:
    void Work(SDK::ComponentMapObjectData& tapped);
};

}  // namespace Samples
