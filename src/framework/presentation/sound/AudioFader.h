#pragma once

namespace Tolvar::SDK {

/// How far a sound has faded in or out.
class AudioFader {
public:
    explicit AudioFader(double now = 0) : time(now) {}

    /// Now, in seconds; its owner moves it on.
    double time = 0;

    /// The factor for the volume.
    float Get() const;

    /// From silence, or from where a fade-out has got to if that is to end.
    void FadeIn(float length, double start, bool endFadeOut);
    /// When it fades out already, whichever ends first counts; it goes on from the present level.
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
