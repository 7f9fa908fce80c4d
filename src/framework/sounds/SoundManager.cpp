/*
 * Keeps one piece of music going and turns game events into sounds. OnCreate publishes the
 * component as `instance`, restores the two stored switches and subscribes to the events, except
 * that job events wait until the entities have loaded. The entity, item and window handlers look
 * up their sound in lists keyed by record or window type. Music runs through ChangeMusic, which
 * keeps the wanted ID in `currentMusicId`, so that PlayMusic can resume what StopMusic ended.
 * Muting works on category volumes and leaves the player's switches as they are.
 */
#include "sounds/SoundManager.h"

#include <algorithm>

#include "core/data/PlayerPrefs.h"
#include "engine/routines/Routines.h"
#include "entities/building/EntityBuilder.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/windows/GUIManager.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/SoundDatabase.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

// In seconds. FadeOutLength is both the longest fade-out that StopMusic allows and the wait before
// StopMusicRoutine silences the category, so the two stay in step.
constexpr float CrossfadeLength = 0.5f, FadeOutLength = 1;

// The first read stores 1, so both switches start out on. A stored value other than 1 counts as
// off.
bool ReadSwitch(std::string_view key) {
    if (!PlayerPrefs::HasKey(key)) PlayerPrefs::SetInt(key, 1);
    return PlayerPrefs::GetInt(key, 1) == 1;
}

void WriteSwitch(std::string_view key, bool on) {
    PlayerPrefs::SetInt(key, on ? 1 : 0);
    PlayerPrefs::Save();
}

}  // namespace

constinit Ref<SoundManager> SoundManager::instance;

void SoundManager::Describe(TypeBuilder<SoundManager>& type) {
    type.Name("Tolvar.SDK.SoundManager")
        .Base<Component>()
        .Field("congrats", &SoundManager::congrats)
        .Field("purchase", &SoundManager::purchase)
        .Field("opening", &SoundManager::opening)
        .Field("touch", &SoundManager::touch)
        .Field("lift", &SoundManager::lift)
        .Field("putDown", &SoundManager::putDown)
        .Field("defaultMusicData", &SoundManager::defaultMusicData)
        .Field("soundsOnGet", &SoundManager::soundsOnGet)
        .Field("soundsOnSpend", &SoundManager::soundsOnSpend)
        .Field("windowsMusic", &SoundManager::windowsMusic)
        .Field("soundsOnSelect", &SoundManager::soundsOnSelect)
        .Field("soundsOnStart", &SoundManager::soundsOnStart)
        .Field("soundsOnEnd", &SoundManager::soundsOnEnd)
        .Field("soundsOnCollect", &SoundManager::soundsOnCollect)
        .Field("soundsOnMaxDrop", &SoundManager::soundsOnMaxDrop);
}

void SoundManager::WindowMusic::Describe(TypeBuilder<WindowMusic>& type) {
    type.Field("WindowType", &WindowMusic::windowType).Field("soundID", &WindowMusic::soundID);
}

void SoundManager::PlayPurchase(const EntityData& bought) {
    if (!instance) return;
    if (const Ref<Sound> usual = SoundPurchase()) usual->Play();
    const std::string& own = bought.GetData<ComponentShopData>()->SoundOnPurchase();
    if (!own.empty()) Sound::Play(own, {.delay = 0.5});
}

