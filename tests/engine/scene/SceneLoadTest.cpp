/*
 * Checks when the objects of a scene are created, started and destroyed as scenes are loaded at
 * once, loaded in the background and unloaded. Journey writes small scene files and registers the
 * Witness types they name, and Witnesses append their hooks to one string that Take empties. The
 * tests compare that string after a load or a frame, since the order of hooks across two scenes
 * matters.
 */
#include "engine/scene/SceneLoad.h"

#include "engine/assets/TestContent.h"

namespace Engine {
namespace {

std::string hooks;
std::function<void()> atStart;

/// Writes down what happens to it.
class Witness : public Component {
public:
    static void Describe(TypeBuilder<Witness>& type) { type.Name("Witness").Base<Component>(); }
    void OnCreate() override { Note("create"); }
    void OnStart() override {
        Note("start");
        // Emptied before it is called, so the starts that follow, also those of a scene it loads,
        // do not run it again.
        if (atStart) std::exchange(atStart, nullptr)();
    }
    void OnDestroy() override { Note("destroy"); }

private:
    void Note(const char* hook) const { hooks += (hooks.empty() ? "" : " ") + Name() + "." + hook; }
};

class EarlyWitness final : public Witness {
public:
    // Makes the clock first in creating and starting though the file lists the mill before it.
    // Destroying goes by the file: mill, then clock.
    static void Describe(TypeBuilder<EarlyWitness>& type) { type.Name("EarlyWitness").Base<Witness>().Order(-1000); }
};

struct Journey : TestContent {
    Journey() {
        hooks.clear();
        Type::Register<Witness>();
        Type::Register<EarlyWitness>();
        Write("scenes/town.json", R"({ "object": { "children": [
            { "name": "mill", "components": [ { "type": "Witness" } ] },
            { "name": "clock", "components": [ { "type": "EarlyWitness" } ] } ] } })");
        Write("scenes/island.json", R"({ "object": { "children": [
            { "name": "palm", "components": [ { "type": "Witness" } ], "children": [
                { "name": "crab", "components": [ { "type": "Witness" } ] } ] },
            { "name": "wreck", "active": false, "components": [ { "type": "Witness" } ] } ] } })");
    }
    static std::string Take() { return std::exchange(hooks, {}); }
};

TEST(SceneLoad, DestroysTheOldSceneBeforeItCreatesTheNewOne) {
    Journey journey;
    const Ref<Scene> town = Scenes::Load("town");
    EXPECT_EQ(Journey::Take(), "clock.create mill.create");
    EXPECT_EQ(town->Path(), "scenes/town");
    journey.engine.Step();
    EXPECT_EQ(Journey::Take(), "clock.start mill.start");

    // With no time given per frame the load spreads over several frames, so the loop sees it half
    // done.
    BackgroundLoad::SetSecondsPerFrame(0);
    const Shared<SceneLoad> load = Scenes::LoadInBackground("island", Scenes::Others::Go);
    EXPECT_TRUE(load->GetScene()->IsLoading());
    double progress = 0;
    // Until the load is over the old scene stays whole and no hook runs. The step that ends it
    // does the rest in one go: the town's destroys, the island's creates, then its starts.
    while (!load->IsOver()) {
        EXPECT_EQ(Journey::Take(), "");
        EXPECT_TRUE(town->IsLoaded());
        journey.engine.Step();
        EXPECT_GE(load->Progress(), progress);
        progress = load->Progress();
    }
    EXPECT_EQ(progress, 1);
    EXPECT_EQ(Journey::Take(), "mill.destroy clock.destroy palm.create crab.create palm.start crab.start");
    EXPECT_FALSE(town);
    EXPECT_EQ(Scenes::Active(), load->GetScene());
    EXPECT_TRUE(Scenes::FindObject("island/palm/crab"));
}

