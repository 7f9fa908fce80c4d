/*
 * Drives a production panel from the tap on a building to the jobs it starts. Open checks the
 * player's level and remembers the entity, OnOpen subscribes to input, and Init resolves the
 * targets, listens to their queues and rebuilds the cards. During a drag a routine samples the
 * pointer's path and hands the objects it meets to DragHandle, which derived panels implement.
 * Entities whose price couldn't be paid on the way gather in startQueue, and StartQueueJobStart
 * charges for them together. targets and targetJobs run in parallel and must change together.
 */
#include "itemgui/production/UIFeedBase.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/widgets/Button.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "gui/lists/GUIList.h"
#include "gui/toasts/SoaringText.h"
#include "itemgui/production/UIProgressInterface.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "units/animals/EntityYard.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit Ref<UIFeedBase> UIFeedBase::current;
constinit StaticEvent<UIFeedBase&> UIFeedBase::OnUpdateInterface;

void UIFeedBase::CustomEntityIcon::Describe(TypeBuilder<CustomEntityIcon>& type) {
    type.Field("Entity", &CustomEntityIcon::Entity).Field("Icon", &CustomEntityIcon::Icon);
}

void UIFeedBase::Describe(TypeBuilder<UIFeedBase>& type) {
    type.Name("UIFeedBase")
        .Base<EntityWindowBase>()
        .Field("recipeItems", &UIFeedBase::recipeItems)
        .Field("panelObjects", &UIFeedBase::panelObjects)
        .Field("activeObjects", &UIFeedBase::activeObjects)
        .Field("CollectInTap", &UIFeedBase::collectInTap)
        .Field("AutoZoomIn", &UIFeedBase::autoZoomIn)
        .Field("AutoZoomLevel", &UIFeedBase::autoZoomLevel)
        .Field("AutoZoomOut", &UIFeedBase::autoZoomOut)
        .Field("UseMultiraycast", &UIFeedBase::useMultiraycast)
        .Field("loadBubble", &UIFeedBase::loadBubble)
        .Field("toolBonus", &UIFeedBase::toolBonus)
        .Field("customIcons", &UIFeedBase::customIcons)
        .Field("pagesPanel", &UIFeedBase::pagesPanel)
        .Field("pagesIndicators", &UIFeedBase::pagesIndicators)
        .Field("nextPageButton", &UIFeedBase::nextPageButton)
        .Field("nextArrowImage", &UIFeedBase::nextArrowImage)
        .Field("itemOnPageCount", &UIFeedBase::itemOnPageCount);
}

void UIFeedBase::OnCreate() {
    SDK::Player::OnLoaded.Add<&UIFeedBase::OnPlayerLoaded>(this);
    if (nextPageButton) nextPageButton->OnClick.Add<&UIFeedBase::NextPage>(this);
    HidePanel();
}

void UIFeedBase::OnPlayerLoaded(const SDK::Player& player) {
    // The saved pages belong to the previous player's session, so they are dropped when the
    // current player is loaded. Loading some other player leaves them alone.
    if (SDK::Player::Current() == &player) savedPages.clear();
}

// Opening and closing -------------------------------------------------------------------------------------------------

bool UIFeedBase::Open(const Ref<EntityBase>& entity) {
    if (!entity || IsOpened() || !GotEnableReceipe(*entity)) return false;
    // OnOpen reads openTarget, so it must be set before the window opens.
    openTarget = entity;
    return WindowBase::Open();
}

bool UIFeedBase::GotEnableReceipe(const EntityBase& entity) {
    constexpr float SecondsOfToast = 2.5f;
    const auto* yard = dynamic_cast<const EntityYard*>(&entity);
    // A yard is judged by the recipes of the animals it houses, which are found on its unit type.
    const Ref<ComponentJobQueueData> jobs = yard != nullptr && yard->UnitType()
                                                ? yard->UnitType()->GetData<ComponentJobQueueData>()
                                                : entity.GetData<ComponentJobQueueData>();
    // An entity without recipes has no level to wait for and may be opened.
    if (!jobs || jobs->RecipeList.empty()) return true;
    // One unlocked recipe is enough. With recipes for levels 7, 4 and 12, a player at level 3 gets
    // a toast with 4 and the panel stays closed, while at level 4 it opens.
    const int level = std::ranges::min(jobs->RecipeList, {}, &ItemCraftData::Level)->Level;
    if (SDK::Player::Current()->Level() >= level) return true;
    SoaringText::Show(level, SecondsOfToast);
    return false;
}