void SoundManager::OnCreate() {
    // This comes first because the toggles below, and the music calls they lead to, return at once
    // while `instance` is null.
    instance = this;
    Sound::AnswerRequests();
    // Without music set in the data, the first database entry in the music category becomes the
    // default. If there is none either, `currentMusicId` stays empty.
    if (const Ref<SoundDatabase> sounds = SoundDatabase::Instance(); sounds && !defaultMusicData) {
        const auto isMusic = [](const Ref<Sound>& sound) { return sound->Settings().Name() == MusicCategory; };
        const auto first = std::ranges::find_if(sounds->Entries(), isMusic);
        if (first != sounds->Entries().end()) defaultMusicData = *first;
    }
    // This has to precede ToggleMusic, which starts whatever `currentMusicId` names.
    if (defaultMusicData) currentMusicId = defaultMusicData->Name();
    ToggleSound(ReadSwitch(SfxCategory));
    ToggleMusic(ReadSwitch(MusicCategory));

    PlayerItems::ItemUpdatedEventEndGlobal.Add<&SoundManager::OnItemsUpdate>(this);
    Storage::OnStorageUpdate.Add<&SoundManager::OnStorageUpdate>(this);
    GUIManager::OnWindowOpened.Add<&SoundManager::OnWindowOpened>(this);
    GUIManager::OnWindowClosed.Add<&SoundManager::OnWindowClosed>(this);
    EntityWindowBase::OnOpenTarget.Add<&SoundManager::OnEntitySelected>(this);
    // The shop and construction sites, which raise the same event, play the sound themselves.
    EntityBuilder::OnGlobalConfirm.Add(this, [](EntityBase& entity, bool isPaid) {
        if (isPaid && Type::Of(entity).Is(Type::Of<EntityBuilder>())) PlayPurchase(entity.EntityData());
    });
    // An EntityBuilder has a sound of its own.
    EntityBuilder::OnGlobalUnpack.Add(this, [](EntityBase& entity) {
        if (!Type::Of(entity).Is(Type::Of<EntityBuilder>())) Sound::Play(instance->opening);
    });
    Map::OnClick.Add(this, [](const Ref<SceneObject>& target, bool isAllowed) {
        if (target && isAllowed) Sound::Play(instance->touch);
    });
    Map::OnDragStart.Add(this, [](IMapObject&) { Sound::Play(instance->lift); });
    Map::OnDragFinalize.Add(this, [](IMapObject&) { Sound::Play(instance->putDown); });
    PlayerEntities::OnLoaded.Add<&SoundManager::OnEntitiesLoaded>(this);
}

// Jobs that finished while the game was closed play no sound.
void SoundManager::OnEntitiesLoaded() {
    // Unsubscribing makes this a one-time step; otherwise a second load would add the job handlers
    // again.
    PlayerEntities::OnLoaded.Remove<&SoundManager::OnEntitiesLoaded>(this);
    ComponentJobQueueData::OnGlobalProduceEnqueue.Add<&SoundManager::OnJobQueued>(this);
    ComponentJobQueueData::OnGlobalProduceBegin.Add<&SoundManager::OnJobBegun>(this);
    ComponentJobQueueData::OnGlobalProduceFinish.Add<&SoundManager::OnJobFinished>(this);
    ComponentJobQueueData::OnGlobalDropClaimed.Add<&SoundManager::OnDropClaimed>(this);
}

// Matches records by address rather than by ID and doesn't stop at the first match, so two entries
// for one record both play. The view becomes the parent of the sound.
void SoundManager::Play(const EntitySounds& sounds, const Ref<EntityBase>& entity) {
    const Ref<SceneObject> view = entity ? entity->ViewGameObject() : nullptr;
    if (!view) return;
    for (const auto& [kind, sound] : sounds) {
        if (sound && kind == &entity->EntityData()) sound->Play({.parent = view.Get()});
    }
}

void SoundManager::OnEntitySelected(const Ref<EntityBase>& entity) { Play(soundsOnSelect, entity); }

void SoundManager::OnJobQueued(ComponentJobQueueData& jobs) { Play(soundsOnStart, jobs.Entity()); }

void SoundManager::OnJobBegun(const JobStart& start) {
    const bool wasQueued = start.inQueue || start.job.id != Item::NoID;  // Its sound played when it was queued.
    if (!wasQueued) Play(soundsOnStart, start.jobs.Entity());
}

void SoundManager::OnJobFinished(ComponentJobQueueData& jobs) {
    Play(soundsOnEnd, jobs.Entity());
    // With 3 queue slots, a finish that leaves 3 drops plays the end sound and this one, while one
    // that leaves 2 plays just the end sound.
    if (std::cmp_equal(jobs.GetDrop().size(), jobs.GetQueueSlots())) Play(soundsOnMaxDrop, jobs.Entity());
}

void SoundManager::OnDropClaimed(const DropClaim& claim) { Play(soundsOnCollect, claim.jobs.Entity()); }

void SoundManager::OnItemsUpdate(const ItemChange& change) {
    const bool isHeard = isSfxOn && change.display != DisplayType::Hidden && change.count != 0;
    if (!isHeard || !change.player.IsCurrent() || !change.player.IsLoadedSuccessfully()) return;
    // The sign picks the list: a count of -5 looks in `soundsOnSpend`. Zero was ruled out above.
    for (const auto& [item, sound] : change.count > 0 ? soundsOnGet : soundsOnSpend) {
        if (sound && item && item->ID() == change.id) sound->Play();
    }
}

void SoundManager::OnStorageUpdate() { Sound::Play(congrats); }

