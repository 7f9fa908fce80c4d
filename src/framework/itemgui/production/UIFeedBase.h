#pragma once

#include <unordered_map>

#include "core/extensions/Pairs.h"
#include "engine/routines/Routine.h"
#include "entities/windows/EntityWindowBase.h"
#include "itemgui/production/FeedUIResult.h"
#include "itemgui/speedup/ITargetedWindow.h"
#include "items/inventory/ItemChange.h"
#include "world/camera/GameCamera.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

class BubbleIcon;
class ComponentJobQueueData;
class DragItemPrefab;
class EntityJob;
class EntityProducer;
class GUIList;
class ItemCraftData;
class ItemData;
struct JobStart;

/// Base class for panels from which the player drags recipes, seeds, tools or a basket onto map objects.
///
/// The panel opens for one entity, but a drag also applies to similar entities that the pointer passes over. Subclasses
/// choose the targets, the panel's contents and the effect of the drag.
class UIFeedBase : public EntityWindowBase, public ITargetedWindow {
public:
    static void Describe(TypeBuilder<UIFeedBase>& type);

    /// Replaces the icon on all cards for one kind of entity.
    struct CustomEntityIcon {
        static void Describe(TypeBuilder<CustomEntityIcon>& type);
        Ref<EntityData> Entity;
        Ref<Sprite> Icon;
    };

    /// The panel that is currently open, or null.
    static const Ref<UIFeedBase>& CurrentFeedWindow() { return current; }
    /// Raised when the panel's contents have changed.
    static StaticEvent<UIFeedBase&> OnUpdateInterface;
    /// Returns the card for `item` in the open panel, optionally falling back to the first card.
    static Ref<SceneObject> GetItemObject(const Ref<ItemData>& item, bool returnFirstIfNotFound = false);
    /// Turns to the page with the card for `item`, if there is one.
    void TurnTo(const Ref<ItemData>& item);

    using EntityWindowBase::Open;
    /// Also returns false if the player's level is too low for every recipe; a toast then shows the required level.
    bool Open(const Ref<EntityBase>& entity) override;
    /// The first element is the main target.
    std::vector<Ref<EntityBase>> GetTargets() const override { return targets; }
    const Ref<GUIList>& RecipeItems() const { return recipeItems; }
    bool IsDragging() const { return isDragging; }

    void OnCreate() override;

protected:
    // Hooks for subclasses. A `recipeId` is the item id of the recipe's product, or -1 for the basket.

    virtual void SetTargets(const Ref<EntityBase>& entity) { targets = {entity}; }
    virtual void SetUIInfo(FeedUIResult& info) = 0;
    virtual void AfterInit() {}
    virtual void OnRecipeDragStart(int recipeId);
    /// Called during a drag for each object that the pointer passes over, at least once per frame. Returns true if the
    /// drag was applied to it.
    virtual bool DragHandle(SceneObject& object, int recipeId) = 0;
    virtual void DragHandleEmpty() {}
    /// `isCanceled` is always false if the drag was applied to at least one entity.
    virtual void OnRecipeDragEnd(int recipeId, bool isCanceled);

    // Called for the job events of every target.
    virtual void OnProduceEnqueue(ComponentJobQueueData&, EntityJob&) {}
    virtual void OnProduceBegin(const JobStart&) {}
    virtual void OnProduceEnd(ComponentJobQueueData&, EntityJob&) {}
    virtual void OnQueueUpdate() {}

    void OnOpen() override;
    void OnClose() override;
    void OnAfterClose() override;

    // Targets ---------------------------------------------------------------------------------------------------------

    Ref<EntityBase> Target() const { return targets.empty() ? nullptr : targets.front(); }
    Ref<ComponentJobQueueData> TargetJob() const { return targetJobs.empty() ? nullptr : targetJobs.front(); }
    void SwitchFirstTarget(const Ref<EntityBase>& entity);
    /// Resets the panel for `entity`.
    void Init(const Ref<EntityBase>& entity);

    /// "Collected" entities are those that a drag was applied to since the panel opened or the last drag ended.
    bool IsCollected() const { return !collectedItem.empty(); }
    bool IsInCollectedItem(const EntityBase& entity) const;
    virtual void AddInCollectedItem(EntityBase& entity);
    void ClearCollectedItem() { collectedItem.clear(); }

