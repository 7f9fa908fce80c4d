#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Shows all entities at once when a profile has been loaded, instead of a few in each frame.
class InstantViewObjectsLoading final : public Component {
public:
    static void Describe(TypeBuilder<InstantViewObjectsLoading>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void CreateViewsSoon();
    void CreateViews();
};

}  // namespace Tolvar::SDK
