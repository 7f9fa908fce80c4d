#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Creates all entity views at once after a profile has loaded, instead of a few per frame.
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
