/*
 * Runs the purchase lesson as a small state machine instead of a chain of stages. OnBegin works
 * out the goal, connects the shop and map events and then pauses. From there the handlers record
 * what happened and, where the step may change, call UpdateStage, which clears the last step's
 * hints and permissions and picks the next step from `state` and the shop window. Finish decides
 * after a confirmed placement whether to go round again or to end. OnEnd drops the subscriptions
 * before it closes the shop, so the closing can't start another step.
 */
#include "tutorial/lessons/TutorialPrefabBuyItem.h"

#include <algorithm>

#include "engine/animation/StateAnimator.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/drawing/SpriteView.h"
#include "engine/log/Log.h"
#include "engine/particles/Particles.h"
#include "entities/building/EntityBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/MapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "gui/lists/PooledScrollPanel.h"
#include "gui/pointers/FloatingGUI.h"
#include "itemgui/shop/ShopButton.h"
#include "itemgui/shop/ShopItem.h"
#include "itemgui/shop/ShopItemInfo.h"
#include "items/inventory/PlayerItems.h"
#include "presentation/behaviours/Billboard.h"
#include "tutorial/lessons/Guidance.h"
#include "tutorial/stages/TargetObjects.h"
#include "units/appearance/MobPrefabPool.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit StaticEvent<const std::string&> TutorialPrefabBuyItem::TutorialPurchaseActionFail;

void TutorialPrefabBuyItem::Describe(TypeBuilder<TutorialPrefabBuyItem>& type) {
    type.Base<TutorialPrefab>()
        .Constant("Name", "Entities/BuyEntity")
        .Constant("Description", "Последовательность действий для покупки предмета в магазине")
        .Field("Entity", &TutorialPrefabBuyItem::Entity)
        .Field("AutoTarget", &TutorialPrefabBuyItem::AutoTarget)
        .Field("DesiredCount", &TutorialPrefabBuyItem::DesiredCount)
        .Field("QuitIsUnbuyable", &TutorialPrefabBuyItem::QuitIsUnbuyable)
        .Field("UsePreferedPosition", &TutorialPrefabBuyItem::UsePreferedPosition)
        .Field("PreferedPosition", &TutorialPrefabBuyItem::PreferedPosition)
        .Field("TextClickShop", &TutorialPrefabBuyItem::TextClickShop)
        .Field("TextSelectCategory", &TutorialPrefabBuyItem::TextSelectCategory)
        .Field("TextBuyObject", &TutorialPrefabBuyItem::TextBuyObject)
        .Field("TextConfirmBought", &TutorialPrefabBuyItem::TextConfirmBought)
        .Field("SpeakerObject", &TutorialPrefabBuyItem::SpeakerObject)
        .Field("UnblockOpenPart", &TutorialPrefabBuyItem::UnblockOpenPart)
        .Field("AutoCloseShop", &TutorialPrefabBuyItem::AutoCloseShop)
        .Field("AutoOpen", &TutorialPrefabBuyItem::AutoOpen);
}

std::string TutorialPrefabBuyItem::Autoname() const { return Entity ? ": " + Entity->Name() : ""; }

void TutorialPrefabBuyItem::OnDestroy() {
    // Covers a lesson that is destroyed before OnEnd has run; afterwards the pointer is already
    // null.
    if (preferedPositionTrans) preferedPositionTrans->Destroy();
    TutorialPrefab::OnDestroy();
}

// Beginning and end ---------------------------------------------------------------------------------------------------

