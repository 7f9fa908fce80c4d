/*
 * Runs a building that restarts its own production, along with the views that surround it. The
 * entity tries to start a job at the moments when an obstacle may have gone: after loading,
 * collecting, construction and repair. These attempts all pass through one guarded method, so they
 * may overlap freely. Separate views collect the product on a tap, show a countdown for a short
 * while, and make the building inert in one configured scene. Each view finds the entity in its
 * Init and does nothing for an entity of another type.
 */
#include "town/buildings/PremiumBuilding.h"

#include <algorithm>

#include "construction/sites/CCConstructionSite.h"
#include "construction/sites/UIConstruction.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/scene/Scene.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/EntitiesTransfer.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "gui/toasts/SoaringText.h"
#include "player/scenes/PlayerSceneManager.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"
#include "world/bubbles/BubbleText.h"

namespace Tolvar::SDK {

namespace {

// Showing, updating and hiding the timer all find its group by this key, so they have to use the
// same one.
constexpr const char* TimerGroup = "timer";

}  // namespace

// The entity ----------------------------------------------------------------------------------------------------------

void EntityPremiumBuilding::StartJobSafe() {
    // A waiting product holds back the next job, so production pauses until the player collects.
    // The claim then raises OnDropsClaimed, which leads back here.
    if (IsComplete() && Jobs() && !Jobs()->GotJob() && !Jobs()->GotDrop()) StartJob();
}

void EntityPremiumBuilding::Start() {
    EntityProducer::Start();
    // A complete building has no completion left to wait for. The event is shared by all sites,
    // which is why the handler compares the entity with this one.
    if (IsComplete()) return;
    subscriptions.Add<&EntityPremiumBuilding::OnConstructionComplete>(ConstructionSiteBuildingController::OnComplete,
                                                                      this);
}

void EntityPremiumBuilding::PlayerOnLoaded() {
    EntityProducer::PlayerOnLoaded();
    subscriptions.Add<&EntityPremiumBuilding::StartJobSafe>(Jobs()->OnDropsClaimed, this);
    subscriptions.Add<&EntityPremiumBuilding::OnRepaired>(ComponentRepairable::OnRepaired, this);
    // A building that was loaded idle gets no event to set it going, so the first attempt is made
    // here.
    StartJobSafe();
}

void EntityPremiumBuilding::Deinit() {
    // Unsubscribing first keeps events that are raised during the base class's Deinit from calling
    // back into this entity.
    subscriptions.Clear();
    EntityProducer::Deinit();
}

void EntityPremiumBuilding::OnBuild() {
    EntityProducer::OnBuild();
    if (!IsComplete()) return;
    // The flag is lowered first so that raising it again counts as a change.
    SetComplete(false);
    SetComplete(true);
    StartJobSafe();
}

void EntityPremiumBuilding::OnConstructionComplete(EntityBase& entity) {
    if (&entity != this) return;
    StartJobSafe();
    // Without a switcher the building still produces, but it isn't handed on for copying.
    if (EntityPremiumSceneSwitcher::Instance()) EntityPremiumSceneSwitcher::Instance()->Add(*this);
}

void EntityPremiumBuilding::OnRepaired(EntityBase& entity) {
    const Ref<ComponentRepairableData> repairable = entity.GetData<ComponentRepairableData>();
    if (repairable && repairable->IsRepaired()) StartJobSafe();
}

// Collecting ----------------------------------------------------------------------------------------------------------

void EntityPremiumBuildingView::Init(EntityBase& owner, const EntityData&) {
    entity = dynamic_cast<EntityPremiumBuilding*>(&owner);
    if (!entity) return;
    // A product left in the queue would make StartJobSafe refuse to start once construction is
    // complete, so an unfinished building begins with an empty queue.
    if (!owner.IsComplete()) {
        owner.GetData<ComponentJobQueueData>()->ClearJobs();
        owner.GetData<ComponentJobQueueData>()->ClearDrop();
    }
    subscriptions.Add<&EntityPremiumBuildingView::OnTapFirst>(owner.GetData<ComponentMapObjectData>()->OnSelectFirst,
                                                              this);
}

bool EntityPremiumBuildingView::OnTapFirst(bool isOwner) {
    // The claim comes last, so it is tried only for the owner and only when the product is ready.
    return isOwner && entity->IsReady() && entity->Jobs()->ClaimDrop(false, ProcessMethod::Reject);
}

// The timer -----------------------------------------------------------------------------------------------------------

void EntityPremiumBuildingBubbleController::Describe(TypeBuilder<EntityPremiumBuildingBubbleController>& type) {
    type.Base<Component>().Field("bubbleActivity", &EntityPremiumBuildingBubbleController::bubbleActivity);
}

void EntityPremiumBuildingBubbleController::Init(EntityBase& owner, const EntityData&) {
    entity = dynamic_cast<EntityPremiumBuilding*>(&owner);
    if (!entity) return;
    subscriptions.Add<&EntityPremiumBuildingBubbleController::OnMapSelectSecond>(
        owner.GetData<ComponentMapObjectData>()->OnSelectSecond, this);
    // Once nothing is left to build, taps alone bring up the timer. Otherwise this listener stays
    // until OnWindowClosed finds the building fully upgraded.
    if (owner.IsComplete() && IsFullyUpgraded()) return;
    subscriptions.Add<&EntityPremiumBuildingBubbleController::OnWindowClosed>(WindowBase::OnClosed, this);
}

void EntityPremiumBuildingBubbleController::OnDestroy() {
    subscriptions.Clear();
    ticks.Clear();
    // Delayed calls to ShowBubble or HideBubble may still be pending, and they are bound to this
    // component.
    Delay::CancelCallIn(this);
}

bool EntityPremiumBuildingBubbleController::IsFullyUpgraded() const {
    const Ref<ComponentUpgradesData> upgrades = ComponentUpgradesData::Of(*entity);
    const Ref<CCConstructionSite> site = CCConstructionSite::Of(*entity);
    // A building that lacks either part never counts as fully upgraded, so a tap doesn't show its
    // timer.
    return upgrades && site && upgrades->UpgradeCount() == site->UpgradeLevel();
}

Ref<BubbleNode> EntityPremiumBuildingBubbleController::Anchor() const {
    return entity ? Bubbles::GetBubbleNode(*entity) : nullptr;
}

void EntityPremiumBuildingBubbleController::OnMapSelectSecond() {
    if (entity->IsComplete() && IsFullyUpgraded()) ShowBubble();
}

void EntityPremiumBuildingBubbleController::OnWindowClosed(WindowBase& window) {
    if (!entity || !entity->IsComplete() || dynamic_cast<UIConstruction*>(&window) == nullptr) return;
    // ShowBubble gives up while a group is active, so the old bubble has to go before a new one is
    // scheduled.
    HideBubble();
    Delay::CallIn(Bind<&EntityPremiumBuildingBubbleController::ShowBubble>(this), 0.5, this);
    if (IsFullyUpgraded()) WindowBase::OnClosed.Remove<&EntityPremiumBuildingBubbleController::OnWindowClosed>(this);
}

void EntityPremiumBuildingBubbleController::ShowBubble() {
    const Ref<BubbleNode> node = Anchor();
    // The current job's timer is read below, so a building that isn't working has to stop here.
    if (!node || node->GroupGetActive() || !entity->IsWorking()) return;
    node->GroupAdd(TimerGroup).AddPrefab<BubbleText>(BubbleType::Premium);
    // Fills in the time at once, so that the bubble doesn't wait for the next tick.
    OnTick();
    ticks.Add<&EntityPremiumBuildingBubbleController::OnTick>(Clocks::OnTick, this);
    // The bubble doesn't outlast the job: with an activity of 5 seconds it goes after 3 if the job
    // has 3 left, and after 5 if it has 60.
    const double seconds = std::min<double>(bubbleActivity, entity->Jobs()->GetCurrentJob()->Timer());
    Delay::CallIn(Bind<&EntityPremiumBuildingBubbleController::HideBubble>(this), seconds, this);
}

void EntityPremiumBuildingBubbleController::OnTick() {
    // The bubble is looked up at each tick and not kept, so a tick after its removal does nothing.
    const Ref<BubbleGroup> group = Anchor() ? Anchor()->GroupFind(TimerGroup) : nullptr;
    const Ref<BubbleText> text = group ? group->GetBubble<BubbleText>() : nullptr;
    if (text && entity->IsWorking()) text->Set(Language::SecToTime(entity->Jobs()->GetCurrentJob()->Timer()));
}

void EntityPremiumBuildingBubbleController::HideBubble() {
    // The ticks stop even if the node no longer exists.
    ticks.Clear();
    if (const Ref<BubbleNode> node = Anchor()) node->GroupRemove(TimerGroup);
}

// The sight -----------------------------------------------------------------------------------------------------------

void EntityPremiumBuildingSceneBlocker::Describe(TypeBuilder<EntityPremiumBuildingSceneBlocker>& type) {
    type.Base<Component>().Field("scene", &EntityPremiumBuildingSceneBlocker::scene);
}

bool EntityPremiumBuildingSceneBlocker::isBlockScene() const {
    // The active scene is read at each call, so the answer can change during the component's life.
    const Ref<Scene> active = PlayerSceneManager::ActiveScene();
    return active && active->Name() == scene;
}

void EntityPremiumBuildingSceneBlocker::Init(EntityBase& owner, const EntityData&) {
    entity = dynamic_cast<EntityPremiumBuilding*>(&owner);
    if (!entity) return;
    if (owner.IsComplete()) return SetBlocker();
    // Completion is announced for every building, so the handler has to pick out its own.
    subscriptions.Add(ConstructionSiteBuildingController::OnComplete, this, [this](EntityBase& completed) {
        if (entity.Get() == &completed) SetBlocker();
    });
}

void EntityPremiumBuildingSceneBlocker::SetBlocker() {
    // In any other scene no tap handler is added and the bubbles stay, so the building behaves as
    // usual.
    if (!isBlockScene()) return;
    subscriptions.Add<&EntityPremiumBuildingSceneBlocker::OnTapFirst>(
        entity->GetData<ComponentMapObjectData>()->OnSelectFirst, this);
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*entity)) node->HideForGood();
}

bool EntityPremiumBuildingSceneBlocker::OnTapFirst() {
    // Completion and the active scene are checked again at the tap, because either may have
    // changed since the subscription.
    if (!entity->IsComplete() || !isBlockScene()) return false;
    SoaringText::Show(Language::Get("sight_ready"), 2.5f);
    return true;
}

}  // namespace Tolvar::SDK
