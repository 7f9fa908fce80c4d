#pragma once

#include <span>
#include <vector>

#include "engine/objects/Owned.h"
#include "engine/types/Type.h"

namespace Engine {

/// Shared data loaded from content files: a template, atlas, sound or database. The asset store owns loaded assets;
/// assets created at run time are held by an Owned.
class Asset : public Object {
public:
    /// Returns the id used in content: "views/bakery", or "atlas/town#bakery" for a part. Empty if created at run time.
    const std::string& AssetId() const { return assetId; }

    /// Returns the named sub-assets, such as the sprites of an atlas or the records of a database.
    std::span<const Owned<Asset>> Parts() const { return parts; }
    Ref<Asset> FindPart(std::string_view name) const;
    /// Returns the class used for parts that don't name one in the file.
    virtual const Type* PartType() const { return nullptr; }

    /// Called when the fields of this asset and of all assets that it refers to are filled.
    virtual void OnLoaded() {}
    /// Called before the asset is destroyed.
    virtual void OnUnloaded() {}
    void DestroyNow() override;

protected:
    /// Adds a part. Call it no later than OnFilled, so that files can refer to the part. If a placeholder was handed
    /// out before the asset was delivered, that same object is reused.
    template<class T>
    T& AddPart(std::string_view name) {
        return static_cast<T&>(AddPart(name, Type::Of<T>()));
    }
    Asset& AddPart(std::string_view name, const Type& type);

private:
    friend class Assets;
    friend class ContentLoad;

    std::string assetId;
    std::vector<Owned<Asset>> parts;
};

}  // namespace Engine