void TutorialPrefabBuyItem::OnBegin() {
    Targets().clear();
    UITargets().clear();
    TargetLists().UpdateRestrictions();
    // A count of 1 or more is an absolute goal, and anything lower is made relative to what is
    // owned now. With 3 owned, -1 gives 3 + 1 = 4, while 0 gives 3, which completes the lesson at
    // once. The goal is fixed here, so later purchases count towards it.
    desiredCountTemp = DesiredCount >= 1 ? DesiredCount : OwnedCount() - DesiredCount;
    if (!CanBuy()) return Complete();
    const Ref<ShopWindow> shop = GUIManager::GetWindow<ShopWindow>();
    // Stays empty without a shop window or an entity, and the check below then ends the lesson.
    // The later steps dereference `path` and `Entity` without checking again.
    path = shop && Entity ? shop->GetItemPath(Entity) : std::nullopt;
    if (!path) {
        Log::Error("The lesson {} can't go on, because the shop doesn't list its entity", instanceName());
        return Complete();
    }
    // The marker is an empty object that stands in for a place on the map: the camera, the hand
    // and the ghost all aim at it. An entity without map data is snapped as if it measured 1 x 1 x
    // 1.
    if (UsePreferedPosition) {
        const auto place = Entity->GetData<ComponentMapObjectData>();
        preferedPositionTrans = &SceneObject::Create("temp");
        preferedPositionTrans->SetPosition(
            Map::SnapToNavGrid(PreferedPosition, place ? place->MapSize() : Vec3{1, 1, 1}, false));
    }
    FollowMap();
    FollowShop(*shop);
    // UpdateStage shows the same steps for both states. WaitForAvailable only means that an
    // inventory change which makes the entity buyable will switch to Shopping and refresh the
    // step.
    state = IsBuyable() ? State::Shopping : State::WaitForAvailable;
    // The lesson rests at this pause while events drive it, until Finish calls TryContinue.
    AddPause();
    // The handlers are connected by now, so this opening is followed just like one by the player.
    if (AutoOpen == OpenType::OpenShop) ShopWindow::Show(Entity);
    UpdateStage();
}

TutorialPrefab::StateRes TutorialPrefabBuyItem::OnStageChangedLast() {
    // Only the speech goes here; the pointer stays until OnEnd.
    Guidance::HideSpeech(*this);
    return StateRes::Continue;
}

void TutorialPrefabBuyItem::OnEnd() {
    subscriptions.Clear();
    rowEvents.Clear();
    if (const auto marker = std::exchange(preferedPositionTrans, nullptr)) marker->Destroy();
    if (AutoCloseShop) GUIManager::CloseWindow<ShopWindow>();
    Guidance::HideAll(*this);
    if (GameCamera::Instance()) GameCamera::Instance()->Zoom(ZoomLevel::Normal);
}

// Questions -----------------------------------------------------------------------------------------------------------

int TutorialPrefabBuyItem::OwnedCount() const {
    return Entity ? static_cast<int>(PlayerEntities::Current()->GetEntities(*Entity).size()) : 0;
}

bool TutorialPrefabBuyItem::IsBuyable() const {
    const Ref<ComponentShopData> offers = Entity ? Entity->GetData<ComponentShopData>() : nullptr;
    return offers && offers->CanBuy();
}

bool TutorialPrefabBuyItem::CanBuy() const {
    // Asked at the start and again after a placement. With a goal of 4 and 3 owned, another one is
    // still to be bought. Without QuitIsUnbuyable, an entity that the shop refuses right now
    // doesn't change the answer.
    return OwnedCount() < desiredCountTemp && (!QuitIsUnbuyable || IsBuyable());
}

bool TutorialPrefabBuyItem::IsOfKind(const EntityBase& entity) const { return &entity.EntityData() == Entity.Get(); }

bool TutorialPrefabBuyItem::IsItsRow(const Value& data) const {
    // The cast gives null for a row whose data isn't an offer, and such a row never matches.
    const auto* offer = dynamic_cast<const ShopItemInfo*>(data.Target());
    return offer != nullptr && offer->Data == Entity;
}

// Returns the view of the entity that the purchase is put into, such as an animal's yard.
Ref<SceneObject> TutorialPrefabBuyItem::ParentView() const {
    const Ref<ComponentShopData> offers = Entity->GetData<ComponentShopData>();
    const Ref<EntityData> kind = offers ? offers->GetParent() : nullptr;
    // Null until the player owns such a parent; AskToDrag and AskToPlace then fall back on the
    // marker.
    const Ref<EntityBase> parent = kind ? PlayerEntities::Current()->GetEntity(*kind) : nullptr;
    return parent ? parent->ViewGameObject() : nullptr;
}

// Following the player ------------------------------------------------------------------------------------------------

void TutorialPrefabBuyItem::FollowShop(ShopWindow& shop) {
    Listen(shop.OnThisOpened, [this] { OnShopOpened(); });
    // Leads back to the request to open the shop, unless the entity is being placed or the lesson
    // is ending.
    Listen(shop.OnThisClosed, [this] { UpdateStage(); });
    Listen(ShopWindow::OnCategoryChanged, [this] { OnCategoryChanged(); });
    Listen(ShopWindow::OnSubcategoryChanged, [this] { OnCategoryChanged(); });
    Listen(PlayerItems::Current()->ItemsUpdatedEvent, [this] {
        // Inventory updates matter only while the lesson waits. In the other states a refresh
        // would tear down the current step's hints and build the same ones again.
        if (state != State::WaitForAvailable || !IsBuyable()) return;
        state = State::Shopping;
        UpdateStage();
    });
}

