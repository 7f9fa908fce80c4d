#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace Samples {

using namespace Engine;

/// Shows cells as one area: rows from the far edge to the near one, a # for each cell. A tap on the ground adds a cell
/// or takes it away.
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
