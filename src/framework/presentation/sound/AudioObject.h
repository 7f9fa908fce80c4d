#pragma once

#include <array>

#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "engine/sound/Voice.h"
#include "presentation/sound/AudioFader.h"
#include "presentation/sound/Sound.h"

namespace Engine {
class Pool;
}

namespace Tolvar::SDK {

/// One playing sound. It applies fades, advances through the clips of a sequence, and is destroyed when it ends, so a
/// Ref to it then becomes none. Only its scene object may be reused, with a new AudioObject for the next sound.
class AudioObject final : public Component {
public:
    static void Describe(TypeBuilder<AudioObject>& type);
    /// Makes the object of a new sound from the category's template. `mayReuse` allows one from the pool.
    static AudioObject& Make(const SoundCategory& category, const SoundCall& call, bool mayReuse);

    /// The sound that was requested; none for a clip played without a record.
    Ref<Sound> audioID;
    /// Raised when the sound ends without being stopped. The object survives if a handler plays another sound through
    /// it.
    Event<AudioObject&> completelyPlayedDelegate;
    /// Whether the sound stops after fading out, or continues silently.
    bool stopAfterFadeOut = true;

    // Current sound ---------------------------------------------------------------------------------------------------

    const Ref<const SoundCategory>& category() const { return ownCategory; }
    bool DoesBelongToCategory(std::string_view name) const { return ownCategory && ownCategory->Name() == name; }
    /// Returns null for a bare clip.
    const Sound::AudioSubItem* subItem() const { return Primary().SubItem(); }
    /// Returns the sound record that contains the current clip.
    const Ref<Sound>& audioItem() const { return Primary().sound; }

    /// Returns true while playing or waiting for a scheduled start, and false while paused.
    bool IsPlaying() const { return IsPrimaryPlaying() || IsSecondaryPlaying(); }
    bool IsPrimaryPlaying() const { return Primary().voice.IsPlaying(); }
    bool IsSecondaryPlaying() const { return Secondary().voice.IsPlaying(); }
    /// Returns whether it is paused. `stillFadingToo` includes the fade-out that precedes a pause.
    bool IsPaused(bool stillFadingToo = true) const { return isPaused && (stillFadingToo || !pausesAfterFadeOut); }

    Voice& primaryAudioSource() { return Primary().voice; }
    const Voice& primaryAudioSource() const { return Primary().voice; }
    Voice& secondaryAudioSource() { return Secondary().voice; }

    // Starting -------------------------------------------------------------------------------------------------------

    void Play(double delay = 0);
    void PlayScheduled(double clock);
    /// Replaces the current sound of this object with another.
    void PlayNow(std::string_view otherID, double delay = 0, float volume = 1, double startTime = 0);
    /// Schedules another sound to start when this one ends.
    Ref<AudioObject> PlayAfter(std::string_view otherID, double extraDelay = 0, float volume = 1, double startTime = 0);

    // Fading, pausing and ending -------------------------------------------------------------------------------------

    void FadeIn(float length);
    /// Here and in Stop, a negative length selects the sound's own fade-out length.
    void FadeOut(float length, float startToFadeTime = 0);
    void Stop(float fadeOutLength = -1, float startToFadeTime = 0);
    void Pause(float fadeOutLength = 0);
    void Unpause(float fadeInLength = 0);
    /// Ends an endless sequence, after playing its outro if it has one.
    void FinishSequence();
    void DestroyAudioObject();

    bool isFadingIn() const { return Primary().fader.isFadingIn(); }
    bool isFadingOut() const { return Primary().fader.isFadingOut(); }
    bool isFadeOutComplete() const { return Primary().fader.isFadingOutComplete(); }
    bool isFadingOutOrScheduled() const { return Primary().fader.isFadingOutOrScheduled(); }

    // Volume and tone ------------------------------------------------------------------------------------------------

