#pragma once

#include "engine/scene/Component.h"
#include "items/stacks/ItemLight.h"

namespace Samples {

using namespace Engine;

/// Has a dialog of each kind to show, in a new game.
class DialogDesk final : public Component {
public:
    static void Describe(TypeBuilder<DialogDesk>& type);

    void OnStart() override;

private:
    void Pay();
    void ConfirmPay();
    void ExtendStorage();
    void Ask();

    std::vector<Tolvar::SDK::ItemLight> price;
};

}  // namespace Samples
