/*
 * Plays through a short life of a bakery and checks which sound each event sets off. The sound
 * manager gets a table for each kind of event, which maps items or entities to sounds, and the
 * sounds bear the names of the events. After each action Heard() lists what is playing and removes
 * it, so an expectation covers just the time since the last one. The order of the steps matters,
 * since the job queue carries over from one to the next.
 */
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "entities/production/TestProduction.h"
#include "entities/windows/EntityWindowBase.h"
#include "presentation/sound/AudioObject.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {
namespace {

/// What was heard since the last time.
std::string Heard() {
    std::string heard;
    for (const Ref<AudioObject>& object : Sound::GetPlayingSoundObjects()) {
        heard += object->audioID->Name() + " ";
        // Removing the object keeps its sound from being reported again by the next call.
        object->GetObject().DestroyNow();
    }
    return heard;
}

TEST(ProductionSounds, FollowWhatHappensInTheTown) {
    const SoundDevice device(SoundDevice::Kind::None);
    TestProduction town;
    // The clip has four seconds of samples at the usual rate, so a sound still plays when it is
    // looked for a moment after its event.
    Assets::Add("clip", MakeOwned<SoundClip>(std::vector<int16_t>(SoundClip::UsualRate * 4, 100), 1));
    town.Write("voice.json", R"({"object": {"components": [{"type": "Tolvar.SDK.AudioObject"}]}})");
    std::string records;
    for (const char* name : {"get", "spend", "select", "start", "end", "full", "collect"}) {
        // The length of the text so far serves as the ID: it starts at 0 and grows with each
        // record, so no two are alike. The leading comma follows on from the settings entry.
        // Without a minimum time between calls, quick repeats aren't swallowed.
        records +=
            fmt::format(R"(, "{}": {{"id": {}, "MinTimeBetweenPlayCalls": 0, "SubItems": [{{"Clip": "clip"}}]}})", name,
                        records.size());
    }
    town.Write("sounds.json", R"({"type": "Tolvar.SDK.SoundDatabase",
                                  "records": {"settings": {"AudioObjectPrefab": "voice"})" +
                                  records + "}}");
    // The oven's entry comes first under soundsOnStart and has another sound, so a lookup that
    // took the first entry would be noticed.
    town.Fill(SceneObject::Create("sound").Add<SoundManager>(), R"({
        "soundsOnGet": [{"id": "items#wood", "soundID": "sounds#get"}],
        "soundsOnSpend": [{"id": "items#wood", "soundID": "sounds#spend"}],
        "soundsOnSelect": [{"id": "entities#bakery", "soundID": "sounds#select"}],
        "soundsOnStart": [{"id": "entities#oven", "soundID": "sounds#end"},
                          {"id": "entities#bakery", "soundID": "sounds#start"}],
        "soundsOnEnd": [{"id": "entities#bakery", "soundID": "sounds#end"}],
        "soundsOnMaxDrop": [{"id": "entities#bakery", "soundID": "sounds#full"}],
        "soundsOnCollect": [{"id": "entities#bakery", "soundID": "sounds#collect"}]})");

    town.BuildJobs("bakery").AddJob(town.Kind("bread"));
    EXPECT_EQ(Heard(), "") << "the town isn't loaded yet";
    town.Reload();
    town.Step(5);
    // The reload builds the entities anew, so the bakery has to be looked up again.
    EntityBase& bakery = *town.Registry().GetEntities(*town.Record("bakery"))[0];
    ComponentJobQueueData& jobs = town.JobsOf(bakery);

    // The bread queued before the reload is still there, so this is the second job. That is why
    // two ends follow, and the drop is full after the second.
    jobs.AddJob(town.Kind("bread"));
    EXPECT_EQ(Heard(), "start ");
    town.Wait(61);
    EXPECT_EQ(Heard(), "end ") << "what begins now was heard when it was queued";
    town.Wait(60);
    EXPECT_EQ(Heard(), "end full ");
    jobs.AddJob(town.Kind("bread"));
    EXPECT_EQ(Heard(), "start ") << "once, though it begins at once";
    jobs.ClaimDrop();
    EXPECT_EQ(Heard(), "collect ");
    EntityWindowBase::OnOpenTarget.Raise(&bakery);
    EXPECT_EQ(Heard(), "select ");

    SceneObject::Create("ear").Add<SoundListener>();
    // Two pieces of wood make one sound, and the axe has no entry and stays silent.
    town.Give("wood", 2);
    town.Give("axe", 1);
    EXPECT_EQ(Heard(), "get ");
    town.Items().RemoveItem(town.ID("wood"), 1);
    EXPECT_EQ(Heard(), "spend ");

    // Without its view the bakery is silent when it is selected, and a null target is passed over.
    bakery.ViewObjectDestroy();
    EntityWindowBase::OnOpenTarget.Raise(&bakery);
    EntityWindowBase::OnOpenTarget.Raise(nullptr);
    jobs.ClaimDrop();
    EXPECT_EQ(Heard(), "");
}

}  // namespace
}  // namespace Tolvar::SDK
