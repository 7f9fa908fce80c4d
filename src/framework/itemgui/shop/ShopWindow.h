#pragma once

#include <optional>

#include "core/data/StringHashed.h"
#include "core/localisation/StringLocale.h"
#include "gui/windows/GUIController.h"

namespace Engine {
class Button;
class Label;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class GUIList;
class PooledScrollPanel;
class ShopHint;
class ShopItem;

/// A part of a tab.
struct ShopSubCategory {
    static void Describe(TypeBuilder<ShopSubCategory>& type);

    StringLocale name;
    Ref<Sprite> icon;
    std::vector<Ref<EntityData>> items;
};

/// A tab of the shop.
struct ShopCategory {
    static void Describe(TypeBuilder<ShopCategory>& type);

    Ref<Sprite> icon;
    StringLocale name;
    bool isForStorage = false;  // shows what the player has put away
    std::vector<StringHashed> Category;
    std::vector<ShopSubCategory> SubCategories;  // only where no record is of these categories
};

/// The shop for buildings, animals and decorations: a panel from which the player drags them onto the map.
class ShopWindow final : public WindowBase {
public:
    static void Describe(TypeBuilder<ShopWindow>& type);

    static const Ref<ShopWindow>& Instance() { return instance; }
    /// A list is filled: for the first, then for the second time.
    static StaticEvent<> OnAllItemsLoad, OnCategoryChanged;

    /// At a kind of entity; at the tab shown last for anything else.
    static void Show(const GUIController::Target& kind = {});
    /// At the first kind of this category that can be bought, else at the one that comes next.
    static void Show(int32_t category);
    using WindowBase::Open;
    void Open(const Value& kind) override;

    // Where a kind is to be found -------------------------------------------------------------------------------------

    struct ShopItemPath {
        int CategoryIndex = 0, SubcategoryIndex = 0;
        Ref<EntityData> Item = {};  // none for a whole category

        bool operator==(const ShopItemPath&) const = default;
    };
    std::optional<ShopItemPath> GetItemPath(const Ref<EntityData>& kind) const;
    std::optional<ShopItemPath> GetItemPath(int32_t category) const;
    bool IsCategorySelected(const ShopItemPath& path) const { return path.CategoryIndex == shown.CategoryIndex; }
    bool IsSubcatSelected(const ShopItemPath& path) const;
    /// Its tab.
    Ref<Button> GetCategoryObject(const ShopItemPath& path) const;
    /// Its row, to which the list is scrolled; none while another list is shown.
    Ref<ShopItem> GetItemObject(const ShopItemPath& path) const;
    const Ref<PooledScrollPanel>& Items() const { return items; }

    /// To the first one without a path.
    void changeCategory(const std::optional<ShopItemPath>& path);
    void changeCategory(const Ref<EntityData>& kind);
    void changeCategory(int32_t category) { changeCategory(GetItemPath(category)); }

    void HintShow(const Ref<EntityData>& kind, const SceneObject& row);
    void HintHide();
    /// New kinds, and kinds of which more can be built now.
    static int GetCountOfNew();

    void OnCreate() override;

private:
    void OnOpen() override;
    void OnClose() override;

    std::vector<Ref<EntityData>> KindsOf(const ShopCategory& category) const;
    void MakeSubCategories();
    const ShopSubCategory& Shown() const;
    std::vector<Ref<EntityData>> ShownKinds() const;
    void LoadList();
    void FillTabs();
    void SelectTab(int index);
    void ForgetNews(int index);
    void SetNewCountText(int count) const;

    static constinit Ref<ShopWindow> instance;

    Ref<Label> titleText, newInShopCountText;  // the parent of the second one is a badge
    Ref<GUIList> tabs;
    Ref<PooledScrollPanel> items;
    Ref<ShopHint> hint;
    bool useAvailableSorting = false;
    std::vector<ShopCategory> categories;

    ShopItemPath shown;
    std::optional<int> previousTab;
    Ref<EntityData> focus;  // to which the next list is scrolled
    bool hasSubCategories = false;
};

}  // namespace Tolvar::SDK
