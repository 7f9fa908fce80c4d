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

/// A customer's order for an amount of one item.
struct Order final : Counted {
    Ref<SDK::ItemData> item;
    int count = 1, number = 0;

    double Price() const { return item->BasicPrice * count; }
};

/// Sample: a long list of orders with one tab per item category. Selling an order pays coins.
class LongList final : public Component {
public:
    static void Describe(TypeBuilder<LongList>& type);

    void Sell(const Shared<Order>& order);

    void OnStart() override;

private:
    void Show(int tab);
    Routine<> Pay(double coins);

    int count = 1000;
    std::vector<std::string> categories;  // One per tab; an empty string matches all categories.
    std::vector<Ref<Sprite>> icons;
    Ref<SDK::GUIList> tabs;
    Ref<SDK::PooledScrollPanel> list;
    Ref<SDK::ResourceIndicator> coins;
    Ref<SDK::UIValueSlider> sold;

    std::vector<Shared<Order>> orders;
    double purse = 1240;
};

/// One row of a `LongList`.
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
