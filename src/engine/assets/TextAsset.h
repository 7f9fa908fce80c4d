#pragma once

#include "engine/assets/Asset.h"

namespace Engine {

/// The unparsed contents of a text file.
class TextAsset final : public Asset {
public:
    static void Describe(TypeBuilder<TextAsset>& type);

    TextAsset() = default;
    explicit TextAsset(const std::string& path);

    const std::string& Text() const { return text; }

private:
    std::string text;
};

}  // namespace Engine
