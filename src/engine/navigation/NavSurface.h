#pragma once

#include "engine/navigation/NavMesh.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Holds a navigation mesh and offers it to queries while it is enabled. It keeps the mesh in step with the obstacles.
/// If several surfaces serve one agent type, queries use the one that was enabled last.
class NavSurface final : public Component {
public:
    static void Describe(TypeBuilder<NavSurface>& type);

    /// The number of tiles that are built in one frame, which bounds the frame's length.
    static constexpr int TilesPerFrame = 4;

    /// Returns the mesh that queries for `agentType` use, or null.
    static NavMesh* LiveMesh(int agentType);

    int AgentType() const { return agentType; }
    /// Returns the area of ground that belongs to no particular area.
    int DefaultArea() const { return defaultArea; }

    /// Returns a mesh that isn't used until it is passed to `SetData`. From then on, a few of its tiles are built in
    /// each frame. The first query builds those that are still missing.
    Shared<NavMesh> Build(std::span<const NavBox> boxes) const;
    /// Returns a mesh when all its tiles have been built, a few in each frame.
    Routine<Shared<NavMesh>> BuildGradually(std::vector<NavBox> boxes);

    const Shared<NavMesh>& Data() const { return data; }
    void SetData(Shared<NavMesh> mesh) { data = std::move(mesh); }

    void OnEnable() override { live.push_back(this); }
    void OnDisable() override { std::erase(live, this); }
    void OnLateUpdate() override;

private:
    static inline std::vector<NavSurface*> live;

    int agentType = 0, defaultArea = 0;
    float agentRadius = NavMesh::Settings().agentRadius;
    std::vector<float> areaCosts;
    Shared<NavMesh> data;
};

}  // namespace Engine
