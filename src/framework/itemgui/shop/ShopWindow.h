#pragma once

#include <optional>

#include "core/data/StringHashed.h"
#include "core/localisation/StringLocale.h"
#include "gui/lists/PooledScrollPanel.h"
#include "gui/windows/GUIController.h"

namespace Engine {
class Button;
class Label;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class GUIList;
class ShopHint;
class ShopItem;

/// A section within a shop tab.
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
    bool isForStorage = false;        // The tab lists the player's stored entities.
    std::vector<std::string> scenes;  // The keys of the scenes that have the tab. By default, all have it.
    std::vector<StringHashed> Category;
    std::vector<ShopSubCategory> SubCategories;  // Used only if no record belongs to `Category`.
};

/// The shop for buildings, animals and decorations. The player drags them from this panel onto the map.
class ShopWindow final : public WindowBase {
public:
    static void Describe(TypeBuilder<ShopWindow>& type);

    static const Ref<ShopWindow>& Instance() { return instance; }
    /// Asks for the player's own town.
    static StaticEvent<> OnGoHome;
    /// Both are raised, in this order, whenever the list has been filled.
    static StaticEvent<> OnAllItemsLoad, OnCategoryChanged;
    /// For controls that switch between the sections of a tab. The shop has none, so it never raises this itself.
    static StaticEvent<> OnSubcategoryChanged;

    /// Opens the shop at the entity record `kind`, or shows the way home if this scene's shop doesn't sell it. For any
    /// other target, opens the most recently shown tab. In another player's town, it leads the player home instead.
    static void Show(const GUIController::Target& kind = {});
    /// Opens the shop at the first buyable entity of `category`, or else at the next one to unlock.
    static void Show(int32_t category);
    using WindowBase::Open;
    void Open(const Value& kind) override;

    // Locating entities in the shop -----------------------------------------------------------------------------------

    struct ShopItemPath {
        int CategoryIndex = 0, SubcategoryIndex = 0;
        Ref<EntityData> Item = {};  // Null if the path refers to a whole category.

        bool operator==(const ShopItemPath&) const = default;
    };
    std::optional<ShopItemPath> GetItemPath(const Ref<EntityData>& kind);
    std::optional<ShopItemPath> GetItemPath(int32_t category);
    bool IsCategorySelected(const ShopItemPath& path) const { return path.CategoryIndex == shown.CategoryIndex; }
    bool IsSubcatSelected(const ShopItemPath& path) const;
    /// Returns the tab button for `path`.
    Ref<Button> GetCategoryObject(const ShopItemPath& path) const;
    /// Scrolls to the row for `path` and returns it. Returns null if a different list is shown.
    Ref<ShopItem> GetItemObject(const ShopItemPath& path) const;
    const Ref<PooledScrollPanel>& Items() const { return items; }

    /// Switches to the tab for `path`, or to the first tab if `path` is empty.
    void changeCategory(const std::optional<ShopItemPath>& path);
    void changeCategory(const Ref<EntityData>& kind);
    void changeCategory(int32_t category) { changeCategory(GetItemPath(category)); }

    void HintShow(const Ref<EntityData>& kind, const SceneObject& row);
    void HintHide();
    /// Counts the entities that are newly unlocked or whose limit has increased, and that are sold in this scene.
    static int GetCountOfNew();

    void OnCreate() override;

private:
    void OnOpen() override;
    void OnClose() override;

    std::vector<Ref<EntityData>> KindsOf(const ShopCategory& category) const;
    /// Lists the tabs of the current scene, unless that has been done.
    void MakeCategories();
    const ShopSubCategory& Shown() const;
    std::vector<Ref<EntityData>> ShownKinds() const;
    void Refresh();
    void LoadList(PooledScrollPanel::Scroll scroll);
    void FillTabs();
    void SelectTab(int index);
    void ForgetNews(int index);
    void SetNewCountText(int count) const;

    static constinit Ref<ShopWindow> instance;

    Ref<Label> titleText, newInShopCountText;  // The parent of `newInShopCountText` is the badge.
    Ref<GUIList> tabs;
    Ref<PooledScrollPanel> items;
    Ref<SceneObject> emptyNote;  // Optional; shown when the selected tab has no offers.
    Ref<SceneObject> dragTip;    // Optional; shown when it has any.
    Ref<ShopHint> hint;
    bool hintXAlignment = false;  // Moves the hint to the row's horizontal position too, not only to its height.
    bool useAvailableSorting = false;
    std::vector<ShopCategory> designedCategories;

    std::vector<ShopCategory> categories;  // Those of `listedScene`.
    std::optional<std::string> listedScene;

    ShopItemPath shown;
    std::optional<int> previousTab;
    Ref<EntityData> focus;  // The entry to scroll to when the list is next filled.
    int takenRow = -1;      // The row of the entry that the player has just dragged out of the list.
};

}  // namespace Tolvar::SDK
