/*
 * Turns the progress of a site into what the player sees and taps.
 * `ConstructionSiteStateController` boils the events of the build down to one `State`, and
 * `ConstructionViewController` and its `ConstructionView` follow that value. The clock, the ready
 * bubble and the completion effects also listen to the static events of
 * `ConstructionSiteBuildingController`. Those are raised for whichever entity is concerned, so the
 * handlers compare the owner or look up the entity's own view. The state controller needs its
 * `Init` first, because the views reach the entity through its `Owner`.
 */
#include "construction/sites/ConstructionViews.h"

#include <algorithm>

#include "construction/sites/CCConstructionSite.h"
#include "construction/sites/UIConstruction.h"
#include "core/config/IconManager.h"
#include "core/runtime/Effects.h"
#include "engine/drawing/SpriteView.h"
#include "entities/map/ComponentMapObject.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

// State and taps ------------------------------------------------------------------------------------------------------

void ConstructionSiteStateController::Describe(TypeBuilder<ConstructionSiteStateController>& type) {
    type.Name("ConstructionSiteStateController")
        .Base<Component>()
        .Property("State", &ConstructionSiteStateController::State);
}

Ref<CCConstructionSite> ConstructionSiteStateController::Site() const {
    return owner ? CCConstructionSite::Of(*owner) : nullptr;
}

void ConstructionSiteStateController::Init(EntityBase& entity, const EntityData&) {
    // Drops the subscriptions of an earlier `Init`, which would otherwise go on reporting to this
    // controller.
    Unsubscribe();
    owner = &entity;
    map = entity.GetData<ComponentMapObjectData>();
    for (auto* event :
         {&ConstructionSiteBuildingController::OnStartBuild, &ConstructionSiteBuildingController::OnReadyForComplete,
          &ConstructionSiteBuildingController::OnComplete}) {
        subscriptions.Add<&ConstructionSiteStateController::OnSiteEvent>(*event, this);
    }
    if (const auto site = Site()) {
        // A finished building leaves its taps alone, so an upgrade that starts later has to catch
        // them again.
        subscriptions.Add<&ConstructionSiteStateController::CatchTaps>(site->OnConstructionStarted, this);
        // Covers the sites that are already unbuilt or under construction when the view appears.
        if (!entity.IsComplete() || site->UnderConstruction()) CatchTaps();
    }
    CheckState();
}

void ConstructionSiteStateController::OnSiteEvent(EntityBase& entity) {
    // The events are static and report other entities too.
    if (owner == &entity) CheckState();
}

void ConstructionSiteStateController::CheckState() {
    // The finished building ignores taps for a moment, so that a double tap doesn't open its window.
    constexpr double QuietSeconds = 1;
    using enum ConstructionState;
    const auto site = Site();
    // During an upgrade the entity is still complete, so both conditions are needed. With time
    // left the state is then `Construction`, and with the time over it is `Completed`. An entity
    // without a site counts as standing, which also keeps the next line from using a null site.
    const bool isStanding = !site || (owner->IsComplete() && !site->UnderConstruction());
    State.SetValue(isStanding ? Normal : site->IsReadyForComplete() ? Completed : Construction);
    if (isStanding) Delay::CallIn(Bind<&ConstructionSiteStateController::ReleaseTaps>(this), QuietSeconds, this);
}

void ConstructionSiteStateController::CatchTaps() {
    subscriptions.Add<&ConstructionSiteStateController::OnTap>(map->OnSelectFirst, this);
}

void ConstructionSiteStateController::ReleaseTaps() {
    // Runs a second after the check, when the next upgrade may already have started. Its taps must
    // stay caught.
    if (!map || (Site() && Site()->UnderConstruction())) return;
    subscriptions.Remove<&ConstructionSiteStateController::OnTap>(map->OnSelectFirst, this);
}

