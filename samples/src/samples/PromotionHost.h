#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Samples {

/// Stands in for the promotion's server: it answers every web request with the sample file of that name.
class PromotionHost final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<PromotionHost>& type) { type.Base<Engine::Component>(); }

    void OnCreate() override;
};

}  // namespace Samples
