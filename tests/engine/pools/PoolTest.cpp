/*
 * Checks that a pool hands returned objects out again, tells templates apart, and copes with
 * failing notices, late returns and scenes that go. Effects sets up an engine, a template carrying
 * a Puff and a pool that knows it. Puffs append what they are told to one shared string, which a
 * test empties with Effects::Take before the next part it compares.
 */
#include "engine/pools/Pool.h"

#include "engine/scene/Scene.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

std::string notices;

/// Writes down what the pool and the engine tell it.
class Puff final : public Component, public Pooled {
public:
    void OnTaken(Pool&) override { Note("taken"); }
    void OnReturned() override { Note("returned"); }
    void OnCreate() override { notices += "create "; }
    void OnEnable() override { notices += "enable "; }
    void OnDisable() override { notices += "disable "; }

    bool fails = false;

private:
    void Note(std::string notice) const {
        // Throws before anything is written, so a failing notice shows in the engine's log and not
        // in notices.
        if (fails) throw std::runtime_error(notice);
        notices += notice + " ";
    }
};

struct Effects {
    Effects() {
        puff = SceneObject::CreateTemplate("puff");
        puff->Add<Puff>();
        puff->SetLocalScale({2, 2, 2});
        pool = &Pool::FindOrMake("particles");
        pool->Register(*puff, 1);
        notices.clear();
    }
    static std::string Take() { return std::exchange(notices, {}); }

    // Declared first and so destroyed last: the template has to go while the engine still stands.
    TestEngine engine;
    Owned<SceneObject> puff;
    Ref<Pool> pool;
};

TEST(Pool, HandsOutTheSameObjectAgain) {
    Effects effects;
    EXPECT_EQ(Pool::Find("particles"), effects.pool);
    EXPECT_FALSE(effects.pool->Take("smoke"));
    const Ref<SceneObject> first = effects.pool->Take("puff", {.position = Vec3{1, 0, 2}});
    // On first use OnTaken comes even before OnCreate. Taking the same object again, further down,
    // brings no create.
    EXPECT_EQ(Effects::Take(), "taken create enable ");
    EXPECT_EQ(first->Position(), (Vec3{1, 0, 2}));
    first->SetLocalScale({5, 5, 5});
    const Ref<SceneObject> second = effects.pool->Take("puff");
    EXPECT_NE(first, second);
    Effects::Take();

    effects.pool->Return(*first);
    // A second return of the same object does nothing, as the single pair of disable and returned
    // shows.
    effects.pool->Return(*first);
    EXPECT_EQ(Effects::Take(), "disable returned ");
    EXPECT_EQ(effects.pool->Take("puff"), first);
    EXPECT_EQ(first->LocalScale(), (Vec3{2, 2, 2}));
    EXPECT_EQ(Effects::Take(), "taken enable ");
    EXPECT_FALSE(effects.pool->Owns(SceneObject::Create("stranger")));
}

TEST(Pool, TakesAnotherTemplateWhenTheFirstIsGone) {
    Effects effects;
    const Ref<SceneObject> first = effects.pool->Take("puff");
    effects.pool->Return(*first);
    effects.puff = SceneObject::CreateTemplate("puff");
    // The assignment destroyed the old template, and its name left the pool with it. The copy that
    // rests there must not be handed out for the new template, which has no Puff.
    EXPECT_FALSE(effects.pool->Has("puff"));
    const SceneObject& second = effects.pool->TakeCopyOf(*effects.puff);
    EXPECT_FALSE(second.Find<Puff>());
    EXPECT_TRUE(effects.pool->Has("puff"));
}

TEST(Pool, TellsTemplatesOfOneNameApart) {
    Effects effects;
    const Owned<SceneObject> other = SceneObject::CreateTemplate("puff");
    // The second round gets what the first gave back, so returned objects have to be kept apart by
    // template and not by name.
    for (int round = 0; round < 2; ++round) {
        SceneObject& plain = effects.pool->TakeCopyOf(*other);
        SceneObject& puff = effects.pool->TakeCopyOf(*effects.puff);
        EXPECT_FALSE(plain.Find<Puff>());
        EXPECT_TRUE(puff.Find<Puff>());
        EXPECT_TRUE(effects.pool->Take("puff")->Find<Puff>()) << "the registered one";
        effects.pool->Return(plain);
        effects.pool->Return(puff);
    }
}

TEST(Pool, LosesNoObjectWhenANoticeFails) {
    Effects effects;
    const Ref<SceneObject> puff = effects.pool->Take("puff");
    puff->Find<Puff>()->fails = true;
    effects.pool->Return(*puff);
    EXPECT_EQ(effects.pool->Take("puff"), puff);
    EXPECT_TRUE(puff->IsActive());
    EXPECT_THAT(effects.engine.TakeLog(), testing::ContainsRegex("returned.*\n.*taken"));
}

TEST(Pool, ALateReturnSparesTheNextUser) {
    Effects effects;
    const Ref<SceneObject> puff = effects.pool->Take("puff");
    // Due at second 2, but the object goes back and out again at second 1, so this return must
    // lapse. The later one is asked for at second 1 and due at 4: the puff is still active at 3
    // and off at 5.
    effects.pool->Return(*puff, 2);
    effects.engine.Step(1, 1);
    effects.pool->Return(*puff);
    ASSERT_EQ(effects.pool->Take("puff"), puff);
    effects.pool->Return(*puff, 3);
    effects.engine.Step(2, 1);
    EXPECT_TRUE(puff->IsActive());
    effects.engine.Step(2, 1);
    EXPECT_FALSE(puff->IsActive());
}

TEST(Pool, KeepsWhatSurvivesAChangeOfScenes) {
    Effects effects;
    Scene& town = Scenes::Create("town");
    Scenes::SetActive(town);
    effects.pool->GetObject().SurviveSceneLoads();
    SceneObject& spawner = SceneObject::Create("spawner");
    const Ref<SceneObject> lost = effects.pool->Take("puff", {.parent = &spawner});
    const Ref<SceneObject> kept = effects.pool->Take("puff", {.parent = &spawner});
    const Ref<SceneObject> resting = effects.pool->Take("puff");
    effects.pool->Return(*resting);

    // The spawner gives one back while it goes.
    class Spawner final : public Component {
    public:
        void OnDisable() override { pool->Return(*puff); }
        Ref<Pool> pool;
        Ref<SceneObject> puff;
    };
    auto& giving = spawner.Add<Spawner>();
    giving.pool = effects.pool;
    giving.puff = kept;
    Effects::Take();
    // The spawner's OnDisable gives kept back first, which logs disable and returned. After that
    // lost, still a child of the spawner, dies with a lone disable.
    Scenes::Unload(town);
    effects.engine.Step();
    EXPECT_EQ(Effects::Take(), "disable returned disable ");
    EXPECT_FALSE(lost);
    // What came back last goes out first: kept before resting.
    EXPECT_EQ(effects.pool->Take("puff"), kept);
    EXPECT_EQ(effects.pool->Take("puff"), resting);
    resting->Destroy();
    effects.engine.Step();
    EXPECT_TRUE(effects.pool->Take("puff")->IsActiveInScene());
}

}  // namespace
}  // namespace Engine