void UIFeedBase::OnOpen() {
    current = this;
    // Pages are saved by the id of the entity data, so entities that share their data also share
    // the last page.
    const auto page = savedPages.find(openTarget->EntityData().ID());
    currentPageNumber = page != savedPages.end() ? page->second : 0;
    subscriptions.Add<&UIFeedBase::RecipeDragStart>(DragItemPrefab::OnDragStart, this);
    subscriptions.Add<&UIFeedBase::RecipeeDragEnd>(DragItemPrefab::OnDragEnd, this);
    subscriptions.Add<&UIFeedBase::UpdateUI>(GUIManager::OnDimentionChangeGlobal, this);
    subscriptions.Add<&UIFeedBase::LeaveToMap>(GameCamera::OnScrollBegin, this);
    subscriptions.Add<&UIFeedBase::LeaveToMap>(Map::OnClick, this);
    if (toolBonus) subscriptions.Add<&UIFeedBase::OnItemsUpdate>(PlayerItems::OnGlobalItemsUpdate, this);
    if (autoZoomIn) {
        // The old zoom has to be read before the camera moves, since OnClose may restore it.
        originalZoom = GameCamera::Instance()->GetZoom();
        GameCamera::Instance()->Zoom(autoZoomLevel);
    }
    // This comes last because Init closes the window again if it finds no target.
    Init(openTarget);
}

void UIFeedBase::OnClose() {
    if (openTarget) savedPages[openTarget->EntityData().ID()] = currentPageNumber;
    CancelDrags();
    dragRoutine.Stop();
    // Entities still waiting for payment are dropped here without being charged for.
    StartQueueClear();
    if (const auto progress = GUIManager::GetWindow<UIProgressInterface>(); progress && progress->IsOpened()) {
        progress->Close();
    }
    if (autoZoomIn && autoZoomOut && GameCamera::Instance()) GameCamera::Instance()->Zoom(originalZoom);
}

void UIFeedBase::OnAfterClose() {
    // Another panel may have made itself current in the meantime, and its entry must survive.
    if (current == this) current = nullptr;
    // The targets are kept through OnClose, so overrides can still use them there.
    Deinit();
    collectedItem.clear();
}

void UIFeedBase::LeaveToMap() {
    if (!Has(WindowSettings::ManualCloseOnly)) Close();
}

// Targets -------------------------------------------------------------------------------------------------------------

void UIFeedBase::Init(const Ref<EntityBase>& entity) {
    // Init also runs on an open panel to refresh it. Without this step the targets would be listed
    // twice and their events handled twice.
    Deinit();
    if (entity) SetTargets(entity);
    if (!Target()) return Close();
    for (const Ref<EntityBase>& target : targets) {
        const Ref<ComponentJobQueueData> jobs = target->GetData<ComponentJobQueueData>();
        // A missing queue is stored as null too, so that the same index always means the same
        // target in both lists.
        targetJobs.push_back(jobs);
        if (!jobs) continue;
        targetSubscriptions.Add<&UIFeedBase::OnProduceEnqueue>(jobs->OnProduceEnqueue, this);
        targetSubscriptions.Add<&UIFeedBase::OnProduceBegin>(jobs->OnProduceBegin, this);
        targetSubscriptions.Add<&UIFeedBase::OnProduceEnd>(jobs->OnProduceFinish, this);
        targetSubscriptions.Add<&UIFeedBase::OnQueueUpdate>(jobs->OnQueueUpdate, this);
    }
    UpdateUI();
    AfterInit();
    if (collectInTap) CollectTarget();
}

void UIFeedBase::Deinit() {
    targetSubscriptions.Clear();
    targets.clear();
    targetJobs.clear();
}

