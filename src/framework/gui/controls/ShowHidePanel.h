#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"

namespace Engine {
class Image;
}

namespace Tolvar::SDK {

class FloatLinearTweener;

/// Fades a picture in and out: the dark behind windows. Hidden, it neither draws nor takes touches.
class ShowHidePanel final : public Component {
public:
    static void Describe(TypeBuilder<ShowHidePanel>& type);

    /// Speeds are in alpha per second.
    void SetVisible(bool visible, float speed);
    void DoShow(float speed);
    void DoHide(float speed);
    /// Once it has faded out; not when it was shown again before that.
    Event<> OnHidden;
    bool IsHidden() const;

    void OnCreate() override;

private:
    void Fade(float target, float speed, const Action<bool>& finished);
    void ShowAlpha(float newAlpha);
    void Vanish();

    Ref<Image> image;               // none: the one beside it
    Ref<FloatLinearTweener> alpha;  // the same
    float visibleAlpha = 1;
};

}  // namespace Tolvar::SDK
