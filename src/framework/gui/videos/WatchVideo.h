#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// Shows a rewarded video and runs `onWatched` if it was watched to its end. Otherwise shows a toast that no reward was
/// earned.
void WatchVideo(const std::string& tag, const Action<>& onWatched, float toastSeconds = 2.5f);

}  // namespace Tolvar::SDK
