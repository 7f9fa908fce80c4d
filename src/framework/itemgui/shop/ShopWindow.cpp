/*
 * Runs the shop window: it picks the tabs for the current scene, fills the list for the selected
 * tab and counts the news. Opening the window and switching tabs lead through changeCategory to
 * LoadList, which builds the offers, the tabs and the rows anew. `shown` holds the selected tab,
 * while `focus` and `takenRow` carry a request from an earlier step to the next fill. Indices
 * refer to `categories`, so MakeCategories has to run before one is used, and a change of scene
 * makes old ones meaningless.
 */
#include "itemgui/shop/ShopWindow.h"

#include <algorithm>
#include <numeric>
#include <ranges>

#include "core/config/SceneData.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "entities/map/ExShow.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "entities/shop/NewsReport.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/TabItem.h"
#include "hud/bubbles/UIConfirmAction.h"
#include "itemgui/shop/ShopHint.h"
#include "itemgui/shop/ShopItem.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit Ref<ShopWindow> ShopWindow::instance;
constinit StaticEvent<> ShopWindow::OnGoHome, ShopWindow::OnAllItemsLoad, ShopWindow::OnCategoryChanged,
    ShopWindow::OnSubcategoryChanged;

void ShopSubCategory::Describe(TypeBuilder<ShopSubCategory>& type) {
    type.Field("name", &ShopSubCategory::name)
        .Field("icon", &ShopSubCategory::icon)
        .Field("items", &ShopSubCategory::items);
}

void ShopCategory::Describe(TypeBuilder<ShopCategory>& type) {
    type.Field("icon", &ShopCategory::icon)
        .Field("name", &ShopCategory::name)
        .Field("isForStorage", &ShopCategory::isForStorage)
        .Field("scenes", &ShopCategory::scenes)
        .Field("Category", &ShopCategory::Category)
        .Field("SubCategories", &ShopCategory::SubCategories);
}

void ShopWindow::Describe(TypeBuilder<ShopWindow>& type) {
    type.Name("ShopWindow")
        .Base<WindowBase>()
        .Field("titleText", &ShopWindow::titleText)
        .Field("newInShopCountText", &ShopWindow::newInShopCountText)
        .Field("tabs", &ShopWindow::tabs)
        .Field("items", &ShopWindow::items)
        .Field("emptyNote", &ShopWindow::emptyNote)
        .Field("dragTip", &ShopWindow::dragTip)
        .Field("hint", &ShopWindow::hint)
        .Field("hintXAlignment", &ShopWindow::hintXAlignment)
        .Field("useAvailableSorting", &ShopWindow::useAvailableSorting)
        .Field("Categories", &ShopWindow::designedCategories);
}

// Opening and closing -------------------------------------------------------------------------------------------------

void ShopWindow::OnCreate() {
    instance = this;
    GUIController::CallShop.Add<static_cast<void (*)(const GUIController::Target&)>(&ShopWindow::Show)>();
    ShopItem::OnSetBuyEntity.Add(this, [this](const EntityData& kind) {
        // Remembers the row while the offer is still in the list, so that LoadList can tell
        // whether the entry has moved when it is focused again.
        takenRow = items->IndexOf<ShopItemInfo>([&](const ShopItemInfo& offer) { return offer.Data.Get() == &kind; });
    });
    InStorageButton::OnCanReturn.Add(this, [this](const EntityData& kind) {
        // GetItemPath compares references, so the record is fetched by its ID first. The storage
        // tab is skipped in that search, so a kind must be listed by another tab of this scene.
        return GetItemPath(EntityDatabase::Instance()->Get(kind.ID())).has_value();
    });
}

void ShopWindow::Show(const GUIController::Target& kind) {
    if (!Player::IsAtHome()) return OnGoHome.Raise();  // Nothing can be placed in another player's town.
    if (instance) instance->Open(Value(kind));
}

void ShopWindow::Open(const Value& target) {
    const Ref<EntityData> kind = dynamic_cast<EntityData*>(target.Target());
    if (kind && !GetItemPath(kind) && ExShow::ShowWayHome()) return;
    // Set before Open(), because OnOpen chooses the tab by it. If the window is already open and
    // there is no focus, the current tab stays.
    focus = kind;
    if (!IsOpened()) {
        Open();
    } else if (focus) {
        changeCategory(focus);
    }
}

