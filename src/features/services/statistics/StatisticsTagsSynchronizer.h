#pragma once

#include <string>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Records where the designers keep the table of the handles' tags. It does nothing at run time.
class StatisticsTagsSynchronizer final : public Component {
public:
    static void Describe(TypeBuilder<StatisticsTagsSynchronizer>& type) {
        type.Name("Tolvar.SDK.StatisticsTagsSynchronizer")
            .Base<Component>()
            .Field("dataUrl", &StatisticsTagsSynchronizer::dataUrl);
    }

private:
    std::string dataUrl;
};

}  // namespace Tolvar::SDK
