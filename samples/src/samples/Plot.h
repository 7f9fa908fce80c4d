#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace Samples {

using namespace Engine;

/// Sample: draws a set of cells as one area. `rows` run from the far edge to the near edge, with a # for each cell.
/// Tapping the ground adds or removes a cell.
class Plot final : public Component {
public:
    static void Describe(TypeBuilder<Plot>& type);

    void OnStart() override;
    void OnUpdate() override;

private:
    std::vector<int> Cells() const;

    std::vector<std::string> rows;
    bool takesTaps = false;
};

}  // namespace Samples
