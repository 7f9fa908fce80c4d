#pragma once

#include <algorithm>

#include "core/data/JSONHelper.h"

namespace Tolvar::SDK {

/// Reads counts that are added to later. The limit is far above anything that play can reach. It keeps an edited save
/// from overflowing a sum.
class SavedNumbers {
public:
    static int Count(const Shared<JsonObject>& saved, const ShortText& key) {
        constexpr int Most = 1'000'000'000;
        return std::clamp(JSONHelper::Get(saved, key, 0), 0, Most);
    }
};

}  // namespace Tolvar::SDK
