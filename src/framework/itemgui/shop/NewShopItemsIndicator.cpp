/*
 * Keeps a badge in step with the shop's count of new items, by recounting on creation and whenever
 * UIMainInterface::callRefresh is raised.
 */
#include "itemgui/shop/NewShopItemsIndicator.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "hud/display/UIMainInterface.h"
#include "itemgui/shop/ShopWindow.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void NewShopItemsIndicator::Describe(TypeBuilder<NewShopItemsIndicator>& type) {
    type.Name("NewShopItemsIndicator")
        .Base<Component>()
        .Field("count", &NewShopItemsIndicator::count)
        .Field("pattern", &NewShopItemsIndicator::pattern);
}

void NewShopItemsIndicator::OnCreate() {
    UIMainInterface::callRefresh.Add<&NewShopItemsIndicator::Refresh>(this);
    Refresh();
}

void NewShopItemsIndicator::Refresh() {
    const int news = ShopWindow::GetCountOfNew();
    // With 3 new items the badge appears at home but not on a visit. A count of 0 hides it
    // everywhere.
    GetObject().SetActive(news > 0 && Player::IsAtHome());
    count->SetText(Language::Fill(pattern, std::array{std::to_string(news)}));
}

}  // namespace Tolvar::SDK
