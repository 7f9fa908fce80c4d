/*
 * Registers the fields of bundles and their settings records, and links records back to their
 * bundle. A record answers platform questions through that link.
 */
#include "core/config/Bundle.h"

namespace Tolvar::SDK {

void BundleData::Describe(TypeBuilder<BundleData>& type) { type.Name("Tolvar.SDK.BundleData"); }

bool BundleData::IsAndroid() const { return Owner && Owner->IsAndroid(); }
bool BundleData::IsIOS() const { return Owner && Owner->IsIOS(); }

void BundleDataMisc::Describe(TypeBuilder<BundleDataMisc>& type) {
    type.Name("Tolvar.SDK.BundleDataMisc").Base<BundleData>().Field("parameterList", &BundleDataMisc::parameterList);
}

void Bundle::Describe(TypeBuilder<Bundle>& type) {
    type.Name("Tolvar.SDK.Bundle")
        .Field("BundleName", &Bundle::BundleName)
        .Field("Platform", &Bundle::Platform)
        .Field("data", &Bundle::data);
}

// Owner isn't a registered field, so it has to be set here; until then IsAndroid and IsIOS return
// false.
void Bundle::OnFilled() {
    for (const Shared<BundleData>& record : data) {
        if (record) record->Owner = this;
    }
}

}  // namespace Tolvar::SDK
