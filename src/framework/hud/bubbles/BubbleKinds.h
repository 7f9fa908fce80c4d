#pragma once

#include "gui/binding/BDItem.h"
#include "gui/lists/IBindableViewModel.h"
#include "world/bubbles/BubbleIcon.h"

namespace Engine {
class TextureImage;
}

namespace Tolvar::SDK {

/// A bubble with an icon and an optional price. Its layout binds to `Mode`, `Icon` and `Item`.
class BubblePrice final : public Bubble, public IViewModel {
public:
    enum class PriceMode { Default, Price };

    static void Describe(TypeBuilder<BubblePrice>& type);

    /// Sets the values and shows the bubble.
    BubblePrice& Set(const Ref<Sprite>& picture, const Shared<SDK::Item>& price);

    BDEnum<PriceMode> Mode;
    BDSprite Icon;
    BDItem Item;
};

class ExBubblePrice {
public:
    /// Adds a price bubble to `group`. Returns null if there is no prefab for `type`.
    static Ref<BubblePrice> CreateBubblePrice(BubbleGroup& group, const Ref<Sprite>& picture, const Shared<Item>& price,
                                              BubbleType type = BubbleType::Price);
};

/// A bubble that shows a texture, such as a downloaded portrait.
class BubbleRawImage final : public Bubble {
public:
    static void Describe(TypeBuilder<BubbleRawImage>& type);

    void Init(const Ref<Texture>& texture);

private:
    Ref<TextureImage> img;
};

/// Shows a friend's portrait in a bubble.
class FriendIcon final : public Component {
public:
    static void Describe(TypeBuilder<FriendIcon>& type);

    void Init(const Ref<Texture>& texture) { bubble->Init(texture); }

private:
    Ref<BubbleRawImage> bubble;
};

}  // namespace Tolvar::SDK
