#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/assets/Asset.h"
#include "engine/assets/Assets.h"

namespace Tolvar::SDK {

class BundleManager;

/// Lists the designers' data assets, such as general settings, icon tables and databases, for look-up by exact class.
class DataManager final : public Asset {
public:
    static void Describe(TypeBuilder<DataManager>& type);

    /// Returns the asset "DataManager", or none if that file doesn't exist.
    static Ref<DataManager> Instance();
    static bool IsLoaded() { return static_cast<bool>(instance); }
    /// Returns the asset "Bundles". It loads without the other assets, because it is needed before the first scene.
    static Ref<BundleManager> Bundles();

    /// Returns the first listed asset of exactly class T.
    template<class T>
    static Ref<T> Get() {
        return Type::Cast<T>(Get(Type::Of<T>()));
    }
    static Asset* Get(const Type& type);
    const std::vector<Ref<Asset>>& AllAssets() const { return allAssets; }

private:
    static inline Ref<DataManager> instance;
    std::vector<Ref<Asset>> allAssets;
};

/// The base of singleton data assets that are listed in the DataManager.
template<class T, class Base = Asset>
class DataAssetInstance : public Base {
public:
    using Base::Base;

    static Ref<T> Instance() {
        if (!instance) instance = DataManager::Get<T>();
        return instance;
    }

private:
    static inline Ref<T> instance;
};

/// The base of settings loaded from a content file named after the class, or by its constant `FileName` if it has
/// one. Without the file, the defaults apply.
template<class T>
class Settings : public Asset {
public:
    static T& Instance() {
        if (!instance) {
            std::string name(Type::Of<T>().ShortName());
            if constexpr (requires { T::FileName; }) name = T::FileName;
            instance = Assets::Get<T>(name);
            if (!instance) instance = &Assets::Add(name, MakeOwned<T>());
        }
        return *instance;
    }
    /// Forgets these settings, so that the next Instance looks for the asset again.
    void DeInitialize() {
        if (instance.Get() == this) instance = nullptr;
    }

private:
    static inline Ref<T> instance;
};

}  // namespace Tolvar::SDK
