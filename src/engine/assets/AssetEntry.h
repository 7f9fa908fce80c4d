#pragma once

#include "engine/assets/Asset.h"

namespace Engine {

class ContentLoad;

/// What the store knows of one id.
struct AssetEntry {
    std::string id;
    Owned<Asset> asset;
    ContentLoad* load = nullptr;  // while that is not finished

    // Of delivered content only:
    bool isDelivered = false;
    std::vector<AssetEntry*> uses;  // other delivered assets that it refers to
    int holds = 0;
    Owned<Asset> standIn;  // while it isn't there, has the parts that others refer to
    bool isAskedFor = false;
};

}  // namespace Engine
