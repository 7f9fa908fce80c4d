#pragma once

namespace Tolvar::SDK {

void RegisterConstructionTypes();

}  // namespace Tolvar::SDK
