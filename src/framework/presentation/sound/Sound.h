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
    /// In the world; else where the parent is. Without either it plays in front of the listener, and not at all when
    /// there is none.
    std::optional<Vec3> position = {};
    SceneObject* parent = nullptr;
    double delay = 0;
    /// Seconds of the clip that are left out at its beginning.
    double startTime = 0;
    /// A time of the sound device's clock, for what has to meet exactly.
    std::optional<double> clock = {};
};

/// One sound as designers describe it: which clips it may be, how loud and how high, how often and how many at once.
/// And what the whole game plays sounds with: `Sound::Play("pop")`.
class Sound final : public DatabaseEntryOf<SoundCategory> {
public:
    static void Describe(TypeBuilder<Sound>& type);

    enum class LoopMode {
        DoNotLoop,
        LoopSubitem,   // the clip that was picked
        LoopSequence,  // one clip after the other, without end
        PlaySequenceAndLoopLast = 4,
        IntroLoopOutroSequence = 5,  // loops the last but one, until the sequence is told to finish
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

    /// A clip that the sound may be, or another sound in its place.
    struct AudioSubItem {
        static void Describe(TypeBuilder<AudioSubItem>& type);

        enum class Type { Clip, Item };
        Type subItemType = Type::Clip;
        Ref<SoundClip> clip = {};
        std::string itemModeAudioID = {};
        float probability = 1;
        bool disableOtherSubitems = false;      // only those that have it are picked by chance
        float volume = 1, randomVolume = 0;     // plus or minus
        float pitchShift = 0, randomPitch = 0;  // semitones
        float delay = 0, randomDelay = 0;
        float pan2D = 0;
        float clipStartTime = 0, clipStopTime = 0;  // it ends with the clip when that is 0
        float fadeIn = 0, fadeOut = 0;
        bool randomStartPosition = false;

        /// The place in the clip where it ends.
        double End() const;
        /// From its start there.
        double Length() const { return End() - clipStartTime; }
        std::string ToString() const;

    private:
        friend class Sound;
        float weight = 0;  // for picks by chance
    };

    // Playing --------------------------------------------------------------------------------------------------------

    /// None when nothing plays: there is no such sound, it is silent, or it has played just now. An ended one is none,
    /// too.
    static Ref<AudioObject> Play(std::string_view audioID, const SoundCall& call = {});
    Ref<AudioObject> Play(const SoundCall& call = {});
    /// The same through an object that plays already, instead of what that plays.
    Ref<AudioObject> PlayThrough(AudioObject& object, const SoundCall& call);
    /// Starts when the other one ends.
    Ref<AudioObject> PlayAfter(const AudioObject& playing, double extraDelay = 0, SoundCall call = {});

    /// A clip without a record; limits as records have them.
    static Ref<AudioObject> Play(const SoundClip& clip, float pitchShift = 0, float minTimeBetweenPlayCalls = 0,
                                 int maxInstanceCount = 0);
    /// Whether it may play; makes room for it if so.
    static bool TryPlay(const SoundClip& clip, int maxInstanceCount, float minTimeBetweenPlayCalls);

    // What plays. Below 0, a fade-out is as long as the sound's own. -------------------------------------------------

    /// False when it wasn't playing.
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
    /// Too small a change is none.
    static void SetMasterVolume(float volume);
    static bool SoundMuted();
    static void SetSoundMuted(bool muted);

    // The rest -------------------------------------------------------------------------------------------------------

    static Ref<Sound> GetAudioItem(std::string_view audioID);
    static Ref<Sound> GetAudioItem(int id);
    static Ref<SoundListener> GetCurrentAudioListener();
    /// From here on, who asks the AudioController for a sound is heard.
    static void AnswerRequests();

    LoopMode Loop() const { return loop; }
    bool IsSequence() const { return loop > LoopMode::LoopSubitem; }
    const std::vector<AudioSubItem>& SubItems() const { return subItems; }
    bool IsValid(const AudioSubItem& subItem) const;

    void OnFilled() override;

private:
    friend class AudioObject;

    Ref<AudioObject> Play(const SoundCall& call, AudioObject* through);
    Ref<AudioObject> PlayAudioSubItem(int index, const SoundCall& call, AudioObject* through);
    std::vector<int> ChooseSubItems(int& last, bool goesOn) const;
    int ChooseRandomSubItem(int last, bool mayRepeat, bool onlyOtherParity) const;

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
