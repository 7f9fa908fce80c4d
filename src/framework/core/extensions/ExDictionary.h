#pragma once

#include <utility>

#include "core/Core.h"

/// Returns the value for `key`, or `fallback` if the map has none.
namespace Tolvar::SDK::ExDictionary {

template<class Map>
typename Map::mapped_type GetOrDefault(const Map& map, const typename Map::key_type& key,
                                       typename Map::mapped_type fallback = {}) {
    const auto found = map.find(key);
    return found != map.end() ? found->second : std::move(fallback);
}

}  // namespace Tolvar::SDK::ExDictionary
