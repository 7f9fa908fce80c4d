/*
 * Describes the price, texture and friend bubbles to the type system and fills them with content.
 * CreateBubblePrice gets a bubble from the group and passes it to Set, which writes the bound
 * values and then shows it. The texture bubble simply hands its texture to its image.
 */
#include "hud/bubbles/BubbleKinds.h"

#include "engine/canvas/TextureImage.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void BubblePrice::Describe(TypeBuilder<BubblePrice>& type) {
    type.Base<Bubble>()
        .Property("Mode", &BubblePrice::Mode)
        .Property("Icon", &BubblePrice::Icon)
        .Property("Item", &BubblePrice::Item);
}

BubblePrice& BubblePrice::Set(const Ref<Sprite>& picture, const Shared<SDK::Item>& price) {
    Icon.SetValue(picture);
    Item.SetValue(price);
    // Both a null price and an item whose id is NoID count as having no price.
    Mode.SetValue(price && price->ID() != SDK::Item::NoID ? PriceMode::Price : PriceMode::Default);
    Show();
    return *this;
}

Ref<BubblePrice> ExBubblePrice::CreateBubblePrice(BubbleGroup& group, const Ref<Sprite>& picture,
                                                  const Shared<Item>& price, BubbleType type) {
    const Ref<BubblePrice> bubble = group.AddPrefab<BubblePrice>(type);
    return bubble ? &bubble->Set(picture, price) : nullptr;
}

void BubbleRawImage::Describe(TypeBuilder<BubbleRawImage>& type) {
    type.Base<Bubble>().Field("Img", &BubbleRawImage::img);
}

// Needs `img` to be assigned, which is done through the "Img" field described above.
void BubbleRawImage::Init(const Ref<Texture>& texture) { img->SetTexture(texture); }

void FriendIcon::Describe(TypeBuilder<FriendIcon>& type) {
    type.Base<Component>().Field("bubble", &FriendIcon::bubble);
}

}  // namespace Tolvar::SDK
