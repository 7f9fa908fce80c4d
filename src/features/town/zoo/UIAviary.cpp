/*
 * Runs the window of an aviary, where the player hands in requested items and buys animals.
 * Opening it moves the camera to the aviary, fills in the offer and the request, and subscribes to
 * the button, the dragged items and changes of the request. Both a sale and a purchase go through
 * a payment that may finish later, so each keeps its own reference to the aviary and checks the
 * situation again once the payment is made. If the deal is no longer possible by then, the items
 * are given back.
 */
#include "town/zoo/UIAviary.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/base/EntityAction.h"
#include "entities/repair/RepairPrompts.h"
#include "entities/shop/ComponentShop.h"
#include "gui/lists/GUIList.h"
#include "gui/toasts/SoaringText.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"
#include "town/zoo/EntityAviary.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

/// Returns whether there is room for another animal, and shows a toast if there isn't.
bool ConfirmRoomIn(const EntityAviary& aviary) {
    constexpr float SecondsOfToast = 2.5f;
    // All aviaries of this kind are counted, so a full aviary passes if another one has a place.
    // The aviary must have a unit type, which holds for callers that got a pack from AnimalPack.
    if (EntityZooAnimal::HasRoomFor(*aviary.UnitType())) return true;
    SoaringText::Show(Language::Get("FailNeedParent"), SecondsOfToast);
    return false;
}

}  // namespace

constinit StaticEvent<const Ref<EntityAviary>&, int> UIAviary::OnRecipeDragStart;
constinit StaticEvent<const UIAviary::RecipeDrag&> UIAviary::OnRecipeDragEnd;

void UIAviary::Describe(TypeBuilder<UIAviary>& type) {
    type.Name("UIAviary")
        .Base<EntityWindowBase>()
        .Field("aviaryName", &UIAviary::aviaryName)
        .Field("buyAnimalInstantlyButton", &UIAviary::buyAnimalInstantlyButton)
        .Field("animalPrice", &UIAviary::animalPrice)
        .Field("animalIcon", &UIAviary::animalIcon)
        .Field("taskItems", &UIAviary::taskItems)
        .Field("rewardItems", &UIAviary::rewardItems)
        .Field("rewardModeSwitcher", &UIAviary::rewardModeSwitcher)
        .Operation("TrySell", &UIAviary::TrySell)
        .Operation("OnRecieptEnter", &UIAviary::OnRecieptEnter);
}

void UIZooInfo::Describe(TypeBuilder<UIZooInfo>& type) { type.Name("UIZooInfo").Base<WindowBase>(); }

// Opening and closing -------------------------------------------------------------------------------------------------

bool UIAviary::Open(const Ref<EntityBase>& entity) {
    if (dynamic_cast<EntityAviary*>(entity.Get()) == nullptr || !EntityWindowBase::Open(entity)) return false;
    if (const Ref<GameCamera>& camera = GameCamera::Instance()) {
        // The zoom is remembered before it is changed, so that OnClose can restore it.
        sourceZoom = camera->ZoomTarget();
        camera->Show(entity->Position());
        camera->Zoom(ZoomLevel::Close);
    }
    return true;
}

void UIAviary::OnOpen() {
    EntityWindowBase::OnOpen();
    entityAviary = dynamic_cast<EntityAviary*>(CurrentEntity().Get());
    if (!entityAviary) return;
    aviaryName->SetText(Language::Get(entityAviary->EntityData().Title()));
    ShowOffer();
    ShowRequest();
    // The pack is looked up at the time of the click, and nothing happens if there is none by
    // then.
    subscriptions.Add(buyAnimalInstantlyButton->OnClick, this, [this] {
        if (const EntityBuildData* const pack = AnimalPack()) BuyAnimal(*pack);
    });
    subscriptions.Add(DragItemPrefab::OnDragStart, this,
                      [this](int itemId) { OnRecipeDragStart.Raise(entityAviary, itemId); });
    subscriptions.Add(DragItemPrefab::OnDragEnd, this, [this](int itemId, bool isCanceled) {
        // A cancelled drag sells nothing, but its end is still reported to the listeners.
        if (!isCanceled) TrySell();
        OnRecipeDragEnd.Raise({entityAviary, itemId, isCanceled});
    });
    subscriptions.Add(EntityAviary::OnGlobalQuestChanged, this, [this](EntityAviary& changed) {
        // The event is shared by all aviaries, so only a change of the one on display redraws the
        // lists.
        if (entityAviary == &changed) ShowRequest();
    });
}

void UIAviary::OnClose() {
    // The stored zoom is reset to -1 as it is read, so it is restored once. A value that isn't
    // positive means that there is nothing to restore.
    const float zoom = std::exchange(sourceZoom, -1);
    if (zoom > 0 && GameCamera::Instance()) GameCamera::Instance()->Zoom(zoom);
}

