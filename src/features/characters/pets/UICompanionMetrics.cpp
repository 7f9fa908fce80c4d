/*
 * Drives the panel for a pet's needs. OnOpen builds one card for each need and calls NextMetric,
 * which picks a need and hands it to SelectMetric; that stores its index in activeMetric and
 * refreshes the panel. SetUIInfo reads the same index through TargetMetric and offers either item
 * recipes or the swipe tool. A drag ends in NextMetric or UpdateUI again. Once isEnding is set,
 * selecting a need or starting a drag has no effect until the next OnOpen.
 */
#include "characters/pets/UICompanionMetrics.h"

#include <algorithm>

#include "characters/pets/MetricIndicator.h"
#include "characters/pets/MetricsViewController.h"
#include "characters/pets/UICompanionRouter.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/input/Input.h"
#include "gui/lists/GUIList.h"
#include "itemgui/production/FeedUIResult.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void UICompanionMetrics::Describe(TypeBuilder<UICompanionMetrics>& type) {
    type.Name("Tolvar.SDK.GUI.Companion.UICompanionMetrics")
        .Base<CompanionWindowBase<MetricsState, UIFeedBase>>()
        .Field("metricsList", &UICompanionMetrics::metricsList)
        .Field("icons", &UICompanionMetrics::icons)
        .Field("swipeTool", &UICompanionMetrics::swipeTool)
        .Field("nameText", &UICompanionMetrics::nameText)
        .Field("nextButton", &UICompanionMetrics::nextButton)
        .Field("prevButton", &UICompanionMetrics::prevButton);
}

Ref<MetricsViewController> UICompanionMetrics::Controller() const {
    return companion ? companion->GetViewComponentInChildren<MetricsViewController>() : nullptr;
}

// Opening and closing -------------------------------------------------------------------------------------------------

void UICompanionMetrics::OnOpen() {
    // OnClose leaves isEnding set, and without this reset NextMetric below would return before it
    // refreshes the panel.
    isEnding = false;
    activeMetric = 0;
    nameText->SetText(Language::Get(companion->Name()));
    ToggleSwitchingButtons(true);
    metricsList->Clear();
    const std::vector<Shared<MetricSettings>>& needs = state->Metrics();
    for (size_t i = 0; i < needs.size(); ++i) {
        // Icons are matched by position. With three needs and two icons, the third need gets null
        // instead of a read past the end.
        metricsList->GetItem<MetricIndicator>()->Init(*needs[i], i < icons.size() ? icons[i] : nullptr,
                                                      Bind<&UICompanionMetrics::SelectMetric>(this));
    }
    UIFeedBase::OnOpen();
    NextMetric();
}

// isEnding is set first, so a drag that ends from here on only stops the swipe routine and feeds
// nothing. The window itself stays open; the router closes it after its delay.
void UICompanionMetrics::PreClose(float) {
    isEnding = true;
    for (const Ref<DragItemPrefab>& card : RecipeItems()->Items<DragItemPrefab>()) card->CancelDrag();
    ToggleSwitchingButtons(false);
    HidePanelAndItems();
}

// The flag is set here too, because the router skips PreClose when a route has no delay.
void UICompanionMetrics::OnClose() {
    isEnding = true;
    swipeRoutine.Stop();
    UIFeedBase::OnClose();
    ToggleSwitchingButtons(false);
}

// The arrows need a router with at least two pets in its list. When they are hidden, the method
// returns before it subscribes, so the calls from PreClose and OnClose add no listeners.
void UICompanionMetrics::ToggleSwitchingButtons(bool isEnabled) {
    const Ref<UICompanionRouter> router = GUIManager::GetWindow<UICompanionRouter>();
    const bool areShown = isEnabled && router && router->CanSwitchCompanion();
    if (nextButton) nextButton->GetObject().SetActive(areShown);
    if (prevButton) prevButton->GetObject().SetActive(areShown);
    if (!areShown) return;
    if (nextButton) subscriptions.Add<&UICompanionRouter::NextCompanion>(nextButton->OnClick, router.Get());
    if (prevButton) subscriptions.Add<&UICompanionRouter::PrevCompanion>(prevButton->OnClick, router.Get());
}

void UICompanionMetrics::OnUpdate() {
    if (!companion || !companion->ViewObject()) return;
    if (const auto controller = Input::WentDown() ? Controller() : nullptr) controller->MoveStop();
    if (Input::WentUp() && GameCamera::Instance()) GameCamera::Instance()->Follow(*companion->ViewGameObject());
}

// The selected need ---------------------------------------------------------------------------------------------------

Ref<MetricSettings> UICompanionMetrics::TargetMetric() const {
    return state && activeMetric < state->Metrics().size() ? state->Metrics()[activeMetric].Get() : nullptr;
}

