#pragma once

#include "engine/scene/Component.h"
#include "items/stacks/ItemLight.h"

namespace Samples {

using namespace Engine;

/// Sample: starts a new game and opens each kind of dialog on request.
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