    // Targets that lack ingredients are queued and paid for together when the drag ends. ------------------------------

    void StartQueueAdd(EntityBase& entity, const Ref<Sprite>& icon);
    bool GotStartQueue() const { return !startQueue.empty(); }
    const std::vector<Ref<EntityBase>>& StartQueue() const { return startQueue; }
    void StartQueueJobStart(int recipeId);
    void StartQueueClear();
    /// Adds the job without consuming ingredients.
    virtual void AddJob(const ItemCraftData& recipe, EntityBase& entity);

    // The panel -------------------------------------------------------------------------------------------------------

    virtual void UpdateUI();
    /// Creates the recipe cards of the current page.
    virtual void InitReciept(const FeedUIResult& info);
    /// Returns the settings for one card. The bonus tool's card gets a countdown while the tool regenerates.
    virtual FeedUIResult::CustomSettings GetCustomData(FeedUIResult::CustomSettings custom, int recipeId) const;
    const Ref<ItemData>& ToolBonus() const { return toolBonus; }
    bool ToolBonusExists() const { return static_cast<bool>(toolBonus); }
    /// Returns whether the player owns the bonus tool.
    bool ToolBonusIsActive() const;
    void ShowPanelAndItems();
    /// Hides everything except the card being dragged.
    void HidePanelAndItems();
    void NextPage();
    /// Adds a card for a bonus item, such as a tool. It is greyed out if the player has none.
    static void AddBonusToRecipes(FeedUIResult& info, const Ref<ItemData>& bonusItem);
    /// Adds a countdown to the next unit of `item`, if it is regenerating.
    static void AddRefillTimer(FeedUIResult::CustomSettings& custom, const Ref<ItemData>& item);

private:
    static bool GotEnableReceipe(const EntityBase& entity);
    void Deinit();
    void CollectTarget();

    void RecipeDragStart(int recipeId);
    void RecipeeDragEnd(int recipeId, bool isCanceled);
    void CancelDrags() const;
    Routine<> DragHandlerRoutine(int recipeId);
    void DragOver(Vec2 screenPoint, int recipeId);
    void LeaveToMap();
    void OnItemsUpdate(const ItemChange& change);
    void OnPlayerLoaded(const SDK::Player& player);

    void InitRecipeItem(DragItemPrefab& card, const Shared<ItemCraftData>& recipe, const FeedUIResult& info);
    void ShowRequestedProgress(const FeedUIResult& info) const;
    void ShowPanel() const;
    void HidePanel() const;
    int ItemOnPagesCount() const;
    int GetPageCount(const FeedUIResult& info) const;
    void UpdatePageIndicators() const;

    static constinit Ref<UIFeedBase> current;

    // Read from the data file.
    Ref<GUIList> recipeItems;                     // A list of `DragItemPrefab`.
    std::vector<Ref<SceneObject>> panelObjects;   // Hidden during a drag.
    std::vector<Ref<SceneObject>> activeObjects;  // Shown only if there is something to drag.
    bool collectInTap = false;
    bool autoZoomIn = false, autoZoomOut = true;
    ZoomLevel autoZoomLevel = ZoomLevel::Close;
    bool useMultiraycast = false;  // Apply the drag to all objects under the pointer.
    Ref<BubbleIcon> loadBubble;
    Ref<ItemData> toolBonus;
    std::vector<CustomEntityIcon> customIcons;
    Ref<SceneObject> pagesPanel;
    Ref<GUIList> pagesIndicators;  // A list of `SpriteToggle`.
    Ref<Button> nextPageButton;
    Ref<SceneObject> nextArrowImage;
    IntPair itemOnPageCount{5, 4};  // Cards per page in landscape and in portrait.

    Ref<EntityBase> openTarget;

protected:
    std::vector<Ref<EntityBase>> targets;
    std::vector<Ref<ComponentJobQueueData>> targetJobs;  // The job queue of each target.

private:
    std::vector<Ref<EntityBase>> collectedItem, startQueue;
    bool isDragging = false, isOutdated = false;
    RoutineRef<> dragRoutine;
    Subscriptions targetSubscriptions;
    int currentPageNumber = 0, pageNumber = 0;
    std::unordered_map<int, int> savedPages;  // Keyed by entity record id.
    float originalZoom = 0;
};

}  // namespace Tolvar::SDK
