#pragma once

#include <unordered_map>

#include "core/extensions/Pairs.h"
#include "engine/routines/Routine.h"
#include "entities/windows/EntityWindowBase.h"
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
struct FeedUIResult;

/// A panel out of which the player drags recipes, seeds, tools or a basket onto things on the map.
///
/// It opens for one entity, and serves others of the same kind, too: whatever the finger passes over. What they are,
/// what the panel shows and how each is served is up to its heirs.
class UIFeedBase : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIFeedBase>& type);

    /// One kind of entity has this picture on all cards.
    struct CustomEntityIcon {
        static void Describe(TypeBuilder<CustomEntityIcon>& type);
        Ref<EntityData> Entity;
        Ref<Sprite> Icon;
    };

    /// The open one.
    static const Ref<UIFeedBase>& CurrentFeedWindow() { return current; }
    /// It shows something else.
    static StaticEvent<UIFeedBase&> OnUpdateInterface;
    /// The card of an item in the open one, or its first card.
    static Ref<SceneObject> GetItemObject(const Ref<ItemData>& item, bool returnFirstIfNotFound = false);

    using EntityWindowBase::Open;
    /// False also when the player's level is too low for all that it offers; a toast tells which one it takes.
    bool Open(const Ref<EntityBase>& entity) override;
    /// The first one is what the panel is about.
    const std::vector<Ref<EntityBase>>& GetTargets() const { return targets; }
    const Ref<GUIList>& RecipeItems() const { return recipeItems; }
    bool IsDragging() const { return isDragging; }

    void OnCreate() override;

protected:
    // What heirs are asked. Instead of a recipe's id they get that of its product, and -1 for the basket.

    virtual void SetTargets(const Ref<EntityBase>& entity) { targets = {entity}; }
    virtual void SetUIInfo(FeedUIResult& info) = 0;
    virtual void AfterInit() {}
    virtual void OnRecipeDragStart(int recipeId);
    /// In each frame, with what is under the finger. True when it was served.
    virtual bool DragHandle(SceneObject& object, int recipeId) = 0;
    virtual void DragHandleEmpty() {}
    /// A drag that has served somebody is never cancelled.
    virtual void OnRecipeDragEnd(int recipeId, bool isCanceled);

    // Of the queues of all targets.
    virtual void OnProduceEnqueue(ComponentJobQueueData&, EntityJob&) {}
    virtual void OnProduceBegin(ComponentJobQueueData&, EntityJob&, bool) {}
    virtual void OnProduceEnd(ComponentJobQueueData&, EntityJob&) {}
    virtual void OnQueueUpdate() {}

    void OnOpen() override;
    void OnClose() override;
    void OnAfterClose() override;

    // Targets ---------------------------------------------------------------------------------------------------------

    Ref<EntityBase> Target() const { return targets.empty() ? nullptr : targets.front(); }
    Ref<ComponentJobQueueData> TargetJob() const { return targetJobs.empty() ? nullptr : targetJobs.front(); }
    void SwitchFirstTarget(const Ref<EntityBase>& entity);
    /// Begins anew with an entity.
    void Init(const Ref<EntityBase>& entity);

    /// Those served since it opened, or since the last drag.
    bool IsCollected() const { return !collectedItem.empty(); }
    bool IsInCollectedItem(const EntityBase& entity) const;
    virtual void AddInCollectedItem(EntityBase& entity);

    // Those that lack ingredients wait for one payment at the end of the drag. ----------------------------------------

    void StartQueueAdd(EntityBase& entity, const Ref<Sprite>& icon);
    bool GotStartQueue() const { return !startQueue.empty(); }
    void StartQueueJobStart(int recipeId);
    void StartQueueClear();
    /// Takes no ingredients.
    virtual void AddJob(const ItemCraftData& recipe, EntityBase& entity);

    // The panel -------------------------------------------------------------------------------------------------------

    void UpdateUI();
    void ShowPanelAndItems();
    /// Only what is being dragged stays.
    void HidePanelAndItems();
    void NextPage();
    /// A tool or the like beside the recipes; grey when the player has none.
    static void AddBonusToRecipes(FeedUIResult& info, const Ref<ItemData>& bonusItem);

private:
    static bool GotEnableReceipe(const EntityBase& entity);
    void Deinit();
    void CollectTarget();

    void RecipeDragStart(int recipeId);
    void RecipeeDragEnd(int recipeId, bool isCanceled);
    void CancelDrags() const;
    Routine<> DragHandlerRoutine(int recipeId);
    void LeaveToMap();
    void OnItemsUpdate(int itemId);
    void OnPlayerLoaded(const SDK::Player& player);

    void InitReciept(const FeedUIResult& info);
    void InitRecipeItem(DragItemPrefab& card, const Shared<ItemCraftData>& recipe, const FeedUIResult& info);
    void ShowRequestedProgress(const FeedUIResult& info) const;
    void ShowPanel() const;
    void HidePanel() const;
    int ItemOnPagesCount() const;
    int GetPageCount(const FeedUIResult& info) const;
    void UpdatePageIndicators() const;

    static constinit Ref<UIFeedBase> current;

    // Set by designers.
    Ref<GUIList> recipeItems;                     // of DragItemPrefab
    std::vector<Ref<SceneObject>> panelObjects;   // go while something is being dragged
    std::vector<Ref<SceneObject>> activeObjects;  // only there when something can be dragged
    bool collectInTap = false;
    bool autoZoomIn = false, autoZoomOut = true;
    ZoomLevel autoZoomLevel = ZoomLevel::Close;
    bool useMultiraycast = false;  // serves all that is under the finger
    Ref<BubbleIcon> loadBubble;
    Ref<ItemData> toolBonus;
    std::vector<CustomEntityIcon> customIcons;
    Ref<SceneObject> pagesPanel;
    Ref<GUIList> pagesIndicators;  // of SpriteToggle
    Ref<Button> nextPageButton;
    Ref<SceneObject> nextArrowImage;
    IntPair itemOnPageCount{5, 4};  // on a wide screen, and on an upright one

    Ref<EntityBase> openTarget;

protected:
    std::vector<Ref<EntityBase>> targets;
    std::vector<Ref<ComponentJobQueueData>> targetJobs;  // of each target

private:
    std::vector<Ref<EntityBase>> collectedItem, startQueue;
    bool isDragging = false, isOutdated = false;
    RoutineRef<> dragRoutine;
    int currentPageNumber = 0, pageNumber = 0;
    std::unordered_map<int, int> savedPages;  // by the ids of entities' records
    float originalZoom = 0;
};

}  // namespace Tolvar::SDK
