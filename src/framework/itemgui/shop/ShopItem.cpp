/*
 * Presents one shop offer as a card that can be bought or dragged onto the map. Init() turns the
 * offer into a mode, and IsActive() derives from that mode whether the card reacts to dragging and
 * buying. During a drag the list scrolls along until the card is pulled out. Once the pointer
 * passes PopThreshold, the drag is ended and Leave() either starts the placement or explains how
 * many people are needed.
 */
#include "itemgui/shop/ShopItem.h"

#include <cmath>

#include "core/data/NumberShortener.h"
#include "core/enums/ExEnum.h"
#include "core/localisation/Language.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "engine/input/Screen.h"
#include "engine/text/Split.h"
#include "entities/base/EntityData.h"
#include "entities/population/Population.h"
#include "entities/shop/ComponentShop.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/windows/GUIController.h"
#include "itemgui/shop/ShoppingController.h"
#include "itemgui/shop/ShopWindow.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<const EntityData&, bool> ShopItem::OnSetBuyEntity;
constinit StaticEvent<PointerEvent&> ShopItem::OnBeginDragItem;
constinit StaticEvent<PointerEvent*> ShopItem::OnEndDragItem;

void ShopItem::Describe(TypeBuilder<ShopItem>& type) {
    type.Name("ShopItem")
        .Base<GUIItem>()
        .Field("icon", &ShopItem::icon)
        .Field("newBadge", &ShopItem::newBadge)
        .Field("price", &ShopItem::price)
        .Field("nameText", &ShopItem::nameText)
        .Field("countText", &ShopItem::countText)
        .Field("needLevelText", &ShopItem::needLevelText)
        .Field("infoButton", &ShopItem::infoButton)
        .Field("buyButton", &ShopItem::buyButton)
        .Field("modeSwitcher", &ShopItem::modeSwitcher)
        .Field("dragger", &ShopItem::dragger);
}

void ShopItem::OnCreate() {
    // The layout position is recorded once. Dragging offsets the card from it, and Init() and
    // Return() bring the card back to it.
    rest = dragger->LocalPosition();
    scroller = GetObject().FindAbove<ScrollView>(Search::All);
    if (infoButton) infoButton->OnClick.Add<&ShopItem::ShowHint>(this);
    if (buyButton) buyButton->OnClick.Add<&ShopItem::BuyFromButton>(this);
}

void ShopItem::OnEnable() {
    ScaleTween& pop = dragger->FindOrAdd<ScaleTween>();
    // The stages are set only once, as the tween stays on the object. Each enabling then replays
    // the pop from a scale of 0.1 over 1.1 to 1.
    if (pop.Stages().empty()) {
        pop.SetStages({{0.1f, 0.1f, 0.1f}, {1.1f, 1.1f, 1.1f}, {1, 1, 1}});
        pop.SetDuration(0.2f);
    }
    pop.Reset();
    pop.PlayForward();
    PlayerItems::OnGlobalItemsUpdate.Add<&ShopItem::HandleItems>(this);
}

void ShopItem::OnDisable() {
    PlayerItems::OnGlobalItemsUpdate.Remove<&ShopItem::HandleItems>(this);
    SetPulledOut(false);
    // A card disabled in mid-drag has no pointer event to pass on, so listeners of OnEndDragItem
    // must accept null.
    if (std::exchange(isDragging, false)) OnEndDragItem.Raise(nullptr);
}

// Display -------------------------------------------------------------------------------------------------------------

ShopItem::Modes ShopItem::Mode() const { return static_cast<Modes>(modeSwitcher->Mode()); }

// The two population modes count as active although people are lacking, so that the card can still
// be dragged out and Leave() can explain the reason.
bool ShopItem::IsActive() const {
    switch (Mode()) {
        case Modes::Free:
        case Modes::Ready:
        case Modes::InStorage:
        case Modes::NeedPopulation:
        case Modes::NeedMaxPopulation:
            return true;
        default:
            return false;
    }
}

void ShopItem::OnShow() { Init(Shared(dynamic_cast<ShopItemInfo*>(data.Target()))); }

void ShopItem::Init(const Shared<ShopItemInfo>& newOffer) {
    GUIItem::Init();
    // A card can be given a new offer while it is still gliding back, so the movement is stopped
    // before the position is reset.
    returning.Stop();
    dragger->SetLocalPosition(rest);
    offer = newOffer;
    // Must be cleared before CanNotBuy() may set it, since a value left from the previous offer
    // would keep HandleItems() from updating the price.
    needPeople = 0;
    for (const Ref<Image>& image : icon) image->SetSprite(offer->Data->IconGUI());
    nameText->SetText(offer->Name);
    ShowPrice(offer->Price);
    if (newBadge) newBadge->SetActive(offer->IsNew);
    ShowCount(offer->CountText);

    modeSwitcher->ResetMode();
    // Stored copies come before any purchase check, so an entry with 2 in storage shows "2" and
    // can be placed even if it is not buyable now.
    if (offer->CountInStorage > 0) {
        modeSwitcher->SetMode(Modes::InStorage);
        ShowCount(std::to_string(offer->CountInStorage));
    } else if (offer->Buyable) {
        modeSwitcher->SetMode(offer->IsFree() ? Modes::Free : Modes::Ready);
    } else {
        CanNotBuy();
    }
}

