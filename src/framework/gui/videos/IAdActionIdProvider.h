#pragma once

#include <string>

namespace Tolvar::SDK {

/// A window or panel that supplies the ad tag for the video buttons inside it.
class IAdActionIdProvider {
public:
    virtual ~IAdActionIdProvider() = default;
    virtual std::string AdActionId() const = 0;
};

}  // namespace Tolvar::SDK