    /// Returns the requested volume times the category's. The audible gain is a power of volumeTotal.
    float volume() const { return CategoryVolume() * Primary().volume; }
    void SetVolume(float newVolume);
    /// Returns the volume without the factor passed to the play call.
    float volumeItem() const;
    void SetVolumeItem(float newVolume);
    float volumeTotal() const { return volumeTotalWithoutFade() * FadeFactor(Primary()); }
    float volumeTotalWithoutFade() const { return TotalWithoutFade(Primary()); }
    float pitch() const { return Primary().voice.pitch; }
    void SetPitch(float factor) { Primary().voice.pitch = factor; }
    float pan() const { return Primary().voice.pan; }
    void SetPan(float pan) { Primary().voice.pan = pan; }

    static float TransformVolume(float volume);
    static float InverseTransformVolume(float heard);
    /// Converts semitones to a pitch factor.
    static float TransformPitch(float semitones);
    static float InverseTransformPitch(float factor);

    // Times, in seconds ----------------------------------------------------------------------------------------------

    /// Returns the length of the part of the clip that is played.
    double clipLength() const;
    /// Returns the playback position within that part.
    double audioTime() const;
    void SetAudioTime(double seconds);
    /// Returns the real time until the end, allowing for a delayed start and the pitch.
    double timeUntilEnd() const;
    /// Returns the object's own clock, which stops while it is paused.
    double audioObjectTime() const { return time; }
    /// Returns the time of the play call on the object's own clock.
    double playCalledAtTime() const { return playTime; }
    /// Returns the start time on the sound device's clock.
    double startedPlayingAtTime() const { return startClock; }
    /// Returns the scheduled start on the sound device's clock, or -1 once it has started.
    double scheduledPlayingAtDspTime() const;
    void SetScheduledPlayingAtDspTime(double clock);

    void OnUpdate() override;
    void OnViewUpdate() override { ApplyVolumes(); }
    void OnDisable() override;

private:
    friend class Sound;

    /// A clip with its playback state. There are two, because consecutive clips of a sequence can overlap.
    struct Track {
        const Sound::AudioSubItem* SubItem() const { return sound ? &sound->SubItems()[subItem] : nullptr; }
        double Start() const { return sound ? SubItem()->clipStartTime : 0; }
        double End() const;

        Voice voice;
        AudioFader fader;
        bool endsWithFadeOut = false;  // it fades out because its clip comes to the end
        Ref<Sound> sound;
        size_t subItem = 0;
        float volume = 1;  // without category and fades
    };

    Track& Primary() { return tracks[primary]; }
    const Track& Primary() const { return tracks[primary]; }
    Track& Secondary() { return tracks[1 - primary]; }
    const Track& Secondary() const { return tracks[1 - primary]; }

    void SetUp(const Ref<const SoundCategory>& category, const SoundClip& clip, float volume, double place);
    void PlaySubItem(Sound& sound, int index, float volume, const SoundCall& call);

    bool IsInLoopSequence() const;
    bool IsNextDue() const;
    void PlayNextInSequence();
    void EndClipInTime(Track& track) const;
    bool HasFadedOut(Track& track);
    void End();
    void StopNow();
    void PauseNow();
    Routine<> StopLater(float fadeOutLength, float seconds);
    float OwnFadeOut(float length) const;

    float CategoryVolume() const { return ownCategory ? ownCategory->VolumeTotal() : 1; }
    float TotalWithoutFade(const Track& track) const;
    float FadeFactor(const Track& track) const;
    void ApplyVolumes();
    /// Returns the track's start time on the object's clock, or the current time if the start has passed.
    double StartTime(const Track& track) const;

    VoiceSettings designed;  // the voice settings from the template, such as distances
    Ref<Pool> pool;          // takes the scene object back when the sound ends
    std::array<Track, 2> tracks;
    size_t primary = 0;
    Ref<const SoundCategory> ownCategory;
    float volumeFromScriptCall = 1;

    double time = 0, clockBefore = 0;
    double playTime = -1, startClock = -1;  // -1 before anything was played
    bool isPaused = false, pausesAfterFadeOut = false;
    bool stopRequested = false;

    Ref<Sound> sequence;  // the sound whose clips are played in sequence
    int lastChosenSubItemIndex = -1;
    int loopSequenceCount = 0;  // how many clips came after the first
    bool isFinishing = false;
};

}  // namespace Tolvar::SDK
