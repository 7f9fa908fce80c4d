#pragma once

#include "core/Core.h"
#include "engine/assets/Asset.h"

namespace Tolvar::SDK {

/// A service such as advertising or analytics that is set up in a data asset of its own.
class ScriptablePlugin : public Asset {
public:
    static void Describe(TypeBuilder<ScriptablePlugin>& type);

    virtual void Initialize() = 0;
    virtual void Dispose() {}
};

}  // namespace Tolvar::SDK
