#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A way through the places of several objects, for vehicles and walkers.
class BezierPath final : public Component {
public:
    static void Describe(TypeBuilder<BezierPath>& type);

    int Count() const { return static_cast<int>(nodes.size()); }
    /// Where a node is in the world.
    Vec3 Item(int index) const;
    std::vector<Ref<SceneObject>> ReverseNodes() const { return {nodes.rbegin(), nodes.rend()}; }

    void OnFilled() override;

private:
    std::vector<Ref<SceneObject>> nodes;  // none in the file: the children
};

}  // namespace Tolvar::SDK
