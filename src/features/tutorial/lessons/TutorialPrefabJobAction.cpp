/*
 * Builds lessons about work at production buildings as a chain of stages that can jump back. The
 * chain leads from the tap that opens a panel through the drag to the pause `waitStage`. There the
 * lesson completes, or a failed attempt jumps to `failStage`, whose last step returns to
 * `repeatStage` or `repeatStageLater`. `inTargets` keeps the targets as given, while FilterTargets
 * rebuilds the working list and `jobs` from it at the start and around a failed attempt. The
 * subclasses supply what counts as done and which job event triggers the check, and
 * TutorialActionSelectReceipe marks the card to drag.
 */
#include "tutorial/lessons/TutorialPrefabJobAction.h"

#include <algorithm>
#include <ranges>

#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityFarm.h"
#include "gui/lists/GUIList.h"
#include "gui/pointers/FloatingGUI.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/production/UIFeedBase.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "progression/stages/TargetStages.h"
#include "tutorial/lessons/Guidance.h"
#include "tutorial/stages/CameraStages.h"
#include "tutorial/stages/PointerStages.h"
#include "tutorial/stages/TargetObjects.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/SelectionHighlight.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

constinit StaticEvent<const std::string&> TutorialPrefabJobAction::TutorialJobActionFail;
constinit StaticEvent<const std::string&, int> TutorialPrefabJobAction::TutorialJobActionSuccess;

void TutorialPrefabJobAction::Describe(TypeBuilder<TutorialPrefabJobAction>& type) {
    type.Base<TutorialPrefab>()
        .Field("Item", &TutorialPrefabJobAction::Item)
        .Field("TextTap", &TutorialPrefabJobAction::TextTap)
        .Field("TextAction", &TutorialPrefabJobAction::TextAction)
        .Field("TextFail", &TutorialPrefabJobAction::TextFail)
        .Field("SpeakerObject", &TutorialPrefabJobAction::SpeakerObject)
        .Field("UnblockOpenPart", &TutorialPrefabJobAction::UnblockOpenPart)
        .Field("OneIsEnough", &TutorialPrefabJobAction::OneIsEnough)
        .Field("zoomLevel", &TutorialPrefabJobAction::zoomLevel)
        .Field("RequiredActions", &TutorialPrefabJobAction::RequiredActions)
        .Field("DoNotCloseWindow", &TutorialPrefabJobAction::DoNotCloseWindow);
}

std::string TutorialPrefabJobAction::Autoname() const { return ": " + (Item ? Item->Name() : "None"); }

// The stages ----------------------------------------------------------------------------------------------------------

void TutorialPrefabJobAction::OnBegin() {
    // The working targets are replaced during the lesson, so the given ones are kept here until
    // OnEnd puts them back.
    inTargets = Targets();
    FilterTargets();
    const int undone = static_cast<int>(jobs.size());
    const int required = OneIsEnough ? 1 : RequiredActions;
    // This is the number of targets that may stay undone. With 5 undone and 2 required it is 3,
    // and with OneIsEnough it is 4. A requirement below 1 means all of them, so it is 0; a
    // requirement of 7 is cut to 0 as well.
    requiredTargetCount = required >= 1 ? std::max(0, undone - required) : 0;
    // True only if nothing is undone, since otherwise the allowed rest is smaller than `undone`.
    if (requiredTargetCount >= undone) return Complete();

    // Hands the subclass the check, which it connects to its own job event. This has to come
    // before the stages are built, because Subscribe may change `Item`.
    Subscribe(Action<>(this, [this] { CheckConditions(); }));
    AddOpeningStages();
    AddDraggingStages();
    AddFailureStages();
    // Filed under `waitStage` and not under `this`, so it is independent of the permission that
    // the opening may give, and OnEnd takes it back by the same key. `waitStage` exists only after
    // AddDraggingStages.
    GameCamera::Allow(waitStage, Restrictions::None,
                      std::vector<Ref<IObjectGetter>>(inTargets.begin(), inTargets.end()));
    subscriptions.Add<&TutorialPrefabJobAction::OnWindowChanged>(WindowBase::OnOpened, this);
    subscriptions.Add<&TutorialPrefabJobAction::OnWindowChanged>(WindowBase::OnClosed, this);
    // The delay of 0 moves the check out of the drag's own event. The key `this` lets OnEnd cancel
    // a check that is still pending.
    Listen(DragItemPrefab::OnDragEnd, [this] { Delay::CallIn(Action<>(this, [this] { CheckWindow(); }), 0, this); });
}

