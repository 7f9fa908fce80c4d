#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/assets/Asset.h"
#include "engine/assets/Assets.h"

namespace Tolvar::SDK {

/// Lists the designers' data assets: general settings, icon tables, record databases. Code asks for one by its exact
/// class.
class DataManager final : public Asset {
public:
    static void Describe(TypeBuilder<DataManager>& type);

    /// Content "DataManager"; none when there is no such file.
    static Ref<DataManager> Instance();

    /// The first one listed of exactly this class.
    template<class T>
    static Ref<T> Get() {
        return Type::Cast<T>(Get(Type::Of<T>()));
    }
    static Asset* Get(const Type& type);
    const std::vector<Ref<Asset>>& AllAssets() const { return allAssets; }

private:
    std::vector<Ref<Asset>> allAssets;
};

/// A data asset of which there is one, listed in the DataManager.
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

/// Settings that stand in a content file named after their class. Without a file all of them have their defaults.
template<class T>
class Settings : public Asset {
public:
    static T& Instance() {
        if (!instance) {
            const std::string name(Type::Of<T>().ShortName());
            instance = Assets::Get<T>(name);
            if (!instance) instance = &Assets::Add(name, MakeOwned<T>());
        }
        return *instance;
    }

private:
    static inline Ref<T> instance;
};

}  // namespace Tolvar::SDK
