/*
 * Connects the railway and its trains to what the player sees and taps. The train view reads its
 * state afresh from the train whenever an event fires and passes taps back to the train, which
 * does the charging and paying. The railway view follows one citizen entity, the driver, through
 * the global create and destroy events, and gives it a view or takes the view away as trains come
 * and go. The last component forwards taps on a building to the player's own railway.
 */
#include "town/transport/RailwayViews.h"

#include <algorithm>

#include "characters/people/EntityCitizen.h"
#include "core/localisation/Language.h"
#include "core/runtime/Effects.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIController.h"
#include "player/profile/Player.h"
#include "town/transport/EntityRailway.h"
#include "town/transport/EntityTrain.h"
#include "world/bubbles/BubbleButton.h"

namespace Tolvar::SDK {

void EntityTrainView::Describe(TypeBuilder<EntityTrainView>& type) {
    type.Name("EntityTrainView")
        .Base<Component>()
        .Field("buyButton", &EntityTrainView::buyButton)
        .Field("collectButton", &EntityTrainView::collectButton)
        .Field("chests", &EntityTrainView::chests);
}

// An entity that isn't a train leaves the view without subscriptions, and the other methods then
// return early. Clearing first keeps a repeated Init from handling each event twice.
void EntityTrainView::Init(EntityBase& entity, const EntityData&) {
    entityTrain = dynamic_cast<EntityTrain*>(&entity);
    subscriptions.Clear();
    if (!entityTrain) return;
    if (buyButton) buyButton->SetOnClick(Bind<&EntityTrainView::AskToBuy>(this));
    if (collectButton) collectButton->SetOnClick(Bind<&EntityTrain::TakeRewards>(entityTrain.Get()));
    const auto refresh = [this] {
        RefreshChests();
        RefreshBubble();
    };
    subscriptions.Add(entityTrain->OnGenerate, this, refresh);
    subscriptions.Add(EntityTrain::OnAvaliableChanged, this, refresh);
    // A quest's state can change whether the rewards are ready, but not which request belongs to
    // which chest, so the chests are left alone here.
    subscriptions.Add(QuestInfo::OnStateChange, this, [this] { RefreshBubble(); });
    // Events raised before this point aren't repeated, so the present state has to be read once by
    // hand.
    refresh();
}

void EntityTrainView::RefreshBubble() {
    if (!entityTrain) return;
    const EntityTrain& train = *entityTrain;
    if (buyButton) buyButton->GetObject().SetActive(Player::IsAtHome() && !train.IsBought && train.IsUnlocked());
    if (collectButton) collectButton->GetObject().SetActive(train.IsAtStation() && train.IsReward());
}

// Fits the requests to the chests: with 3 chests, 2 requests leave the last chest with null, and
// of 5 requests only the first 3 are shown. A train that isn't at the station gives null to every
// chest.
void EntityTrainView::RefreshChests() {
    if (!entityTrain) return;
    auto requests = entityTrain->IsAtStation() ? entityTrain->Requests : std::vector<Shared<QuestInfo>>();
    requests.resize(chests.size());
    // OnAvaliableChanged fires for other trains too, so unchanged chests aren't set up again. At
    // first shownRequests is empty and differs in size from the padded list, so the chests get
    // their first Init even if all slots are null.
    if (requests == shownRequests) return;
    shownRequests = std::move(requests);
    const ITaskChest::TapAction tap(this, [this](Shared<QuestInfo> request) { TapChest(request); });
    for (size_t slot = 0; slot < chests.size(); ++slot) {
        if (chests[slot]) chests[slot]->Init(shownRequests[slot], tap);
    }
}

// Once everything is filled, a tap on any chest collects the rewards, whichever request it holds.
void EntityTrainView::TapChest(const Shared<QuestInfo>& request) {
    if (!entityTrain) return;
    if (entityTrain->IsAllCompleted()) return entityTrain->TakeRewards();
    entityTrain->FillRequest(request);
}

// The bubble stays until the train is paid for, so that a failed payment can be tried again.
void EntityTrainView::AskToBuy() {
    if (!entityTrain) return;
    GUIController::ShowDialog(
        Language::Get("buy_train"),
        {GUIController::AddItemsList(Language::Get("buy_train_question"), ItemLight::AsItems(entityTrain->Price)),
         GUIController::AddButtonConfirm(Bind<&EntityTrain::Unlock>(entityTrain.Get()))});
}

// EntityRailwayView ---------------------------------------------------------------------------------------------------

void EntityRailwayView::Describe(TypeBuilder<EntityRailwayView>& type) {
    type.Name("EntityRailwayView").Base<Component>().Field("driver", &EntityRailwayView::driver);
}

void EntityRailwayView::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityRailway*>(&entity);
    DriverData = EntityDatabase::Instance()->Get(driver);
    if (!owner || !DriverData) return;
    // OnEntityCreate reports only entities created from now on, so a driver that already exists
    // must be picked up here.
    if (const Ref<EntityBase> existing = owner->Controller()->GetEntity(*DriverData)) SaveDriver(*existing);
    subscriptions.Add<&EntityRailwayView::RefreshDriver>(EntityTrain::OnAvaliableChanged, this);
    subscriptions.Add<&EntityRailwayView::SaveDriver>(EntityBase::OnEntityCreate, this);
    subscriptions.Add(EntityBase::OnEntityDestroy, this, [this](EntityBase& gone, bool) { RemoveDriver(gone); });
}