void UIFeedBase::CollectTarget() {
    if (auto* producer = dynamic_cast<EntityProducer*>(Target().Get())) {
        producer->TryCollect();
    } else if (const Ref<ComponentJobQueueData> jobs = TargetJob()) {
        jobs->ClaimDropAll();
    }
}

void UIFeedBase::SwitchFirstTarget(const Ref<EntityBase>& entity) {
    const auto found = std::ranges::find(targets, entity);
    if (found == targets.end()) {
        Log::Error("{} is not in target list - can't move it to beginning", entity ? entity->Name() : "None");
        return;
    }
    // The queue's position is worked out before the rotation, while both lists still have the same
    // order.
    const auto jobs = targetJobs.begin() + (found - targets.begin());
    // Only the found target moves to the front and the others keep their order: moving C in A, B,
    // C, D gives C, A, B, D.
    std::rotate(targets.begin(), found, found + 1);
    std::rotate(targetJobs.begin(), jobs, jobs + 1);
}

bool UIFeedBase::IsInCollectedItem(const EntityBase& entity) const {
    return std::ranges::find(collectedItem, &entity, &Ref<EntityBase>::Get) != collectedItem.end();
}

void UIFeedBase::AddInCollectedItem(EntityBase& entity) {
    // The list holds each entity once and grows only while the panel is open.
    if (IsOpened() && !IsInCollectedItem(entity)) collectedItem.emplace_back(&entity);
}

// Dragging ------------------------------------------------------------------------------------------------------------

void UIFeedBase::RecipeDragStart(int recipeId) {
    // The flag must be set before the drag routine starts, because the routine stops handling
    // points when it is false. Entities left waiting by an earlier drag are dropped, so they can't
    // be charged for with this recipe.
    isDragging = true;
    StartQueueClear();
    OnRecipeDragStart(recipeId);
}

void UIFeedBase::OnRecipeDragStart(int recipeId) {
    dragRoutine.Stop();
    if (GetObject().IsActive()) dragRoutine = Start(DragHandlerRoutine(recipeId));
}

// In a slow frame the pointer may cross several fields, so the whole way is followed in steps smaller than a field.
Routine<> UIFeedBase::DragHandlerRoutine(int recipeId) {
    constexpr float Steps = 20;  // across the shorter side of the screen
    Vec2 last = Input::Position();
    while (Input::IsHeld()) {
        const Vec2 start = std::exchange(last, Input::Position()), way = last - start;
        // On a screen of 1600 by 800 a step is at most 800 / 20 = 40 long, so a move of 100 gives
        // ceil(2.5) = 3 points, at one third, two thirds and the end. The start is left out
        // because the previous frame ended there. A pointer at rest still gives one point, so
        // whatever lies under it is handled.
        const float longest = std::min(Screen::Size().x, Screen::Size().y) / Steps;
        const int count = std::max(static_cast<int>(std::ceil(way.Length() / longest)), 1);
        // Handling a point may end the drag, and the rest of the way must then be skipped.
        for (int i = 1; i <= count && isDragging; ++i) {
            DragOver(start + way * (static_cast<float>(i) / static_cast<float>(count)), recipeId);
        }
        co_await Frame();
    }
}

void UIFeedBase::DragOver(Vec2 screenPoint, int recipeId) {
    std::vector<Ref<SceneObject>> objects;
    if (useMultiraycast) {
        // Here all objects under the point get their turn, in the reverse of the map's order, and
        // one that handles the drag doesn't stop the next. Otherwise only a single object is
        // considered.
        objects = Map::GetObjectsAt(screenPoint);
        std::ranges::reverse(objects);
    } else if (const Ref<SceneObject> object = Map::GetObjectAt(screenPoint)) {
        objects = {object};
    }
    if (objects.empty()) DragHandleEmpty();
    for (const Ref<SceneObject>& object : objects) {
        if (object) DragHandle(*object, recipeId);
    }
}

void UIFeedBase::CancelDrags() const {
    for (const Ref<DragItemPrefab>& card : recipeItems->Items<DragItemPrefab>()) card->CancelDrag();
}

