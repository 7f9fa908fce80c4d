/*
 * Registers the types of the item interface with the engine in a single call.
 * `RegisterItemGuiTypes` first has the HUD types registered, then goes through its own list, and
 * installs a reset hook along the way. It keeps no state of its own: the results live in `Type`
 * and `Hooks`. A type added to the list needs its header included above, since `Type::Register`
 * takes the class itself as its template argument.
 */
#include "itemgui/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "hud/Types.h"
#include "itemgui/dialogs/UIDialogLists.h"
#include "itemgui/flights/AttractedParticles.h"
#include "itemgui/flights/ColoringParticle.h"
#include "itemgui/flights/DropAnimator.h"
#include "itemgui/flights/DropItemAnimation.h"
#include "itemgui/flights/ItemDropInterface.h"
#include "itemgui/flights/StorageIndicator.h"
#include "itemgui/lootboxes/CCLootboxForTasksCompletion.h"
#include "itemgui/lootboxes/LootboxWidgets.h"
#include "itemgui/lootboxes/UIBoxReward.h"
#include "itemgui/lootboxes/UILootbox.h"
#include "itemgui/lootboxes/UILootboxRewardExt.h"
#include "itemgui/production/RecipeDetails.h"
#include "itemgui/production/UIFactory.h"
#include "itemgui/production/UIFeedAnimalInterface.h"
#include "itemgui/production/UIProduceInterface.h"
#include "itemgui/production/UIProgressInterface.h"
#include "itemgui/rewards/DoubleButton.h"
#include "itemgui/rewards/FestivalFireworks.h"
#include "itemgui/rewards/RewardController.h"
#include "itemgui/rewards/ShowUIController.h"
#include "itemgui/rewards/UIDoubleEntitiesDrop.h"
#include "itemgui/shop/NewShopItemsIndicator.h"
#include "itemgui/shop/ShopButton.h"
#include "itemgui/shop/ShopHint.h"
#include "itemgui/shop/ShopItem.h"
#include "itemgui/shop/ShopWindow.h"
#include "itemgui/speedup/UIBaseSpeedUp.h"
#include "itemgui/speedup/UISpeedUpButton.h"
#include "itemgui/speedup/UITapTapPanel.h"
#include "itemgui/storage/UICustomStorage.h"
#include "itemgui/storage/UISaleItem.h"
#include "itemgui/upgrades/UIUpgradeInterface.h"
#include "itemgui/upgrades/UpgradeInfoPanel.h"
#include "itemgui/widgets/BadgeItemPrefab.h"
#include "itemgui/widgets/BuyItemPrefab.h"
#include "itemgui/widgets/ClickableItemPrefab.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "itemgui/widgets/ItemBindings.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "itemgui/widgets/ItemPrefabCustom.h"
#include "itemgui/widgets/ItemSources.h"
#include "itemgui/widgets/MarkedItemPrefab.h"
#include "itemgui/widgets/TaskItem.h"
#include "itemgui/widgets/TaskPanel.h"
#include "itemgui/widgets/UIItemHint.h"
#include "itemgui/widgets/Usages.h"

namespace Tolvar::SDK {

// Nothing here guards against a second call, which would repeat the HUD registration, the whole
// list and the hook.
void RegisterItemGuiTypes() {
    // The HUD layer goes first because types in the list build on it. `UIDialogItems` and
    // `UIDialogEntities`, for example, name `UIDialogPart` from the `hud` directory as their base.
    RegisterHudTypes();
    // The list is sorted by name, ignoring case, which is why `BadgeItemPrefab` precedes
    // `BDItemCraftData`. Position therefore says nothing about which type depends on which.
    Type::Register<AttractedParticles>();
    Type::Register<BadgeItemPrefab>();
    Type::Register<BDItemCraftData>();
    Type::Register<BDItemPrefab>();
    Type::Register<BindItem>();
    Type::Register<BuyItemPrefab>();
    Type::Register<CCLootboxForTasksCompletion>();
    Type::Register<CCProducerLabel>();
    Type::Register<ClickableItemPrefab>();
    Type::Register<ColoringParticle>();
    Type::Register<DoubleButton>();
    Type::Register<DragItemPrefab>();
    Type::Register<DropAnimator>();
    Type::Register<DropItemAnimation>();
    Type::Register<FestivalFireworks>();
    Type::Register<ItemDropInterface>();
    Type::Register<ItemPrefab>();
    Type::Register<ItemPrefabCustom>();
    Type::Register<LootboxData>();
    Type::Register<MarkedItemPrefab>();
    Type::Register<NewShopItemsIndicator>();
    Type::Register<ProducerLabel>();
    Type::Register<RecipeDetails>();
    Type::Register<RewardViewConnector>();
    Type::Register<ShopButton>();
    Type::Register<ShopHint>();
    Type::Register<ShopItem>();
    Type::Register<ShopWindow>();
    Type::Register<ShowMeSettings>();
    Type::Register<ShowUIController>();
    Type::Register<StorageIndicator>();
    Type::Register<TaskItem>();
    Type::Register<TaskPanel>();
    Type::Register<UIBaseSpeedUp>();
    Type::Register<UIBoxReward>();
    Type::Register<UIBoxRewardItem>();
    Type::Register<UICustomStorage>();
    Type::Register<UIDescriptionStat>();
    // Some types have no header named after them. This one and `UIDialogItems` both come from
    // `UIDialogLists.h`, so removing one of the two lines does not make that include superfluous.
    Type::Register<UIDialogEntities>();
    Type::Register<UIDialogItems>();
    Type::Register<UIDoubleEntitiesDrop>();
    Type::Register<UIDoubleReward>();
    Type::Register<UIDoubleRewardPresent>();
    Type::Register<UIFactory>();
    Type::Register<UIFeedAnimalInterface>();
    Type::Register<UIItemHint>();
    Type::Register<UILootbox>();
    Type::Register<UILootboxBuyButton>();
    Type::Register<UILootboxItem>();
    Type::Register<UILootboxRerollOptions>();
    Type::Register<UILootboxReward>();
    Type::Register<UILootboxRewardExt>();
    Type::Register<UILootboxRewardItem>();
    Type::Register<UILootboxView>();
    Type::Register<UIProduceInterface>();
    Type::Register<UIProgressInterface>();
    Type::Register<UISaleItem>();
    Type::Register<UISpeedUpButton>();
    Type::Register<UITapTapPanel>();
    Type::Register<Usages>();

    // Passes on the function itself without calling it here, so the settings are left untouched by
    // registration. `ShowMeSettings` has already been registered as a type above.
    Hooks::Reset(ShowMeSettings::Reset);
    // The upgrade types form a second group, sorted on its own. Each of the two views is followed
    // by the type with the same name plus `Item`.
    Type::Register<UIUpgradeInterface>();
    Type::Register<UIUpgradeInterfaceItem>();
    Type::Register<UpgradeInfoPanel>();
    Type::Register<UpgradeInfoPanelItem>();
}

}  // namespace Tolvar::SDK
