#pragma once

#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Tolvar::SDK {

/// The types of parsed JSON, used for save sections, server responses and records.
using JsonObject = ValueMap;
using JsonArray = ValueList;

}  // namespace Tolvar::SDK
