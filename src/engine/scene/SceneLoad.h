#pragma once

#include "engine/assets/BackgroundLoad.h"
#include "engine/assets/ContentLoad.h"
#include "engine/scene/Scene.h"

namespace Engine {

/// A scene load in progress.
class SceneLoad final : public BackgroundLoad {
public:
    SceneLoad(std::string_view name, Scenes::Others others);
    ~SceneLoad() override;

    /// Returns the scene, which is empty until loading ends, or none if it doesn't exist.
    Ref<Scene> GetScene() const { return scene; }
    double Progress() const override { return IsOver() ? 1 : progress; }

private:
    friend class Scenes;

    State Advance() override;
    void Finish() {
        while (Advance() != State::Over) continue;
    }

    Ref<Scene> scene;
    Scenes::Others others;
    ContentLoad load;
    AssetEntry* asset = nullptr;
    bool isStarted = false;
    double progress = 0;
};

}  // namespace Engine
