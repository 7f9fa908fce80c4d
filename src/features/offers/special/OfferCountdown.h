#pragma once

#include <cstdint>

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"

namespace Tolvar::SDK {

/// Writes the time left on a button of the heads-up display: in whole minutes at first, and in seconds near the end.
class OfferCountdown {
public:
    /// Updates `timer`, and returns whether fewer than `lastSecondsLength` seconds are left.
    bool Show(Label& timer, int64_t seconds, int lastSecondsLength) {
        const bool isLastSeconds = seconds < lastSecondsLength;
        const int64_t minutes = isLastSeconds ? -1 : seconds / 60;
        if (isLastSeconds || minutes != lastMinute) {
            const int64_t shown = isLastSeconds ? std::max<int64_t>(seconds, 0) : minutes * 60;
            timer.SetText(Language::SecToTime(static_cast<double>(shown)));
        }
        lastMinute = minutes;
        return isLastSeconds;
    }

    /// Makes the next Show write the text even within the same minute.
    void Invalidate() { lastMinute = -1; }

private:
    int64_t lastMinute = -1;
};

}  // namespace Tolvar::SDK
