#pragma once

#include "core/config/DataManager.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

/// An icon that can stand inside a text.
struct Emoji {
    static void Describe(TypeBuilder<Emoji>& type);

    std::string name;  // the whole token, such as ":coin:"
    Rectangle rect;    // texture coordinates; used only without a sprite
    Ref<Sprite> sprite;
};

/// The catalogue of inline icons. All of them must be in one texture.
class EmojiData final : public DataAssetInstance<EmojiData> {
public:
    static void Describe(TypeBuilder<EmojiData>& type);

    /// Returns the icons in the order in which their names are matched.
    const std::vector<Emoji>& EmojiList() const { return emojisList; }
    /// Returns the character that reserves an icon's space in the line. Its height is the icon's size.
    const std::string& Placeholder() const { return placeholder; }
    /// Returns the icon whose name `text` begins with, or null.
    const Emoji* FindAtStart(std::string_view text) const;
    Ref<Texture> GetTexture() const;
    static Rectangle GetRect(const Emoji& emoji);

private:
    bool fromItemsDB = false;  // take the texture from the first sprite instead of emojiAtlas
    Ref<Texture> emojiAtlas;
    std::vector<Emoji> emojisList;
    std::string placeholder = "@";
};

/// A label that draws the icons of EmojiData in place of their names: "Costs 5 :coin:".
class SpriteText final : public Label {
public:
    static void Describe(TypeBuilder<SpriteText>& type) { type.Base<Label>(); }

    /// Text() then returns the text with placeholders.
    void SetText(std::string newText) override;
    /// Returns the catalogue, or none if markup is off: a text typed by a player has no icons.
    Ref<EmojiData> Catalogue() const { return HasMarkup() ? EmojiData::Instance() : nullptr; }
    bool ShowsEmoji() const { return !emojies.empty(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    class IconLayer;
    struct PlacedEmoji {
        size_t glyph;  // the index among the visible characters
        Rectangle uv;
    };

    void Build(GraphicMesh& target, const Rectangle& area) override;

    std::vector<PlacedEmoji> emojies;
    std::string substituted;  // the text that `emojies` belongs to
    Ref<IconLayer> iconLayer;
};

}  // namespace Tolvar::SDK
