/*
 * Plays lessons built from JSON stages and checks which entities and scene objects they end up
 * with as targets, and how these limit taps. The helpers only produce the JSON text of a stage;
 * Lesson makes a playable lesson from a list of them. Begin runs on until a stage has to wait, so
 * a lesson without such a stage is over when Begin returns. The journal shows the progress: "+a"
 * when stage a begins, "-a" when it ends.
 */
#include "entities/map/ComponentMapObject.h"
#include "presentation/behaviours/DynamicTarget.h"
#include "progression/TestStages.h"

namespace Tolvar::SDK {

namespace {

class TargetStagesTest : public testing::Test, public TestStages {
protected:
    // House and mill lie in the "buildings/" group and so share its category; the tree stands
    // outside it. That lets a selection by category be told from one by name.
    TargetStagesTest()
        : TestStages(R"({"buildings/": {"settings": {"category": "buildings"},
            "house": {"id": 1, "view": "views/house", "components": {"MAP": {}}},
            "mill": {"id": 2, "view": "views/house", "components": {"MAP": {}}}}, "tree": {"id": 5, "view": "views/tree"}})") {
    }

    static std::string Select(const std::string& fields) { return Stage("TutorialActionSetTarget", "select", fields); }
    static std::string Store(const std::string& action) {
        return Stage("TutorialActionTargetsStore", action, R"("Slot": 2, "Action": ")" + action + '"');
    }
    // Entities come before UI objects, each name followed by a space, so the expected strings end
    // in a space too. A UI reference may be null and gives "none"; an entity is read without a
    // check and has to be alive.
    static std::string TargetsOf(Tutorial& lesson) {
        std::string names;
        for (const Ref<EntityBase>& entity : lesson.TargetLists().Entities) names += entity->Name() + " ";
        for (const Ref<SceneObject>& object : lesson.TargetLists().UI)
            names += (object ? object->Name() : "none") + " ";
        return names;
    }
};

TEST_F(TargetStagesTest, ChooseStoreAndTrimTargets) {
    // This is the ID of the entity on the map, which "ByID" looks for, and not the record's ID 2.
    const int id = Make("mill").ID();
    Make("house");
    EntityBase& tree = Make("tree");
    // The tree is the one target that the stage for unclickable targets has to drop.
    tree.GetData<ComponentMapObjectData>()->IsClickableSet(&tree, false, 0);
    SceneObject::Create("ok", &SceneObject::Create("panel"));
    const std::string all = Select(R"("data": ["tree", 1, "mill", 99])");
    // Names and record IDs can be mixed: "tree", 1, "mill", 99 gives tree, house and mill, and the
    // unknown 99 is left out. The mill was made before the house, so the reversed category gives
    // "house mill ". Dropping secondary targets keeps the first. Replace stores the tree, Add
    // appends it again, and Load brings back both. A lone Load clears the list, since what the
    // lesson before it stored doesn't carry over. Targets chosen in a prefab with private storage
    // don't reach the lesson, and a UI path that isn't found stays as a null entry.
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{all}, "tree house mill "},
        {{Select(R"("Type": "ByCategory", "data": ["buildings"], "Order": "Reversed")")}, "house mill "},
        {{Select(fmt::format(R"("Type": "ByID", "data": [{}, 999])", id))}, "mill "},
        {{all, Stage("TutorialActionDropSecondaryTargets", "drop")}, "tree "},
        {{all, Stage("TutorialActionDropUnclikable", "drop")}, "house mill "},
        {{all, Stage("TutorialActionClearTarget", "clear")}, ""},
        {{Select(R"("data": ["tree"])"), Store("Replace"), Store("Add"), Store("Load")}, "tree tree "},
        {{all, Store("Load")}, ""},
        {{Stage("TutorialPrefab", "own", R"("privateTargetStorage": true)", {all})}, ""},
        {{Stage("TutorialActionSetUITarget", "ui", R"("objectPath": ["panel/ok", "panel/no"])")}, "ok none "},
    };
    for (const auto& [stages, targets] : cases) {
        SCOPED_TRACE(stages.back());
        Tutorial& lesson = Lesson(stages);
        lesson.Begin();
        EXPECT_FALSE(lesson.IsPlaying());
        // The targets are read after the lesson is over, so its end must not clear the lists.
        EXPECT_EQ(TargetsOf(lesson), targets);
    }
}

