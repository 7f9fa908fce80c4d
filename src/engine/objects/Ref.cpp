/*
 * Builds the message of a NoneError from a typeid name made readable.
 */
#include "engine/objects/Ref.h"

#include "engine/objects/TypeName.h"

namespace Engine {

NoneError::NoneError(const char* typeName) : std::logic_error("There is no " + ReadableName(typeName)) {}

}  // namespace Engine
