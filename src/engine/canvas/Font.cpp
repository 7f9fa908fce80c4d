/*
 * Describes the `file` field, which Face() passes to Lettering on each call.
 */
#include "engine/canvas/Font.h"

#include "engine/types/Type.h"

namespace Engine {

void Font::Describe(TypeBuilder<Font>& type) { type.Name("Font").Base<Asset>().Field("file", &Font::file); }

}  // namespace Engine
