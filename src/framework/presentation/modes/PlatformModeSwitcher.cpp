#include "presentation/modes/PlatformModeSwitcher.h"

#include "core/config/CurrentBundle.h"
#include "engine/types/Enumeration.h"

namespace Tolvar::SDK {

namespace {

template<class E>
std::string_view NameOf(E member) {
    return Enumeration::Of<E>().NameOf(static_cast<int64_t>(member));
}

}  // namespace

void PlatformModeSwitcher::Describe(TypeBuilder<PlatformModeSwitcher>& type) {
    type.Name("PlatformModeSwitcher").Base<ModeSwitcher>();
}

void PlatformModeSwitcher::OnEnable() {
    const PlatformType platform = CurrentBundle::platform();
    const std::string_view group = NameOf(Group(platform));
    SetMode(fmt::format("{}/{}", group, NameOf(platform))) || SetMode(fmt::format("{}/Any", group)) ||
        SetMode("Default");
}

}  // namespace Tolvar::SDK
