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

/// A row of the shop. The player drags it out onto the map, or presses its button where it has one.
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

    /// Something is taken out of the shop; with whether it stays where it is dropped.
    static StaticEvent<const EntityData&, bool> OnSetBuyEntity;
    static StaticEvent<PointerEvent&> OnBeginDragItem;
    /// Null when code or the system has ended the drag.
    static StaticEvent<PointerEvent*> OnEndDragItem;
    /// Past this share of the screen's width it leaves the shop.
    static constexpr float PopThreshold = 0.35f;

    const Value& Data() const override { return data; }
    void SetData(const Value& newData) override { data = newData; }
    void OnShow() override;
    const Shared<ShopItemInfo>& Offer() const { return offer; }
    Modes Mode() const;
    /// Whether it can be taken out.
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
    void ShowCount(const std::string& text) const;
    void CanNotBuy();
    void AskForPeople(int people);
    std::string WhyNot() const;

    void BuyFromButton() { BuyEntity(false); }
    void BuyEntity(bool staysWhereDropped);
    void Leave();
    void ShowHint();
    Routine<> Return();

    std::vector<Ref<Image>> icon;
    Ref<SceneObject> newBadge;
    Ref<ItemPrefab> price;
    Ref<Label> nameText, countText, needLevelText;
    Ref<Button> infoButton, buyButton;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<SceneObject> dragger;  // follows the finger

    Value data;
    Shared<ShopItemInfo> offer;
    int needPeople = 0;
    Ref<ScrollView> scroller;
    Vec3 rest;  // where the dragger belongs
    bool isDragging = false;
    RoutineRef<> returning;
};

}  // namespace Tolvar::SDK