const SoundManager::WindowMusic* SoundManager::MusicOf(const WindowBase& window) const {
    const auto found = std::ranges::find(windowsMusic, &window.GetType(), &WindowMusic::windowType);
    return found != windowsMusic.end() ? &*found : nullptr;
}

void SoundManager::OnWindowOpened(WindowBase& window) {
    if (const WindowMusic* music = MusicOf(window)) ChangeMusic(music->soundID);
}

// Falls back to the default music by passing no ID; windows without an entry leave the music
// alone.
void SoundManager::OnWindowClosed(WindowBase& window) {
    if (MusicOf(window) != nullptr) ChangeMusic();
}

void SoundManager::ToggleSound(bool on) {
    if (!instance) return;
    instance->isSfxOn = on;
    Sound::SetCategoryVolume(SfxCategory, on ? 1 : 0);
    WriteSwitch(SfxCategory, on);
}

void SoundManager::ToggleMusic(bool on) {
    if (!instance) return;
    // Set before PlayMusic, because ChangeMusic does nothing while music() is false.
    instance->isMusicOn = on;
    if (on) {
        PlayMusic();
    } else {
        StopMusic();
    }
    WriteSwitch(MusicCategory, on);
}

// Lifting the mute restores the player's setting instead of forcing the sound on: with effects
// switched off, ForceMute(false) still gives volume 0.
void SoundManager::ForceMute(bool mute) { Sound::SetCategoryVolume(SfxCategory, sfx() && !mute ? 1 : 0); }

void SoundManager::MuteAll() {
    if (!instance) return;
    instance->isMuted = true;
    StopMusic(true);
    ForceMute(true);
}

void SoundManager::UnMuteAll() {
    if (!instance || !instance->isMuted) return;
    instance->isMuted = false;
    if (music()) PlayMusic();
    ForceMute(false);
}

void SoundManager::MuffleMusic(float volume) { Sound::SetCategoryVolume(MusicCategory, volume); }

void SoundManager::PlayMusic() {
    if (!instance) return;
    // A routine still waiting from StopMusic would otherwise set the category volume back to 0 up
    // to a second after the music resumed.
    instance->stoppingMusic.Stop();
    Sound::SetCategoryVolume(MusicCategory, 1);
    // Passes a copy, since ChangeMusic assigns to `currentMusicId` while it still needs its
    // argument.
    ChangeMusic(std::string(instance->currentMusicId));
}

void SoundManager::StopMusic(bool force) {
    if (!instance) return;
    // The category falls silent after FadeOutLength, which would cut off a longer fade-out.
    for (const Ref<AudioObject>& object : Sound::GetPlayingSoundObjects(instance->currentMusicId)) {
        // A record with a fade-out of 3 seconds gets 1, and one with 0.4 keeps 0.4.
        object->Stop(std::min(object->subItem()->fadeOut, FadeOutLength));
    }
    if (force || !instance->IsActiveAndEnabled()) {
        Sound::SetCategoryVolume(MusicCategory, 0);
    } else {
        instance->Restart(instance->stoppingMusic, instance->StopMusicRoutine());
    }
}

Routine<> SoundManager::StopMusicRoutine() {
    co_await RealSeconds(FadeOutLength);
    Sound::SetCategoryVolume(MusicCategory, 0);
}

// Cross-fades by starting or reviving the wanted record and fading out the rest. For example,
// opening a window with its own music starts that record and fades out the default; closing it
// within the half second finds the default still fading out and fades the same object back in.
// While music is off, the requested ID isn't remembered either.
void SoundManager::ChangeMusic(std::string_view soundID) {
    if (!music()) return;
    std::string& current = instance->currentMusicId;
    current = soundID;
    if (soundID.empty() && instance->defaultMusicData) current = instance->defaultMusicData->Name();

    const Sound::AudioObjects playing = Sound::GetPlayingSoundObjects(current);
    Ref<AudioObject> chosen = playing.empty() ? Sound::Play(current) : playing.front();
    if (!chosen) return;
    if (playing.empty() || chosen->isFadingOut()) {
        chosen->stopAfterFadeOut = false;  // The fade-in starts from the current volume.
        chosen->FadeIn(CrossfadeLength);
    }
    for (const Ref<AudioObject>& other : GetCurrentMusic()) {
        // Objects with the chosen record's ID are spared, which includes `chosen` itself.
        if (other->audioID == chosen->audioID) continue;
        other->stopAfterFadeOut = true;
        other->FadeOut(CrossfadeLength);
    }
}

}  // namespace Tolvar::SDK
