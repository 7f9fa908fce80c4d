/*
 * Turns requests for a sound into playing AudioObjects. A request by id or record passes through
 * the private Play, which applies the limits, lets ChooseSubItems pick and calls PlayAudioSubItem
 * for each pick; that either goes on to another sound or gives a clip to an AudioObject. OnFilled
 * must have computed the weights before a random pick. A bare clip takes a shorter way, with the
 * database's default settings. The static methods for stopping, pausing and resuming search the
 * living AudioObjects, while master volume and muting are kept in the database.
 */
#include "presentation/sound/Sound.h"

#include <algorithm>
#include <numeric>

#include "core/extensions/FlagScope.h"
#include "core/runtime/AudioController.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/SoundDatabase.h"

namespace Tolvar::SDK {

namespace {

double SoundClock() { return SoundDevice::Current().Clock(); }

// Returns a separate list, so callers can stop or pause its objects while they walk through it.
template<class F>
Sound::AudioObjects FindPlaying(Sound::PausedOnes pausedOnes, const F& fits) {
    Sound::AudioObjects found;
    for (Component* component : Type::Of<AudioObject>().Living()) {
        auto& object = static_cast<AudioObject&>(*component);
        // A paused object doesn't count as playing, so it needs its own test.
        const bool counts = object.IsPlaying() || (pausedOnes == Sound::PausedOnes::Yes && object.IsPaused());
        if (counts && fits(object)) found.emplace_back(&object);
    }
    return found;
}

// At the limit, fades out the oldest instance unless one is already fading. Above the limit, stops it at once.
void MakeRoom(const Sound::AudioObjects& playing, int most) {
    const int count = static_cast<int>(playing.size());
    // A limit below 1 means no limit.
    if (most < 1 || count < most) return;
    Ref<AudioObject> oldest;
    for (const Ref<AudioObject>& object : playing) {
        // At the limit, instances that are fading out are passed over and the oldest of the others
        // is chosen. With a limit of 3 and three playing, one of them fading, the older of the
        // other two fades out as well.
        if (count == most && object->isFadingOut()) continue;
        if (!oldest || object->startedPlayingAtTime() < oldest->startedPlayingAtTime()) oldest = object;
    }
    if (oldest) oldest->Stop(count == most ? 0.2f : 0);
}

// A time of 0 means that nothing was played yet, and a time ahead of the clock, such as a
// scheduled start, doesn't count either. With an interval of 0.1 and a last start at 5.0, a call
// at 5.05 is too soon and one at 5.2 isn't.
bool IsTooSoon(double lastTime, float minTimeBetween) {
    return lastTime > 0 && lastTime <= SoundClock() && SoundClock() - lastTime < minTimeBetween;
}

// Without a position, the sound is placed in front of the listener.
void AnswerRequest(std::string_view sound, float volume) { Sound::Play(sound, {.volume = volume}); }

void AnswerRequestAt(const AudioController::Request3D& request) {
    Sound::Play(request.sound, {.volume = request.volume, .position = request.position});
}

}  // namespace

void Sound::Describe(TypeBuilder<Sound>& type) {
    type.Name("Tolvar.SDK.Sound")
        .Base<DatabaseEntry>()
        .Field("Volume", &Sound::volume)
        .Field("DestroyOnLoad", &Sound::destroyOnLoad)
        .Field("MinTimeBetweenPlayCalls", &Sound::minTimeBetweenPlayCalls)
        .Field("MaxInstanceCount", &Sound::maxInstanceCount)
        .Field("Delay", &Sound::delay)
        .Field("SpatialBlend", &Sound::spatialBlend)
        .Field("Loop", &Sound::loop)
        .Field("LoopSequenceCount", &Sound::loopSequenceCount)
        .Field("LoopSequenceOverlap", &Sound::loopSequenceOverlap)
        .Field("LoopSequenceRandomDelay", &Sound::loopSequenceRandomDelay)
        .Field("LoopSequenceRandomVolume", &Sound::loopSequenceRandomVolume)
        .Field("LoopSequenceRandomPitch", &Sound::loopSequenceRandomPitch)
        .Field("OverrideAudioSourceSettings", &Sound::overrideAudioSourceSettings)
        .Field("AudioSourceMinDistance", &Sound::audioSourceMinDistance)
        .Field("AudioSourceMaxDistance", &Sound::audioSourceMaxDistance)
        .Field("SubItemPickMode", &Sound::subItemPickMode)
        .Field("SubItems", &Sound::subItems);
}

// `weight` isn't a field here, because OnFilled derives it from the others.
void Sound::AudioSubItem::Describe(TypeBuilder<AudioSubItem>& type) {
    type.Field("SubItemType", &AudioSubItem::subItemType)
        .Field("Probability", &AudioSubItem::probability)
        .Field("ItemModeAudioID", &AudioSubItem::itemModeAudioID)
        .Field("Clip", &AudioSubItem::clip)
        .Field("DisableOtherSubitems", &AudioSubItem::disableOtherSubitems)
        .Field("Volume", &AudioSubItem::volume)
        .Field("RandomVolume", &AudioSubItem::randomVolume)
        .Field("PitchShift", &AudioSubItem::pitchShift)
        .Field("RandomPitch", &AudioSubItem::randomPitch)
        .Field("Delay", &AudioSubItem::delay)
        .Field("RandomDelay", &AudioSubItem::randomDelay)
        .Field("Pan2D", &AudioSubItem::pan2D)
        .Field("ClipStartTime", &AudioSubItem::clipStartTime)
        .Field("ClipStopTime", &AudioSubItem::clipStopTime)
        .Field("FadeIn", &AudioSubItem::fadeIn)
        .Field("FadeOut", &AudioSubItem::fadeOut)
        .Field("RandomStartPosition", &AudioSubItem::randomStartPosition);
}

// A stop time of 0 or less means that the clip plays to its own end.
double Sound::AudioSubItem::End() const {
    if (clipStopTime > 0) return clipStopTime;
    return clip ? clip->Length() : 0;
}

std::string Sound::AudioSubItem::ToString() const {
    if (subItemType == Type::Item) return "ITEM: " + itemModeAudioID;
    return "CLIP: " + (clip ? clip->Name() : "None");
}

// A sub-item may not refer to its own sound. Longer cycles pass this test and are caught in Play.
bool Sound::IsValid(const AudioSubItem& subItem) const {
    if (subItem.subItemType == AudioSubItem::Type::Clip) return static_cast<bool>(subItem.clip);
    return !subItem.itemModeAudioID.empty() && subItem.itemModeAudioID != Name();
}

// Unloads just the clips in this record, not those of sounds that its sub-items refer to.
void Sound::UnloadAudioClip() const {
    for (const AudioSubItem& item : subItems) {
        if (item.clip) item.clip->Unload();
    }
}

// Prepares the weights for random picks. Invalid sub-items get 0, and if a valid one disables the
// others, so do all without that flag: probabilities 1, 3 and 2, with the flag on the third,
// become 0, 0 and 2. The sequential and simultaneous modes that don't draw at random ignore the
// weights.
void Sound::OnFilled() {
    const auto isAlone = [&](const AudioSubItem& item) { return item.disableOtherSubitems && IsValid(item); };
    const bool someAreAlone = std::ranges::any_of(subItems, isAlone);
    for (AudioSubItem& item : subItems) {
        item.weight = IsValid(item) && (!someAreAlone || isAlone(item)) ? std::max(item.probability, 0.0f) : 0;
    }
}

// Playing -------------------------------------------------------------------------------------------------------------

Ref<Sound> Sound::GetAudioItem(std::string_view audioID) {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    return sounds ? sounds->Get(audioID) : nullptr;
}

Ref<Sound> Sound::GetAudioItem(int id) {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    return sounds ? sounds->Get(id) : nullptr;
}

// If several listeners are active, the first one found is used.
Ref<SoundListener> Sound::GetCurrentAudioListener() {
    for (Component* listener : Type::Of<SoundListener>().Living()) {
        if (listener->IsActiveAndEnabled()) return static_cast<SoundListener*>(listener);
    }
    return nullptr;
}

Ref<AudioObject> Sound::Play(std::string_view audioID, const SoundCall& call) {
    const Ref<Sound> sound = GetAudioItem(audioID);
    return sound ? sound->Play(call) : nullptr;
}

// Settles where the sound is placed. A parent comes first, and an inactive one means that nothing
// is played. Then comes a given position, and otherwise a point ahead of the listener. That point
// is taken once, so the sound doesn't follow the listener.
Ref<AudioObject> Sound::Play(const SoundCall& call) {
    if (call.parent != nullptr) return call.parent->IsActiveInScene() ? Play(call, nullptr) : nullptr;
    if (call.position) return Play(call, nullptr);
    const Ref<SoundListener> listener = GetCurrentAudioListener();
    if (!listener) return nullptr;
    SoundCall inFront = call;
    inFront.position = listener->GetObject().Position() + listener->GetObject().ForwardAxis();
    return Play(inFront, nullptr);
}

// The object already has its place, so the parent, position and listener aren't looked at.
Ref<AudioObject> Sound::PlayThrough(AudioObject& object, const SoundCall& call) { return Play(call, &object); }

// At clock 100 with 2.5 seconds left and an extra delay of 0.5, the new sound starts at 103. If
// `playing` is already silent, timeUntilEnd is 0 and just the extra delay remains. The result is
// another object, at the same place and under the same parent.
Ref<AudioObject> Sound::PlayAfter(const AudioObject& playing, double extraDelay, SoundCall call) {
    call.clock = SoundClock() + playing.timeUntilEnd() + extraDelay;
    call.position = playing.GetObject().Position();
    call.parent = playing.GetObject().Parent();
    return Play(call);
}

// A sound played through an existing object isn't a new instance, so the limits don't apply.
Ref<AudioObject> Sound::Play(const SoundCall& call, AudioObject* through) {
    if (isBeingPlayed) return nullptr;  // guards against sounds that refer to each other in a cycle
    // Calls scheduled by clock are exempt, because the next clip of a sequence is requested before
    // the current one ends and must not be refused.
    if (!call.clock && IsTooSoon(lastPlayedTime, minTimeBetweenPlayCalls)) return nullptr;
    if (maxInstanceCount > 0 && through == nullptr) MakeRoom(GetPlayingSoundObjects(*this), maxInstanceCount);
    // Counts as a play call even if nothing can be played below.
    lastPlayedTime = SoundClock();

    const FlagScope playing(isBeingPlayed);
    Ref<AudioObject> played;
    Guard(this, [&] {
        const bool goesOn = through != nullptr;
        // An object that goes on through its clips keeps its own place in them. Otherwise several
        // instances of one sequence would advance each other through the shared `lastChosen`.
        int& last = goesOn ? through->lastChosenSubItemIndex : lastChosen;
        const std::vector<int> indices = ChooseSubItems(last, goesOn);
        const int chosen = last;  // nested sounds overwrite `last`
        for (const int index : indices) {
            const Ref<AudioObject> object = PlayAudioSubItem(index, call, through);
            if (!object) continue;
            // With nested sounds the inner call sets this first and the outer one then overwrites
            // it, so the object ends up with the sound that was requested. The instance limit and
            // the searches by sound rely on that.
            object->audioID = this;
            if (IsSequence()) {
                object->sequence = this;
                // The next clip is chosen from here. If this call picked 0, a sequential mode goes
                // on with 1, whatever a nested sound has picked meanwhile.
                object->lastChosenSubItemIndex = chosen;
            }
            // This has to come after the sub-item was started, because SetUp gives the voice the
            // distances from the template.
            if (overrideAudioSourceSettings) {
                object->primaryAudioSource().minDistance = audioSourceMinDistance;
                object->primaryAudioSource().maxDistance = audioSourceMaxDistance;
            }
            // If several sub-items are played together, the caller gets the last one that started.
            played = object;
        }
    });
    return played;
}

// Returns null if nothing was started. `index` must be valid, as those from ChooseSubItems are.
Ref<AudioObject> Sound::PlayAudioSubItem(int index, const SoundCall& call, AudioObject* through) {
    const AudioSubItem& item = subItems[static_cast<size_t>(index)];
    if (item.subItemType == AudioSubItem::Type::Item) {
        const Ref<Sound> other = GetAudioItem(item.itemModeAudioID);
        // The call is passed on unchanged, so the volumes of this record and of this sub-item
        // don't affect the other sound.
        return other ? other->Play(call, through) : nullptr;
    }
    if (!item.clip) return nullptr;

    float loudness = item.volume * volume * call.volume;
    const float spread = item.randomVolume + loopSequenceRandomVolume;
    // For example, 0.4 with a spread of 0.2 ends up between 0.2 and 0.6. The result is clamped to
    // the range from 0 to 1 only if there is a spread.
    if (spread != 0) loudness = Clamp01(loudness + Random::Shared().Between(-spread, spread));
    const SoundCategory& category = Settings();
    // Muting isn't considered here, so a sound started while muted can be heard once muting ends.
    const bool isSilent = loudness * category.VolumeTotal() <= 0 || MasterVolume() <= 0;
    // An inaudible sound normally isn't started. One played through an existing object is, so that
    // a sequence doesn't break off while the volume is 0.
    if (isSilent && !category.PlayWithZeroVolume() && through == nullptr) return nullptr;

    if (through == nullptr) {
        if (!category.AudioObjectPrefab()) {
            Log::Error("Audio Prefab for sound {} is not set", Name());
            return nullptr;
        }
        // A sound that outlives its scene must not take an object from the pool, because the pool
        // belongs to a scene.
        through = &AudioObject::Make(category, call, destroyOnLoad);
        // With a parent, the object shares the parent's fate instead.
        if (!destroyOnLoad && call.parent == nullptr) through->GetObject().SurviveSceneLoads();
    }
    through->PlaySubItem(*this, index, loudness, call);
    return through;
}

// Plays a clip without a record, at full volume and at the origin. The order matters: TryPlay
// comes before an object is made, SetPitch after SetUp has copied the template's settings, and
// Play last, because it needs the clip.
Ref<AudioObject> Sound::Play(const SoundClip& clip, float pitchShift, float minTimeBetweenPlayCalls,
                             int maxInstanceCount) {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    if (!sounds || !sounds->DefaultSettings().AudioObjectPrefab()) {
        Log::Error("Default Audio Prefab is not set");
        return nullptr;
    }
    if (!TryPlay(clip, maxInstanceCount, minTimeBetweenPlayCalls)) return nullptr;
    AudioObject& object = AudioObject::Make(sounds->DefaultSettings(), {.position = Vec3()}, true);
    object.SetUp(&sounds->DefaultSettings(), clip, 1, 0);
    object.SetPitch(AudioObject::TransformPitch(pitchShift));
    object.Play();
    return &object;
}

// A bare clip has no record to remember its last start, so the latest start among its playing
// instances is used. One that has already ended no longer holds back a new one.
bool Sound::TryPlay(const SoundClip& clip, int maxInstanceCount, float minTimeBetweenPlayCalls) {
    // Without limits, the search through all objects is saved.
    if (maxInstanceCount < 1 && minTimeBetweenPlayCalls <= 0) return true;
    const AudioObjects playing = GetPlayingSoundObjects(clip);
    double last = 0;
    for (const Ref<AudioObject>& object : playing) last = std::max(last, object->startedPlayingAtTime());
    if (IsTooSoon(last, minTimeBetweenPlayCalls)) return false;
    // With a limit of 1, the previous instance fades out while the new one begins.
    MakeRoom(playing, maxInstanceCount);
    return true;
}

// Picking sub-items ---------------------------------------------------------------------------------------------------

std::vector<int> Sound::ChooseSubItems(int& last, bool goesOn) const {
    using enum AudioPickSubItemMode;
    const int count = static_cast<int>(subItems.size());
    if (count == 0) return {};
    // A single sub-item is returned before the pick mode or its weight is looked at.
    if (count == 1) return {last = 0};
    // Wraps around: with 3 sub-items, 2 is followed by 0. A `last` of -1, when nothing was chosen
    // yet, gives 0.
    const int next = (last + 1) % count;
    switch (subItemPickMode) {
        case Disabled:
            return {};
        case Random:
            return {last = ChooseRandomSubItem(last, Candidates::All)};
        case RandomNotSameTwice:
            return {last = ChooseRandomSubItem(last, Candidates::Others)};
        case RandomNotSameTwiceOddsEvens:
            return {last = ChooseRandomSubItem(last, Candidates::OtherParity)};
        case Sequence:
            return {last = next};
        case SequenceWithRandomStart:
            // Just the first pick is random, and the order is kept from there.
            return {last = last < 0 ? Random::Shared().Whole(0, count) : next};
        case StartLoopSequenceWithFirst:
            // A new call begins with the first sub-item, while a call through an object goes on
            // from the last.
            return {last = goesOn ? next : 0};
        case TwoSimultaneously: {
            // `last` is updated between the two draws, so the second one leaves out the first
            // pick, while the first one leaves out the pick of the previous call.
            const int first = last = ChooseRandomSubItem(last, Candidates::Others);
            return {first, last = ChooseRandomSubItem(last, Candidates::Others)};
        }
        case AllSimultaneously: {
            std::vector<int> all(static_cast<size_t>(count));
            std::iota(all.begin(), all.end(), 0);
            // `last` stays as it was, since no single sub-item was chosen.
            return all;
        }
    }
    return {last = 0};
}

// Draws an index in proportion to the weights of the candidates. With weights 1, 0 and 3 the sum
// is 4. A draw of 0.9 falls below 0 after index 0 and selects it; a draw of 2 leaves 1 after index
// 0, skips index 1 and selects index 2.
int Sound::ChooseRandomSubItem(int last, Candidates candidates) const {
    const auto weight = [&](int index) {
        // For OtherParity the distance from `last` must be odd: after 2 come 1 or 3. With -1, when
        // nothing was chosen yet, the even indices qualify. The comparison with 0 also covers
        // negative distances, whose remainder is -1.
        const bool fits = candidates == Candidates::OtherParity ? (index - last) % 2 != 0
                                                                : candidates == Candidates::All || index != last;
        return fits ? subItems[static_cast<size_t>(index)].weight : 0;
    };
    const int count = static_cast<int>(subItems.size());
    double all = 0;
    for (int i = 0; i < count; ++i) all += weight(i);
    double drawn = Random::Shared().UnitBelowOne() * all;
    // If all weights are 0, the loop selects nothing and this value is returned, which repeats the
    // last choice.
    int chosen = last >= 0 ? last : count - 1;  // when there is nothing else
    // If rounding keeps `drawn` from falling below 0, the last candidate with a weight remains
    // chosen.
    for (int i = 0; i < count && drawn >= 0; ++i) {
        if (weight(i) <= 0) continue;
        chosen = i;
        drawn -= weight(i);
    }
    return chosen;
}

// What plays ----------------------------------------------------------------------------------------------------------

Sound::AudioObjects Sound::GetPlayingSoundObjects(PausedOnes pausedOnes) {
    return FindPlaying(pausedOnes, [](const AudioObject&) { return true; });
}

// An unknown id gives an empty list, not all sounds.
Sound::AudioObjects Sound::GetPlayingSoundObjects(std::string_view audioID, PausedOnes pausedOnes) {
    const Ref<Sound> sound = GetAudioItem(audioID);
    return sound ? GetPlayingSoundObjects(*sound, pausedOnes) : AudioObjects();
}

// Compares the requested sound, so one that plays as part of another isn't found under its own
// record.
Sound::AudioObjects Sound::GetPlayingSoundObjects(const Sound& sound, PausedOnes pausedOnes) {
    return FindPlaying(pausedOnes, [&](const AudioObject& object) { return object.audioID == &sound; });
}

// Looks at the primary track, so a clip that is fading out beneath its successor doesn't count.
// Clips played from sound records are found as well.
Sound::AudioObjects Sound::GetPlayingSoundObjects(const SoundClip& clip, PausedOnes pausedOnes) {
    return FindPlaying(pausedOnes,
                       [&](const AudioObject& object) { return object.primaryAudioSource().Clip() == &clip; });
}

Sound::AudioObjects Sound::GetPlayingSoundObjectsInCategory(std::string_view category, PausedOnes pausedOnes) {
    return FindPlaying(pausedOnes, [&](const AudioObject& object) { return object.DoesBelongToCategory(category); });
}

bool Sound::Stop(std::string_view audioID, float fadeOutLength) {
    const Ref<Sound> sound = GetAudioItem(audioID);
    return sound && sound->Stop(fadeOutLength);
}

// Returns whether anything was playing when the call came, even if it goes on fading for a while.
bool Sound::Stop(float fadeOutLength) const {
    const AudioObjects playing = GetPlayingSoundObjects(*this);
    for (const Ref<AudioObject>& object : playing) object->Stop(fadeOutLength);
    return !playing.empty();
}

void Sound::StopAll(float fadeOutLength) {
    for (const Ref<AudioObject>& object : GetPlayingSoundObjects()) object->Stop(fadeOutLength);
}

void Sound::StopCategory(std::string_view category, float fadeOutLength) {
    for (const Ref<AudioObject>& object : GetPlayingSoundObjectsInCategory(category)) object->Stop(fadeOutLength);
}

void Sound::PauseAll(float fadeOutLength) {
    for (const Ref<AudioObject>& object : GetPlayingSoundObjects()) object->Pause(fadeOutLength);
}

void Sound::PauseCategory(std::string_view category, float fadeOutLength) {
    for (const Ref<AudioObject>& object : GetPlayingSoundObjectsInCategory(category)) object->Pause(fadeOutLength);
}

// Paused objects have to be asked for explicitly. Those in the list that aren't paused ignore the
// call.
void Sound::UnpauseAll(float fadeInLength) {
    for (const Ref<AudioObject>& object : GetPlayingSoundObjects(PausedOnes::Yes)) object->Unpause(fadeInLength);
}

void Sound::UnpauseCategory(std::string_view category, float fadeInLength) {
    for (const Ref<AudioObject>& object : GetPlayingSoundObjectsInCategory(category, PausedOnes::Yes))
        object->Unpause(fadeInLength);
}

// Volumes: playing sounds look at them in each frame ------------------------------------------------------------------

void Sound::SetCategoryVolume(std::string_view category, float volume) {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    // An unknown category is ignored.
    if (const SoundCategory* found = sounds ? sounds->GetCategory(category) : nullptr) found->SetVolume(volume);
}

// Returns 0 for an unknown category, the same as for a silent one.
float Sound::GetCategoryVolume(std::string_view category) {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    const SoundCategory* found = sounds ? sounds->GetCategory(category) : nullptr;
    return found != nullptr ? found->Volume() : 0;
}

// Without a database the volume is 1, so that it doesn't silence anything.
float Sound::MasterVolume() {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    return sounds ? sounds->masterVolume : 1;
}

void Sound::SetMasterVolume(float volume) {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    // Changes of up to 0.01 are ignored, measured from the stored value. From 0.5, a step to 0.505
    // is dropped, but a following one to 0.515 is stored.
    if (sounds && std::abs(volume - sounds->masterVolume) > 0.01f) sounds->masterVolume = volume;
}

bool Sound::SoundMuted() {
    const Ref<SoundDatabase> sounds = SoundDatabase::Instance();
    return sounds && sounds->soundMuted;
}

void Sound::SetSoundMuted(bool muted) {
    if (const Ref<SoundDatabase> sounds = SoundDatabase::Instance()) sounds->soundMuted = muted;
}

// Connects the requests of AudioController to Play. Removing each handler first keeps a repeated
// call from registering it twice, which would play every request twice.
void Sound::AnswerRequests() {
    AudioController::OnAudioRequested2D.Remove<&AnswerRequest>();
    AudioController::OnAudioRequested2D.Add<&AnswerRequest>();
    AudioController::OnAudioRequested3D.Remove<&AnswerRequestAt>();
    AudioController::OnAudioRequested3D.Add<&AnswerRequestAt>();
}

}  // namespace Tolvar::SDK
