#pragma once

#include "engine/assets/Asset.h"

namespace Engine {

class ContentLoad;

/// The asset store's record for one id.
struct AssetEntry {
    std::string id;
    Owned<Asset> asset;
    ContentLoad* load = nullptr;  // set while the asset is loading

    // Of delivered content only:
    bool isDelivered = false;
    std::vector<AssetEntry*> uses;  // other delivered assets that it refers to
    int holds = 0;
    Owned<Asset> standIn;  // a placeholder that holds referenced parts until the asset arrives
    bool isAskedFor = false;
};

}  // namespace Engine
