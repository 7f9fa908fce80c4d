#pragma once

#include "core/Core.h"

namespace Engine {
class Type;
}

namespace Tolvar::SDK {

/// A field in which a designer names a class. It is null if no class is named.
using TypeSerialized = const Engine::Type*;

}  // namespace Tolvar::SDK
