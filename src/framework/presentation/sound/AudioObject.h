#pragma once

#include <array>

#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "engine/sound/Voice.h"
#include "presentation/sound/AudioFader.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

/// One playing sound. It follows its fades, lets the clips of a sequence take turns, and is destroyed when it has
/// ended: who keeps a Ref to it has none from then on.
class AudioObject final : public Component {
public:
    static void Describe(TypeBuilder<AudioObject>& type);

    /// What is asked for as a whole: none for a bare clip.
    Ref<Sound> audioID;
    /// Raised when it has ended and nobody stopped it. It lives on if something is played through it there.
    Event<AudioObject&> completelyPlayedDelegate;
    /// Whether it ends when it has faded out, or goes on unheard.
    bool stopAfterFadeOut = true;

    // What plays -----------------------------------------------------------------------------------------------------

    const Ref<const SoundCategory>& category() const { return ownCategory; }
    bool DoesBelongToCategory(std::string_view name) const { return ownCategory && ownCategory->Name() == name; }
    /// Null for a bare clip.
    const Sound::AudioSubItem* subItem() const { return Primary().SubItem(); }
    /// The sound that the clip stands in.
    const Ref<Sound>& audioItem() const { return Primary().sound; }

    /// While its start is to come, too; not while it is paused.
    bool IsPlaying() const { return IsPrimaryPlaying() || IsSecondaryPlaying(); }
    bool IsPrimaryPlaying() const { return Primary().voice.IsPlaying(); }
    bool IsSecondaryPlaying() const { return Secondary().voice.IsPlaying(); }
    /// One that fades out for a pause still plays.
    bool IsPaused(bool stillFadingToo = true) const { return isPaused && (stillFadingToo || !pausesAfterFadeOut); }

    Voice& primaryAudioSource() { return Primary().voice; }
    const Voice& primaryAudioSource() const { return Primary().voice; }
    Voice& secondaryAudioSource() { return Secondary().voice; }

    // Starting -------------------------------------------------------------------------------------------------------

    void Play(double delay = 0);
    void PlayScheduled(double clock);
    /// Another sound through this object, instead of what it plays.
    void PlayNow(std::string_view otherID, double delay = 0, float volume = 1, double startTime = 0);
    /// Another sound when this one ends.
    Ref<AudioObject> PlayAfter(std::string_view otherID, double extraDelay = 0, float volume = 1, double startTime = 0);

    // Fading, pausing and ending -------------------------------------------------------------------------------------

    void FadeIn(float length);
    /// Below 0, it takes as long as the sound's own fade-out, here and below.
    void FadeOut(float length, float startToFadeTime = 0);
    void Stop(float fadeOutLength = -1, float startToFadeTime = 0);
    void Pause(float fadeOutLength = 0);
    void Unpause(float fadeInLength = 0);
    /// Ends a sequence that would go on for ever: after its outro, if it has one.
    void FinishSequence();
    void DestroyAudioObject();

    bool isFadingIn() const { return Primary().fader.isFadingIn(); }
    bool isFadingOut() const { return Primary().fader.isFadingOut(); }
    bool isFadeOutComplete() const { return Primary().fader.isFadingOutComplete(); }
    bool isFadingOutOrScheduled() const { return Primary().fader.isFadingOutOrScheduled(); }

    // Volume and tone ------------------------------------------------------------------------------------------------

    /// As asked for, with that of the category; what the ear gets is volumeTotal to a power.
    float volume() const { return CategoryVolume() * Primary().volume; }
    void SetVolume(float newVolume);
    /// Without the volume of the call that played it.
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
    /// From semitones to a factor.
    static float TransformPitch(float semitones);
    static float InverseTransformPitch(float factor);

    // Times, in seconds ----------------------------------------------------------------------------------------------

    /// Of the part of the clip that is to play.
    double clipLength() const;
    /// The place in that part.
    double audioTime() const;
    void SetAudioTime(double seconds);
    /// In real time: with the wait for its start, and at its pitch.
    double timeUntilEnd() const;
    /// Its own time, which stands still while it is paused.
    double audioObjectTime() const { return time; }
    /// On that.
    double playCalledAtTime() const { return playTime; }
    /// On the sound device's clock.
    double startedPlayingAtTime() const { return startClock; }
    /// -1 once it has started.
    double scheduledPlayingAtDspTime() const;
    void SetScheduledPlayingAtDspTime(double clock);

    void OnUpdate() override;
    void OnViewUpdate() override { ApplyVolumes(); }
    void OnDisable() override { DestroyAudioObject(); }

private:
    friend class Sound;

    /// A clip and all that belongs to it. There are two, for one clip of a sequence begins before the other has ended.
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
    /// When it begins or began to be heard, on the object's time; now if that is over.
    double StartTime(const Track& track) const;

    VoiceSettings designed;  // distances and such
    std::array<Track, 2> tracks;
    size_t primary = 0;
    Ref<const SoundCategory> ownCategory;
    float volumeFromScriptCall = 1;

    double time = 0, clockBefore = 0;
    double playTime = -1, startClock = -1;  // -1 before anything was played
    bool isPaused = false, pausesAfterFadeOut = false;
    bool stopRequested = false;

    Ref<Sound> sequence;  // whose clips take turns: the whole, or what plays in its place
    int lastChosenSubItemIndex = -1;
    int loopSequenceCount = 0;  // how many clips came after the first
    bool isFinishing = false;
};

}  // namespace Tolvar::SDK
