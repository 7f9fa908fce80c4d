#pragma once

#include <map>

namespace Tolvar::SDK {

/// A map whose keys are the members of an `enum class` or a CustomEnum. Data files store it as an object.
template<class Enum, class T>
using IEnumDictionary = std::map<Enum, T>;

}  // namespace Tolvar::SDK
