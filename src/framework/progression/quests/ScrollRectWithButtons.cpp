/*
 * Scrolls a view sideways while a button is held. OnEnable connects the buttons and starts
 * Prepare, which measures the overflow after layout; until then the first time, overflow is 0 and
 * Scroll ends at once. Each change of position goes on to RefreshButtons, which decides which
 * buttons remain visible.
 */
#include "progression/quests/ScrollRectWithButtons.h"

#include <algorithm>

#include "engine/canvas/widgets/ScrollView.h"
#include "gui/controls/HoldableButton.h"

namespace Tolvar::SDK {

void ScrollRectWithButtons::Describe(TypeBuilder<ScrollRectWithButtons>& type) {
    type.Base<Component>()
        .Field("scrollSpeed", &ScrollRectWithButtons::scrollSpeed)
        .Field("nextButton", &ScrollRectWithButtons::nextButton)
        .Field("previousButton", &ScrollRectWithButtons::previousButton);
}

void ScrollRectWithButtons::OnEnable() {
    view = Find<ScrollView>();
    if (!view || !nextButton || !previousButton) return;
    subscriptions.Add(nextButton->onPress, this, [this] { Restart(scrolling, Scroll(1)); });
    subscriptions.Add(previousButton->onPress, this, [this] { Restart(scrolling, Scroll(-1)); });
    subscriptions.Add(nextButton->onRelease, this, [this] { scrolling.Stop(); });
    subscriptions.Add(previousButton->onRelease, this, [this] { scrolling.Stop(); });
    subscriptions.Add(view->OnMoved, this, [this] { RefreshButtons(); });
    Start(Prepare());
}

// The content has its width only after the next layout.
Routine<> ScrollRectWithButtons::Prepare() {
    co_await Drawn();
    overflow = view->Content()->Size().x - view->View().Size().x;
    SetPosition(0);
}

Routine<> ScrollRectWithButtons::Scroll(float direction) {
    while (overflow > 0) {
        // Positions run from 0 to 1 over the whole overflow, so the step in canvas units is
        // divided by it: speed 10 with an overflow of 500 moves 0.02 per frame.
        SetPosition(std::clamp(view->Position().x + direction * scrollSpeed / overflow, 0.0f, 1.0f));
        co_await Frame();
    }
}

void ScrollRectWithButtons::SetPosition(float position) {
    view->SetPosition({position, view->Position().y});
    RefreshButtons();
}

// A held button is released when it is hidden, which stops the scrolling.
void ScrollRectWithButtons::RefreshButtons() const {
    // Leaves room for float error at both ends: 0.99995 already counts as the end and hides
    // nextButton.
    constexpr float Precision = 0.0001f;
    const float position = view->Position().x;
    nextButton->GetObject().SetActive(overflow > 0 && position < 1 - Precision);
    previousButton->GetObject().SetActive(overflow > 0 && position > Precision);
}

}  // namespace Tolvar::SDK
