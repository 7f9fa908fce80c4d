/*
 * Makes Pool known to the type system through one call.
 */
#include "engine/pools/Types.h"

#include "engine/pools/Pool.h"

namespace Engine {

void RegisterPoolTypes() { Type::Register<Pool>(); }

}  // namespace Engine
