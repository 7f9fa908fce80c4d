/*
 * Finds routes over the graph of scenes and picks the exit that starts such a route. FindPath
 * searches the configured connections; PathfindNext gives it the main scene, takes the first step
 * of the result and looks that name up among the exits enabled at the moment. Each exit enters
 * itself in two static containers in OnEnable and leaves them in OnDisable, so the lookup relies
 * on these calls coming in pairs.
 */
#include "player/scenes/SceneConnections.h"

#include <algorithm>

#include "core/config/SceneData.h"

namespace Tolvar::SDK {

void SceneConnectionSettings::Describe(TypeBuilder<SceneConnectionSettings>& type) {
    type.Name("Tolvar.SDK.SceneConnectionSettings")
        .Base<Asset>()
        .Field("connections", &SceneConnectionSettings::connections);
}

void SceneConnectionSettings::SceneConnection::Describe(TypeBuilder<SceneConnection>& type) {
    type.Field("from", &SceneConnection::From).Field("to", &SceneConnection::To);
}

std::vector<std::string> SceneConnectionSettings::FindConnected(const std::string& scene) const {
    std::vector<std::string> neighbours;
    // A scene that is joined twice appears twice; FindPath drops the repeat when it fills its map.
    for (auto connection = connections.rbegin(); connection != connections.rend(); ++connection) {
        if (connection->From == scene) neighbours.push_back(connection->To);
        if (connection->To == scene) neighbours.push_back(connection->From);
    }
    return neighbours;
}

// A breadth-first search. Each level is expanded from its last scene to its first, which decides between equal ways.
std::optional<SceneConnectionSettings::Path> SceneConnectionSettings::FindPath(const std::string& start,
                                                                               const std::string& target) const {
    if (start == target || start.empty() || target.empty()) return std::nullopt;
    // Serves both as the visited set and as the way back, since each scene keeps the one it was
    // first reached from. With the connections A-B, A-C, B-D and C-D, A yields the level C, B; B
    // is expanded first and becomes the parent of D, so the way from A is B, D.
    std::map<std::string, std::string> parents{{start, ""}};
    for (std::vector<std::string> level{start}; !parents.contains(target);) {
        // Everything reachable has been visited without meeting the target.
        if (level.empty()) return std::nullopt;
        const std::vector<std::string> expanded = std::exchange(level, {});
        for (auto scene = expanded.rbegin(); scene != expanded.rend(); ++scene) {
            for (const std::string& neighbour : FindConnected(*scene)) {
                if (parents.emplace(neighbour, *scene).second) level.push_back(neighbour);
            }
        }
    }
    Path path;
    // Walks back from the target, so the list has to be reversed afterwards. As start and target
    // differ, it holds at least one scene, which PathfindNext relies on when it takes the front.
    for (std::string scene = target; scene != start; scene = parents.at(scene)) path.Scenes.push_back(scene);
    std::ranges::reverse(path.Scenes);
    return path;
}

void SceneConnectionData::Describe(TypeBuilder<SceneConnectionData>& type) {
    type.Name("Tolvar.SDK.SceneConnectionData")
        .Base<Component>()
        .Field("sceneNameDefault", &SceneConnectionData::sceneNameDefault)
        .Field("scenes", &SceneConnectionData::scenes);
}

void SceneConnectionData::ConditionedScene::Describe(TypeBuilder<ConditionedScene>& type) {
    type.Field("Condition", &ConditionedScene::Condition).Field("SceneName", &ConditionedScene::SceneName);
}

SceneConnectionData::Exits SceneConnectionData::GetConnections(const std::string& scene) {
    // A plain index would add an empty entry for each unknown name.
    const auto found = scene2Connections.find(scene);
    return found != scene2Connections.end() ? found->second : Exits();
}

Ref<SceneConnectionData> SceneConnectionData::PathfindNext(const std::string& target) {
    const Ref<Scene> start = SceneData::GetMainScene();
    // Without a main scene the name is empty, for which FindPath returns nothing.
    const auto path = SceneConnectionSettings::Instance().FindPath(start ? start->Name() : "", target);
    if (!path) return nullptr;
    const std::string& next = path->Scenes.front();
    const Exits exits = GetConnections(next);
    for (const Ref<SceneConnectionData>& exit : exits) {
        if (std::ranges::count(exit->GetAllScenes(Destinations::OnlyAvailable), next) > 0) return exit;
    }
    // No exit leads there under the present conditions, so the first enabled one that could do so
    // is returned.
    return exits.empty() ? nullptr : exits.front();
}

const std::string& SceneConnectionData::SceneName() const {
    const auto found = std::ranges::find_if(scenes, &ConditionedScene::IsAvailable);
    return found != scenes.end() ? found->SceneName : sceneNameDefault;
}

std::vector<std::string> SceneConnectionData::GetAllScenes(Destinations which) const {
    std::vector<std::string> names;
    if (!sceneNameDefault.empty()) names.push_back(sceneNameDefault);
    for (const ConditionedScene& scene : scenes) {
        // The default is already listed; a repeat would make OnEnable enter this exit twice under
        // one name.
        if (scene.SceneName.empty() || scene.SceneName == sceneNameDefault) continue;
        if (which == Destinations::All || scene.IsAvailable()) names.push_back(scene.SceneName);
    }
    return names;
}

void SceneConnectionData::OnEnable() {
    for (const ConditionedScene& scene : scenes) {
        if (scene.Condition) scene.Condition->Init();
    }
    connections.emplace_back(this);
    // Indexed under all destinations, so a condition that changes later needs no update here;
    // PathfindNext checks availability when it is asked.
    for (const std::string& name : GetAllScenes(Destinations::All)) scene2Connections[name].emplace_back(this);
}

void SceneConnectionData::OnDisable() {
    std::erase(connections, Ref(this));
    // Goes through all names and removes each copy of this exit, even if two conditioned entries
    // share a name. The emptied lists stay in the map.
    for (auto& [name, exits] : scene2Connections) std::erase(exits, Ref(this));
    for (const ConditionedScene& scene : scenes) {
        if (scene.Condition) scene.Condition->DeInit();
    }
}

}  // namespace Tolvar::SDK