void ShopWindow::Show(int32_t category) {
    if (!instance) return;
    instance->MakeCategories();
    Ref<EntityData> best;
    int lowestLevel = std::numeric_limits<int>::max();
    for (const ShopCategory& tab : instance->categories) {
        for (const ShopSubCategory& part : tab.SubCategories) {
            for (const Ref<EntityData>& kind : part.items) {
                if (!kind || kind->Category() != category) continue;
                // The first kind of the category is the fallback even if it has no shop data.
                // After that, the lowest next level wins and ties keep the earlier kind: with next
                // levels 9, 6 and 6, the second is chosen. The first buyable kind ends the search
                // at once.
                if (!best) best = kind;
                const Ref<ComponentShopData> shop = kind->GetData<ComponentShopData>();
                if (!shop) continue;
                if (shop->CanBuy()) return Show(kind);
                const EntityBuildData* const next = shop->GetPackClosest();
                if (next == nullptr || next->level >= lowestLevel) continue;
                lowestLevel = next->level;
                best = kind;
            }
        }
    }
    Show(best);
}

void ShopWindow::OnOpen() {
    MakeCategories();
    subscriptions.Add(EntityBase::OnEntityDestroy, this, [this](const EntityBase& gone) {
        // An entity that is being put away reaches the storage after this event.
        if (gone.GetData<ComponentShopData>()) Delay::Call(Bind<&ShopWindow::Refresh>(this));
    });
    // An index left from the last opening could lie outside this scene's tabs, and ForgetNews
    // would throw on it. FillTabs doesn't remove tabs either, so the old ones are cleared here.
    previousTab.reset();
    items->Clear();
    tabs->Clear();
    if (focus) {
        changeCategory(focus);
    } else {
        changeCategory(shown);
    }
}

void ShopWindow::OnClose() {
    focus = nullptr;
    HintHide();
    // The news of a tab is dropped when the tab is left, here by closing and in LoadList by
    // switching.
    ForgetNews(shown.CategoryIndex);
}

// Contents ------------------------------------------------------------------------------------------------------------

// A tab lists the records of its categories. The storage tab uses the categories of all other tabs.
std::vector<Ref<EntityData>> ShopWindow::KindsOf(const ShopCategory& category) const {
    std::vector<int32_t> hashes;
    for (const ShopCategory& each : categories) {
        // An ordinary tab is recognised by its address, so `category` must be an element of
        // `categories`; a copy would match no tab.
        if (category.isForStorage ? each.isForStorage : &each != &category) continue;
        for (const StringHashed& name : each.Category) hashes.push_back(name.Hash());
    }
    return EntityDatabase::Instance()->GetByCategory(hashes);
}

void ShopWindow::MakeCategories() {
    const std::string scene = SceneData::GetKey();
    // An empty optional differs from every string, so the first call goes on whatever the key is.
    // Later calls in the same scene return here, so the lookups can call this each time.
    if (std::exchange(listedScene, scene) == scene) return;
    categories = designedCategories;
    std::erase_if(categories, [&](const ShopCategory& category) {
        return !category.scenes.empty() && std::ranges::find(category.scenes, scene) == category.scenes.end();
    });
    shown = {};
    for (ShopCategory& category : categories) {
        // Records found by category replace the designed sections with a single one; without
        // records, the designed sections stay. KindsOf reads the category names and not the
        // sections, so changing sections inside the loop doesn't affect later tabs.
        std::vector<Ref<EntityData>> kinds = KindsOf(category);
        if (kinds.empty()) continue;
        const Ref<Sprite> icon = kinds.front()->Icon();
        category.SubCategories = {{.name = {}, .icon = icon, .items = std::move(kinds)}};
    }
}

const ShopSubCategory& ShopWindow::Shown() const {
    static const ShopSubCategory Empty;
    const std::vector<ShopSubCategory>& parts = categories.at(shown.CategoryIndex).SubCategories;
    // A tab without sections still has index 0 selected, so an index past the end gives the empty
    // section. A missing tab is an error, though: at() throws.
    return static_cast<size_t>(shown.SubcategoryIndex) < parts.size() ? parts[shown.SubcategoryIndex] : Empty;
}

