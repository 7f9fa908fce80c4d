#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Engine {
class ScrollView;
}

namespace Tolvar::SDK {

class HoldableButton;

/// Scrolls the horizontal ScrollView on its object while one of two buttons is held. Each button is shown only while
/// there is more content in its direction.
class ScrollRectWithButtons final : public Component {
public:
    static void Describe(TypeBuilder<ScrollRectWithButtons>& type);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    Routine<> Prepare();
    /// `direction` is 1 or -1.
    Routine<> Scroll(float direction);
    void SetPosition(float position);
    void RefreshButtons() const;

    float scrollSpeed = 10;  // canvas units per frame
    Ref<HoldableButton> nextButton, previousButton;

    Ref<ScrollView> view;
    float overflow = 0;  // the content's width minus the viewport's
    RoutineRef<> scrolling;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
