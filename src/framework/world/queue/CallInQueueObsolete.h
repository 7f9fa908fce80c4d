#pragma once

#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

struct IgnoredInQueue {
    bool drag = false, popups = false, restrictions = false;
};

/// Queues calls by listing the conditions to ignore. New code should use ExQueueConditions, which lists the conditions
/// to wait for.
class CallInQueueObsolete {
public:
    using Ignored = IgnoredInQueue;

    static void CallInQueue(Action<> action, Ignored ignored = {}, Delay::Priority priority = {});
    /// Returns whether an open window or another condition that is not ignored blocks the queue.
    static bool AnyWindowsOpened(Ignored ignored = {});
    /// Queues opening the window of class T with `data`, and returns that window.
    template<class T>
    static Ref<T> OpenWindowQueued(Ignored ignored = {}, Delay::Priority priority = {}, const Value& data = {}) {
        const Ref<T> window = GUIManager::GetWindow<T>();
        const auto open = [window, data] { static_cast<WindowBase&>(*window).Open(data); };
        if (window) CallInQueue(Action<>(window.Get(), open), ignored, priority);
        return window;
    }
};

}  // namespace Tolvar::SDK
