#pragma once

#include <string>

#include "core/facades/Facade.h"

namespace Tolvar::SDK {

/// The platform's game services, which show achievements outside the game.
class IGameServices {
public:
    virtual ~IGameServices() = default;
    virtual bool IsSignedIn() const = 0;
    virtual void ReportProgress(const std::string& id, double percent) = 0;
};

/// Forwards to the installed game services. Without any, nobody is signed in.
class GameServices : public Facade<IGameServices> {
public:
    static bool IsSignedIn() { return provider && provider->IsSignedIn(); }
    static void ReportProgress(const std::string& id, double percent) {
        if (provider) provider->ReportProgress(id, percent);
    }
};

}  // namespace Tolvar::SDK