std::vector<Ref<EntityData>> ShopWindow::ShownKinds() const {
    const std::vector<Ref<EntityData>>& kinds = Shown().items;
    if (!categories[shown.CategoryIndex].isForStorage) return kinds;
    std::vector<Ref<EntityData>> stored = PlayerEntities::Current()->GetEntitiesInStorage();
    std::erase_if(stored, [&](const Ref<EntityData>& kind) { return std::ranges::find(kinds, kind) == kinds.end(); });
    return stored;
}

void ShopWindow::changeCategory(const Ref<EntityData>& kind) {
    focus = kind;
    changeCategory(GetItemPath(kind));
}

void ShopWindow::changeCategory(const std::optional<ShopItemPath>& path) {
    isLoading = true;
    shown = path.value_or(ShopItemPath());
    shown.Item = nullptr;
    if (titleText) titleText->SetText(categories.at(shown.CategoryIndex).name.Text());
    // With a focus and a taken row, the list is being shown again after a drag and keeps its
    // position; otherwise it starts at the top.
    LoadList(focus && takenRow >= 0 ? PooledScrollPanel::Scroll::Stay : PooledScrollPanel::Scroll::ToStart);
}

void ShopWindow::Refresh() {
    // The delayed call from OnOpen can arrive after the window has closed.
    if (IsOpened()) LoadList(PooledScrollPanel::Scroll::Stay);
}

void ShopWindow::LoadList(PooledScrollPanel::Scroll scroll) {
    const std::vector<Ref<EntityData>> kinds = ShownKinds();
    const ShopUtils::Offers offers = useAvailableSorting ? ShopUtils::GetShopItemsListSortedByAvailable(kinds)
                                                         : ShopUtils::GetShopItemsListSortedByPriority(kinds);
    // Comes after the offers are built, so they keep their mark as new even if they share a
    // category with the tab that was left, and before FillTabs, so that tab's counter is already
    // down.
    if (previousTab) ForgetNews(*previousTab);
    FillTabs();
    items->Set(offers, scroll);
    if (emptyNote) emptyNote->SetActive(offers.empty());
    if (dragTip) dragTip->SetActive(!offers.empty());
    // Searching from the back finds the last match. With five offers and the match at index 3,
    // `offers.rend() - found` is 4 and the row is 3. A focus that isn't in this list stays set for
    // a later fill.
    const auto found = std::ranges::find(offers | std::views::reverse, focus, &ShopItemInfo::Data);
    if (focus && found != offers.rend()) {
        // If the player can buy another one and its row hasn't moved, the next drag begins at the same place.
        const int row = static_cast<int>(offers.rend() - found) - 1;
        if (row != takenRow) items->ScrollTo(row);
        focus = nullptr;
    }
    takenRow = -1;
    isLoading = false;
    OnAllItemsLoad.Raise();
    OnCategoryChanged.Raise();
}

// Tabs and news -------------------------------------------------------------------------------------------------------

namespace {

int CountOfNewIn(const ShopCategory& category) {
    // A record stores its category as a hash, so the names are compared by theirs. A tab without
    // category names counts nothing, even if it has designed sections.
    const auto isOfIt = [&](const Ref<EntityData>& kind) {
        return std::ranges::find(category.Category, kind->Category(), &StringHashed::Hash) != category.Category.end();
    };
    const NewsReport& report = NewsReport::CurrentReport();
    return static_cast<int>(
        std::ranges::count_if(report.NewEntities, isOfIt) +
        std::ranges::count_if(report.IncreasedCapacity, isOfIt, &NewsReport::EntityCapacity::Entity));
}

}  // namespace

int ShopWindow::GetCountOfNew() {
    if (!instance) return 0;
    // The count may be asked for before the window has first opened, when no tabs are listed yet.
    // A category named in two tabs is counted in both.
    instance->MakeCategories();
    const auto counts = instance->categories | std::views::transform(CountOfNewIn);
    return std::accumulate(counts.begin(), counts.end(), 0);
}

