#pragma once

#include <optional>

#include "core/database/DatabaseEntry.h"
#include "engine/math/Math.h"
#include "presentation/sound/SoundCategory.h"

namespace Engine {
class SceneObject;
class SoundClip;
class SoundListener;
}  // namespace Engine

namespace Tolvar::SDK {

/// When, where and how loud something is to be played.
struct SoundCall {
    float volume = 1;
    /// The world position, by default the parent's. Without either, the sound plays in front of the listener, or not at
    /// all if there is no listener.
    std::optional<Vec3> position = {};
    SceneObject* parent = nullptr;
    double delay = 0;
    /// Seconds of the clip that are left out at its beginning.
    double startTime = 0;
    /// The start time on the sound device's clock, for sample-accurate scheduling.
    std::optional<double> clock = {};
};

/// A sound record: its clips, volume, pitch and playback limits. The static methods are the game's interface for
/// playing sounds: `Sound::Play("pop")`.
class Sound final : public DatabaseEntryOf<SoundCategory> {
public:
    static void Describe(TypeBuilder<Sound>& type);

    enum class LoopMode {
        DoNotLoop,
        LoopSubitem,   // loops the clip that was picked
        LoopSequence,  // one clip after the other, without end
        PlaySequenceAndLoopLast = 4,
        IntroLoopOutroSequence = 5,  // loops the second to last clip until FinishSequence is called
    };

    enum class AudioPickSubItemMode {
        Disabled,
        Random,
        RandomNotSameTwice,
        Sequence,
        SequenceWithRandomStart,
        AllSimultaneously,
        TwoSimultaneously,
        StartLoopSequenceWithFirst,
        RandomNotSameTwiceOddsEvens,
    };

    /// One of a sound's alternatives: a clip or another sound.
    struct AudioSubItem {
        static void Describe(TypeBuilder<AudioSubItem>& type);

        enum class Type { Clip, Item };
        Type subItemType = Type::Clip;
        Ref<SoundClip> clip = {};
        std::string itemModeAudioID = {};
        float probability = 1;
        bool disableOtherSubitems = false;      // if any sub-item has it, random picks consider only those
        float volume = 1, randomVolume = 0;     // plus or minus
        float pitchShift = 0, randomPitch = 0;  // semitones
        float delay = 0, randomDelay = 0;
        float pan2D = 0;
        float clipStartTime = 0, clipStopTime = 0;  // a stop time of 0 means the end of the clip
        float fadeIn = 0, fadeOut = 0;
        bool randomStartPosition = false;

        /// Returns the position in the clip at which playback ends.
        double End() const;
        /// Returns the length of the played part.
        double Length() const { return End() - clipStartTime; }
        std::string ToString() const;

    private:
        friend class Sound;
        float weight = 0;  // the weight for random picks
    };

    // Playing --------------------------------------------------------------------------------------------------------

    /// Plays a sound. Returns none if it is unknown, silent or was played too recently.
    static Ref<AudioObject> Play(std::string_view audioID, const SoundCall& call = {});
    Ref<AudioObject> Play(const SoundCall& call = {});
    /// Plays the sound through an existing object, replacing what that plays.
    Ref<AudioObject> PlayThrough(AudioObject& object, const SoundCall& call);
    /// Schedules the sound to start when `playing` ends.
    Ref<AudioObject> PlayAfter(const AudioObject& playing, double extraDelay = 0, SoundCall call = {});

    /// Plays a clip that has no record, with the same kinds of limits as records have.
    static Ref<AudioObject> Play(const SoundClip& clip, float pitchShift = 0, float minTimeBetweenPlayCalls = 0,
                                 int maxInstanceCount = 0);
    /// Returns whether the limits allow the clip to play, and if so stops instances beyond the maximum count.
    static bool TryPlay(const SoundClip& clip, int maxInstanceCount, float minTimeBetweenPlayCalls);

    // Playing sounds. A negative fade-out length selects the sound's own. ---------------------------------------------

