#include "core/config/Bundle.h"

namespace Tolvar::SDK {

void BundleData::Describe(TypeBuilder<BundleData>& type) { type.Name("Tolvar.SDK.BundleData"); }

bool BundleData::IsAndroid() const { return Owner && Group(Owner->Platform) == PlatformGroup::ANDROID; }
bool BundleData::IsIOS() const { return Owner && Owner->Platform == PlatformType::IOS; }

void Bundle::Describe(TypeBuilder<Bundle>& type) {
    type.Name("Tolvar.SDK.Bundle")
        .Field("BundleName", &Bundle::BundleName)
        .Field("Platform", &Bundle::Platform)
        .Field("data", &Bundle::data);
}

void Bundle::OnFilled() {
    for (const Shared<BundleData>& record : data) {
        if (record) record->Owner = this;
    }
}

}  // namespace Tolvar::SDK
