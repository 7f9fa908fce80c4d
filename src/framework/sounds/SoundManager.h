#pragma once

#include "engine/scene/Component.h"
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
enum class DisplayType;

/// The player's switches for effects and music, the music that plays now, and the sounds of what happens in the game.
/// There is one, in the scene that stays loaded; without it the static operations do nothing.
class SoundManager final : public Component {
public:
    static void Describe(TypeBuilder<SoundManager>& type);

    static constexpr std::string_view SfxCategory = "SFX", MusicCategory = "Music";

    static Ref<SoundManager> instance;

    // The switches stay on the device.

    static bool sfx() { return instance && instance->isSfxOn; }
    static bool music() { return instance && instance->isMusicOn; }
    static void ToggleSound(bool on);
    static void ToggleMusic(bool on);

    /// Silences effects for a while, whatever the switch says.
    static void ForceMute(bool mute);
    /// Silences everything, for a film or the like.
    static void MuteAll();
    static void UnMuteAll();
    static void MuffleMusic(float volume);

    /// Fades over to another piece; to the usual one when none is named. Nothing while music is off.
    static void ChangeMusic(std::string_view soundID = {});
    static void PlayMusic();
    /// Lets it fade out, or cuts it.
    static void StopMusic(bool force = false);
    static Sound::AudioObjects GetCurrentMusic() { return Sound::GetPlayingSoundObjectsInCategory(MusicCategory); }

    static Ref<Sound> SoundCongrats() { return instance ? Sound::GetAudioItem(instance->congrats) : nullptr; }
    static Ref<Sound> SoundPurchase() { return instance ? Sound::GetAudioItem(instance->purchase) : nullptr; }

    void OnCreate() override;

private:
    /// What is heard for an item, or for all entities of a kind.
    template<class Record>
    struct SoundOf {
        static void Describe(TypeBuilder<SoundOf>& type) {
            type.Field("id", &SoundOf::id).Field("soundID", &SoundOf::soundID);
        }
        Ref<Record> id;
        Ref<Sound> soundID;
    };
    using EntitySounds = std::vector<SoundOf<EntityData>>;
    /// What plays while a window is open.
    struct WindowMusic {
        static void Describe(TypeBuilder<WindowMusic>& type);
        const Type* windowType = nullptr;
        std::string soundID;
    };

    Routine<> StopMusicRoutine();
    void OnItemsUpdate(Player& player, int id, double change, Ref<SceneObject> object, DisplayType display);
    void OnStorageUpdate();
    void OnEntitySelected(const Ref<EntityBase>& entity);
    void OnEntitiesLoaded();
    void OnJobQueued(ComponentJobQueueData& jobs);
    void OnJobBegun(ComponentJobQueueData& jobs, EntityJob& job, bool inQueue);
    void OnJobFinished(ComponentJobQueueData& jobs);
    void OnDropClaimed(ComponentJobQueueData& jobs);
    /// Where it stands; nothing while it isn't shown.
    static void Play(const EntitySounds& sounds, const Ref<EntityBase>& entity);
    void OnWindowOpened(WindowBase& window);
    void OnWindowClosed(WindowBase& window);
    const WindowMusic* MusicOf(const WindowBase& window) const;

    std::string congrats, purchase;
    Ref<Sound> defaultMusicData;
    std::vector<SoundOf<ItemData>> soundsOnGet, soundsOnSpend;
    EntitySounds soundsOnSelect;   // a window about it opens
    EntitySounds soundsOnStart;    // it is given something to make
    EntitySounds soundsOnEnd;      // that is ready
    EntitySounds soundsOnMaxDrop;  // and there is no room for more
    EntitySounds soundsOnCollect;
    std::vector<WindowMusic> windowsMusic;

    bool isSfxOn = false, isMusicOn = false, isMuted = false;
    std::string currentMusicId;
    RoutineRef<> stoppingMusic;
};

}  // namespace Tolvar::SDK
