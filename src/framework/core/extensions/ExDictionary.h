#pragma once

#include <utility>

#include "core/Core.h"

/// What maps don't do in one call. They do have try_emplace, which lets the first value win, insert_or_assign, and
/// `map[key]`, which makes what is missing.
namespace Tolvar::SDK::ExDictionary {

template<class Map>
typename Map::mapped_type GetOrDefault(const Map& map, const typename Map::key_type& key,
                                       typename Map::mapped_type fallback = {}) {
    const auto found = map.find(key);
    return found != map.end() ? found->second : std::move(fallback);
}

}  // namespace Tolvar::SDK::ExDictionary