void ShopItem::ShowPrice(const Shared<Item>& item) const {
    if (!price) return;
    if (!item) return price->Init(item);
    const bool isEnough = PlayerItems::Current()->CanRemoveItem(*item);
    price->Init(item->Data(), ToStringShortened(item->Count()),
                isEnough ? FontColorSettings::StandartColor() : FontColorSettings::BadColor());
}

// The player may earn the price while the shop is open.
void ShopItem::HandleItems(const ItemChange& change) const {
    // While needPeople is set, the price field shows a number of people, which the real price must
    // not overwrite.
    if (offer && needPeople == 0 && offer->Price && offer->Price->ID() == change.id) ShowPrice(offer->Price);
}

void ShopItem::ShowCount(const std::string& text) const {
    if (!countText) return;
    countText->GetObject().SetActive(!text.empty());
    countText->SetText(text);
}

// Chooses one mode from reasons that may be combined; the first matching branch wins. A population
// limit together with a low level gives NeedPopulation, but together with a reached limit it falls
// through to BoughtOut or NeedLevel, depending on whether there is a ClosestPack.
void ShopItem::CanNotBuy() {
    const auto fails = [reasons = offer->Buyable.Type](CanBuyResult reason) {
        return ExEnum::HasAnyFlags(reasons, reason);
    };
    using enum CanBuyResult;
    if (fails(FailPoplulationLimit) && !fails(FailLimitReached)) {
        if (offer->ClosestPack != nullptr) AskForPeople(offer->ClosestPack->PopulationRequired);
        modeSwitcher->SetMode(Modes::NeedPopulation);
    } else if (fails(FailCustom) && !fails(FailLimitReached | FailInsufficientLevel)) {
        // If there is room, the custom reason is not about population, and the mode stays as
        // ResetMode() left it.
        if (Population::HasRoomFor(*offer->Data)) return;
        AskForPeople(Population::ValueWith(*offer->Data));
        modeSwitcher->SetMode(Modes::NeedMaxPopulation);
    } else if (fails(FailNeedParent) && !fails(FailInsufficientLevel)) {
        modeSwitcher->SetMode(Modes::NeedParent);
    } else if (offer->ClosestPack == nullptr) {
        modeSwitcher->SetMode(Modes::BoughtOut);
    } else {
        modeSwitcher->SetMode(Modes::NeedLevel);
        if (needLevelText) needLevelText->SetText(WhyNot());
    }
}

// Reuses the price field for the number of people, under the item of the real price. An offer
// without a price only stores the number for the dialog in Leave().
void ShopItem::AskForPeople(int people) {
    needPeople = people;
    if (offer->Price) ShowPrice(MakeShared<Item>(offer->Price->ID(), people));
}

std::string ShopItem::WhyNot() const {
    // Reads ClosestPack without a check, which holds because CanNotBuy() calls this only after
    // ruling out null.
    if (ExEnum::HasAllFlags(offer->Buyable.Type,
                            CanBuyResult::FailInsufficientLevel | CanBuyResult::FailLimitReached)) {
        return Language::Get("FailInsufficientLevel", {std::to_string(offer->ClosestPack->level)});
    }
    std::string reasons;
    // Message is a comma-separated list of localisation keys. "A,B" becomes both translations
    // joined by a space, and the level of the first pack then fills their placeholder.
    for (std::string_view left = offer->Buyable.Message; !left.empty();) {
        const auto [reason, others] = SplitAt(left, ',');
        reasons += (reasons.empty() ? "" : " ") + Language::Get(reason);
        left = others;
    }
    return Language::Fill(reasons, std::array{std::to_string(offer->ShopData->ShopPacks().front().level)});
}

void ShopItem::ShowHint() { ShopWindow::Instance()->HintShow(offer->Data, GetObject()); }

// Buying and dragging -------------------------------------------------------------------------------------------------

void ShopItem::BuyEntity(bool staysWhereDropped) {
    if (!IsActive()) return;
    // Holds its own reference, as the entry is still needed for the event after the shop has
    // closed.
    const Ref<EntityData> bought = offer->Data;
    ShoppingController::CreateDraggable(
        bought, offer->CountInStorage > 0 ? ShoppingController::Source::Storage : ShoppingController::Source::Shop,
        staysWhereDropped ? ShoppingController::Drop::Stays : ShoppingController::Drop::Asks);
    ShopWindow::Instance()->Close();
    OnSetBuyEntity.Raise(*bought, staysWhereDropped);
}