void TutorialPrefabBuyItem::FollowMap() {
    Listen(EntityBase::OnEntityCreate, [this](EntityBase& entity) {
        // Only records the state. The next UpdateStage, such as the one for the shop's closing,
        // then asks for the placing.
        if (IsOfKind(entity)) state = State::Placing;
    });
    Listen(EntityBase::OnEntityDestroy, [this](EntityBase& entity, bool) {
        if (!IsOfKind(entity)) return;
        // Once the entity is gone there is nothing left to place, so the lesson returns to the
        // shop.
        state = State::Shopping;
        UpdateStage();
    });
    subscriptions.Add<&TutorialPrefabBuyItem::OnDragCancel>(Map::BeforeDragCancel, this);
    // Unlike OnStartBuild, this event also reports construction sites that have to be supplied.
    Listen(EntityBuilder::OnGlobalConfirm, [this](EntityBase& entity, bool isConfirmed) {
        if (isConfirmed && IsOfKind(entity)) Finish(entity);
    });
}

void TutorialPrefabBuyItem::OnShopOpened() {
    if (AutoOpen == OpenType::CategorySelect) {
        // Nothing is refreshed here directly; that is left to the category event, which ends in
        // OnCategoryChanged.
        ShopWindow::Instance()->changeCategory(Entity);
    } else {
        OnCategoryChanged();  // The shop has filled its list before it counted as open.
    }
}

void TutorialPrefabBuyItem::OnCategoryChanged() {
    const auto isWanted = [this](const ShopItemInfo& offer) { return offer.Data == Entity; };
    // Sets the flag afresh for the rows of the new category. OnRowChanged then keeps it up to date
    // while the player scrolls.
    ElementVisible = static_cast<bool>(ShopWindow::Instance()->Items()->Find<ShopItemInfo>(isWanted));
    UpdateStage();
}

void TutorialPrefabBuyItem::OnRowChanged(const IPooledScrollPanelItem& row, bool isVisible) {
    // The list reports its other rows as well. Refreshing only when the wanted row really changes
    // matters, because each refresh drops and renews the very subscriptions that lead here.
    if (ElementVisible == isVisible || !IsItsRow(row.Data())) return;
    ElementVisible = isVisible;
    UpdateStage();
}

void TutorialPrefabBuyItem::OnDragCancel(bool& isAllowed, bool isFailedDrop) {
    // Writing false through the reference refuses the cancel while UI input is restricted. Nothing
    // here sets it to true, so a refusal by another listener stands.
    if (GameCamera::IsRestricted(Restrictions::UI)) isAllowed = false;
    const auto* dragged = dynamic_cast<MapObject*>(Map::DraggedObject());
    if (isFailedDrop && dragged != nullptr && dragged->Data() && IsOfKind(*dragged->Data()->Entity())) {
        TutorialPurchaseActionFail.Raise(instanceName());
    }
}

// Handles one confirmed entity of the kind. Suppose 3 were owned at the start and DesiredCount is
// -2, so the goal is 5: the first placement makes 4 and leads back to the shop, the second makes 5
// and leads on to End.
void TutorialPrefabBuyItem::Finish(EntityBase& entity) {
    ShowPosition(false);
    if (AutoTarget) {
        Targets() = {&entity};
        // The list has been changed directly, so the restrictions that depend on it have to be
        // brought up to date by hand, as in OnBegin.
        TargetLists().UpdateRestrictions();
    }
    if (CanBuy()) {
        state = State::Shopping;
        return UpdateStage();
    }
    if (UsePreferedPosition) SnapToPreferedPosition(entity);
    state = State::End;
    // The shop opens again right after this event if another one can be bought, and OnEnd has to close it.
    Delay::Call(Action<>(this, [this, begun = Phase()] {
        if (Phase() == begun && state == State::End) TryContinue();
    }));
}

