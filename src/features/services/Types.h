#pragma once

namespace Tolvar::SDK {

void RegisterServicesTypes();

}  // namespace Tolvar::SDK
