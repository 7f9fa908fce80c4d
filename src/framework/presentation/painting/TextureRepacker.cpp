/*
 * Combines channels of the listed textures into the holder's data. Pack gives each source a matrix
 * that moves its channels to the next free places, mixes the sources at the size of the data,
 * applies the result and raises the texture-changed event. With auto-update, Follow subscribes
 * PackIfUsed to that same event, so a change in a listed texture leads back to Pack.
 */
#include "presentation/painting/TextureRepacker.h"

#include <algorithm>
#include <stdexcept>

#include "core/extensions/FlagScope.h"
#include "presentation/painting/TexturePainterUtilities.h"

namespace Tolvar::SDK {

namespace {

/// Sends the chosen channels to those from `next` on.
Matrix4 ChannelsFrom(int next, ChannelMask mask) {
    Matrix4 channels{{}};
    for (int channel = 0; channel < ExChannelMask::Channels; ++channel) {
        if (!ExChannelMask::Contains(mask, channel)) continue;
        if (next >= ExChannelMask::Channels) throw std::out_of_range("A picture has no fifth channel to pack into");
        // The row is the source channel and the column its destination. With `next` at 1 and a
        // mask of red and blue, m[1] and m[10] become 1: red goes to green, and blue stays blue.
        channels.m[channel * 4 + next++] = 1;
    }
    return channels;
}

}  // namespace

void TextureRepacker::TextureReference::Describe(TypeBuilder<TextureReference>& type) {
    type.Field("Asset", &TextureReference::Asset).Field("Mask", &TextureReference::Mask);
}

void TextureRepacker::Describe(TypeBuilder<TextureRepacker>& type) {
    type.Name("Tolvar.SDK.TexturePainter.TextureRepacker")
        .Base<TexturePainterAssetHolder>()
        .Field("textures", &TextureRepacker::textures)
        .Field("autoUpdate", &TextureRepacker::autoUpdate)
        .Operation("Pack", &TextureRepacker::Pack);
}

void TextureRepacker::SetAutoUpdate(bool updates) {
    if (autoUpdate == updates) return;
    autoUpdate = updates;
    Follow(updates);
}

void TextureRepacker::Pack() {
    const Ref<IPaintedTextureProvider> own = Data();
    if (!own || isPacking) return;  // prevents endless recursion between two repackers
    const FlagScope packing(isPacking);

    std::vector<ChannelMixer::Source> sources;
    int next = 0;
    for (const TextureReference& reference : textures) {
        if (const Ref<Texture> texture = reference.GetTexture())
            sources.push_back({&texture->Picture(), ChannelsFrom(next, reference.Mask)});
        // Advances even if the texture is missing, so that later references keep their places.
        next += ExChannelMask::GetChannelsUsed(reference.Mask);
    }
    own->Apply(mixer.Mix(own->Width(), own->Height(), sources));
    // Raised while isPacking is still set, so a Pack that this event triggers on the same object
    // returns at once.
    TexturePainterUtilities::CallTextureChanged(*own);
}

bool TextureRepacker::CheckTextures(const std::vector<TextureReference>& references, std::string& error) {
    int used = 0;
    // Two references with the default mask already need six channels and fail the check.
    for (const TextureReference& reference : references) used += ExChannelMask::GetChannelsUsed(reference.Mask);
    if (used <= ExChannelMask::Channels) return true;
    error = fmt::format("Using {} channels, while only {} channels available", used, ExChannelMask::Channels);
    return false;
}

void TextureRepacker::OnEnable() {
    // The base ensures that there is data, without which Pack does nothing.
    TexturePainterAssetHolder::OnEnable();
    if (!autoUpdate) return;
    Follow(true);
    Pack();  // earlier changes were not observed
}

void TextureRepacker::OnDisable() {
    TexturePainterAssetHolder::OnDisable();
    Follow(false);
}

void TextureRepacker::Follow(bool follows) {
    auto& changes = TexturePainterUtilities::OnTextureChanged;
    // Removing first keeps a single subscription, even if SetAutoUpdate and OnEnable both ask for
    // one.
    changes.Remove<&TextureRepacker::PackIfUsed>(this);
    if (follows) changes.Add<&TextureRepacker::PackIfUsed>(this);
}

void TextureRepacker::PackIfUsed(Ref<Texture> changed) {
    if (changed && std::ranges::find(textures, changed, &TextureReference::GetTexture) != textures.end()) Pack();
}

}  // namespace Tolvar::SDK
