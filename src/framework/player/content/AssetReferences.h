#pragma once

#include "core/Core.h"
#include "engine/assets/AssetReference.h"
#include "engine/assets/Template.h"
#include "engine/drawing/Atlas.h"

namespace Engine {
class Particles;
}

// Typed references to deliverable assets, for designers' fields.
namespace Tolvar::SDK {

using AssetReferenceSpriteAtlas = AssetReference<Atlas>;

template<std::derived_from<Asset> T>
using DataAssetReference = AssetReference<T>;

/// A reference to a template whose root has a component that is both a TAsset and a TApi, which may be an interface.
template<class TAsset, class TApi = TAsset>
class AssetReferenceComponent : public AssetReference<Template> {
public:
    using AssetReference::AssetReference;

    /// Returns the component, or none until the template is loaded or if its root has no such component.
    Ref<TApi> GetComponent() const {
        const Ref<Template> source = Get();
        if (!source) return nullptr;
        for (const Ref<TAsset>& component : source->Root().FindAll<TAsset>()) {
            if (TApi* const wanted = dynamic_cast<TApi*>(component.Get())) return wanted;
        }
        return nullptr;
    }
};

template<class TApi>
using AssetReferenceComponentValue = AssetReferenceComponent<Component, TApi>;

using AssetReferenceParticleSystem = AssetReferenceComponent<Particles>;

}  // namespace Tolvar::SDK
