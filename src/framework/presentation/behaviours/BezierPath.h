#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A path through the positions of several objects, for vehicles and pedestrians.
class BezierPath final : public Component {
public:
    static void Describe(TypeBuilder<BezierPath>& type);

    int Count() const { return static_cast<int>(nodes.size()); }
    /// Returns the world position of a node.
    Vec3 Item(int index) const;
    const std::vector<Ref<SceneObject>>& Nodes() const { return nodes; }
    std::vector<Ref<SceneObject>> ReverseNodes() const { return {nodes.rbegin(), nodes.rend()}; }

    void OnFilled() override;

private:
    std::vector<Ref<SceneObject>> nodes;  // defaults to the object's children
};

}  // namespace Tolvar::SDK
