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
    /// Whether it takes anything that the storage does.
    bool IsFor(const Storage& storage) const;

    std::string Name;
    Ref<Sprite> Icon;
    std::vector<ItemFilter> Filters;  // one of them is enough
};

/// Shows what a storage holds and how full it is. A tap on an item offers to sell it. The building that is called like
/// a storage opens it there.
class UICustomStorage final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UICustomStorage>& type);

    enum class StorageLimitMode : uint8_t { Normal, Bigger, Unlimited };

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& building) override;
    static Ref<UICustomStorage> Show(Storage& storage);
    /// The one that is shown, or will be: by default the player's first one.
    static Storage& TargetStorage();
    /// To the player's storage of this number.
    void SwitchStorage(int number);

    /// Asks the player whether to enlarge it, if it can be.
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
    Ref<Label> bonusSize;        // what a bonus would add
    bool showZeroCount = false;  // also items that the player has run out of

    int currentCategory = 0;                            // behind the last one when none is for this storage
    std::unordered_map<Ref<Storage>, double> lastFill;  // that the player has seen
    RoutineRef<> animRoutine;
};

}  // namespace Tolvar::SDK