// The request ---------------------------------------------------------------------------------------------------------

void UIAviary::ShowRequest() const {
    const Shared<QuestInfo>& request = entityAviary->Quest();
    rewardModeSwitcher->SetMode(request ? 1 : 0);
    // Both lists are emptied before the return below, so the items of an ended request don't stay
    // on display.
    taskItems->Clear();
    rewardItems->Clear();
    if (!request) return;
    for (const Shared<Item>& item : request->TaskItems()) {
        taskItems->GetItem<DragItemPrefab>()->Init(item, ItemPrefab::Counts::OfNeeded);
    }
    for (const Shared<QuestReward>& reward : request->Rewards) {
        // Mystery rewards are left out here, and the player sees them only when they are paid.
        if (reward && reward->Visibility == QuestRewardVisibility::Normal)
            rewardItems->GetItem<ItemPrefab>()->Init(Shared<Item>(reward));
    }
}

void UIAviary::TrySell() {
    const Shared<QuestInfo> request = entityAviary ? entityAviary->Quest() : nullptr;
    // A request that can be bought goes on to the payment even if items are missing. Any other
    // must be ready first.
    if (!request || (!request->IsBuyable && !request->Ready())) return;
    // The action keeps the aviary and the request of this moment, because the window may show
    // something else by the time the payment is accepted.
    const Action<> accepted(this, [this, buyer = entityAviary, request] { FinishSale(buyer, request); });
    Payment::Pay(request->TaskItems(), accepted, {}, entityAviary->EntityData().Settings().PaymentTag,
                 entityAviary->ViewGameObject().Get());
}

// The request may have ended while the purchase dialog was open. The player then gets the items back.
void UIAviary::FinishSale(const Ref<EntityAviary>& buyer, const Shared<QuestInfo>& request) {
    // The items have been paid by now. Comparing the request itself keeps them from completing a
    // newer one that the aviary has taken since.
    if (buyer && buyer->Quest() == request && buyer->TryCompleteQuest()) return Close();
    PlayerItems::Current()->AddItems(request->TaskItems(), nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
}

// Buying animals ------------------------------------------------------------------------------------------------------

const EntityBuildData* UIAviary::AnimalPack() const {
    if (!entityAviary || !entityAviary->UnitType()) return nullptr;
    const Ref<ComponentShopData> shop = entityAviary->UnitType()->GetData<ComponentShopData>();
    return shop ? shop->GetPack() : nullptr;
}

void UIAviary::ShowOffer() const {
    const EntityBuildData* const pack = AnimalPack();
    // Without a pack the button is hidden, as there is nothing to buy.
    buyAnimalInstantlyButton->GetObject().SetActive(pack != nullptr);
    // A pack without item data has no price, so the icon and the text stay empty and BuyAnimal
    // passes an empty list to the payment.
    const Shared<Item> price = pack != nullptr && pack->Item.data ? pack->Item.AsItem() : nullptr;
    animalIcon->SetSprite(price ? price->Icon() : nullptr);
    animalPrice->SetText(price ? fmt::format("{}", price->Count()) : "");
}

void UIAviary::BuyAnimal(const EntityBuildData& pack) {
    // Room is checked three times: at the click, when the dialog is confirmed and after the
    // payment. Another animal may take the last place between any two of them, and only the third
    // check has to return the price.
    if (!entityAviary || !ConfirmRoomIn(*entityAviary)) return;
    const ItemList price = pack.Item.data ? ItemList{pack.Item.AsItem()} : ItemList();
    // The price and the aviary are copied into the action, because it runs after this method has
    // returned.
    const auto pay = [this, price, aviary = entityAviary](EntityBase&) {
        if (!ConfirmRoomIn(*aviary)) return;
        const auto deliver = [this, price, aviary](EntityBase&) {
            if (ConfirmRoomIn(*aviary)) {
                CreateAnimal(*aviary);
                // The window may have been closed during the payment, and then there is no offer
                // to redraw.
                if (IsOpened()) ShowOffer();
                return;
            }
            PlayerItems::Current()->AddItems(price, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
        };
        Payment::Pay(price, EntityAction(*aviary, deliver), {}, aviary->EntityData().Settings().PaymentTag,
                     aviary->ViewGameObject().Get());
    };
    GUIController::ShowDialog(Language::Get("buy"),
                              RepairPrompts::Price(price, "animal", EntityAction(*entityAviary, pay)));
}

// OnBuild makes the animal join the nearest aviary with room at once.
void UIAviary::CreateAnimal(const EntityAviary& aviary) {
    // The animal is created at this aviary's position, so this one is the nearest if it has a
    // place. If it is full, the animal joins another aviary with room.
    EntityBase::Create(aviary.UnitType(), aviary.Position())->OnBuild();
}

}  // namespace Tolvar::SDK
