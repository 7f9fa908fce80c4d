#pragma once

#include <string>
#include <vector>

#include "presentation/painting/ChannelMask.h"
#include "presentation/painting/ChannelMixer.h"
#include "presentation/painting/TexturePainterAssetHolder.h"

namespace Tolvar::SDK {

/// Packs chosen channels of several painted textures into one: they fill its own red, green, blue and opacity in turn.
class TextureRepacker final : public TexturePainterAssetHolder {
public:
    struct TextureReference {
        static void Describe(TypeBuilder<TextureReference>& type);

        Ref<Texture> GetTexture() const { return Asset ? Asset->GetTexture() : nullptr; }

        Ref<IPaintedTextureProvider> Asset = {};  // if none, its channels stay black
        ChannelMask Mask{7};                      // red, green and blue
    };

    static void Describe(TypeBuilder<TextureRepacker>& type);

    /// Returns whether it repacks automatically when a source texture changes.
    bool AutoUpdate() const { return autoUpdate; }
    void SetAutoUpdate(bool updates);
    /// Packs the channels. Throws if more than four are selected.
    void Pack();
    /// Returns false and sets `error` if too many channels are selected.
    static bool CheckTextures(const std::vector<TextureReference>& references, std::string& error);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Follow(bool follows);
    void PackIfUsed(Ref<Texture> changed);

    std::vector<TextureReference> textures;
    bool autoUpdate = false;
    bool isPacking = false;
    ChannelMixer mixer;
};

}  // namespace Tolvar::SDK
