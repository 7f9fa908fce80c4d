#pragma once

#include "engine/assets/Asset.h"
#include "engine/canvas/Lettering.h"

namespace Engine {

/// A font asset. Characters that it lacks are taken from the standard font.
class Font final : public Asset {
public:
    static void Describe(TypeBuilder<Font>& type);

    Font() = default;
    /// A path, or the bare file name of an installed font.
    explicit Font(std::string fontFile) : file(std::move(fontFile)) {}

    const FontFace& Face() const { return Lettering::Face(file); }

private:
    std::string file;
};

}  // namespace Engine
