#pragma once

#include <map>
#include <optional>

#include "core/config/DataManager.h"
#include "core/runtime/Condition.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// The graph of the scenes between which the player can travel.
class SceneConnectionSettings final : public Settings<SceneConnectionSettings> {
public:
    static void Describe(TypeBuilder<SceneConnectionSettings>& type);

    /// Joins two scenes in both directions.
    struct SceneConnection {
        static void Describe(TypeBuilder<SceneConnection>& type);

        std::string From, To;
    };
    struct Path {
        std::vector<std::string> Scenes;  // in travel order, without the start and with the target last
    };

    /// Returns the neighbours of `scene`, from the last connection to the first.
    std::vector<std::string> FindConnected(const std::string& scene) const;
    /// Returns the shortest way, or nothing if there is none, a name is empty or both are the same.
    std::optional<Path> FindPath(const std::string& start, const std::string& target) const;

private:
    std::vector<SceneConnection> connections;
};

/// Marks an exit, such as a door or a ferry, and names the scenes that it leads to.
class SceneConnectionData final : public Component {
public:
    static void Describe(TypeBuilder<SceneConnectionData>& type);

    struct ConditionedScene {
        static void Describe(TypeBuilder<ConditionedScene>& type);
        bool IsAvailable() const { return !Condition || Condition->IsTrue(); }

        Shared<ICondition> Condition;
        std::string SceneName;
    };
    enum class Destinations { All, OnlyAvailable };
    using Exits = std::vector<Ref<SceneConnectionData>>;

    /// Returns the enabled exits in the order in which they were enabled.
    static const Exits& Connections() { return connections; }
    /// Returns the enabled exits that can lead to `scene`, by default or under a condition.
    static Exits GetConnections(const std::string& scene);
    /// Returns the exit of the main scene that leads towards `target`, or none.
    static Ref<SceneConnectionData> PathfindNext(const std::string& target);

    /// Returns the first available conditioned scene, or else the default one.
    const std::string& SceneName() const;
    /// Returns the default scene, followed by the other conditioned ones.
    std::vector<std::string> GetAllScenes(Destinations which) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline Exits connections;
    static inline std::map<std::string, Exits> scene2Connections;

    std::string sceneNameDefault;
    std::vector<ConditionedScene> scenes;  // in order of priority
};

}  // namespace Tolvar::SDK