bool ConstructionSiteStateController::OnTap(bool isOwn) {
    if (!isOwn) return true;
    const auto site = Site();
    if (!site) return false;
    // Must come before the test of `UnderConstruction`, which also holds for a build that waits
    // for its final tap. In the other order that tap would open the progress display and the build
    // would never be completed from here.
    if (site->IsReadyForComplete()) {
        ConstructionSiteBuildingController::Complete(*owner);
    } else if (site->UnderConstruction()) {
        site->ShowProgress();
    } else if (!owner->IsComplete()) {
        EntityWindowBase::OpenFor<UIConstruction>(owner);
    }
    // In the quiet second after completion none of the branches applies, so the tap opens nothing.
    return true;
}

// The picture ---------------------------------------------------------------------------------------------------------

void ConstructionViewSettings::Describe(TypeBuilder<ConstructionViewSettings>& type) {
    type.Field("customStateIcons", &ConstructionViewSettings::customStateIcons)
        .Field("completeEffect", &ConstructionViewSettings::completeEffect)
        .Field("bubbleGroupName", &ConstructionViewSettings::bubbleGroupName);
}

void ConstructionViewSettings::StateIcon::Describe(TypeBuilder<StateIcon>& type) {
    type.Field("State", &StateIcon::State).Field("Icon", &StateIcon::Icon);
}

void ConstructionView::Describe(TypeBuilder<ConstructionView>& type) {
    type.Name("ConstructionView")
        .Base<Component>()
        .Field("defaultSprite", &ConstructionView::defaultSprite)
        .Field("renderer", &ConstructionView::renderer);
}

void ConstructionView::Init(ConstructionSiteStateController& stateController,
                            const ConstructionViewSettings& viewSettings) {
    controller = &stateController;
    settings = viewSettings;
    // The event reports later changes only, so the current state is applied by hand.
    OnStateChanged();
    subscriptions.Add(controller->State.OnChanged, this, [this] { OnStateChanged(); });
}

void ConstructionView::OnStateChanged() const {
    // Once the entity is complete the picture is about to be removed, so it keeps its last sprite.
    if (!controller->Owner()->IsComplete()) SetStateIcon(controller->State.Value());
}

void ConstructionView::SetStateIcon(ConstructionState state) const {
    // The first entry for the state wins. A state without an entry, or with an entry whose icon is
    // null, falls back to `defaultSprite`.
    const auto custom =
        std::ranges::find(settings.customStateIcons, state, &ConstructionViewSettings::StateIcon::State);
    renderer->SetSprite(custom != settings.customStateIcons.end() && custom->Icon ? custom->Icon : defaultSprite);
}

void ConstructionViewController::Describe(TypeBuilder<ConstructionViewController>& type) {
    type.Name("ConstructionViewController")
        .Base<Component>()
        .Field("settings", &ConstructionViewController::settings)
        .Field("controller", &ConstructionViewController::controller)
        .Field("constructionViewPrefab", &ConstructionViewController::constructionViewPrefab)
        .Field("parentTransform", &ConstructionViewController::parentTransform)
        .Field("normalView", &ConstructionViewController::normalView);
}

void ConstructionViewController::OnCreate() {
    if (controller) controller->State.OnChanged.Add<&ConstructionViewController::OnStateChanged>(this);
}

void ConstructionViewController::OnStateChanged() {
    // A build that became ready while the game was closed was reported before this view existed.
    if (controller->State.Value() == ConstructionState::Completed) TryCreateBubble();
    // Asks the entity and not the state: during an upgrade the state is `Construction`, but the
    // building is still complete and keeps its normal view.
    const bool isStanding = controller->Owner()->IsComplete();
    if (normalView) normalView->SetActive(isStanding);
    if (isStanding) {
        Clean();
    } else if (!createdView) {
        Create();
    }
}

void ConstructionViewController::Create() {
    if (!constructionViewPrefab) return;
    SceneObject& object = constructionViewPrefab->GetObject().Copy(parentTransform.Get());
    createdView = object.Find<ConstructionView>();
    // Done before the copy is activated, so that it already shows the sprite of the current state.
    createdView->Init(*controller, settings);
    object.SetActive(true);
}

void ConstructionViewController::Clean() {
    if (!createdView) return;
    // Ends the subscription first, so that a state change can't reach a view that is being
    // destroyed.
    createdView->Deinit();
    // Emptying `createdView` lets a later unbuilt state create a new view.
    std::exchange(createdView, {})->GetObject().Destroy();
}

