#include "gui/windows/WindowLink.h"

#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void WindowLink::Describe(TypeBuilder<WindowLink>& type) {
    type.Name("Tolvar.SDK.GUI.WindowLink")
        .Base<Component>()
        .Field("window", &WindowLink::window)
        .Operation("Open", &WindowLink::Open)
        .Operation("OpenQueued", &WindowLink::OpenQueued)
        .Operation("Close", &WindowLink::Close);
}

Ref<WindowBase> WindowLink::Target() const {
    return window != nullptr ? GUIManager::GetWindow(*window) : GetObject().FindAbove<WindowBase>(Search::All);
}

// Opens the window with no data.
void WindowLink::Open() {
    if (const Ref<WindowBase> target = Target()) target->Open(Value());
}

void WindowLink::OpenQueued() {
    if (const Ref<WindowBase> target = Target()) target->OpenWindowQueued();
}

// Ignores a window that is already closing, so that a second tap doesn't cut its animation short.
void WindowLink::Close() {
    if (const Ref<WindowBase> target = Target(); target && target->IsOpened()) target->Close();
}

}  // namespace Tolvar::SDK
