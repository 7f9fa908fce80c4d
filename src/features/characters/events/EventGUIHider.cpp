/*
 * Overrides the interface's visibility while any map event blocks, and withdraws that override
 * when none does or the component is disabled. Activated and finished events both lead to Check,
 * which reads the state afresh.
 */
#include "characters/events/EventGUIHider.h"

#include "characters/events/MapEvent.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void EventGUIHider::Describe(TypeBuilder<EventGUIHider>& type) {
    type.Name("Tolvar.SDK.GUI.EventGUIHider")
        .Base<Component>()
        .Field("hide", &EventGUIHider::hide)
        .Field("parts", &EventGUIHider::parts);
}

void EventGUIHider::OnEnable() {
    subscriptions.Add<&EventGUIHider::Check>(MapEvent::OnActivated, this);
    subscriptions.Add<&EventGUIHider::Check>(MapEvent::OnFinished, this);
    // An event may already be blocking when this component is enabled, and no message would
    // follow.
    Check();
}

void EventGUIHider::OnDisable() {
    subscriptions.Clear();
    GUIManager::UIReset(this);
}

void EventGUIHider::Check() {
    if (!MapEvent::IsAnyBlocking()) {
        GUIManager::UIReset(this);
    } else if (hide) {
        GUIManager::UIHideAll(this, parts);
    } else {
        GUIManager::UIShowAll(this, parts);
    }
}

}  // namespace Tolvar::SDK
