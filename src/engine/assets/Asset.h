#pragma once

#include "engine/objects/Object.h"

namespace Engine {

/// Something that content files hold and objects share: a template, an atlas, a sound, a record database. The asset
/// store owns what it loaded; what is made at run time has an Owned.
class Asset : public Object {
public:
    /// How content refers to it: "views/bakery", or "atlas/town#bakery" for one inside another. Empty when made at run
    /// time.
    const std::string& AssetId() const { return assetId; }

    /// After all of its fields are filled.
    virtual void OnLoaded() {}
    virtual void OnUnloaded() {}

private:
    friend class Assets;

    std::string assetId;
};

}  // namespace Engine
