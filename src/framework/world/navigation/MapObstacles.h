#pragma once

#include <unordered_map>
#include <vector>

#include "core/Core.h"
#include "engine/assets/Template.h"
#include "engine/navigation/NavObstacle.h"

namespace Tolvar::SDK {

class Player;

/// Runs the generators that keep navigation obstacles on buildings and locked land while a player is loaded.
class MapObstacles final : public Component {
public:
    static void Describe(TypeBuilder<MapObstacles>& type);

    class IObstacleGenerator : public Counted {
    public:
        static void Describe(TypeBuilder<IObstacleGenerator>& type);

        virtual void OnCreate() {}
        virtual void OnDestroy() {}
        virtual void Load(Player& player) = 0;
        virtual void Unload(Player& player) = 0;

    protected:
        /// Creates an unrotated obstacle that stands on the position of `parent` and moves with it.
        NavObstacle& AddObstacle(SceneObject& parent, Vec3 size) const;
        static void Resize(NavObstacle& obstacle, Vec3 size);

    private:
        Ref<Template> obstaclePrefab;  // Optional; the default is an object with only an obstacle.
    };

    void OnCreate() override;
    void OnDestroy() override;

private:
    void Load(Player& player);
    void Unload(Player& player);

    std::vector<Shared<IObstacleGenerator>> generators;
    Ref<Player> currentLoaded;
};

/// The base of generators that keep at most one obstacle for each target.
template<class Target>
class MapObstacleGenerator : public MapObstacles::IObstacleGenerator {
public:
    using Obstacles = std::unordered_map<Ref<Target>, Ref<NavObstacle>>;

    size_t Count() const { return existing.size(); }
    const Obstacles& GetObstacles() const { return existing; }
    /// Returns the target's obstacle, or null.
    Ref<NavObstacle> GetObstacle(const Ref<Target>& target) const {
        const auto found = existing.find(target);
        return found != existing.end() ? found->second : nullptr;
    }

    /// Creates the target's obstacle if `isWanted` and it has none, or removes it otherwise.
    void UpdateObstacle(Target& target, bool isWanted) {
        Ref<NavObstacle> obstacle = GetObstacle(&target);
        if (isWanted && !obstacle && AllowObstacle(target)) obstacle = CreateObstacle(target);
        if (isWanted && obstacle) {
            existing[&target] = obstacle;
            return;
        }
        if (obstacle) obstacle->GetObject().Destroy();
        existing.erase(&target);
    }

protected:
    virtual bool AllowObstacle(const Target&) const { return true; }
    /// Returns the new obstacle, or null if the target can't have one now.
    virtual Ref<NavObstacle> CreateObstacle(Target& target) = 0;

private:
    Obstacles existing;
};

}  // namespace Tolvar::SDK
