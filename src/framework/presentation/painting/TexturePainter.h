#pragma once

#include <string>

#include "presentation/painting/TexturePainterAssetHolder.h"

namespace Tolvar::SDK {

/// A painted texture in a scene that designers paint on, with the settings of their tool.
class TexturePainter final : public TexturePainterAssetHolder {
public:
    enum class PreviewMode : uint8_t { ShowWhenPainting = 1, ShowWhenIdle = 2, ShowAlways = 3 };

    static void Describe(TypeBuilder<TexturePainter>& type);

    PreviewMode Preview() const { return preview; }

private:
    std::string toolSerializationData;
    PreviewMode preview = PreviewMode::ShowAlways;
};

}  // namespace Tolvar::SDK