// Finds the need by address, not by content. A need that isn't in the state's list leaves the
// index as it is, but the panel is still refreshed.
void UICompanionMetrics::SelectMetric(MetricSettings& need) {
    if (isEnding || !state) return;
    const auto found = std::ranges::find(state->Metrics(), &need, &Shared<MetricSettings>::Get);
    if (found != state->Metrics().end()) activeMetric = static_cast<size_t>(found - state->Metrics().begin());
    UpdateUI();
}

void UICompanionMetrics::NextMetric() {
    if (isEnding || !TargetMetric()) return;
    // The search starts at the front, not after the current need. If need 0 is full and 1 and 2
    // are open, need 1 is chosen even when 2 was selected.
    const auto open = std::ranges::find_if(state->Metrics(), [](const auto& need) { return !need->IsFull(); });
    MetricSettings& next = open != state->Metrics().end() ? **open : *TargetMetric();
    MetricIndicator::OnActivate.Raise(next);
    SelectMetric(next);
}

void UICompanionMetrics::UpdateUI() {
    if (isEnding) return RecipeItems()->Clear();
    UIFeedBase::UpdateUI();
}

void UICompanionMetrics::SetUIInfo(FeedUIResult& info) {
    info.AutoClose = false;
    const Ref<MetricSettings> need = TargetMetric();
    if (!need) return;
    if (need->IsSwipeType()) {
        info.HarvestSprite = swipeTool;
        return;
    }
    for (const MetricSettings::ItemSettings& counter : need->Items()) {
        info.Receipes.push_back(MakeShared<ItemCraftData>(Item(counter.itemType, 1)));
        FeedUIResult::CustomSettings& card = info.GetSettings(counter.ID());
        card.ShowRecipeItemCount = true;
        // A card is switched off when its own counter is full, and all cards are when the whole
        // need is.
        if (counter.IsFull() || need->IsFull()) card.IsActive = false;
    }
}

// Dragging ------------------------------------------------------------------------------------------------------------

void UICompanionMetrics::OnRecipeDragStart(int recipeId) {
    if (isEnding || !TargetMetric()) return;
    if (!TargetMetric()->IsSwipeType()) return UIFeedBase::OnRecipeDragStart(recipeId);
    HidePanelAndItems();
    Restart(swipeRoutine, WatchSwipes());
}

// Runs once per frame until the touch is released or the window ends. The controller is looked up
// anew each time, so a view that goes away during the swipe is noticed.
Routine<> UICompanionMetrics::WatchSwipes() {
    while (Input::IsHeld() && !isEnding) {
        if (const Ref<MetricsViewController> controller = Controller()) controller->Swipe(Map::GetScreenPointObject());
        co_await Frame();
    }
}

// The pet's touch zones are children of its view.
bool UICompanionMetrics::IsPartOfPet(const Ref<SceneObject>& object) const {
    const Ref<SceneObject> view = companion ? companion->ViewGameObject() : nullptr;
    return object && view && (object == view || object->IsBelow(*view));
}

bool UICompanionMetrics::DragHandle(SceneObject& object, int) {
    if (!IsPartOfPet(&object)) return false;
    HidePanelAndItems();
    return true;
}

void UICompanionMetrics::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    swipeRoutine.Stop();
    const Ref<MetricSettings> need = TargetMetric();
    if (isEnding || !need) return;
    if (need->IsSwipeType()) {
        if (const Ref<MetricsViewController> controller = Controller()) controller->Swipe(nullptr);
        // An unfinished swipe need stays selected, and the panel is refreshed because the drag
        // start hid it.
        return need->IsFull() ? NextMetric() : UpdateUI();
    }
    const Ref<SceneObject> view = companion->ViewGameObject();
    // An item dropped beside the pet feeds nothing, yet NextMetric still runs, as DragHandle may
    // have hidden the panel.
    if (!isCanceled && view && Map::PointRayContainsObject(*view)) TryAddItem(recipeId);
    NextMetric();
}

bool UICompanionMetrics::TryAddItem(int itemId) {
    const Ref<MetricsState> needs = state;
    if (needs->AddItem(itemId)) return true;
    // The payment takes the item, so it is put back to be fed. The window may be closed meanwhile.
    const Action<> feed(this, [this, needs, itemId] {
        PlayerItems::Current()->AddItem(itemId, 1, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
        // `needs` is the state at the time of the drop. If the pet has moved on to another state
        // before the payment ends, nothing is fed and the item stays in the inventory.
        if (needs && needs->Owner()->ActiveState() == needs && needs->AddItem(itemId)) NextMetric();
    });
    Payment::Pay(Item(itemId, 1), feed, {}, companion->EntityData().Settings().PaymentTag,
                 companion->ViewGameObject().Get());
    return false;
}

}  // namespace Tolvar::SDK
