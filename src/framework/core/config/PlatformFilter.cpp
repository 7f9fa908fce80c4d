/*
 * Registers both fields for the type description and prints the stored group, even where a set
 * platform alone decides the match.
 */
#include "core/config/PlatformFilter.h"

namespace Tolvar::SDK {

void PlatformFilter::Describe(TypeBuilder<PlatformFilter>& type) {
    type.Field("group", &PlatformFilter::group).Field("platform", &PlatformFilter::platform);
}

std::string PlatformFilter::ToString() const {
    return Value(group).To<std::string>() + '/' + (isSoft() ? "Any" : Value(platform).To<std::string>());
}

}  // namespace Tolvar::SDK
