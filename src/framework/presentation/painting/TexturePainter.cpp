/*
 * Registers the tool's settings and the preview mode as fields, in addition to those that the base
 * holder registers.
 */
#include "presentation/painting/TexturePainter.h"

namespace Tolvar::SDK {

void TexturePainter::Describe(TypeBuilder<TexturePainter>& type) {
    type.Name("Tolvar.SDK.TexturePainter.TexturePainter")
        .Base<TexturePainterAssetHolder>()
        .Field("toolSerializationData", &TexturePainter::toolSerializationData)
        .Field("preview", &TexturePainter::preview);
}

}  // namespace Tolvar::SDK
