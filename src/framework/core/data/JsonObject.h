#pragma once

#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Tolvar::SDK {

/// The JSON object of save sections, server answers and records. JSON text that is read gives these.
using JsonObject = ValueMap;
using JsonArray = ValueList;

}  // namespace Tolvar::SDK