void TutorialPrefabJobAction::AddOpeningStages() {
    // If a right panel is already open when the chain starts, there is nothing to tap, so the
    // opening is skipped.
    AddExecute(Action<>(this, [this] {
        if (!CheckFailed()) StateChange(repeatStageLater);
    }));
    if (UnblockOpenPart) AddExecute(Action<>(this, [this] { GameCamera::Allow(this, Restrictions::Everything); }));
    AddSpeech(TextTap, TutorialPosition::OverHead, !UnblockOpenPart, UnblockOpenPart);
    AddStage<TutorialActionCameraZoom>().Zoom = zoomLevel;
    AddExecute(Bind<&TutorialPrefabJobAction::FollowAll>(this));
    ShowTapArrow();
    // Marks the arrow's stage, which ShowTapArrow has just added. A jump back here shows the arrow
    // again without repeating the text or the zoom.
    repeatStage = LastStage();
    // Waits for the tap. A right panel that opens reaches OnWindowChanged, which jumps to
    // `repeatStageLater`.
    AddPause();
    if (UnblockOpenPart) AddExecute(Action<>(this, [this] { GameCamera::Disallow(this); }));
}

void TutorialPrefabJobAction::AddDraggingStages() {
    repeatStageLater = &AddSpeech(TextAction, TutorialPosition::TopRight, true, false);
    // Runs before the arrow is set, so the building the player has marked already leads the
    // targets by then.
    AddExecute(Bind<&TutorialPrefabJobAction::PutMarkedFirst>(this));
    AddStage<TutorialActionSelectReceipe>().Data = Item;
    AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::UI2Entity);
    // CheckWindow judges an attempt only while this is the current stage.
    waitStage = &AddPause();
    // Keeps the chain from running on into the failure stages, which are meant to be entered only
    // by a jump to `failStage`.
    AddPause();
}

void TutorialPrefabJobAction::AddFailureStages() {
    failStage = &AddStage<TutorialActionClearTarget>();
    AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::Hide);
    AddExecute(Action<>(this, [this] {
        FilterTargets();  // The targets decide which windows close, and where the bubble appears.
        if (!DoNotCloseWindow) CloseRightWindows();
    }));
    // If the panel stays open, the line doesn't hold up the chain, which goes straight on to the
    // jump below.
    AddSpeech(TextFail, TutorialPosition::OverHead, true, DoNotCloseWindow);
    AddExecute(Action<>(this, [this] {
        // The speech may have lasted a while, so the targets are judged again before the camera
        // follows the first one.
        FilterTargets();
        FollowAll();
        // The card can't be pointed at without its panel, whatever the last attempt has left in `isEpicFail`.
        StateChange(isEpicFail || CheckFailed() ? repeatStage : repeatStageLater);
    }));
}

TutorialStage& TutorialPrefabJobAction::AddSpeech(const StringLocale& text, TutorialPosition position,
                                                  bool hideNextButton, bool doNotWait) {
    return ExTutorialStageDialog::AddDialog(*this, {text, hideNextButton, position, doNotWait, SpeakerObject});
}

void TutorialPrefabJobAction::ShowTapArrow() {
    AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::FirstEntity, Up);
}

