/*
 * Reads the whole file during construction, so Text() never touches the disk.
 */
#include "engine/assets/TextAsset.h"

#include "engine/files/Files.h"

namespace Engine {

void TextAsset::Describe(TypeBuilder<TextAsset>& type) { type.Base<Asset>(); }

TextAsset::TextAsset(const std::string& path) : text(Files::ReadText(path)) {}

}  // namespace Engine