void ShopItem::OnBeginDrag(PointerEvent& event) {
    // A card with a buy button is not dragged itself; its drags only scroll the list.
    isDragging = !buyButton;
    if (scroller) scroller->OnBeginDrag(event);
    OnBeginDragItem.Raise(event);
}

void ShopItem::OnDrag(PointerEvent& event) {
    if (scroller && !isPulledOut) scroller->OnDrag(event);
    const bool isBlocked = GameCamera::IsRestricted(Restrictions::UI) && GameCamera::CheckUIClickBlocked(GetObject());
    if (!isDragging || !IsActive() || isBlocked) return;
    returning.Stop();
    if (event.position.x > PopThreshold * static_cast<float>(Screen::Size().x)) {
        // Ending the drag here clears isDragging, so later events of the same gesture cannot call
        // Leave() again. OnEndDrag() may start the glide back, which is stopped at once in favour
        // of a jump to the rest position.
        OnEndDrag(&event);
        returning.Stop();
        dragger->SetLocalPosition(rest);
        return Leave();
    }
    PointerEvent press = event;
    // The way is measured from the press, not from the last event, and in the space of the card's
    // parent, to match its local position.
    press.position = event.pressPosition;
    const SceneObject& space = *dragger->Parent();
    const Vec2 way = event.PositionOn(space) - press.PositionOn(space);
    // A mostly vertical drag scrolls the list. A drag towards the map pulls the card out.
    constexpr float ShortestPull = 16;
    // A way of (20, 30) pulls the card out, as 20 exceeds max(16, 15). A way of (20, 50) does not,
    // as it would need more than 25. Once out, the card stays out until the drag ends.
    if (way.x > std::max(ShortestPull, std::abs(way.y) / 2)) SetPulledOut(true);
    // The card follows the finger only partly.
    const float sideways = std::copysign(std::pow(std::abs(way.x), 0.65f), way.x) * 2;
    dragger->SetLocalPosition(rest + Vec3(sideways, way.y * 0.1f, 0));
}

// A canvas with its own order is drawn above the window and is not clipped by the list.
void ShopItem::SetPulledOut(bool isOut) {
    // Repeated calls with the same state stop here, so the hint is hidden once per pull and not on
    // every drag event.
    if (std::exchange(isPulledOut, isOut) == isOut) return;
    if (isOut) ShopWindow::Instance()->HintHide();
    if (const Ref<Canvas> canvas = dragger->Find<Canvas>()) canvas->SetOwnOrder(isOut);
}

void ShopItem::OnEndDrag(PointerEvent* event) {
    if (scroller) scroller->OnEndDrag(event);
    SetPulledOut(false);
    // The regular end of a gesture that was already ended at the threshold stops here, so
    // OnEndDragItem is raised once per drag.
    if (!std::exchange(isDragging, false)) return;
    if (IsActive() && !returning.IsRunning()) returning = Start(Return());
    OnEndDragItem.Raise(event);
}

Routine<> ShopItem::Return() {
    // Each frame leaves a tenth of the distance: 50 becomes 5, then 0.5, then 0.05, which ends the
    // loop. The last step sets the exact position.
    while (Distance(dragger->LocalPosition(), rest) > 0.1f) {
        dragger->SetLocalPosition(rest + (dragger->LocalPosition() - rest) * 0.1f);
        co_await Frame();
    }
    dragger->SetLocalPosition(rest);
}

void ShopItem::Leave() {
    const auto explain = [this](const char* title, const char* text, const char* remedy) {
        // Captures only the pointer, not the card, because the button may be pressed long after
        // this call. The pointer stays valid as long as callers pass string literals.
        const auto openShop = [remedy] { ShopWindow::Show(EntityDatabase::GetCategoryHash(remedy)); };
        GUIController::ShowDialog(
            Language::Get(title),
            {GUIController::AddItemsList(Language::Get(text, {std::to_string(needPeople)}), {}),
             GUIController::AddButtonDefault(Language::Get("ok"), Action<>(ShopWindow::Instance().Get(), openShop))});
    };
    // The population modes must be handled before BuyEntity(), which would accept them because
    // IsActive() does.
    if (Mode() == Modes::NeedMaxPopulation) {
        explain("maxPeopleLocale", "maxPeopleTextLocale", "administration");
    } else if (Mode() == Modes::NeedPopulation) {
        explain("workPeopleLocale", "workPeopleTextLocale", "homes");
    } else {
        BuyEntity(true);
    }
}

}  // namespace Tolvar::SDK
