/*
 * Runs the obstacle generators in step with the loaded player. `Load` and `Unload` pass the player
 * on to each generator, and `currentLoaded` remembers whose obstacles exist, so that they are
 * unloaded before another player is loaded or the generators are destroyed. `IObstacleGenerator`
 * also gives its subclasses the means to place and size an obstacle.
 */
#include "world/navigation/MapObstacles.h"

#include "player/profile/Player.h"

namespace Tolvar::SDK {

void MapObstacles::IObstacleGenerator::Describe(TypeBuilder<IObstacleGenerator>& type) {
    type.Name("Tolvar.SDK.World.MapObstacleGenerator").Field("obstaclePrefab", &IObstacleGenerator::obstaclePrefab);
}

NavObstacle& MapObstacles::IObstacleGenerator::AddObstacle(SceneObject& parent, Vec3 size) const {
    SceneObject& object =
        obstaclePrefab ? obstaclePrefab->Spawn({.parent = &parent}) : SceneObject::Create("obstacle", &parent);
    object.SetLocalPosition({});
    object.SetRotation({});
    auto& obstacle = object.FindOrAdd<NavObstacle>();
    Resize(obstacle, size);
    return obstacle;
}

void MapObstacles::IObstacleGenerator::Resize(NavObstacle& obstacle, Vec3 size) {
    constexpr float SizeYPadding = 0.05f;
    size.y += SizeYPadding;
    // The box is raised by half its height so that it stands on the object's origin: a height of 2
    // becomes 2.05, with the centre at 1.025.
    obstacle.SetBox({0, size.y / 2, 0}, size);
}

void MapObstacles::Describe(TypeBuilder<MapObstacles>& type) {
    type.Name("Tolvar.SDK.World.MapObstacles").Base<Component>().Field("generators", &MapObstacles::generators);
}

void MapObstacles::OnCreate() {
    // Empty entries go first, because the loops call each generator without a check.
    std::erase(generators, Shared<IObstacleGenerator>());
    for (const Shared<IObstacleGenerator>& generator : generators) generator->OnCreate();
    Player::OnAfterLoaded.Add<&MapObstacles::Load>(this);
    Player::OnUnload.Add<&MapObstacles::Unload>(this);
    const Ref<Player> player = Player::Current();
    // A player who is already this far may have raised `OnAfterLoaded` before the line above
    // subscribed.
    if (player && player->LoadingPhase() >= Player::LoadPhase::AfterLoad) Load(*player);
}

void MapObstacles::OnDestroy() {
    if (currentLoaded) Unload(*currentLoaded);
    for (const Shared<IObstacleGenerator>& generator : generators) generator->OnDestroy();
}

void MapObstacles::Load(Player& player) {
    if (currentLoaded) Unload(*currentLoaded);
    currentLoaded = &player;
    for (const Shared<IObstacleGenerator>& generator : generators) generator->Load(player);
}

void MapObstacles::Unload(Player& player) {
    // This also ignores a second unload, since `currentLoaded` is null by then.
    if (currentLoaded != &player) return;
    for (const Shared<IObstacleGenerator>& generator : generators) generator->Unload(player);
    currentLoaded = nullptr;
}

}  // namespace Tolvar::SDK
