#pragma once

#include "core/Core.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

/// The base of a class whose static calls go to a provider in a higher library. Each call has a default for the time
/// when no provider is installed.
template<class Provider>
class Facade {
public:
    /// Installs `newProvider`, which must be a tracked object such as a component. It serves until it dies or is
    /// replaced.
    static void Install(Provider* newProvider) { provider = newProvider; }
    static bool IsInstalled() { return static_cast<bool>(provider); }

protected:
    static inline constinit Ref<Provider> provider;
};

}  // namespace Tolvar::SDK