void TutorialPrefabJobAction::OnEnd() {
    // Comes first, because closing the windows below would otherwise reach OnWindowChanged.
    subscriptions.Clear();
    Delay::CancelCallIn(this);
    // Null if OnBegin completed the lesson before it built any stages.
    if (waitStage) GameCamera::Disallow(waitStage);
    Guidance::HideAll(*this);
    Targets() = std::exchange(inTargets, {});
    TargetLists().UpdateRestrictions();
    jobs.clear();
    if (!DoNotCloseWindow) GUIManager::CloseAllWindows();
}

// Following the player ------------------------------------------------------------------------------------------------

bool TutorialPrefabJobAction::IsRightWindow(const WindowBase& window) {
    // A window is right if it is a feed panel, is usable for this lesson and aims at one or more
    // of the current targets. The answer depends on Targets(), so it can change whenever
    // FilterTargets runs.
    const auto* panel = dynamic_cast<const UIFeedBase*>(&window);
    if (panel == nullptr || !IsUsable(*panel)) return false;
    const std::vector<Ref<EntityBase>> aimedAt = panel->GetTargets();
    return std::ranges::find_first_of(aimedAt, Targets()) != aimedAt.end();
}

// Despite its name, this tells whether no right panel is open, not whether an attempt has gone
// wrong.
bool TutorialPrefabJobAction::CheckFailed() {
    return std::ranges::none_of(WindowBase::Opened(), [this](const Ref<WindowBase>& window) {
        return window && window->IsOpened() && IsRightWindow(*window);
    });
}

void TutorialPrefabJobAction::CloseRightWindows() {
    // A copy, because closing a window may change the list of opened ones during the loop.
    const std::vector<Ref<WindowBase>> opened = WindowBase::Opened();
    isClosingWindows = true;
    for (const Ref<WindowBase>& window : opened | std::views::reverse) {
        if (window && IsRightWindow(*window)) window->Close();
    }
    isClosingWindows = false;
}

void TutorialPrefabJobAction::FilterTargets() {
    jobs.clear();
    Targets().clear();
    for (const Ref<EntityBase>& entity : inTargets) {
        const Ref<ComponentJobQueueData> queue = entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
        // Entities without a job queue are left out like finished ones, so they never count as
        // undone.
        if (!queue || CheckComplete(*queue)) continue;
        Targets().push_back(entity);
        jobs.push_back(queue);
    }
    // Reorders Targets() only, so from here on the targets and `jobs` no longer match by index.
    PutMarkedFirst();
    TargetLists().UpdateRestrictions();
}

void TutorialPrefabJobAction::PutMarkedFirst() {
    const Ref<SelectionHighlight>& highlight = SelectionHighlight::Instance();
    if (!highlight || !highlight->Marked()) return;
    // With targets A, B and C and C marked, the order becomes C, A, B. The partition is stable, so
    // the rest keep their order.
    std::ranges::stable_partition(Targets(), [&](const Ref<EntityBase>& target) {
        return target && target->ViewGameObject() == highlight->Marked();
    });
}

void TutorialPrefabJobAction::FollowAll() {
    // The first target is added to what the camera already shows instead of replacing it.
    std::vector<Ref<SceneObject>> followed = GameCamera::CurrentShowTargets();
    if (const Ref<EntityBase> first = GetTarget(); first && first->ViewGameObject()) {
        followed.push_back(first->ViewGameObject());
    }
    if (followed.empty()) return;
    GameCamera::Instance()->Follow(followed);
    GameCamera::Instance()->MakeRoomForSpeech();
}

bool TutorialPrefabJobAction::CheckConditions() {
    // A null queue counts as finished, and so does an empty list. This check wants every job done;
    // a lesson that is content with fewer completes through Fail.
    if (!std::ranges::all_of(jobs, [this](const auto& queue) { return !queue || CheckComplete(*queue); })) return false;
    subscriptions.Clear();  // Closing the panel is no longer a failure.
    if (!DoNotCloseWindow) GUIManager::CloseAllWindows();
    Complete();
    return true;
}

