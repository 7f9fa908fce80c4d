/*
 * Builds a small town and plays lessons put together from stage descriptions. Do names and
 * describes one stage, Play wraps such stages between two waiting ones and starts them, and
 * IsThrough tells whether the lesson has arrived at the last.
 */
#pragma once

#include "engine/drawing/Camera.h"
#include "entities/map/ComponentMapObject.h"
#include "progression/TestQuests.h"
#include "tutorial/Types.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

/// A town with a map, a camera and two bakeries, which are the entity targets of every lesson.
class TestLessons : public TestQuests {
public:
    static constexpr const char* Bakeries = R"({"buildings/": {
        "settings": {"category": "buildings"},
        "bakery": {"id": 1, "view": "views/house", "components": {"MAP": {"size": [1, 2, 1]}, "JOB": {
            "recipeList": [{"item": "items#bread", "time": 300}], "queueSlotsBasic": 2, "queueSlotsMax": 4}}},
        "tree": {"id": 2, "view": "views/tree"}}})";

    TestLessons() : TestQuests(Bakeries, RegisterTutorialTypes) {
        Write("NodeCheckers.json", R"({"type": "NodeCheckers", "all": [{"type": "NodeCheckerFree"}]})");
        Write("MapSettings.json", R"({"type": "MapSettings", "tagSettings": {"Normal": {}}})");
        SceneObject& eye = SceneObject::Create("camera");
        eye.SetTag("MainCamera");
        // The camera stands 28.28 high and as far from the origin along the ground (the root of
        // 20² + 20²), so at 45 degrees down it looks at the origin.
        eye.SetPosition({-20, 28.28f, -20});
        eye.SetRotation(Quaternion::Euler({45, 45, 0}));
        eye.Add<Camera>();
        eye.Add<GameCamera>();
        Fill(SceneObject::Create("map").Add<Map>(), R"({"size": [20, 20]})");
        Step();
        first = &Make("bakery", {2, 0, 2});
        second = &Make("bakery", {6, 0, 2});
        Step(3);
    }

    static std::string Do(const std::string& type, const std::string& fields = "") {
        // The counter is shared by all fixtures of the process, so no two stages made here get the
        // same name.
        static int stages = 0;
        return Stage(type, "stage" + std::to_string(++stages), fields);
    }
    /// Begins a lesson that runs `stages` and then waits until it is stopped.
    Tutorial& Play(std::vector<std::string> stages) {
        // While "start" waits, the targets can be set before the first stage under test runs.
        // "end" keeps the lesson alive afterwards, so a test can look at changes that are undone
        // when a lesson stops.
        stages.insert(stages.begin(), Waiting("start"));
        stages.push_back(Waiting("end"));
        Tutorial& lesson = Lesson(stages);
        lesson.Begin();
        lesson.TargetLists().Entities = {first, second};
        lesson.TargetLists().UI = widgets;
        Named(lesson, "start").Complete();
        return lesson;
    }
    Tutorial& Play(const char* type, const std::string& fields = "") { return Play(std::vector{Do(type, fields)}); }
    // A lesson without a current stage does not count as through.
    static bool IsThrough(const Tutorial& lesson) { return lesson.Stage() && lesson.Stage()->name() == "end"; }

    SceneObject& Spawn(const std::string& object) {
        const std::string id = "object" + std::to_string(++objects);
        Write(id + ".json", R"({"object": )" + object + "}");
        return Assets::Get<Template>(id)->Spawn();
    }
    // Sixteen steps make a second, so 2.5 seconds are 40 steps. What is left below a sixteenth is
    // cut off.
    void RunFor(double seconds) { Step(static_cast<int>(seconds * 16), 1.0 / 16); }

    Ref<EntityBase> first, second;
    std::vector<Ref<SceneObject>> widgets;  // the interface targets of later lessons

private:
    int objects = 0;
};

}  // namespace Tolvar::SDK
