#pragma once

#include "gui/lists/PooledScrollPanelItem.h"
#include "items/records/ItemData.h"

namespace Engine {
class Button;
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {
class GUIList;
class PooledScrollPanel;
class ResourceIndicator;
class UIValueSlider;
}  // namespace Tolvar::SDK

namespace Samples {

using namespace Engine;
namespace SDK = Tolvar::SDK;

/// Somebody wants to buy so many of an item.
struct Order final : Counted {
    Ref<SDK::ItemData> item;
    int count = 1, number = 0;

    double Price() const { return item->BasicPrice * count; }
};

/// Many orders in a list, with a tab for each kind of goods. What is sold brings coins.
class LongList final : public Component {
public:
    static void Describe(TypeBuilder<LongList>& type);

    void Sell(const Shared<Order>& order);

    void OnStart() override;

private:
    void Show(int tab);
    Routine<> Pay(double coins);

    int count = 1000;
    std::vector<std::string> categories;  // one for each tab; an empty one stands for all
    std::vector<Ref<Sprite>> icons;
    Ref<SDK::GUIList> tabs;
    Ref<SDK::PooledScrollPanel> list;
    Ref<SDK::ResourceIndicator> coins;
    Ref<SDK::UIValueSlider> sold;

    std::vector<Shared<Order>> orders;
    double purse = 1240;
};

/// A row of the board.
class LongListRow final : public SDK::PooledScrollPanelItem {
public:
    static void Describe(TypeBuilder<LongListRow>& type);

    void OnShow() override;
    void OnCreate() override;

private:
    void Sell();

    Ref<Image> icon;
    Ref<Label> name, number, price;
    Ref<Button> sell;
};

}  // namespace Samples
