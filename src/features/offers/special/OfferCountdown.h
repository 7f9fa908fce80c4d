#pragma once

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"

namespace Tolvar::SDK {

/// Writes the time left on a button of the heads-up display: in whole minutes at first, and in seconds near the end.
class OfferCountdown {
public:
    /// Updates `timer`, and returns whether fewer than `lastSecondsLength` seconds are left.
    bool Show(Label& timer, int seconds, int lastSecondsLength) {
        const bool isLastSeconds = seconds < lastSecondsLength;
        const int minutes = isLastSeconds ? -1 : seconds / 60;
        if (isLastSeconds || minutes != lastMinute) {
            timer.SetText(Language::SecToTime(isLastSeconds ? seconds : minutes * 60));
        }
        lastMinute = minutes;
        return isLastSeconds;
    }

    /// Makes the next Show write the text even within the same minute.
    void Invalidate() { lastMinute = -1; }

private:
    int lastMinute = -1;
};

}  // namespace Tolvar::SDK
