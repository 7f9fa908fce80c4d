#pragma once

#include "core/data/Expression.h"
#include "engine/canvas/Label.h"
#include "engine/scene/SceneObject.h"

namespace Samples {

using namespace Engine;

/// Pays for taps, with an effect for each. The profile remembers them.
class PuffButton final : public Component {
public:
    static void Describe(TypeBuilder<PuffButton>& type);

    void Puff();

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowPay();

    Ref<Label> counter;
    Ref<SceneObject> place;  // of the effect
    std::string effect = "Puff";
    Tolvar::SDK::Expression shown = "TAPS";
    int taps = 0;
};

}  // namespace Samples