// Judges an attempt that hasn't finished every job, which needn't be a failure. With 5 undone at
// the start and 2 required, `requiredTargetCount` is 3, so the lesson still succeeds once 3 or
// fewer are left. Otherwise the failure is raised and the chain jumps to `failStage`.
void TutorialPrefabJobAction::Fail(bool isEpic) {
    // A started job counts only once the windows are closed, so they close before the targets are judged.
    if (isEpic && !DoNotCloseWindow) CloseWindows();
    FilterTargets();
    const int undone = static_cast<int>(jobs.size());
    if (undone <= requiredTargetCount) {
        TutorialJobActionSuccess.Raise(instanceName(), undone);
        return Complete();
    }
    isEpicFail = isEpic || CheckFailed();
    TutorialJobActionFail.Raise(instanceName());
    if (isEpic) CloseWindows();
    StateChange(failStage);
}

void TutorialPrefabJobAction::CloseWindows() {
    // Without the flag, OnWindowChanged would take each closing for the player's and judge the
    // attempt again in the middle of Fail.
    isClosingWindows = true;
    GUIManager::CloseAllWindows();
    isClosingWindows = false;
}

// Returns whether the event has been dealt with, so that OnWindowChanged doesn't jump a second
// time.
bool TutorialPrefabJobAction::CheckWindow() {
    if (!waitStage || currentStage() != waitStage || IsComplete()) return false;
    // `isEpic` becomes true if a right panel is still open, as after a drag that ended without
    // success, and false if the player has closed it.
    if (!CheckConditions()) Fail(!CheckFailed());
    return true;
}

void TutorialPrefabJobAction::OnWindowChanged(WindowBase& window) {
    if (isClosingWindows) return;
    // Comes before the check for a right window, because a panel that isn't usable never passes
    // it.
    if (const auto* panel = dynamic_cast<const UIFeedBase*>(&window)) AllowOtherWork(*panel);
    if (!IsRightWindow(window) || CheckWindow()) return;
    // Reached only outside `waitStage`: a panel that has closed leads to the failure text, one
    // that has opened leads to the drag.
    StateChange(CheckFailed() ? failStage : repeatStageLater);
}

void TutorialPrefabJobAction::AllowOtherWork(const UIFeedBase& panel) {
    // A usable panel gives null here and keeps its targets. For another one, asking without an
    // item gives its first card, which becomes the only UI target, so the player can deal with
    // that work first.
    const Ref<SceneObject> card = IsUsable(panel) ? nullptr : UIFeedBase::GetItemObject(nullptr, true);
    if (!card) return;
    UITargets() = {card};
    TargetLists().UpdateRestrictions();
}

// Starting a job ------------------------------------------------------------------------------------------------------

void TutorialPrefabJobStart::Describe(TypeBuilder<TutorialPrefabJobStart>& type) {
    type.Base<TutorialPrefabJobAction>()
        .Constant("Name", "Entities/JobStart")
        .Field("AddLacking", &TutorialPrefabJobStart::AddLacking);
}

bool TutorialPrefabJobStart::CheckComplete(const ComponentJobQueueData& queue) const {
    // This condition is why Fail closes the windows before it filters the targets.
    if (!DoNotCloseWindow && !ExQueueConditions::CheckQueueValid(QueueConditions::Windows)) return false;
    // A farm whose job has already turned into a drop counts as well, so the player isn't asked to
    // start it again.
    return queue.GotJob() || (queue.GotDrop() && dynamic_cast<EntityFarm*>(queue.Entity().Get()) != nullptr);
}

