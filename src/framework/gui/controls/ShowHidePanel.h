#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {
class Image;
}

namespace Tolvar::SDK {

class FloatLinearTweener;

/// Fades an image in and out, such as the dimming behind windows. While hidden, it is not drawn and ignores touches.
class ShowHidePanel final : public Component {
public:
    static void Describe(TypeBuilder<ShowHidePanel>& type);

    /// Speeds are in alpha per second.
    void SetVisible(bool visible, float speed);
    void DoShow(float speed);
    void DoHide(float speed);
    /// Raised when the fade-out completes, but not if it is interrupted by showing the panel again.
    Event<> OnHidden;
    bool IsHidden() const;

    void OnCreate() override;

private:
    void Fade(float target, float speed, const Action<bool>& finished);
    void ShowAlpha(float newAlpha);
    void Vanish();

    Ref<Image> image;               // if null, the one on this object
    Ref<FloatLinearTweener> alpha;  // if null, the one on this object
    float visibleAlpha = 1;
};

}  // namespace Tolvar::SDK
