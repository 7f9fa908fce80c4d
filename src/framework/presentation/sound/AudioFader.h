#pragma once

namespace Tolvar::SDK {

/// Computes the volume factor of a sound's fade-in and fade-out.
class AudioFader {
public:
    explicit AudioFader(double now = 0) : time(now) {}

    /// The current time in seconds, which the owner advances.
    double time = 0;

    /// The factor for the volume.
    float Get() const;

    /// Fades in from silence or, if `endFadeOut` cancels a running fade-out, from the current level.
    void FadeIn(float length, double start, bool endFadeOut);
    /// Fades out from the current level. If a fade-out is already running, the one that ends first wins.
    void FadeOut(float length, double delay = 0);

    bool isFadingIn() const;
    bool isFadingOut() const { return isFadingOutOrScheduled() && time >= outStart && !isFadingOutComplete(); }
    bool isFadingOutComplete() const { return isFadingOutOrScheduled() && time >= outStart + outLength; }
    bool isFadingOutOrScheduled() const { return outLength >= 0; }

private:
    float FadeOutLevel() const;

    double inStart = 0, outStart = 0;
    double inLength = -1, outLength = -1;  // below 0 when there is none
};

}  // namespace Tolvar::SDK
