#pragma once

#include <string>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Uploads the start of the log if the log server asks this device for it. Lines are buffered until the server has
/// answered, and the upload ends once that buffer is sent. Statistics::isFirstWaveLog is true once the server has
/// asked.
class RemoteLog {
public:
    static void Reset();

    /// Lets the remote log set the log's filter: everything passes while it listens, and only errors afterwards. The
    /// game sets this; tests and scripts don't, so they keep their own filters and still see warnings.
    static inline bool controlsLogFilter = false;

    /// Starts buffering log lines. It is also a start-up hook, after the first scene.
    static void SubscribeHandle();
    /// Subscribes, and asks `server` in the next frame whether it wants the log. All requests run on `host`.
    static void Register(Component& host, std::string server);
    /// Switches the remote log off and drops the buffer.
    static void UnsubscribeSysLog();
    /// Queues `line` for upload, if the server has given an address.
    static void UploadSysLog(std::string line);
};

}  // namespace Tolvar::SDK
