/*
 * Drives the panel for clearing obstacles, in one of two ways. Normally the tool is dragged over
 * objects, and DragHandle collects each suitable one it meets. If the view has a SwipeCleanTarget,
 * a routine polls the finger instead, and FinishSwipe makes the collection. Both ways pass through
 * CheckGarbage and end in OnRecipeDragEnd, which also pays for objects that were queued for lack
 * of a tool.
 */
#include "gathering/collectables/UIGarbageInterface.h"

#include "core/localisation/UILocale.h"
#include "engine/input/Input.h"
#include "entities/registry/PlayerEntities.h"
#include "gathering/collectables/EntityGarbage.h"
#include "gathering/collectables/SwipeCleanTarget.h"
#include "gui/lists/GUIList.h"
#include "gui/toasts/SoaringText.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "progression/quests/QuestManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void UIGarbageInterface::Describe(TypeBuilder<UIGarbageInterface>& type) {
    type.Name("UIGarbageInterface")
        .Base<UIToolPanel>()
        .Field("IsQuestRequired", &UIGarbageInterface::isQuestRequired)
        .Field("QuestRequired", &UIGarbageInterface::questRequired)
        .Field("OnBlockedMessage", &UIGarbageInterface::onBlockedMessage)
        .Field("PossibleTargets", &UIGarbageInterface::possibleTargets)
        .Field("tip", &UIGarbageInterface::tip);
}

bool UIGarbageInterface::Open(const Ref<EntityBase>& entity) {
    if (isQuestRequired && !QuestManager::Current()->IsPlayingOrComplete(questRequired)) {
        SoaringText::Show(onBlockedMessage.Text(), 2.5f);
        return false;
    }
    // Entities that aren't collectables are refused here, which is why other methods use Opened()
    // without a null check.
    return dynamic_cast<EntityCollectable*>(entity.Get()) != nullptr && UIToolPanel::Open(entity);
}

Ref<EntityCollectable> UIGarbageInterface::Opened() const { return dynamic_cast<EntityCollectable*>(Target().Get()); }

bool UIGarbageInterface::UseSwapCleane() const { return Target() && SwipeCleanTarget::Of(*Target()); }

void UIGarbageInterface::SetTargets(const Ref<EntityBase>& entity) {
    targets = {entity};
    // Without a required tool, the sweep is limited to the tapped object.
    if (!Opened()->ItemRequired()) return;
    std::vector<Ref<EntityBase>> others;
    for (const StringHashed& category : possibleTargets) {
        std::ranges::copy(entity->Controller()->GetEntities(category.Hash()), std::back_inserter(others));
    }
    SetTargetsFrom(entity, std::move(others));
}

void UIGarbageInterface::SetUIInfo(FeedUIResult& info) {
    const EntityCollectable& opened = *Opened();
    ItemList missing;
    info.HideHighLevelItems = false;
    OfferTool(info, opened, missing);
    if (UseSwapCleane() && opened.UseItem() && opened.Price()) {
        // A swipe can't be paid for afterwards, so the tool must be there.
        const bool isOwned = PlayerItems::Current()->CanRemoveItem(*opened.Price());
        info.GetSettings(opened.ItemRequiredID()).IsActive = isOwned;
        // Replaces what OfferTool listed with the whole price, so the listeners of OnPriceUpdate
        // see what has to be obtained before rubbing can start.
        if (!isOwned) missing = {opened.Price()};
    }
    if (opened.UseItem() || dynamic_cast<const EntityGarbage*>(&opened) != nullptr) {
        OfferBonus(info, ToolBonus(), missing);
    }
    OnPriceUpdate.Raise(*this, missing);
}

void UIGarbageInterface::AfterInit() {
    if (tip) tip->SetLocaleTag(UseSwapCleane() ? "garbage_rub" : "garbage_drag");
}

void UIGarbageInterface::InitReciept(const FeedUIResult& info) {
    UIToolPanel::InitReciept(info);
    // An object that is rubbed without consuming a tool still needs a card to drag, so the first
    // card is switched on. The list must hold at least one card at this point.
    if (!UseSwapCleane() || Opened()->UseItem()) return;
    const Ref<DragItemPrefab> card = RecipeItems()->Items<DragItemPrefab>().front();
    card->SetActive(true);
    if (Opened()->FreeItemIcon()) card->SetImage(Opened()->FreeItemIcon());
}

// Sweeping ------------------------------------------------------------------------------------------------------------

Ref<EntityCollectable> UIGarbageInterface::CheckGarbage(const SceneObject& object, int itemId) const {
    const Ref<EntityCollectable> garbage = TargetAt(object);
    if (!garbage || IsInCollectedItem(*garbage) || !garbage->IsCollectable()) return nullptr;
    // Where no tool is required, ItemRequiredID is Item::NoID, so a card with that ID matches. The
    // bonus tool matches whatever the object requires.
    return garbage->ItemRequiredID() == itemId || IsToolBonus(itemId) ? garbage : nullptr;
}

bool UIGarbageInterface::DragHandle(SceneObject& object, int recipeId) {
    const Ref<EntityCollectable> garbage = CheckGarbage(object, recipeId);
    // The sweep has to begin at the tapped object. Touching a neighbour first does nothing.
    if (!garbage || (!IsCollected() && garbage != Target())) return false;
    // Marked before the attempt, so that CheckGarbage rejects the object while the finger stays on
    // it, even if the collection fails.
    AddInCollectedItem(*garbage);
    const CollectResult result = garbage->Collect(false, Item::Get(recipeId));
    if (result == CollectResult::RequiredItemError && !IsToolBonus(recipeId)) QueueForTool(*garbage, recipeId);
    return true;
}

void UIGarbageInterface::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    // The swipe is settled before the queue is paid and before the base class ends the drag.
    FinishSwipe(recipeId);
    PayStartQueue(recipeId, &CollectPaid);
    UIToolPanel::OnRecipeDragEnd(recipeId, isCanceled);
}

// Rubbing clean -------------------------------------------------------------------------------------------------------

void UIGarbageInterface::OnRecipeDragStart(int recipeId) {
    if (!Target() || !Target()->ViewObject()) return;
    swiped = SwipeCleanTarget::Of(*Target());
    // Objects without a SwipeCleanTarget use the drag of the base class.
    if (!swiped) return UIToolPanel::OnRecipeDragStart(recipeId);
    swiped->SetCleaning(true);
    Start(SwapHandlerRoutine(recipeId));
}

Routine<> UIGarbageInterface::SwapHandlerRoutine(int recipeId) {
    while (swiped && Input::IsHeld()) {
        swiped->MakeSwap(Map::GetScreenPointObject());
        // Ends the drag while the finger is still down. FinishSwipe empties swiped on the way, so
        // a later drag end doesn't collect a second time.
        if (swiped->checkClean()) co_return OnRecipeDragEnd(recipeId, false);
        co_await Frame();
    }
}

void UIGarbageInterface::FinishSwipe(int recipeId) {
    const Ref<SwipeCleanTarget> target = std::exchange(swiped, {});
    if (!target) return;
    // The attempt is counted before checkClean runs. With moronTest at 3, the third attempt raises
    // the count from 2 to 3 and passes at once, even if parts are still dirty.
    target->SetCleaning(false);
    const Ref<EntityCollectable> garbage = target->checkClean() ? CheckGarbage(target->GetObject(), recipeId) : nullptr;
    if (!garbage) return;
    AddInCollectedItem(*garbage);
    garbage->Collect(false, Item::Get(recipeId));
}

}  // namespace Tolvar::SDK
