#pragma once

#include "core/data/Expression.h"
#include "engine/canvas/Label.h"
#include "engine/scene/SceneObject.h"

namespace Samples {

using namespace Engine;

/// Sample: a button that pays the player and plays an effect on each tap. The tap count is saved in the profile.
class PuffButton final : public Component {
public:
    static void Describe(TypeBuilder<PuffButton>& type);

    void Puff();

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowPay();

    Ref<Label> counter;
    Ref<SceneObject> place;  // Where the effect plays.
    std::string effect = "Puff";
    Tolvar::SDK::Expression shown = "TAPS";
    int taps = 0;
};

}  // namespace Samples
