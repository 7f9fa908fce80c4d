#pragma once

#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

struct IgnoredInQueue {
    bool drag = false, popups = false, restrictions = false;
};

/// Queued calls that say what they don't wait for. New code says for what it waits: ExQueueConditions.
class CallInQueueObsolete {
public:
    using Ignored = IgnoredInQueue;

    static void CallInQueue(Action<> action, Ignored ignored = {}, Delay::Priority priority = {});
    /// Whether something of these is in the way, windows included.
    static bool AnyWindowsOpened(Ignored ignored = {});
    /// The window that there is now, with what it is to show.
    template<class T>
    static Ref<T> OpenWindowQueued(Ignored ignored = {}, Delay::Priority priority = {}, const Value& data = {}) {
        const Ref<T> window = GUIManager::GetWindow<T>();
        const auto open = [window, data] { static_cast<WindowBase&>(*window).Open(data); };
        if (window) CallInQueue(Action<>(window.Get(), open), ignored, priority);
        return window;
    }
};

}  // namespace Tolvar::SDK
