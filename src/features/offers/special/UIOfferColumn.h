#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Limits how many offer buttons the heads-up display shows at once. Each child is a slot that holds one button. The
/// buttons activate themselves, and the column shows the slots of the first `maxShown` active ones.
class UIOfferColumn final : public Component {
public:
    static void Describe(TypeBuilder<UIOfferColumn>& type);

    void OnLateUpdate() override;

private:
    int maxShown = 2;
};

}  // namespace Tolvar::SDK
