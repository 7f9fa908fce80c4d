/*
 * Sets up the video offer with the action that pays it out: that action lists the items at their
 * multiplied counts, adds them to the player's inventory and sets whether the button stays.
 */
#include "game/levelup/UILevelUpVideoButton.h"

#include "core/data/NumberShortener.h"
#include "engine/scene/SceneObject.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void UILevelUpVideoButton::Describe(TypeBuilder<UILevelUpVideoButton>& type) {
    type.Name("Hollowmere.UI.LevelUp.UILevelUpVideoButton")
        .Base<UIVideoButton>()
        .Field("interfaceRewardList", &UILevelUpVideoButton::interfaceRewardList);
}

void UILevelUpVideoButton::GetDoubleRewardFromAds(const ItemList& items, bool isActiveAfter) {
    // The action keeps its own copy of the list, because the caller's list is a local that is gone
    // by the time the video ends.
    Init(Action<>(this, [=, this] { DisplayItems(items, FontColorSettings::GoodColor(), 2, isActiveAfter); }));
}

void UILevelUpVideoButton::DisplayItems(const ItemList& items, Color color, int factor, bool isActiveAfter) {
    interfaceRewardList->Clear();
    for (const Shared<Item>& item : items) {
        if (item->Count() <= 0) continue;
        interfaceRewardList->GetItem<ItemPrefab>()->Init(item->Data(), ToStringShortened(item->Count() * factor),
                                                         color);
    }
    // Adds the plain counts, not the multiplied ones: a reward of 50 is shown as 100, but only the
    // second 50 is given here.
    PlayerItems::Current()->AddItems(items, &GetObject(), ProcessMethod::NoCheck, DisplayType::Hidden);
    GetObject().SetActive(isActiveAfter);
}

}  // namespace Tolvar::SDK