void TutorialPrefabBuyItem::SnapToPreferedPosition(EntityBase& entity) const {
    constexpr float Reach = 0.75f;  // in diagonals of the footprint
    const Ref<MapObject> object = entity.GetViewComponentInChildren<MapObject>();
    if (!object) return;
    const Vec3 size = object->MapSize();
    const float distance = (entity.ViewObjectWorldPosition() - PreferedPosition).Length();
    Vec3 place;
    // For a footprint of 3 x 4 the diagonal is 5, so the entity is moved only if it stands within
    // 0.75 * 5 = 3.75 of the preferred position. Farther away, or if no free space is found, it
    // stays where the player put it.
    if (distance > Reach * Vec3{size.x, 0, size.z}.Length() || !Map::FindFreeSpace(*object, PreferedPosition, place)) {
        return;
    }
    entity.SetViewObjectWorldPosition(place);
    object->ApplyToMap();
}

// The steps -----------------------------------------------------------------------------------------------------------

void TutorialPrefabBuyItem::UpdateStage() {
    // May be called at any time and as often as needed, because it takes away everything the last
    // step has set up and builds the current one from nothing. The order of the checks matters:
    // the shop may be closed while an entity is being placed, so Placing has to be handled before
    // the window is looked at.
    if (IsComplete()) return;
    Guidance::HideAll(*this);
    GameCamera::Disallow(this);
    rowEvents.Clear();
    if (state == State::End) return;
    if (state == State::Placing) return AskToPlace();
    const Ref<ShopWindow> shop = GUIManager::GetOpened<ShopWindow>();
    // A shop that is still loading is treated like a closed one, because the later steps look for
    // its tabs and rows.
    if (!shop || shop->IsLoading()) return AskToOpenShop();
    if (!shop->IsCategorySelected(*path)) return AskToSelectTab(*shop);
    AskToDrag(*shop);
}

void TutorialPrefabBuyItem::AskToOpenShop() {
    ShowPosition(false);
    Guidance::Say(*this, TextClickShop, TutorialPosition::OverHead, SpeakerObject);
    const Ref<SceneObject> button = ShopButton::Instance() ? &ShopButton::Instance()->GetObject() : nullptr;
    Guidance::PointAtButton(*this, button);
    // The permission is filed under `this`, the key by which UpdateStage takes it back before the
    // next step.
    GameCamera::Allow(this, UnblockOpenPart ? Restrictions::Everything : Restrictions::None, std::vector{button});
}

void TutorialPrefabBuyItem::AskToSelectTab(const ShopWindow& shop) {
    ShowPosition(false);
    // The shop is open in this step, so Say would turn OverHead into the top left; this step names
    // its own corner.
    Guidance::Say(*this, TextSelectCategory, TutorialPosition::TopRight, SpeakerObject);
    const Ref<Button> tab = shop.GetCategoryObject(*path);
    const Ref<SceneObject> button = tab ? &tab->GetObject() : nullptr;
    Guidance::PointAtButton(*this, button);
    GameCamera::Allow(this, Restrictions::None, std::vector{button});
}

void TutorialPrefabBuyItem::AskToDrag(const ShopWindow& shop) {
    PooledScrollPanel& list = *shop.Items();
    // There is a row to point at only while the offer is on the screen, so the flag guards the
    // lookup.
    const Ref<ShopItem> row = ElementVisible ? shop.GetItemObject(*path) : nullptr;
    rowEvents.Add(list.OnItemShow, this, [this](IPooledScrollPanelItem& shown) { OnRowChanged(shown, true); });
    rowEvents.Add(list.OnItemHide, this, [this](IPooledScrollPanelItem& hidden) { OnRowChanged(hidden, false); });
    // Without the row, the whole list takes input, so that the player can scroll. When the row
    // appears, OnRowChanged refreshes the step, and the next pass narrows input to that row. This
    // is why the row events are connected before this return.
    if (!row) return GameCamera::Allow(this, Restrictions::None, std::vector<Ref<SceneObject>>{&list.GetObject()});

    Component& root = RootComponent(*this);
    GameCamera& camera = *GameCamera::Instance();
    // The hand's path starts at the row, and HandAppend adds the place where it ends. The last
    // branch below has no such place and hides the hand again.
    FloatingGUI::HandBegin(&root, &row->GetObject(), Ease::easeInOutBack);
    // A parent takes precedence over the preferred position, here as in AskToPlace.
    if (const Ref<SceneObject> parent = ParentView()) {
        camera.Show(*parent);
        FloatingGUI::HandAppend(&root, parent);
    } else if (preferedPositionTrans) {
        // The new entity doesn't exist yet, but an older one of its kind needs the same room. Its own place counts as
        // free, so this takes the one that is farthest away.
        const std::vector<Ref<EntityBase>>& owned = PlayerEntities::Current()->GetEntities(*Entity);
        // With older entities at distances 2 and 9 from the preferred position, the one at 9 is
        // chosen. If none is owned, the result is end() and the marker stays where it is.
        const auto older = std::ranges::max_element(owned, {}, [this](const Ref<EntityBase>& each) {
            return (each->ViewObjectWorldPosition() - PreferedPosition).Length();
        });
        const Ref<MapObject> object =
            older != owned.end() ? (*older)->GetViewComponentInChildren<MapObject>() : nullptr;
        if (object) SuggestFreePlace(*object);
        ShowPosition(true);
        camera.Show(preferedPositionTrans->Position());
        camera.Zoom(ZoomLevel::Normal);
        FloatingGUI::HandAppend(&root, preferedPositionTrans);
    } else {
        FloatingGUI::Hide(&root);
    }
    camera.MakeRoomForSpeech();
    // Allowing the list as well would allow every other row in it, and the player could buy the wrong thing.
    GameCamera::Allow(this, Restrictions::None, std::vector<Ref<SceneObject>>{&row->GetObject()});
    Guidance::Say(*this, TextBuyObject, TutorialPosition::TopRight, SpeakerObject);
}