TEST(SceneLoad, CreatesAllOfASceneBeforeAnythingInItStarts) {
    Journey journey;
    // Runs inside the clock's start, so the island is loaded in the middle of the town's starts.
    // Its creates are done before Load returns, while its own starts wait until the mill has
    // started.
    atStart = [] {
        Scenes::Load("island");
        hooks += " loaded";
    };
    const Ref<Scene> town = Scenes::Load("town");
    journey.engine.Step();
    EXPECT_EQ(Journey::Take(),
              "clock.create mill.create clock.start palm.create crab.create loaded mill.start palm.start crab.start");
    EXPECT_EQ(Scenes::Active(), town);
    EXPECT_EQ(Scenes::All().size(), 2u);
}

TEST(SceneLoad, TheLastHooksOfAnUnloadedSceneComeBeforeTheNextOne) {
    Journey journey;
    const Ref<Scene> town = Scenes::Load("town");
    Journey::Take();
    const Shared<Pending> unloaded = Scenes::Unload(*town);
    EXPECT_FALSE(unloaded->IsOver());
    // The unload is still pending, and Load completes it first: the old town's destroys come
    // before the new one's creates.
    Scenes::Load("town");
    EXPECT_TRUE(unloaded->IsOver());
    EXPECT_EQ(Journey::Take(), "mill.destroy clock.destroy clock.create mill.create");
}

TEST(SceneLoad, WhatItIsStillLoadingIsWholeForWhoeverAsksForIt) {
    Journey journey;
    journey.Write("scenes/market.json", R"({ "object": { "children": [
        { "components": [ { "type": "Sign", "copies": "stall" } ] }, { "components": [ { "type": "Witness" } ] } ] } })");
    journey.Write("stall.json",
                  R"({ "object": { "components": [ { "type": "Sign", "text": "fish", "book": "menu" } ] } })");
    journey.Write("menu.json", R"({ "type": "Book", "pages": 2 })");
    BackgroundLoad::SetSecondsPerFrame(0);
    const Shared<SceneLoad> load = Scenes::LoadInBackground("market");
    journey.engine.Step(2);
    EXPECT_TRUE(load->GetScene()->IsLoading());
    // Asked for in the middle of the load. The stall has to come with its text and its book filled
    // in, even though the scene that uses it is not ready.
    const Ref<Sign> stall = Assets::Get<Template>("stall")->Root().Find<Sign>();
    EXPECT_EQ(stall->text, "fish");
    EXPECT_EQ(stall->book->pages, 2);
    EXPECT_TRUE(stall->book->isLoaded);
    journey.engine.Step(2);
    EXPECT_TRUE(load->GetScene()->IsLoaded());
}

TEST(SceneLoad, IsWholeAlsoWhenAHandlerFails) {
    Journey journey;
    // Throws when the active scene changes. The error goes to the log, and Load still gives a
    // scene whose objects were created.
    Scenes::OnActiveChanged.Add(&Scenes::Lasting(), [] { throw std::runtime_error("no map"); });
    EXPECT_TRUE(Scenes::Load("town"));
    EXPECT_EQ(Journey::Take(), "clock.create mill.create");
    EXPECT_THAT(journey.engine.TakeLog(), testing::HasSubstr("no map"));
}

TEST(SceneLoad, AnUnknownNameLeavesALineInTheLog) {
    Journey journey;
    EXPECT_FALSE(Scenes::Load("moon"));
    const Shared<SceneLoad> load = Scenes::LoadInBackground("moon", Scenes::Others::Go);
    Scenes::Load("town");
    // Background loads get a share of real time in each frame, so a busy machine needs more frames.
    for (int frame = 0; frame < 100 && !load->IsOver(); ++frame) journey.engine.Step();
    EXPECT_TRUE(load->IsOver());
    EXPECT_FALSE(load->GetScene());
    EXPECT_EQ(journey.engine.TakeLog(), "There is no scene called scenes/moon\nThere is no scene called scenes/moon");
    // Others::Go takes no scene away when the load itself finds none, so the town stays.
    EXPECT_TRUE(Scenes::Find("town"));
}

}  // namespace
}  // namespace Engine
