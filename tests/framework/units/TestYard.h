#pragma once

#include "engine/assets/TestContent.h"
#include "units/Types.h"
#include "units/walking/Unit.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

/// Four places in a row, ten steps apart, with ways between them that the test draws, and a camera that looks along z.
class TestYard : public TestContent {
public:
    /// Ways such as "AB" both ways, "A>B" one way, "A~B" along.
    explicit TestYard(const std::vector<std::string>& ways = {}) {
        RegisterUnitTypes();
        std::string path;
        for (const std::string& way : ways) {
            const char* type = way[1] == '>' ? "OneWay" : way[1] == '~' ? "MoveAlong" : "Normal";
            path += fmt::format(R"({}{{"Type": "{}", "Start": "#{}", "End": "#{}"}})", path.empty() ? "" : ",", type,
                                way.front(), way.back());
        }
        std::string places;
        for (int i = 0; i < 4; ++i) {
            places += fmt::format(R"(, {{"name": "{0}", "position": [{1}, 0, 0], "components": [
                {{"type": "UnitPathPosition", "key": "{0}", "Wait": [1, 1]}}]}})",
                                  "ABCD"[i], i * 10);
        }
        Write("scenes/yard.json",
              R"({"object": {"children": [
                  {"name": "camera", "tag": "MainCamera", "components": [{"type": "Camera"}]},
                  {"name": "path", "components": [{"type": "UnitPathMono", "Path": {"WalkPath": [)" +
                  path + "]}}]}" + places + "]}}");
        Scenes::Load("yard");
        EXPECT_EQ(engine.TakeLog(), "");
    }

    static const Shared<UnitPath>& Path() { return Scenes::FindFirst<UnitPathMono>()->Path; }
    /// By its letter; none for a blank.
    static Ref<UnitPathPosition> Place(char letter) {
        const Ref<SceneObject> object = Scenes::FindObject("yard/" + std::string(1, letter));
        return object ? object->Find<UnitPathPosition>() : nullptr;
    }
    static std::string Names(const UnitPath::Places& places) {
        std::string names;
        for (const Ref<UnitPathPosition>& place : places) names += place->Name();
        return names;
    }
    void StepSeconds(double seconds) { engine.Step(static_cast<int>(seconds * 64)); }
};

}  // namespace Tolvar::SDK
