/*
 * Shows icons within a label's text. SetText replaces emoji names with a placeholder and records,
 * for each icon, its texture rectangle and the number of visible glyphs before it. Build lets the
 * label create its letters, uses that number to find the placeholder's quad, and puts the icon
 * there. The icons go to an IconLayer on a child object, which is created when it is first needed.
 */
#include "gui/texts/SpriteText.h"

#include "core/extensions/ExSprites.h"
#include "engine/drawing/Texture.h"
#include "engine/fonts/Markup.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

/// Draws the icons, which need another texture than the letters.
class SpriteText::IconLayer final : public Graphic {
public:
    GraphicMesh icons;

private:
    void Build(GraphicMesh& target, const Rectangle&) override { target.Append(icons); }
    const Gpu::Texture& Picture() const override {
        const Ref<Texture> texture = EmojiData::Instance()->GetTexture();
        return texture ? texture->Picture() : Graphic::Picture();
    }
};

void Emoji::Describe(TypeBuilder<Emoji>& type) {
    type.Field("name", &Emoji::name).Field("rect", &Emoji::rect).Field("sprite", &Emoji::sprite);
}

void EmojiData::Describe(TypeBuilder<EmojiData>& type) {
    type.Base<Asset>()
        .Field("fromItemsDB", &EmojiData::fromItemsDB)
        .Field("emojiAtlas", &EmojiData::emojiAtlas)
        .Field("emojisList", &EmojiData::emojisList)
        .Field("placeholder", &EmojiData::placeholder);
}

const Emoji* EmojiData::FindAtStart(std::string_view text) const {
    // The first match wins, so a name that begins with another one must come before it in the
    // list: "ab" ahead of "abc" would hide "abc".
    for (const Emoji& emoji : emojisList) {
        if (!emoji.name.empty() && text.starts_with(emoji.name)) return &emoji;
    }
    return nullptr;
}

Ref<Texture> EmojiData::GetTexture() const {
    if (!fromItemsDB) return emojiAtlas;
    // The layer draws with a single texture, so the sprites must all share the first one's texture
    // for their UVs to fit.
    return !emojisList.empty() && emojisList.front().sprite ? emojisList.front().sprite->Picture() : nullptr;
}

Rectangle EmojiData::GetRect(const Emoji& emoji) { return emoji.sprite ? ExSprites::UVs(emoji.sprite) : emoji.rect; }

void SpriteText::SetText(std::string newText) {
    emojies.clear();
    const Ref<EmojiData> data = Catalogue();
    for (size_t at = 0; data && at < newText.size(); ++at) {
        const Emoji* emoji = data->FindAtStart(std::string_view(newText).substr(at));
        if (emoji == nullptr) continue;
        Markup before;
        // Only visible glyphs are counted, because the number must match the quads in the label's
        // mesh: an icon after "Hi " gets 2. Earlier names have already been replaced here, so
        // their placeholders are counted as they will be drawn.
        before.Read(std::string_view(newText).substr(0, at), {}, true);
        size_t glyphs = 0;
        for (size_t i = 0; i < before.Plain().size();) {
            const char32_t letter = Utf8::Next(before.Plain(), i);
            if (letter > U' ' && letter != U'\u00a0') ++glyphs;
        }
        emojies.push_back({glyphs, EmojiData::GetRect(*emoji)});
        newText.replace(at, emoji->name.size(), data->Placeholder());
    }
    if (ShowsEmoji() && !iconLayer) {
        SceneObject& child = SceneObject::Create("EmojiCanvas", &GetObject());
        Rect& rect = child.Add<Rect>();
        // Anchored at the label's pivot, so that the label's vertex positions can be used in the
        // layer.
        rect.SetAnchors(Find<Rect>()->Pivot(), Find<Rect>()->Pivot());
        iconLayer = &child.Add<IconLayer>();
        iconLayer->SetTakesTouches(false);
    }
    if (iconLayer) iconLayer->SetEnabled(ShowsEmoji() && IsEnabled());
    substituted = newText;
    Label::SetText(std::move(newText));
    MarkMesh();  // other icons may have given the same placeholders
}

void SpriteText::OnEnable() {
    Label::OnEnable();
    // A text that hasn't passed through SetText still contains the names, so they are replaced
    // now.
    if (Text() != substituted) SetText(Text());
    if (iconLayer) iconLayer->SetEnabled(ShowsEmoji());
}

void SpriteText::OnDisable() {
    Label::OnDisable();
    if (iconLayer) iconLayer->SetEnabled(false);
}

void SpriteText::Build(GraphicMesh& target, const Rectangle& area) {
    Label::Build(target, area);
    if (!iconLayer) return;
    // The mesh can be built repeatedly, and the icons of the last build would otherwise remain.
    iconLayer->icons.Clear();
    for (const PlacedEmoji& emoji : emojies) {
        // Each glyph has four vertices: glyph 5 uses 20 to 23 and needs a mesh of at least 24.
        if (emoji.glyph * 4 + 4 > target.vertices.size()) continue;  // the line was cut off
        const std::span<Gpu::Vertex> quad(&target.vertices[emoji.glyph * 4], 4);
        const Vec3 upperLeft = quad[0].position, lowerRight = quad[2].position;
        const float side = upperLeft.y - lowerRight.y;
        // The icon is a square as high as the placeholder and centred on it: one from x = 10 to 16
        // with a height of 10 gets an icon from 8 to 18. It is tinted white with the letter's
        // alpha, so it fades with the text but keeps its own colours.
        iconLayer->icons.AddQuad({{(upperLeft.x + lowerRight.x - side) / 2, lowerRight.y}, {side, side}}, emoji.uv,
                                 ToColor8({1, 1, 1, quad[0].color.a / 255.0f}));
        // Collapsing the placeholder also removes its outline and shadow.
        for (Gpu::Vertex& vertex : quad) vertex.position = upperLeft;
    }
    // The layer copies the icons in its own Build, so it has to be rebuilt after they change.
    iconLayer->MarkMesh();
}

}  // namespace Tolvar::SDK