TEST_F(TargetStagesTest, OnlyTargetsCanBeTappedAndATapContinues) {
    EntityBase &house = Make("house"), &mill = Make("mill");
    Step(3);
    // The lock forbids every tap, the selection makes an exception for the house, and the wait
    // suspends that exception for its one second.
    Tutorial& lesson = Lesson({Stage("TutorialActionCtrl", "lock"), Select(R"("data": ["house"])"),
                               Stage("TutorialActionWait", "wait", R"("Seconds": 1, "TemporaryRemoveTargets": true)"),
                               Stage("TutorialStageClickEntity", "tap", R"("HighPriority": true)"), Waiting("a")});
    const auto canTap = [](const EntityBase& entity) {
        Ref<SceneObject> object = entity.ViewGameObject();
        return GameCamera::CheckClickAllowed(object, false);
    };
    lesson.Begin();
    EXPECT_FALSE(canTap(house));
    // Three steps of half a second outlast the wait. The exception is back and the click stage has
    // begun.
    Step(3, 0.5);
    EXPECT_TRUE(canTap(house));
    EXPECT_FALSE(canTap(mill));

    const auto place = house.GetData<ComponentMapObjectData>();
    int ordinaryTaps = 0;
    // With high priority the lesson takes the first tap for itself: it goes on to stage a and this
    // listener isn't called. The second tap finds the click stage over and is an ordinary one.
    place->OnSelectSecond.Add(&lesson, [&] { ++ordinaryTaps; });
    place->OnObjectSelect();
    EXPECT_EQ(TakeJournal(), "+a");
    EXPECT_EQ(ordinaryTaps, 0);
    place->OnObjectSelect();
    EXPECT_EQ(ordinaryTaps, 1);
}

TEST_F(TargetStagesTest, ASelectionFollowsTheTownUntilTheRunEnds) {
    Tutorial& lesson = Lesson({Select(R"("data": ["house"], "AutoUpdate": true)"), Waiting("a")});
    // No house exists yet, so the selection starts out empty and is filled only by its updates.
    lesson.Begin();
    EntityBase& first = Make("house");
    Make("house");
    EXPECT_EQ(TargetsOf(lesson), "house house ");
    first.Destroy();
    EXPECT_EQ(TargetsOf(lesson), "house ");
    // Stopping ends the updates but keeps the list: the surviving house stays in it and the third
    // one isn't added.
    lesson.Stop();
    Make("house");
    EXPECT_EQ(TargetsOf(lesson), "house ");
}

TEST_F(TargetStagesTest, WaitForANamedTargetToAppearAndGo) {
    Tutorial& lesson = Lesson({Stage("TutorialActionSetTargetDynamic", "find"), Instant("a"),
                               Stage("TutorialConditionTargetActive", "gone", R"("inverted": true)"), Instant("b"),
                               Stage("TutorialConditionTargetNumber", "two", R"("CountUITargets": true, "Value": 2)")});
    lesson.Begin();
    EXPECT_EQ(TakeJournal(), "");
    SceneObject& button = SceneObject::Create("button");
    button.Add<DynamicTarget>();
    Step();
    EXPECT_EQ(TakeJournal(), "+a-a");
    EXPECT_EQ(TargetsOf(lesson), "button ");
    button.SetActive(false);
    Step();
    EXPECT_EQ(TakeJournal(), "+b-b");
    // The last stage counts one UI target, the button, but needs two.
    EXPECT_TRUE(lesson.IsPlaying());
}

TEST_F(TargetStagesTest, WaitForAllTargetsUnlessAnyIsFine) {
    SceneObject::Create("one");
    SceneObject& other = SceneObject::Create("other");
    other.SetActive(false);
    // Both lessons run side by side. The first needs each target active and is held up by the
    // inactive one; the second leaves the field out and gets the default, for which one active
    // target is enough.
    for (const auto& [name, fields] : {std::pair{"all", R"("AnyIsFine": false)"}, {"any", ""}}) {
        Lesson({Stage("TutorialActionSetUITarget", "select", R"("objectPath": ["one", "other"])"),
                Stage("TutorialConditionTargetActive", "wait", fields), Instant(name)})
            .Begin();
    }
    EXPECT_EQ(TakeJournal(), "+any-any");
    other.SetActive(true);
    Step();
    EXPECT_EQ(TakeJournal(), "+all-all");
}

}  // namespace

}  // namespace Tolvar::SDK
