#pragma once

#include "engine/assets/TestContent.h"
#include "units/Types.h"
#include "units/walking/Unit.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

/// A fixture with four places in a row, ten units apart, paths defined by the test, and a camera that looks along z.
class TestYard : public TestContent {
public:
    /// Each path is written as "AB" (two-way), "A>B" (one-way) or "A~B" (along).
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
    /// Returns the place with this letter, or null for a space.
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
