#pragma once

#include "items/stacks/ItemLight.h"
#include "world/bubbles/Bubble.h"
#include "world/map/IMapObject.h"

namespace Engine {
class SpriteView;
class WorldLabel;
}  // namespace Engine

namespace Tolvar::SDK {

/// Shows how many of an item the player has, and how many are needed.
class ItemProgressBubble final : public Bubble, public IClickable {
public:
    static void Describe(TypeBuilder<ItemProgressBubble>& type);

    void Init(const ItemLight& neededItem, Action<> onTap);
    void Refresh();
    const Ref<WorldLabel>& CountText() const { return countText; }

    void OnTap() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void NoteItems(int id);

    Ref<WorldLabel> countText;
    Ref<SpriteView> itemImage;
    ItemLight needed;
    Action<> tapped;
};

}  // namespace Tolvar::SDK
