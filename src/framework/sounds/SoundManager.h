#pragma once

#include "core/data/TypeSerialized.h"
#include "engine/scene/Component.h"
#include "items/inventory/ItemChange.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;
class EntityBase;
class EntityData;
class EntityJob;
class ItemData;
class Player;
class PlayerEntities;
class WindowBase;
struct DropClaim;
struct JobStart;
enum class DisplayType;

/// Manages the player's sound and music settings, the current music and the sounds for game events. The single instance
/// lives in the persistent scene; without it, the static functions do nothing.
class SoundManager final : public Component {
public:
    static void Describe(TypeBuilder<SoundManager>& type);

    static constexpr std::string_view SfxCategory = "SFX", MusicCategory = "Music";

    static Ref<SoundManager> instance;

    // The sound and music settings are stored on the device.

    static bool sfx() { return instance && instance->isSfxOn; }
    static bool music() { return instance && instance->isMusicOn; }
    static void ToggleSound(bool on);
    static void ToggleMusic(bool on);

    /// Temporarily mutes sound effects, regardless of the player's setting.
    static void ForceMute(bool mute);
    /// Mutes all audio, for example during a video.
    static void MuteAll();
    static void UnMuteAll();
    static void MuffleMusic(float volume);

    /// Cross-fades to `soundID`, or to the default music if it is empty. Does nothing while music is switched off.
    static void ChangeMusic(std::string_view soundID = {});
    static void PlayMusic();
    /// Ends the music with its record's own fade-out, of one second at most. If `force` is set, it is silent at once.
    static void StopMusic(bool force = false);
    static Sound::AudioObjects GetCurrentMusic() { return Sound::GetPlayingSoundObjectsInCategory(MusicCategory); }

    static Ref<Sound> SoundCongrats() { return instance ? Sound::GetAudioItem(instance->congrats) : nullptr; }
    static Ref<Sound> SoundPurchase() { return instance ? Sound::GetAudioItem(instance->purchase) : nullptr; }

    /// Plays the usual sound of a purchase, followed by the record's own if it has one.
    static void PlayPurchase(const EntityData& bought);

    void OnCreate() override;

private:
    /// Assigns a sound to an item record or an entity record.
    template<class Record>
    struct SoundOf {
        static void Describe(TypeBuilder<SoundOf>& type) {
            type.Field("id", &SoundOf::id).Field("soundID", &SoundOf::soundID);
        }
        Ref<Record> id;
        Ref<Sound> soundID;
    };
    using EntitySounds = std::vector<SoundOf<EntityData>>;
    /// The music to play while a window of the given class is open.
    struct WindowMusic {
        static void Describe(TypeBuilder<WindowMusic>& type);
        TypeSerialized windowType = nullptr;
        std::string soundID;
    };

    Routine<> StopMusicRoutine();
    void OnItemsUpdate(const ItemChange& change);
    void OnStorageUpdate();
    void OnEntitySelected(const Ref<EntityBase>& entity);
    void OnEntitiesLoaded();
    void OnJobQueued(ComponentJobQueueData& jobs);
    void OnJobBegun(const JobStart& start);
    void OnJobFinished(ComponentJobQueueData& jobs);
    void OnDropClaimed(const DropClaim& claim);
    /// Plays the entity's sound from `sounds` at its position. Does nothing if the entity has no view.
    static void Play(const EntitySounds& sounds, const Ref<EntityBase>& entity);
    void OnWindowOpened(WindowBase& window);
    void OnWindowClosed(WindowBase& window);
    const WindowMusic* MusicOf(const WindowBase& window) const;

    std::string congrats, purchase;
    std::string opening;        // Played when the player opens a finished building.
    std::string touch;          // Played when anything on the map is tapped.
    std::string lift, putDown;  // Played when an object on the map is picked up, and when its drag ends.
    Ref<Sound> defaultMusicData;
    std::vector<SoundOf<ItemData>> soundsOnGet, soundsOnSpend;
    EntitySounds soundsOnSelect;   // Played when the entity's window opens.
    EntitySounds soundsOnStart;    // Played when it is given a job.
    EntitySounds soundsOnEnd;      // Played when a job finishes.
    EntitySounds soundsOnMaxDrop;  // Played when a job finishes and no more products fit.
    EntitySounds soundsOnCollect;
    std::vector<WindowMusic> windowsMusic;

    bool isSfxOn = false, isMusicOn = false, isMuted = false;
    std::string currentMusicId;
    RoutineRef<> stoppingMusic;
};

}  // namespace Tolvar::SDK
