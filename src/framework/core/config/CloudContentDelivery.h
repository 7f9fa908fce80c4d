#pragma once

#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/routines/Routine.h"

namespace Tolvar::SDK {

/// Where deliverable content comes from.
class CloudContentDelivery {
public:
    static constexpr std::string_view AddressAssetName = "ccdAddress";
    /// The placeholder for LoadPath in content locations.
    static constexpr std::string_view LoadPathValue = "{Tolvar.SDK.CloudContentDelivery.LoadPath}";

    /// Returns the location named in the content file ccdAddress.txt, or an empty string if that is missing.
    static std::string LoadPath();
    /// Opens the catalogue at `location`: a web address or an absolute path to download from, or the name of a folder
    /// that is installed with the game. Returns false if there is none; the game then runs on its shipped content.
    static bool OpenCatalogue(std::string location = std::string(LoadPathValue));
};

/// The cloud services that content delivery relies on. This base class stands in for them and needs no set-up.
class CloudServices : public Counted {
public:
    static constexpr std::string_view Development = "development", Production = "production";

    /// Initialises the services in the background. A failure is logged and not retried.
    static void Start(Shared<CloudServices> services = MakeShared<CloudServices>());

protected:
    /// Throws on failure.
    virtual Routine<> Initialize(std::string_view /*environment*/) { co_return; }

private:
    static Routine<> InitializeAndLog(Shared<CloudServices> services);
};

}  // namespace Tolvar::SDK
