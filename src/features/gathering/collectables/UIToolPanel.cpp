/*
 * Lets the player drag tools over collectables and pay for the whole drag at once. OfferTool and
 * OfferBonus fill the cards of the panel and list the items that the player has none of. During a
 * drag, TargetAt turns the touched scene object into a target, and QueueForTool puts it into the
 * inherited start queue. PayStartQueue then copies that queue, clears it and makes a single
 * payment, whose callback treats each object or returns its tools.
 */
#include "gathering/collectables/UIToolPanel.h"

#include <memory>

#include "core/config/IconManager.h"
#include "engine/drawing/Sprite.h"
#include "entities/map/ComponentMapObject.h"
#include "gathering/collectables/EntityCollectable.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

void UIToolPanel::OnRewarded() {
    if (IsOpened()) Init(Target());
}

void UIToolPanel::SetTargetsFrom(const Ref<EntityBase>& opened, std::vector<Ref<EntityBase>> others) {
    // The caller's list may contain the opened object itself. Removing it first keeps it from
    // being a target twice.
    std::erase(others, opened);
    targets = std::move(others);
    targets.insert(targets.begin(), opened);
}

Ref<EntityCollectable> UIToolPanel::TargetAt(const SceneObject& object) const {
    const Ref<EntityView> view = object.FindAbove<EntityView>();
    const Ref<EntityBase> entity = view ? view->Entity() : nullptr;
    if (!entity || std::ranges::find(targets, entity) == targets.end()) return nullptr;
    if (!entity->GetData<ComponentMapObjectData>()->IsClickable()) return nullptr;
    return dynamic_cast<EntityCollectable*>(entity.Get());
}

void UIToolPanel::AddInCollectedItem(EntityBase& entity) {
    if (!IsCollected()) HidePanelAndItems();
    UIFeedBase::AddInCollectedItem(entity);
}

bool UIToolPanel::IsToolBonus(int itemId) const { return ToolBonusExists() && ToolBonus()->ID() == itemId; }

void UIToolPanel::OfferTool(FeedUIResult& info, const EntityCollectable& collectable, ItemList& missing) {
    const Shared<Item> price = collectable.Price();
    if (!price) {
        const Ref<Sprite>& icon = collectable.FreeItemIcon();
        info.HarvestSprite = icon ? icon : IconManager::Get(Icons::basket_start);
        return;
    }
    info.Receipes.push_back(MakeShared<ItemCraftData>(*price));
    FeedUIResult::CustomSettings& card = info.GetSettings(price->ID());
    if (!collectable.UseItem()) {
        card.ShowItemCount = false;
        return;
    }
    card.ShowRecipeItemCount = price->Count() > 1;
    if (PlayerItems::Current()->ItemCount(price->ID()) < 1) missing.push_back(price);
}

void UIToolPanel::OfferBonus(FeedUIResult& info, const Ref<ItemData>& bonus, ItemList& missing) {
    if (!bonus) return;
    AddBonusToRecipes(info, bonus);
    if (PlayerItems::Current()->ItemCount(bonus->ID()) < 1) missing.push_back(MakeShared<Item>(bonus, 1));
}

void UIToolPanel::QueueForTool(EntityCollectable& collectable, int toolId) {
    const Ref<ItemData>& dragged = Item::Get(toolId);
    // A dragged item without an icon falls back to the item that the object requires.
    const Ref<ItemData> shown = dragged && dragged->Icon() ? dragged : collectable.ItemRequired();
    StartQueueAdd(collectable, shown ? shown->Icon() : nullptr);
}

void UIToolPanel::PayStartQueue(int toolId, Treatment treat) {
    struct Order {
        Ref<EntityCollectable> collectable;
        double count;
    };
    const auto orders = std::make_shared<std::vector<Order>>();
    double total = 0;
    for (const Ref<EntityBase>& entity : StartQueue()) {
        auto* const collectable = dynamic_cast<EntityCollectable*>(entity.Get());
        if (collectable == nullptr) continue;
        // If the tool is dragged over an object that needs three of it and over one that needs
        // another item, the counts are 3 and 1, and the total charged is 4.
        orders->push_back({collectable, collectable->ItemRequiredID() == toolId ? collectable->ItemCount() : 1});
        total += orders->back().count;
    }
    StartQueueClear();
    if (orders->empty()) return;

    const auto accept = [orders, toolId, treat] {
        // The shared list is emptied before the loop, so a second call of the callback would
        // neither treat an object nor return a tool again. Objects can be destroyed while the
        // payment is open, so each is checked here, and its own count goes back if it can't be
        // treated.
        for (const auto& [collectable, count] : std::exchange(*orders, {})) {
            if (collectable && !collectable->IsDestroyed() && treat(*collectable)) continue;
            PlayerItems::Current()->AddItem(toolId, count, nullptr, ProcessMethod::NoCheck);
        }
    };
    // The opened object may already have been cleared.
    const EntityBase& first = *orders->front().collectable;
    const EntityBase& tagged = Target() ? *Target() : first;
    Payment::Pay(Item(toolId, total), Action<>(this, accept), {}, tagged.EntityData().Settings().PaymentTag,
                 first.ViewGameObject().Get());
}

bool UIToolPanel::CollectPaid(EntityCollectable& collectable) {
    return collectable.Collect(true) == CollectResult::Success;
}

}  // namespace Tolvar::SDK
