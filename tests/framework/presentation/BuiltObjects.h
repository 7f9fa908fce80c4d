#pragma once

#include "core/Core.h"
#include "engine/assets/TestContent.h"
#include "presentation/Types.h"

namespace Tolvar::SDK {

/// A fixture for objects built from content JSON.
class BuiltObjects : public testing::Test {
protected:
    BuiltObjects() {
        RegisterPresentationTypes();
        Scenes::Create("scene");
    }

    /// Builds an object from JSON, which must be free of errors.
    SceneObject& Build(const std::string& object) {
        const std::string id = "object" + std::to_string(count++);
        content.Write(id + ".json", R"({"object": )" + object + "}");
        SceneObject& built = Assets::Get<Template>(id)->Spawn();
        EXPECT_EQ(content.engine.TakeLog(), "");
        return built;
    }
    void Step(int frames = 1, double seconds = 1.0 / 64) { content.engine.Step(frames, seconds); }

    TestContent content;

private:
    int count = 0;
};

}  // namespace Tolvar::SDK