// Bubbles -------------------------------------------------------------------------------------------------------------

void ConstructionViewController::TryCreateBubble() {
    const Ref<BubbleNode> node =
        controller && controller->Owner() ? Bubbles::GetBubbleNode(*controller->Owner()) : nullptr;
    // A ready build can get here twice, through the state change and through
    // `ConstructionBubblesHandler`. The stored group makes the second call do nothing, whichever
    // comes first.
    if (!node || bubbleGroup) return;
    bubbleGroup = &node->GroupAdd(settings.bubbleGroupName);
    ExBubbleIcon::Icon(*bubbleGroup, IconManager::Get(Icons::wip), BubbleType::Drop);
}

void ConstructionViewController::TryRemoveBubble() {
    // The member is emptied before the group is removed, so a repeated call does nothing and the
    // next upgrade can show a bubble again.
    if (const auto group = std::exchange(bubbleGroup, {})) group->RemoveGroup();
}

void ConstructionSiteBuildBubbleCreator::Describe(TypeBuilder<ConstructionSiteBuildBubbleCreator>& type) {
    type.Name("ConstructionSiteBuildBubbleCreator").Base<Component>();
}

void ConstructionSiteBuildBubbleCreator::Init(EntityBase& entity, const EntityData&) {
    constructionSite = CCConstructionSite::Of(entity);
    if (!constructionSite) return;
    subscriptions.Add(constructionSite->OnConstructionStarted, this, [this] { ShowClock(); });
    subscriptions.Add(ConstructionSiteBuildingController::OnReadyForComplete, this,
                      [this](EntityBase& ready) { OnReadyForComplete(ready); });
    // A build that was already running when the view appeared raises no start event any more.
    ShowClock();
}

void ConstructionSiteBuildBubbleCreator::ShowClock() const {
    // The second test matters for builds without a duration: they never raise
    // `OnReadyForComplete`, which is what takes the clock down.
    if (!constructionSite->UnderConstruction() || constructionSite->IsReadyForComplete()) return;
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*constructionSite->Owner())) {
        node->GroupAdd("TentBubbles").AddPrefab<Bubble>(BubbleType::Clock);
    }
}

void ConstructionSiteBuildBubbleCreator::OnReadyForComplete(EntityBase& entity) const {
    // The event comes from other sites too, and their end must not remove this clock.
    if (!constructionSite || constructionSite->Owner() != &entity) return;
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(entity)) node->GroupRemove("TentBubbles");
}

void ConstructionBubblesHandler::Init() {
    ConstructionSiteBuildingController::OnReadyForComplete.Add<&TryCreateBubble>();
    ConstructionSiteBuildingController::OnComplete.Add<&TryRemoveBubble>();
}

void ConstructionBubblesHandler::TryCreateBubble(EntityBase& entity) {
    // If the entity has no such view yet, nothing is lost: `OnStateChanged` makes the bubble once
    // the view learns of the `Completed` state.
    if (const auto view = entity.GetViewComponentInChildren<ConstructionViewController>()) view->TryCreateBubble();
}

void ConstructionBubblesHandler::TryRemoveBubble(EntityBase& entity) {
    if (const auto view = entity.GetViewComponentInChildren<ConstructionViewController>()) view->TryRemoveBubble();
}

// Effects -------------------------------------------------------------------------------------------------------------

void ConstructionEffectsHandler::Init() { ConstructionSiteBuildingController::OnComplete.Add<&PlayCompleteEffects>(); }

void ConstructionEffectsHandler::PlayCompleteEffects(EntityBase& entity) {
    // The appearance needs only a map object, so it also plays for buildings that never had a
    // site.
    if (const Ref<MapObject> object = entity.GetData<ComponentMapObjectData>()->GetMapObject())
        object->PlayAppearance();
    // The puff takes its effect from the settings of the construction view, so an entity without
    // one gets none.
    if (const auto view = entity.GetViewComponentInChildren<ConstructionViewController>()) {
        Effects::PlayPuff(entity.Position(), view->Settings().completeEffect);
    }
}

}  // namespace Tolvar::SDK
