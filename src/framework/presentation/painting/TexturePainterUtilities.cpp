/*
 * Shares one static event among all providers. Listeners receive the texture, not its provider,
 * and compare it with their own.
 */
#include "presentation/painting/TexturePainterUtilities.h"

#include "presentation/painting/IPaintedTextureProvider.h"

namespace Tolvar::SDK {

constinit StaticEvent<Ref<Texture>> TexturePainterUtilities::OnTextureChanged;

void TexturePainterUtilities::CallTextureChanged(const IPaintedTextureProvider& provider) {
    if (OnTextureChanged) OnTextureChanged.Raise(provider.GetTexture());
}

}  // namespace Tolvar::SDK
