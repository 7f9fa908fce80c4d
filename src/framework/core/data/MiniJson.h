#pragma once

#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {

/// Converts any value to compact JSON and back, tolerating malformed input as Json::ReadLeniently does.
class MiniJson {
public:
    static std::string Serialize(const Value& value) { return Json::Write(value); }
    static Value Deserialize(std::string_view text) { return Json::ReadLeniently(text); }
};

}  // namespace Tolvar::SDK