void UIFeedBase::RecipeeDragEnd(int recipeId, bool isCanceled) {
    dragRoutine.Stop();
    isDragging = false;
    // A canceled drag that has already served something is passed on as completed, since its
    // effects can't be taken back by the cancel.
    OnRecipeDragEnd(recipeId, isCanceled && !IsCollected());
    // This makes up for the rebuild that OnItemsUpdate put off during the drag.
    if (isOutdated && IsOpened()) UpdateUI();
}

void UIFeedBase::OnRecipeDragEnd(int, bool) {
    // The list is cleared only after this check, which depends on it.
    if (IsCollected()) Close();
    collectedItem.clear();
}

// Rebuilding the cards during a drag would cancel the drag that is consuming the tool.
void UIFeedBase::OnItemsUpdate(const ItemChange& change) {
    // toolBonus can't be null here, as OnOpen subscribes this handler only if it is set.
    if (change.id != toolBonus->ID()) return;
    isOutdated = true;
    if (!isDragging) UpdateUI();
}

// Paying at the end ---------------------------------------------------------------------------------------------------

namespace {

constexpr const char* StartGroup = "start";

}  // namespace

void UIFeedBase::StartQueueAdd(EntityBase& entity, const Ref<Sprite>& icon) {
    // The entity is queued even if no bubble can be shown, because the bubble is only a sign and
    // the payment relies on the queue.
    startQueue.emplace_back(&entity);
    const Ref<BubbleNode> node = loadBubble ? Bubbles::GetBubbleNode(entity) : nullptr;
    if (!node) return;
    const Ref<BubbleIcon> bubble = Bubbles::BPrefab(loadBubble);
    bubble->Set(icon);
    node->GetObject().SetActive(true);
    Bubbles::ShowCustom(*node, StartGroup, {bubble});
}

void UIFeedBase::StartQueueClear() {
    // The queue is emptied before the bubbles are hidden. An entity may have been removed since it
    // was added, so each one is checked.
    for (const Ref<EntityBase>& entity : std::exchange(startQueue, {})) {
        const Ref<SceneObject> view = entity && loadBubble ? entity->ViewGameObject() : nullptr;
        if (view) Bubbles::Hide(*view, StartGroup);
    }
}

void UIFeedBase::StartQueueJobStart(int recipeId) {
    std::vector<std::pair<Ref<EntityBase>, Shared<ItemCraftData>>> jobs;
    ItemList price;
    for (const Ref<EntityBase>& entity : startQueue) {
        const Ref<ComponentJobQueueData> queue = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
        const Ref<ItemCraftData> recipe = queue ? queue->GetRecipe(recipeId) : nullptr;
        // Entities that are gone or don't know the recipe are left out before the price is added
        // up, so the player doesn't pay for them.
        if (!recipe) continue;
        AddItemsToListWithoutDuplicates(recipe->Price(), price);
        jobs.emplace_back(entity, recipe.Get());
    }
    // If nothing is left to start, no payment is requested.
    if (jobs.empty()) return;
    // The view is taken before the next statement moves the list away. The callback owns its copy
    // of the jobs, so clearing startQueue while the payment is pending doesn't affect them.
    const Ref<SceneObject> view = jobs.front().first->ViewGameObject();
    const auto start = [this, jobs = std::move(jobs)] {
        // While the dialog was open, some targets may have been removed or their queues filled.
        for (const auto& [entity, recipe] : jobs) {
            // The price is paid for all jobs together, so each one that can no longer start is
            // refunded by itself. If three were paid for and one animal is gone, two jobs start
            // and the price of the third goes back to the inventory.
            if (entity && !entity->GetData<ComponentJobQueueData>()->IsFull()) {
                AddJob(*recipe, *entity);
            } else {
                PlayerItems::Current()->AddItems(recipe->Price(), nullptr, ProcessMethod::NoCheck);
            }
        }
    };
    Payment::Pay(price, Action<>(this, start), {}, Target()->EntityData().Settings().PaymentTag, view.Get());
}

// Neither the price nor the space in the queue is checked here, so callers must have settled both.
void UIFeedBase::AddJob(const ItemCraftData& recipe, EntityBase& entity) {
    entity.GetData<ComponentJobQueueData>()->AddJob(recipe);
}

}  // namespace Tolvar::SDK
