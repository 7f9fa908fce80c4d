/*
 * Checks which hooks objects get, and in what order, as they are switched, moved, destroyed or
 * unloaded, and also how searches and changes of parent behave. Actors append their name and hook
 * to the log of the current Stage through sharedLog, and can run an action inside one chosen hook,
 * which lets a test interfere with a pass that is under way. Whole strings are compared, so a
 * missing or an extra hook shows too.
 */
#include "engine/scene/Lifecycle.h"

#include "engine/TestEngine.h"

namespace Engine {
namespace {

std::string* sharedLog = nullptr;

// Logs each hook and does in it what the test asked for.
class Actor : public Component {
public:
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("update"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }

    // Name of the hook in which act runs. Left empty it matches no hook, so act may then stay
    // unset.
    std::string when;
    std::function<void()> act;

protected:
    void Note(const std::string& hook) {
        *sharedLog += (sharedLog->empty() ? "" : " ") + Name() + "." + hook;
        // Acts after writing, so hooks that act sets off follow this one in the log.
        if (hook == when) act();
    }
};

class EarlyActor final : public Actor {
public:
    // The lower number puts it before plain Actors when a tree is created, started and updated,
    // even before those of its parents.
    static void Describe(TypeBuilder<EarlyActor>& type) { type.Order(-10); }
    void OnCreate() override { Note("early create"); }
};

struct Stage {
    // Declared before the engine and so destroyed after it, as Actors that die with the engine may
    // still write here.
    std::string log;
    TestEngine engine;

