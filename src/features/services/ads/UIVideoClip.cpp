/*
 * Plays a clip of fixed length in a window and reports how it ended. Play resets the clock,
 * OnUpdate advances it and closes the window at the end, and OnClose compares the clock with the
 * duration to tell a finished clip from one closed early.
 */
#include "services/ads/UIVideoClip.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void UIVideoClip::Describe(TypeBuilder<UIVideoClip>& type) {
    type.Base<WindowBase>()
        .Field("duration", &UIVideoClip::duration)
        .Field("countdown", &UIVideoClip::countdown)
        .Field("progress", &UIVideoClip::progress);
}

bool UIVideoClip::Play(std::function<void(bool)> onEnd) {
    // A lesson that blocks other windows must still be able to show a video.
    if (!OpenForced()) return false;
    reportEnd = std::move(onEnd);
    played = 0;
    ShowTime();
    return true;
}

void UIVideoClip::OnUpdate() {
    if (!IsOpened()) return;
    played += Time::Delta();
    ShowTime();
    if (played >= duration) CloseForced();
}

void UIVideoClip::ShowTime() const {
    // Rounds up and stops at 1: with 4.2 of 5 seconds played, the remaining 0.8 is shown as 1.
    if (countdown) countdown->SetText(std::to_string(std::max(1, static_cast<int>(std::ceil(duration - played)))));
    if (progress) progress->SetAnchors({0, 0}, {played < duration ? static_cast<float>(played / duration) : 1, 1});
}

void UIVideoClip::OnClose() {
    if (const auto report = std::exchange(reportEnd, {})) report(played >= duration);
}

}  // namespace Tolvar::SDK