void TutorialPrefabJobStart::Subscribe(Action<> callThis) {
    if (AddLacking) {
        ItemList ingredients;
        // OnBegin filters the targets before it calls Subscribe, so finished ones ask for nothing.
        // The prices are merged into one list before they are compared with the inventory, and
        // only what is lacking is added.
        for (const Ref<EntityBase>& target : GetTargets()) {
            if (const auto recipe = ExComponentJobQueue::GetRecipe(target, Item)) {
                AddItemsToListWithoutDuplicates(recipe->Price(), ingredients);
            }
        }
        PlayerItems& inventory = *PlayerItems::Current();
        const ItemList lacking = inventory.NotEnought(ingredients);
        if (!lacking.empty()) inventory.AddItems(lacking, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    }
    Listen(ComponentJobQueueData::OnGlobalProduceBegin, [callThis] { callThis(); });
}

// The panel of a ripe or growing field also lists the empty ones, but has no recipes to drag.
bool TutorialPrefabJobStart::IsUsable(const UIFeedBase& panel) const {
    return std::ranges::any_of(panel.RecipeItems()->Items<DragItemPrefab>(),
                               [](const Ref<DragItemPrefab>& card) { return static_cast<bool>(card->Recipe()); });
}

// Collecting ----------------------------------------------------------------------------------------------------------

void TutorialPrefabJobCollect::Describe(TypeBuilder<TutorialPrefabJobCollect>& type) {
    type.Base<TutorialPrefabJobAction>()
        .Constant("Name", "Entities/JobCollectDrop")
        .Field("arrowDirection", &TutorialPrefabJobCollect::arrowDirection)
        .Field("arrowRotation", &TutorialPrefabJobCollect::arrowRotation);
}

bool TutorialPrefabJobCollect::CheckComplete(const ComponentJobQueueData& queue) const { return !queue.GotDrop(); }

void TutorialPrefabJobCollect::Subscribe(Action<> callThis) {
    // AddDraggingStages copies `Item` into the card's stage later, so clearing it here is early
    // enough.
    Item = nullptr;  // The basket is the panel's first card.
    // A drag may go on over what has become ready since the lesson began. Its end checks the conditions, too.
    Listen(ComponentJobQueueData::OnGlobalDropsClaimed, [callThis] {
        const Ref<UIFeedBase>& panel = UIFeedBase::CurrentFeedWindow();
        if (!panel || !panel->IsDragging()) callThis();
    });
}

void TutorialPrefabJobCollect::ShowTapArrow() {
    // The bubble is looked up when the stage runs, not when the chain is built, so a repeated
    // attempt points at the target that is first by then.
    AddExecute(Action<>(this, [this] {
        Component& root = RootComponent(*this);
        FloatingGUI::Hide(&root);
        const Ref<EntityBase> first = GetTarget();
        if (!first) return;
        // A node with a count of 0 is passed over, and the arrow points at the entity itself.
        if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*first); node && node->Count() >= 1) {
            FloatingGUI::ArrowShow(&root, &node->GetObject(), arrowDirection, arrowRotation);
        } else {
            FloatingGUI::ArrowShow(&root, *first, arrowDirection, arrowRotation);
        }
    }));
}

// Selecting the card --------------------------------------------------------------------------------------------------

void TutorialActionSelectReceipe::Describe(TypeBuilder<TutorialActionSelectReceipe>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/UISelectReceipe")
        .Constant(
            "Description",
            "Указывает рецепт интерфейса в качетсве цели. Окно производства уже должно быть открыто на этот момент")
        .Field("Data", &TutorialActionSelectReceipe::Data);
}

void TutorialActionSelectReceipe::Begin() {
    // Emptied first, so that a missing card leaves no earlier one as the target. The stage
    // completes in either case, and the chain goes on after the warning.
    UITargets().clear();
    // The panel opens at the page that the player saw last.
    if (const Ref<UIFeedBase>& panel = UIFeedBase::CurrentFeedWindow(); panel && Data) panel->TurnTo(Data);
    if (const Ref<SceneObject> card = UIFeedBase::GetItemObject(Data, true)) {
        UITargets().push_back(card);
    } else {
        Log::Warning("No recepie for item {} found! Abort!", Data ? Data->Name() : "");
    }
    TargetLists().UpdateRestrictions();
    Complete();
}

}  // namespace Tolvar::SDK