    Stage() { sharedLog = &log; }
    std::string Take() { return std::exchange(log, {}); }
    Actor& Place(const char* name, SceneObject& parent) { return SceneObject::Create(name, &parent).Add<Actor>(); }
};

TEST(Lifecycle, RunsTheHooksOfATreeInOrder) {
    Stage stage;
    SceneObject& top = SceneObject::Create("top");
    top.SetActive(false);
    top.Add<Actor>();
    SceneObject& child = stage.Place("child", top).GetObject();
    child.Add<EarlyActor>();
    stage.Place("grandchild", child);
    EXPECT_EQ(stage.Take(), "");

    top.SetActive(true);
    EXPECT_EQ(stage.Take(),
              "child.early create child.enable top.create top.enable child.create child.enable grandchild.create "
              "grandchild.enable");
    stage.engine.Step();
    EXPECT_EQ(stage.Take(),
              "child.start top.start child.start grandchild.start child.update top.update child.update "
              "grandchild.update");
    child.SetActive(false);
    // Switching on again repeats neither create nor start, and the next frame's log shows no start
    // either.
    child.SetActive(true);
    EXPECT_EQ(stage.Take(),
              "child.disable child.disable grandchild.disable child.enable child.enable grandchild.enable");
    // Marks the tree and tells it nothing yet. It still gets the updates of the next frame and
    // then ends: the disables from the top down, after them the destroys. The early order does not
    // count here, as top comes first.
    top.Destroy();
    EXPECT_EQ(stage.Take(), "");
    stage.engine.Step();
    EXPECT_EQ(stage.Take(),
              "child.update top.update child.update grandchild.update top.disable child.disable child.disable "
              "grandchild.disable top.destroy child.destroy child.destroy grandchild.destroy");
}

TEST(Lifecycle, AHookMaySilenceAddDestroyAndMoveWhatIsStillToCome) {
    struct Case {
        const char* what;
        const char* when;
        std::function<void(Actor& first, Actor& second)> act;
        const char* log;
    };
    // Both actors are switched on in one pass with first ahead of second, so what first does in a
    // hook reaches second before its create. Switched off, marked or destroyed there, second gets
    // no hook in this pass. An added component is created and enabled within the hook that adds
    // it, and first gets its own enable after that.
    const Case cases[] = {
        {"switches its own object off", "create", [](Actor& first, Actor&) { first.GetObject().SetActive(false); },
         "first.create second.create second.enable"},
        {"disables itself", "create", [](Actor& first, Actor&) { first.SetEnabled(false); },
         "first.create second.create second.enable"},
        {"silences the next", "enable", [](Actor&, Actor& second) { second.GetObject().SetActive(false); },
         "first.create first.enable"},
        {"marks the next", "enable", [](Actor&, Actor& second) { second.GetObject().Destroy(); },
         "first.create first.enable"},
        {"destroys the next", "enable", [](Actor&, Actor& second) { second.GetObject().DestroyNow(); },
         "first.create first.enable"},
        {"adds a component", "create", [](Actor& first, Actor&) { first.GetObject().Add<EarlyActor>(); },
         "first.create first.early create first.enable first.enable second.create second.enable"},
        {"throws", "create", [](Actor&, Actor&) { throw std::runtime_error("stage fright"); },
         "first.create first.enable second.create second.enable"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Stage stage;
        // The throwing case leaves this text in the engine's log. The pass goes on regardless, and
        // even first is enabled.
        stage.engine.AllowErrors("stage fright");
        SceneObject& top = SceneObject::Create("top");
        top.SetActive(false);
        Actor& first = stage.Place("first", top);
        Actor& second = stage.Place("second", top);
        first.when = c.when;
        first.act = [&] { c.act(first, second); };
        top.SetActive(true);
        EXPECT_EQ(stage.Take(), c.log);
    }
}

TEST(Lifecycle, WhatADyingObjectGivesAwayLivesOn) {
    for (const bool now : {false, true}) {
        Stage stage;
        SceneObject& pool = SceneObject::Create("pool");
        SceneObject& spawner = SceneObject::Create("spawner");
        Actor& giving = spawner.Add<Actor>();
        const Ref<SceneObject> effect = &stage.Place("effect", spawner).GetObject();
        giving.when = "disable";
        // Runs in the spawner's disable, before the pass gets to its children. The effect is then
        // out of the dying tree and gets no hook.
        giving.act = [&] { effect->SetParent(&pool); };
        stage.Take();
        if (now) {
            spawner.DestroyNow();
        } else {
            spawner.Destroy();
            EXPECT_TRUE(Scenes::FindObject("spawner"));
            Lifecycle::DestroyMarked();
        }
        EXPECT_FALSE(Scenes::FindObject("spawner"));
        EXPECT_TRUE(Scenes::FindObject("pool/effect"));
        EXPECT_EQ(stage.Take(), "spawner.disable spawner.destroy");
    }
}

TEST(Lifecycle, WhatIsDyingStaysOff) {
    struct Case {
        const char* what;
        std::function<void(Actor&, SceneObject& other)> act;
    };
    const Case cases[] = {
        {"moves away", [](Actor& actor, SceneObject& other) { actor.GetObject().SetParent(&other); }},
        {"switches off and on",
         [](Actor& actor, SceneObject&) {
             actor.GetObject().SetActive(false);
             actor.GetObject().SetActive(true);
         }},
        {"enables itself",
         [](Actor& actor, SceneObject&) {
             actor.SetEnabled(false);
             actor.SetEnabled(true);
         }},
    };
    for (const Case& c : cases) {
        for (const bool componentAlone : {false, true}) {
            SCOPED_TRACE(c.what);
            Stage stage;
            SceneObject& other = SceneObject::Create("other");
            Actor& actor = SceneObject::Create("a").Add<Actor>();
            stage.engine.Step();
            stage.Take();
            // Act runs inside the disable that dying brings. Were the actor enabled again, the log
            // would show it, and a second disable would call act once more.
            actor.when = "disable";
            actor.act = [&] { c.act(actor, other); };
            // When the component alone dies its object lives on, so the step below also shows that
            // a dead component gets no more updates.
            componentAlone ? actor.DestroyNow() : actor.GetObject().DestroyNow();
            EXPECT_EQ(stage.Take(), "a.disable a.destroy");
            stage.engine.Step();
            EXPECT_EQ(stage.Take(), "");
        }
    }
}

TEST(Lifecycle, WhatIsPutBelowADeadObjectDiesWithIt) {
    Stage stage;
    SceneObject& dead = SceneObject::Create("dead");
    SceneObject& living = SceneObject::Create("living");
    // Keeps dead usable after DestroyNow, for the three ways of putting something below it:
    // create, copy and move.
    const Pin pin(&dead);
    dead.DestroyNow();
    EXPECT_TRUE(SceneObject::Create("late", &dead).IsDead());
    EXPECT_TRUE(living.Copy(&dead).IsDead());
    living.SetParent(&dead);
    EXPECT_TRUE(living.IsDead());
}

TEST(Lifecycle, TheLastChildTakesItsParentAlongInTheSameFrame) {
    Stage stage;
    SceneObject& group = SceneObject::Create("group");
    Actor& bubble = stage.Place("bubble", group);
    const Ref<SceneObject> ref = &group;
    bubble.when = "destroy";
    // Marks the group while marked objects are being destroyed. The pass has to take in what is
    // added meanwhile, or the group would outlast this frame.
    bubble.act = [&] { group.Destroy(); };
    bubble.GetObject().Destroy();
    stage.engine.Step();
    EXPECT_FALSE(ref);
}

TEST(Lifecycle, UnloadingASceneEndsItsObjectsButNotThoseThatSurvive) {
    Stage stage;
    Scene& town = Scenes::Create("town");
    SceneObject& house = SceneObject::Create("house");
    stage.Place("cat", house);
    SceneObject& music = SceneObject::Create("music");
    music.Add<Actor>();
    music.SurviveSceneLoads();
    stage.engine.Step();
    stage.Take();
    // The unloaded objects still get the update of the next frame before they end. The house has
    // no Actor and stays silent.
    Scenes::Unload(town);
    Scenes::Create("island");
    stage.engine.Step();
    EXPECT_EQ(stage.Take(), "cat.update music.update cat.disable cat.destroy");
    EXPECT_EQ(Scenes::Active()->Name(), "island");
    EXPECT_TRUE(Scenes::FindObject("music"));
}

TEST(Lifecycle, SearchesGoDepthFirstAndTellWhatIsOff) {
    Stage stage;
    SceneObject& top = SceneObject::Create("top");
    Actor& hidden = stage.Place("hidden", top);
    Actor& deep = stage.Place("deep", hidden.GetObject());
    Actor& last = stage.Place("last", top);
    hidden.GetObject().SetActive(false);
    // Depth first the order is hidden, deep, last. Deep is active itself but lies below hidden, so
    // without Search::All the first match is last.
    EXPECT_EQ(top.FindBelow<Actor>(), &last);
    EXPECT_EQ(top.FindBelow<Actor>(Search::All), &hidden);
    EXPECT_EQ(Scenes::FindFirst<Actor>(), &last);
    EXPECT_EQ(Scenes::FindAll<Component>(Search::All).size(), 3u);
    EXPECT_EQ(Scenes::FindAll<Actor>(Search::All)[1], &deep);
    EXPECT_EQ(deep.GetObject().FindAbove<Actor>(Search::All), &deep);
    EXPECT_EQ(Scenes::FindObject("top/hidden/deep"), &deep.GetObject());
}

TEST(SceneObject, KeepsItsPlaceInTheWorldWhenItChangesItsParent) {
    TestEngine engine;
    SceneObject& cart = SceneObject::Create("cart");
    cart.SetLocalPosition({10, 0, 5});
    cart.SetLocalRotation(Quaternion::Euler({0, 90, 0}));
    cart.SetLocalScale({2, 2, -2});
    SceneObject& sack = SceneObject::Create("sack");
    sack.SetPosition({1, 2, 3});
    sack.SetParent(&cart);
    EXPECT_EQ(sack.Position(), (Vec3{1, 2, 3}));
    EXPECT_NEAR(sack.Scale().x, 1, 1e-5);
    cart.SetLocalPosition({11, 0, 5});
    EXPECT_EQ(sack.Position(), (Vec3{2, 2, 3}));
    // The local numbers are kept and now count in the world. As the cart doubles heights, the
    // sack's local height was 1, so it drops from 2 to 1.
    sack.SetParent(nullptr, SceneObject::Keep::LocalPlace);
    EXPECT_FALSE(sack.Position() == (Vec3{2, 2, 3}));
    EXPECT_THROW(cart.SetParent(&cart), std::logic_error);
}

}  // namespace
}  // namespace Engine