    /// Returns false when it wasn't playing.
    static bool Stop(std::string_view audioID, float fadeOutLength = -1);
    bool Stop(float fadeOutLength = -1) const;
    static void StopAll(float fadeOutLength = -1);
    static void StopCategory(std::string_view category, float fadeOutLength = -1);
    static void PauseAll(float fadeOutLength = 0);
    static void PauseCategory(std::string_view category, float fadeOutLength = 0);
    static void UnpauseAll(float fadeInLength = 0);
    static void UnpauseCategory(std::string_view category, float fadeInLength = 0);

    enum class PausedOnes { No, Yes };
    using AudioObjects = std::vector<Ref<AudioObject>>;
    static AudioObjects GetPlayingSoundObjects(PausedOnes pausedOnes = PausedOnes::No);
    static AudioObjects GetPlayingSoundObjects(std::string_view audioID, PausedOnes pausedOnes = PausedOnes::No);
    static AudioObjects GetPlayingSoundObjects(const Sound& sound, PausedOnes pausedOnes = PausedOnes::No);
    static AudioObjects GetPlayingSoundObjects(const SoundClip& clip, PausedOnes pausedOnes = PausedOnes::No);
    static AudioObjects GetPlayingSoundObjectsInCategory(std::string_view category,
                                                         PausedOnes pausedOnes = PausedOnes::No);

    // Volumes --------------------------------------------------------------------------------------------------------

    static void SetCategoryVolume(std::string_view category, float volume);
    /// 0 when there is no such category.
    static float GetCategoryVolume(std::string_view category);
    static float MasterVolume();
    /// Sets the master volume. Very small changes are ignored.
    static void SetMasterVolume(float volume);
    static bool SoundMuted();
    static void SetSoundMuted(bool muted);

    // Other operations ------------------------------------------------------------------------------------------------

    static Ref<Sound> GetAudioItem(std::string_view audioID);
    static Ref<Sound> GetAudioItem(int id);
    static Ref<SoundListener> GetCurrentAudioListener();
    /// Subscribes to the AudioController's requests and plays them from now on.
    static void AnswerRequests();

    LoopMode Loop() const { return loop; }
    bool IsSequence() const { return loop > LoopMode::LoopSubitem; }
    const std::vector<AudioSubItem>& SubItems() const { return subItems; }
    bool IsValid(const AudioSubItem& subItem) const;
    /// Frees the memory of the record's clips until they are played again.
    void UnloadAudioClip() const;

    void OnFilled() override;

private:
    friend class AudioObject;

    Ref<AudioObject> Play(const SoundCall& call, AudioObject* through);
    Ref<AudioObject> PlayAudioSubItem(int index, const SoundCall& call, AudioObject* through);
    std::vector<int> ChooseSubItems(int& last, bool goesOn) const;
    /// Which sub-items may follow the last one.
    enum class Candidates { All, Others, OtherParity };
    int ChooseRandomSubItem(int last, Candidates candidates) const;

    float volume = 1;
    bool destroyOnLoad = true;
    float minTimeBetweenPlayCalls = 0.1f;
    int maxInstanceCount = 0;  // 0 for any number
    float delay = 0;
    float spatialBlend = 0;
    LoopMode loop = LoopMode::DoNotLoop;
    int loopSequenceCount = 0;  // 0 for as many as there are sub-items
    float loopSequenceOverlap = 0;
    float loopSequenceRandomDelay = 0, loopSequenceRandomVolume = 0, loopSequenceRandomPitch = 0;
    bool overrideAudioSourceSettings = false;
    float audioSourceMinDistance = 1, audioSourceMaxDistance = 500;
    AudioPickSubItemMode subItemPickMode = AudioPickSubItemMode::RandomNotSameTwice;
    std::vector<AudioSubItem> subItems;

    int lastChosen = -1;
    double lastPlayedTime = -1;  // on the sound device's clock
    bool isBeingPlayed = false;
};

}  // namespace Tolvar::SDK
