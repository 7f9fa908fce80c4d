/*
 * Generates orders, shows those of the chosen tab in a pooled list and removes them as they are
 * sold. A click on a row finds the LongList above it and passes on the row's order, after which
 * the sale updates the list, the slider and the coin display. The orders vector holds what is
 * still unsold, and each change of tab filters it anew.
 */
#include "samples/LongList.h"

#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/indicators/ResourceIndicator.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/PooledScrollPanel.h"
#include "gui/lists/TabItem.h"
#include "gui/sliders/UIValueSlider.h"
#include "items/records/ItemDatabase.h"

namespace Samples {

void LongList::Describe(TypeBuilder<LongList>& type) {
    type.Base<Component>()
        .Field("count", &LongList::count)
        .Field("categories", &LongList::categories)
        .Field("icons", &LongList::icons)
        .Field("tabs", &LongList::tabs)
        .Field("list", &LongList::list)
        .Field("coins", &LongList::coins)
        .Field("sold", &LongList::sold);
}

void LongList::OnStart() {
    std::vector<Ref<SDK::ItemData>> goods;
    for (const char* name : {"wheat", "corn", "carrot", "egg", "milk", "flour", "bread", "butter", "cheese", "cake",
                             "wood", "stone", "planks", "nails"}) {
        goods.push_back(SDK::ItemDatabase::Instance()->Get(name));
    }
    for (int i = 0; i < count; ++i) {
        const auto order = MakeShared<Order>();
        // Steps of 5 through 14 goods reach each one before repeating: orders 0, 1, 2 and 3 take
        // indices 0, 5, 10 and 1.
        order->item = goods[static_cast<size_t>(i * 5) % goods.size()];
        // Gives counts from 1 to 9: i = 1 gives 1 + 7 = 8, and i = 2 gives 1 + 14 % 9 = 6.
        order->count = 1 + i * 7 % 9;
        order->number = i + 1;
        orders.push_back(order);
    }
    coins->Init(purse);
    sold->SetInstant(0, 20);
    Show(0);
}

// Rebuilds the tabs to move the selection, then the list. The tab must be a valid index into
// categories, so at least one category is needed, and icons must have an entry for each.
void LongList::Show(int tab) {
    tabs->Clear();
    for (int i = 0; i < static_cast<int>(categories.size()); ++i) {
        tabs->GetItem<SDK::TabItem>(i)->Init(icons[static_cast<size_t>(i)], {}, i == tab, i,
                                             Bind<&LongList::Show>(this));
    }
    const std::string& category = categories[static_cast<size_t>(tab)];
    const int32_t hash = SDK::ItemDatabase::GetCategoryHash(category);
    std::vector<Shared<Order>> shown;
    for (const Shared<Order>& order : orders) {
        if (category.empty() || order->item->Category() == hash) shown.push_back(order);
    }
    list->Set(shown);
}

// The caller must hold its own Shared, because order is still read after its element has left the
// vector.
void LongList::Sell(const Shared<Order>& order) {
    list->Remove(order);
    std::erase(orders, order);
    sold->Set(sold->RealValue() + 1);
    Start(Pay(order->Price()));
}

// Pays the price in several instalments.
Routine<> LongList::Pay(double price) {
    constexpr int Pieces = 5;
    // Selling shrinks the vector, so overlapping payments get different names: with 1000 orders,
    // first pay999, then pay998.
    const std::string flight = "pay" + std::to_string(orders.size());
    // The purse gets the whole price at once; only the display follows in steps, over 5 × 0.12 =
    // 0.6 seconds.
    purse += price;
    coins->AnimationStart(flight, purse, Pieces);
    for (int i = 0; i < Pieces; ++i) {
        co_await Seconds(0.12);
        coins->AnimationStep(flight);
    }
}

void LongListRow::Describe(TypeBuilder<LongListRow>& type) {
    type.Base<PooledScrollPanelItem>()
        .Field("icon", &LongListRow::icon)
        .Field("name", &LongListRow::name)
        .Field("number", &LongListRow::number)
        .Field("price", &LongListRow::price)
        .Field("sell", &LongListRow::sell);
}

// Subscribed once per row object. OnShow can run again when a row is reused, and would add the
// handler each time.
void LongListRow::OnCreate() { sell->OnClick.Add<&LongListRow::Sell>(this); }

void LongListRow::OnShow() {
    const auto order = Data().To<Shared<Order>>();
    icon->SetSprite(order->item->Icon());
    name->SetText(SDK::Language::Get(order->item->Name()) + " × " + std::to_string(order->count));
    number->SetText("# " + std::to_string(order->number));
    price->SetText(SDK::ToStringShortened(order->Price()));
}

// Reads the data at the time of the click, so a reused row sells the order it shows now.
void LongListRow::Sell() { GetObject().FindAbove<LongList>()->Sell(Data().To<Shared<Order>>()); }

}  // namespace Samples
