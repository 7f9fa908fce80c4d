#pragma once

#include <string>
#include <vector>

#include "core/config/PlatformType.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

class Bundle;

/// The keys and settings of one service for one build.
class BundleData : public Counted {
public:
    static void Describe(TypeBuilder<BundleData>& type);

    Ref<Bundle> Owner;

    bool IsAndroid() const;
    bool IsIOS() const;
};

/// Free-form parameters of a build.
class BundleDataMisc final : public BundleData {
public:
    static void Describe(TypeBuilder<BundleDataMisc>& type);

    std::vector<std::string> parameterList;
};

/// One build of the game for one app store, with the settings of its services.
class Bundle final : public Counted {
public:
    static void Describe(TypeBuilder<Bundle>& type);

    std::string BundleName;  // the package id
    PlatformType Platform = PlatformType::NONE;

    bool IsAndroid() const { return Group(Platform) == PlatformGroup::ANDROID; }
    bool IsIOS() const { return Platform == PlatformType::IOS; }
    bool IsWeb() const { return Group(Platform) == PlatformGroup::WEBGL; }
    std::string ToString() const { return BundleName + " (" + Value(Platform).To<std::string>() + ')'; }

    /// Returns the first settings object of class T or a subclass.
    template<class T>
    Ref<T> GetData() const {
        for (const Shared<BundleData>& record : data) {
            if (T* found = dynamic_cast<T*>(record.Get())) return found;
        }
        return nullptr;
    }

    void OnFilled() override;

private:
    std::vector<Shared<BundleData>> data;
};

}  // namespace Tolvar::SDK