void TutorialPrefabBuyItem::AskToPlace() {
    Guidance::Say(*this, TextConfirmBought, TutorialPosition::Top, SpeakerObject);
    ShowPosition(true);
    std::vector<Ref<SceneObject>> allowed;
    // Nothing may be in the player's hand when this runs. Then `allowed` stays empty, and the step
    // consists of the text, the ghost and the freedom to move and zoom the camera.
    if (const IMapObject* dragged = Map::DraggedObject()) {
        SuggestFreePlace(*dragged);
        // A drop may ask for confirmation, with buttons above the object.
        if (const auto node = Bubbles::GetBubbleNode(dragged->GetObject())) allowed.emplace_back(&node->GetObject());
        Component& root = RootComponent(*this);
        FloatingGUI::HandBegin(&root, &dragged->GetObject(), Ease::easeInOutBack);
        const Ref<SceneObject> parent = ParentView();
        if (parent || preferedPositionTrans) FloatingGUI::HandAppend(&root, parent ? parent : preferedPositionTrans);
    }
    GameCamera::Allow(this, Restrictions::Zoom | Restrictions::Move, allowed);
}

// The player may have built on the suggested place.
void TutorialPrefabBuyItem::SuggestFreePlace(const IMapObject& object) const {
    constexpr int SearchRings = 8;
    Vec3 place;
    // The search starts from `PreferedPosition` and not from the marker's last place, so repeated
    // calls don't let the suggestion drift. If no place is found, the marker isn't moved.
    if (!preferedPositionTrans || !Map::FindFreeSpace(object, PreferedPosition, place, SearchRings)) return;
    preferedPositionTrans->SetPosition(place);
}

void TutorialPrefabBuyItem::ShowPosition(bool isVisible) {
    constexpr float GhostAlpha = 0.2f;
    if (!isVisible) {
        if (const auto shown = std::exchange(ghost, nullptr)) shown->Destroy();
        return;
    }
    // An existing ghost is kept, so several steps in a row can ask for it without creating a
    // second one.
    if (ghost || !preferedPositionTrans || !Entity->ViewTemplate()) return;
    ghost = &MobPrefabPool::InstantiateProcessed(*Entity->ViewTemplate(), *preferedPositionTrans,
                                                 {.keepLayers = true, .keepTransform = true});
    // Removes any offset that the template's own transform brings along, so the ghost stands
    // exactly on the marker.
    ghost->SetLocalPosition({});
    if (const auto billboard = ghost->FindBelow<Billboard>(Search::All)) billboard->SetEnabled(true);
    // With its animator disabled and its particles inactive, the ghost stands still beside the
    // real entities.
    if (const auto animator = ghost->FindBelow<StateAnimator>()) animator->SetEnabled(false);
    for (const Ref<Particles>& particles : ghost->FindAllBelow<Particles>()) particles->GetObject().SetActive(false);
    for (const Ref<SpriteView>& sprite : ghost->FindAllBelow<SpriteView>(Search::All)) {
        Color color = sprite->GetColor();
        // Only the alpha is replaced, so each sprite keeps its tint.
        color.a = GhostAlpha;
        sprite->SetColor(color);
    }
}

}  // namespace Tolvar::SDK