void EntityRailwayView::OnDestroy() {
    if (driverEntity) RemoveDriver(*driverEntity);
    subscriptions.Clear();
}

// Runs for each entity that is created, so it compares the address of the entity's record with the
// driver's. The first match is kept until RemoveDriver releases it.
void EntityRailwayView::SaveDriver(EntityBase& entity) {
    if (driverEntity || DriverData != &entity.EntityData()) return;
    driverEntity = dynamic_cast<EntityCitizen*>(&entity);
    if (driverEntity) entity.OnThisVisibilityConfirm.Add<&EntityRailwayView::DisableDriver>(this);
}

void EntityRailwayView::RemoveDriver(const EntityBase& entity) {
    if (driverEntity.Get() != &entity) return;
    // The handler is bound to this view, so it has to go before the reference to the driver is
    // dropped.
    driverEntity->OnThisVisibilityConfirm.Remove<&EntityRailwayView::DisableDriver>(this);
    driverEntity = nullptr;
}

// SaveDriver registers this on the driver's OnThisVisibilityConfirm. A train at the station isn't
// enough while the railway is unrepaired, and a missing owner counts as a no.
bool EntityRailwayView::DisableDriver(EntityBase&) {
    return owner && owner->IsRepaired() && owner->HasTrainAtStation();
}

// An event from any train leads here, so the railway as a whole is asked: the driver stays when
// one train leaves while another still stands there.
void EntityRailwayView::RefreshDriver() {
    if (!owner || owner->IsDestroyed()) return;
    owner->HasTrainAtStation() ? CreateDriverView() : DestroyDriverView();
}

void EntityRailwayView::CreateDriverView() {
    if (!owner || owner->Player() != Player::Current()) return;
    // The result of Create isn't used. SaveDriver, subscribed to OnEntityCreate, is what fills
    // driverEntity, which is why it is tested again on the next line.
    if (!driverEntity) EntityBase::Create(DriverData, {}, {.controller = owner->Controller()});
    if (!driverEntity || driverEntity->ViewObject()) return;
    const auto map = owner->GetData<ComponentMapObjectData>();
    driverEntity->SetViewObjectWorldPosition(map ? map->PreEntrancePosition() : GetObject().Position());
    // A driver who is busy with a quest keeps the state that the quest needs.
    if (!driverEntity->Quest()) driverEntity->StateChange(EntityState::IDLE);
    if (!driverEntity->ViewObjectCreate()) return;
    driverEntity->StopMoving();
    driverEntity->PlayHello("Hello");
    Effects::PlayPuff(driverEntity->Position());
}

// Removes only the view. The citizen entity lives on, and CreateDriverView uses it again for the
// next train.
void EntityRailwayView::DestroyDriverView() {
    if (!driverEntity || !driverEntity->ViewObject()) return;
    // The puff comes first, while the driver is still shown at this position.
    Effects::PlayPuff(driverEntity->Position());
    driverEntity->ViewObjectDestroy();
}

// RailwayInformation --------------------------------------------------------------------------------------------------

void RailwayInformation::Init(EntityBase& entity, const EntityData&) {
    building = &entity;
    subscriptions.Clear();
    const auto place = entity.GetData<ComponentMapObjectData>();
    if (place) subscriptions.Add<&RailwayInformation::OnTap>(place->OnSelectFirst, this);
}

// The tapped building needn't be the railway itself, so the railway is looked up among the current
// player's entities. Visitors and incomplete buildings get false and no message.
bool RailwayInformation::OnTap(bool isOwner) {
    const Ref<EntityRailway> railway = isOwner ? PlayerEntities::Current()->FindFirst<EntityRailway>() : nullptr;
    if (!railway || !building || !building->IsComplete()) return false;
    const std::vector<Ref<EntityTrain>>& trains = railway->Trains();
    // This also holds for a railway with an empty list of trains, since none_of is true for an
    // empty range.
    if (!railway->IsRepaired() || std::ranges::none_of(trains, [](const auto& train) { return train->IsBought; })) {
        SoaringText::Show(Language::Get("train_none"), 2.5f);
        return true;
    }
    railway->OnSelect(isOwner);
    const auto needsCargo = [](const auto& train) { return train->IsAtStation() && !train->IsAllCompleted(); };
    if (std::ranges::any_of(trains, needsCargo)) SoaringText::Show(Language::Get("train_waits"), 2.5f);
    return true;
}

}  // namespace Tolvar::SDK
