#include "itemgui/Types.h"

#include "engine/types/Type.h"
#include "hud/Types.h"
#include "itemgui/dialogs/UIDialogLists.h"
#include "itemgui/flights/AttractedParticles.h"
#include "itemgui/flights/ColoringParticle.h"
#include "itemgui/flights/DropAnimator.h"
#include "itemgui/flights/DropItemAnimation.h"
#include "itemgui/flights/ItemDropInterface.h"
#include "itemgui/flights/StorageIndicator.h"
#include "itemgui/production/RecipeDetails.h"
#include "itemgui/production/UIFactory.h"
#include "itemgui/production/UIProduceInterface.h"
#include "itemgui/production/UIProgressInterface.h"
#include "itemgui/shop/ShopButton.h"
#include "itemgui/shop/ShopHint.h"
#include "itemgui/shop/ShopItem.h"
#include "itemgui/shop/ShopWindow.h"
#include "itemgui/storage/UICustomStorage.h"
#include "itemgui/storage/UISaleItem.h"
#include "itemgui/widgets/BadgeItemPrefab.h"
#include "itemgui/widgets/BuyItemPrefab.h"
#include "itemgui/widgets/ClickableItemPrefab.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "itemgui/widgets/ItemBindings.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "itemgui/widgets/ItemPrefabCustom.h"
#include "itemgui/widgets/MarkedItemPrefab.h"
#include "itemgui/widgets/TaskItem.h"
#include "itemgui/widgets/TaskPanel.h"
#include "itemgui/widgets/UIItemHint.h"

namespace Tolvar::SDK {

void RegisterItemGuiTypes() {
    RegisterHudTypes();
    Type::Register<AttractedParticles>();
    Type::Register<BadgeItemPrefab>();
    Type::Register<BDItemCraftData>();
    Type::Register<BDItemPrefab>();
    Type::Register<BindItem>();
    Type::Register<BuyItemPrefab>();
    Type::Register<ClickableItemPrefab>();
    Type::Register<ColoringParticle>();
    Type::Register<DragItemPrefab>();
    Type::Register<DropAnimator>();
    Type::Register<DropItemAnimation>();
    Type::Register<ItemDropInterface>();
    Type::Register<ItemPrefab>();
    Type::Register<ItemPrefabCustom>();
    Type::Register<MarkedItemPrefab>();
    Type::Register<RecipeDetails>();
    Type::Register<ShopButton>();
    Type::Register<ShopHint>();
    Type::Register<ShopItem>();
    Type::Register<ShopWindow>();
    Type::Register<StorageIndicator>();
    Type::Register<TaskItem>();
    Type::Register<TaskPanel>();
    Type::Register<UICustomStorage>();
    Type::Register<UIDialogEntities>();
    Type::Register<UIDialogItems>();
    Type::Register<UIFactory>();
    Type::Register<UIItemHint>();
    Type::Register<UIProduceInterface>();
    Type::Register<UIProgressInterface>();
    Type::Register<UISaleItem>();
}

}  // namespace Tolvar::SDK
