#pragma once

#include <unordered_map>

#include "entities/windows/EntityWindowBase.h"
#include "items/inventory/Storage.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ItemPrefab;
class ModeSwitcher;
class UIValueSlider;

/// A tab of the storage window.
struct StorageCategories {
    static void Describe(TypeBuilder<StorageCategories>& type);
    bool Takes(const ItemData& item) const { return CheckFilter(Filters, item, Match::Any); }
    /// Whether the tab accepts any item that `storage` accepts.
    bool IsFor(const Storage& storage) const;

    std::string Name;
    Ref<Sprite> Icon;
    std::vector<ItemFilter> Filters;  // An item must match at least one filter.
};

/// Shows a storage's contents and fill level. Tapping an item offers to sell it. A building with the same name as a
/// storage opens this window on that storage.
class UICustomStorage final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UICustomStorage>& type);

    enum class StorageLimitMode : uint8_t { Normal, Bigger, Unlimited };
    /// `Empty` means that the selected tab lists nothing.
    enum class FillMode : uint8_t { Empty, Stocked, Full };

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& building) override;
    static Ref<UICustomStorage> Show(Storage& storage);
    /// The storage that is shown or about to be shown. Defaults to the player's first storage.
    static Storage& TargetStorage();
    /// Switches to the player's storage with index `number`.
    void SwitchStorage(int number);

    /// Offers to upgrade `storage`, if it can be upgraded.
    static void Extend(Storage& storage);

    void OnCreate() override;

private:
    void OnOpen() override;
    void OnClose() override;

    void ShowStorage();
    void ShowLimit(const Storage& storage) const;
    void ShowFill(const Storage& storage);
    Routine<> ShowFillAnimation(double from, double to);
    void NoteFill() { lastFill[&TargetStorage()] = TargetStorage().CurrentAmount(); }

    void OnTabClick(int index);
    void FillTabs();
    void FillItems();
    bool IsListed(const Item& item) const;
    void HandleItems();
    void HandleEffects();
    void LoadOnTap(ItemPrefab& card);

    void ExtendTarget();
    static void ExtendStorage(Storage& storage, const Ref<SceneObject>& building);

    static constinit Ref<Storage> target;

    Ref<Button> extendButton;
    Ref<GUIList> items, tabs;
    Ref<Label> storeName;
    std::vector<StorageCategories> categories;
    std::vector<Ref<UIValueSlider>> progressBars;
    Ref<ModeSwitcher> limitModeSwitcher;
    Ref<ModeSwitcher> storageSwitcher;  // Optional; has one mode per storage, named after it.
    Ref<ModeSwitcher> fillSwitcher;     // Optional; has the modes of `FillMode`.
    Ref<Label> bonusSize;               // Shows the capacity that a bonus would add.
    bool showZeroCount = false;         // Also list items whose count is zero.

    int currentCategory = 0;                            // Past the last index if no tab applies to this storage.
    std::unordered_map<Ref<Storage>, double> lastFill;  // The fill level that the player last saw.
    RoutineRef<> animRoutine;
};

}  // namespace Tolvar::SDK