void ShopWindow::FillTabs() {
    for (int i = 0; i < static_cast<int>(categories.size()); ++i) {
        const ShopCategory& category = categories[i];
        tabs->GetItem<TabItem>(i)->Init(category.icon, category.name.Text(), i == shown.CategoryIndex, i,
                                        Bind<&ShopWindow::SelectTab>(this), CountOfNewIn(category));
    }
    SetNewCountText(GetCountOfNew());
}

void ShopWindow::SelectTab(int index) {
    // Must be saved before changeCategory overwrites `shown`; LoadList then drops the news of this
    // tab.
    previousTab = shown.CategoryIndex;
    HintHide();
    changeCategory(ShopItemPath{.CategoryIndex = index});
}

void ShopWindow::ForgetNews(int index) {
    for (const StringHashed& category : categories.at(index).Category) {
        NewsReport::CurrentReport().RemoveFromNews(category.Hash());
    }
}

void ShopWindow::SetNewCountText(int count) const {
    if (!newInShopCountText) return;
    newInShopCountText->GetObject().Parent()->SetActive(count > 0);
    newInShopCountText->SetText(std::to_string(count));
}

// Lookups -------------------------------------------------------------------------------------------------------------

namespace {

// Returns the path of the last subcategory that satisfies `isRight`. The storage tab may list any kind, but sells none.
template<class F>
std::optional<ShopWindow::ShopItemPath> FindPath(const std::vector<ShopCategory>& categories, const F& isRight) {
    for (int i = static_cast<int>(categories.size()) - 1; i >= 0; --i) {
        // The storage tab's section repeats the kinds of the other tabs, so it could otherwise be
        // returned in their place.
        if (categories[i].isForStorage) continue;
        const std::vector<ShopSubCategory>& parts = categories[i].SubCategories;
        for (int j = static_cast<int>(parts.size()) - 1; j >= 0; --j) {
            if (isRight(parts[j].items)) return ShopWindow::ShopItemPath{i, j};
        }
    }
    return {};
}

}  // namespace

std::optional<ShopWindow::ShopItemPath> ShopWindow::GetItemPath(const Ref<EntityData>& kind) {
    MakeCategories();
    auto path = FindPath(categories, [&](const auto& kinds) { return std::ranges::find(kinds, kind) != kinds.end(); });
    if (path) path->Item = kind;
    return path;
}

std::optional<ShopWindow::ShopItemPath> ShopWindow::GetItemPath(int32_t category) {
    MakeCategories();
    // Compares the first kind of a section, so a section with mixed categories is found under the
    // category of its first kind. Item stays null, as the path refers to no single kind.
    return FindPath(categories,
                    [&](const auto& kinds) { return !kinds.empty() && kinds.front()->Category() == category; });
}

bool ShopWindow::IsSubcatSelected(const ShopItemPath& path) const {
    return IsCategorySelected(path) && path.SubcategoryIndex == shown.SubcategoryIndex;
}

Ref<Button> ShopWindow::GetCategoryObject(const ShopItemPath& path) const {
    // The tabs exist once FillTabs has run, so a request before the first opening ends here.
    if (path.CategoryIndex >= tabs->Count()) {
        Log::Error("GetCategoryObject returned null value!");
        return nullptr;
    }
    return (*tabs)[path.CategoryIndex]->Find<Button>();
}

Ref<ShopItem> ShopWindow::GetItemObject(const ShopItemPath& path) const {
    if (!IsSubcatSelected(path)) return nullptr;
    const auto row = items->Find<ShopItemInfo>([&](const ShopItemInfo& offer) { return offer.Data == path.Item; },
                                               PooledScrollPanel::Forced::Yes);
    return dynamic_cast<ShopItem*>(row.Get());
}

// The hint ------------------------------------------------------------------------------------------------------------

void ShopWindow::HintShow(const Ref<EntityData>& kind, const SceneObject& row) {
    if (!hint) return;
    const Vec3 place = hint->GetObject().Position(), beside = row.Position();
    // With the hint at (40, 10, 2) and the row at (5, 30, 0), the hint moves to (40, 30, 2), or to
    // (5, 30, 2) if hintXAlignment is set.
    hint->GetObject().SetPosition({hintXAlignment ? beside.x : place.x, beside.y, place.z});
    hint->Init(kind);
}

void ShopWindow::HintHide() {
    if (hint) hint->Hide();
}

}  // namespace Tolvar::SDK
