#pragma once

#include "engine/input/PointerEvent.h"
#include "gui/lists/GUIItem.h"
#include "gui/lists/PooledScrollPanelItem.h"
#include "itemgui/shop/ShopItemInfo.h"

namespace Engine {
class Button;
class Image;
class ScrollView;
}  // namespace Engine

namespace Tolvar::SDK {

class ItemPrefab;
class ModeSwitcher;
struct ItemChange;

/// A row in the shop. The player buys the entity by dragging it onto the map or by pressing the optional buy button.
class ShopItem final : public GUIItem, public IPooledScrollPanelItem, public IPointerDrag {
public:
    static void Describe(TypeBuilder<ShopItem>& type);

    enum class Modes {
        Free,
        Ready,
        NeedLevel,
        BoughtOut,
        Hidden,
        NeedParent,
        InStorage,
        NeedPopulation,
        NeedMaxPopulation
    };

    /// Raised when an entity is taken from the shop. The flag is true if it is placed without confirmation.
    static StaticEvent<const EntityData&, bool> OnSetBuyEntity;
    static StaticEvent<PointerEvent&> OnBeginDragItem;
    /// The argument is null if the drag was ended by code or by the system.
    static StaticEvent<PointerEvent*> OnEndDragItem;
    /// The fraction of the screen's width beyond which a dragged item leaves the shop.
    static constexpr float PopThreshold = 0.35f;

    const Value& Data() const override { return data; }
    void SetData(const Value& newData) override { data = newData; }
    void OnShow() override;
    const Shared<ShopItemInfo>& Offer() const { return offer; }
    Modes Mode() const;
    /// Whether the player can take this entity from the shop.
    bool IsActive() const;
    bool IsDragging() const { return isDragging; }

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent* event) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    using GUIItem::Init;
    void Init(const Shared<ShopItemInfo>& newOffer);
    void ShowPrice(const Shared<Item>& item) const;
    void HandleItems(const ItemChange& change) const;
    void ShowCount(const std::string& text) const;
    void CanNotBuy();
    void AskForPeople(int people);
    std::string WhyNot() const;

    void BuyFromButton() { BuyEntity(false); }
    void BuyEntity(bool staysWhereDropped);
    void SetPulledOut(bool isOut);
    void Leave();
    void ShowHint();
    Routine<> Return();

    std::vector<Ref<Image>> icon;
    Ref<SceneObject> newBadge;
    Ref<ItemPrefab> price;
    Ref<Label> nameText, countText, needLevelText;
    Ref<Button> infoButton, buyButton;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<SceneObject> dragger;  // The object that follows the pointer.

    Value data;
    Shared<ShopItemInfo> offer;
    int needPeople = 0;
    Ref<ScrollView> scroller;
    Vec3 rest;  // The resting position of `dragger`.
    bool isDragging = false, isPulledOut = false;
    RoutineRef<> returning;
};

}  // namespace Tolvar::SDK
