#pragma once

#include <span>
#include <vector>

#include "engine/objects/Owned.h"
#include "engine/types/Type.h"

namespace Engine {

/// Something that content files hold and objects share: a template, an atlas, a sound, a record database. The asset
/// store owns what it loaded; what is made at run time has an Owned.
class Asset : public Object {
public:
    /// How content refers to it: "views/bakery", or "atlas/town#bakery" for one inside another. Empty when made at run
    /// time.
    const std::string& AssetId() const { return assetId; }

    /// The assets inside this one, by names of their own: the sprites of an atlas, the records of a database.
    std::span<const Owned<Asset>> Parts() const { return parts; }
    Ref<Asset> FindPart(std::string_view name) const;
    /// The class of those parts in a file that don't name theirs.
    virtual const Type* PartType() const { return nullptr; }

    /// When all of its fields are filled, and those of all that it refers to.
    virtual void OnLoaded() {}
    /// Before it is destroyed.
    virtual void OnUnloaded() {}
    void DestroyNow() override;

protected:
    /// For classes that make their parts themselves, in OnFilled at the latest: then files can refer to them. Whoever
    /// refers to a part of something that has yet to be delivered holds it already; it is the same one.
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
