#pragma once

#include "gui/binding/BDItem.h"
#include "gui/binding/BindableGUIItem.h"
#include "gui/binding/BindLabel.h"
#include "gui/lists/GUIList.h"
#include "itemgui/lootboxes/UILootboxReward.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class ModeSwitcher;

/// One reward in the lootbox window. Its animation must call `AnimationFinish` if the window waits for it.
class UILootboxRewardItem final : public GUIItem, public IBindableViewModel, public IBindingAnimated {
public:
    static void Describe(TypeBuilder<UILootboxRewardItem>& type);

    BDItem Item{MakeShared<SDK::Item>(0, 1)};
    BDString Mode{"CollectionItemsCommon"};
    BDBool& AnimationFinished() override { return animationFinished; }

    using GUIItem::Init;
    /// The mode defaults to the name of the item's rarity.
    void Init(const Shared<SDK::Item>& item, const std::optional<std::string>& mode = {});

    const Value& DataContext() const override { return dataContext; }
    void SetDataContext(const Value& data) override;

    // For animation events.
    /// Moves the widget towards the middle of its list and tilts it, as if it were coming out of the box.
    void SetPositionToOrigin();
    void SetPositionToLayout();
    void AnimationFinish() { animationFinished.SetValue(true); }

private:
    Routine<> WaitForTurn();

    /// If set, it is paused at first, so that the widgets of a list appear one after another.
    Ref<StateAnimator> animator;

    Value dataContext;
    BDBool animationFinished;
    std::optional<Vec3> layoutPosition;
};

/// Offers another collection lootbox after one has been opened.
class UILootboxBuyButton final : public GUIItem {
public:
    static void Describe(TypeBuilder<UILootboxBuyButton>& type);

    BDItem Price, ReRollPrice;
    BDSprite MainLootbox;
    BDString Description;
    BDEnum<UILootboxReward::OnOff> PriceMode;

    struct Offer {
        bool thisChest = false;    // the same kind as the box on show, which may have a lower price
        bool description = false;  // show `buyAnotherLocale` instead of the box's description
    };

    using GUIItem::Init;
    void Init(const Shared<ICollectionLootbox>& item, const Ref<UILootboxReward>& window, Offer offer);
    /// Takes the price or shows the video, and opens the offered box.
    void PricedReRoll();

private:
    std::string buyAnotherLocale;

    Shared<ICollectionLootbox> current;
    Ref<UILootboxReward> parent;
    Shared<Item> price;  // null for a video
};

/// Fills a list with a UILootboxBuyButton for each box that is offered after the bound one.
class UILootboxRerollOptions final : public BindLabel<Shared<ICollectionLootbox>, GUIList> {
public:
    static void Describe(TypeBuilder<UILootboxRerollOptions>& type);

    BDBool GotMultiple;

    static ICollectionLootbox::List FindRerollOptions(const Shared<ICollectionLootbox>& lootbox);

    void OnCreate() override;

private:
    void Render() override;

    Ref<UILootboxReward> mainWindow;
};

/// The animated picture of a box, with one mode for each LootboxRewardViewType.
class UILootboxView final : public GUIItem {
public:
    static void Describe(TypeBuilder<UILootboxView>& type) { type.Base<GUIItem>(); }

    using GUIItem::Init;
    void Init(UILootboxReward::LootboxRewardViewType viewType);

    void OnCreate() override;

private:
    Ref<ModeSwitcher> modeSwitcher;
};

}  // namespace Tolvar::SDK
