/*
 * Multiplies the fade-in's share by the fade-out's level, both derived from `time` on request.
 */
#include "presentation/sound/AudioFader.h"

namespace Tolvar::SDK {

float AudioFader::FadeOutLevel() const {
    if (!isFadingOutOrScheduled()) return 1;
    if (isFadingOutComplete()) return 0;
    return time > outStart ? static_cast<float>(1 - (time - outStart) / outLength) : 1;
}

float AudioFader::Get() const {
    const float level = FadeOutLevel();
    return isFadingIn() ? level * static_cast<float>((time - inStart) / inLength) : level;
}

void AudioFader::FadeIn(float length, double start, bool endFadeOut) {
    inLength = length;
    inStart = start;
    if (!endFadeOut || !isFadingOutOrScheduled()) return;
    // Starts earlier to match the current level: at 0.4 with a length of 2, 0.8 seconds count as
    // passed.
    inStart -= static_cast<double>(FadeOutLevel()) * length;
    outLength = -1;
}

void AudioFader::FadeOut(float length, double delay) {
    const double wishedEnd = time + delay + length;
    if (!isFadingOutOrScheduled()) {
        outStart = time + delay;
        outLength = length;
        return;
    }
    const double end = outStart + outLength;
    if (end <= wishedEnd || end <= time) return;
    // The share that has passed stays the same.
    const double passed = (time - outStart) * (wishedEnd - time) / (end - time);
    // One second into a 4-second fade-out, a wish to end in 1.5 gives passed = 1 * 1.5 / 3 = 0.5
    // and a length of 2, still a quarter.
    outStart = time - passed;
    outLength = wishedEnd - outStart;
}

bool AudioFader::isFadingIn() const { return inLength > 0 && time >= inStart && time < inStart + inLength; }

}  // namespace Tolvar::SDK
