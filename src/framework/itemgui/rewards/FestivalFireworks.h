#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

/// A firework show over the interface. Its object is active only during the show.
class FestivalFireworks final : public Component {
public:
    static void Describe(TypeBuilder<FestivalFireworks>& type);

    /// Finds the component in the interface and opens it.
    static void Play();
    /// Starts the show, unless TryOpen refuses.
    void Open();
    /// Returns false during the first five seconds of a scene.
    static bool TryOpen();
    void Close() { GetObject().SetActive(false); }
    /// Returns a random local position for a firework.
    static Vec2 NewFireworkTransform();

    void OnCreate() override { instance = this; }

private:
    Routine<> Show();

    static constinit Ref<FestivalFireworks> instance;

    std::vector<Ref<Template>> fireworkPrefab;
    int fireworkCount = 0;
    std::vector<Ref<SceneObject>> fireworks;  // reused by later shows
};

}  // namespace Tolvar::SDK
