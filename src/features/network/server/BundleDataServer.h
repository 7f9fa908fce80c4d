#pragma once

#include "core/config/Bundle.h"

namespace Tolvar::SDK::Network {

/// Says where the server is that other settings call "https://private-server", and which certificate it has.
class BundleDataServer final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataServer>& type) {
        type.Base<BundleData>()
            .Field("address", &BundleDataServer::address)
            .Field("certificateFile", &BundleDataServer::certificateFile);
    }

    std::string address;
    std::string certificateFile;  // relative to the data folder
};

}  // namespace Tolvar::SDK::Network
