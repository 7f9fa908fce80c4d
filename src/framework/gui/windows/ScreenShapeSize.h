#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Gives its rectangle one size in landscape and another in portrait orientation, if that is not too high. The
/// rectangle is never wider than the screen.
class ScreenShapeSize final : public Component {
public:
    static void Describe(TypeBuilder<ScreenShapeSize>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Update();

    Vec2 wide{640, 560}, upright{640, 560};
};

}  // namespace Tolvar::SDK
