/*
 * Lets the player accept or cancel the drag of a map object and offers extra actions on it. Map
 * events drive it: UpdateConfirmUI shows or removes the controls, and ShowFit marks whether the
 * position is free. Depending on useConfirmationBubbles, the answer comes from bubbles or from the
 * window, whose buttons go through Answer. The extra buttons at the end appear as bubbles in both
 * cases. `bubbles` and `tick` belong together and are reset together.
 */
#include "hud/bubbles/UIConfirmAction.h"

#include <algorithm>

#include "core/config/IconManager.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Screen.h"
#include "entities/map/MapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

void AcceptDrag() { Map::Instance()->DragAccept(); }
void CancelDrag() { Map::Instance()->DragCancel(); }

// Gives null for other kinds of IMapObject and for a map object without a view, so a result also
// proves that the object is a MapObject.
Ref<EntityBase> EntityOf(const IMapObject& object) {
    const auto* mapObject = dynamic_cast<const MapObject*>(&object);
    return mapObject != nullptr && mapObject->View() ? mapObject->View()->Entity() : nullptr;
}

// Returns whether the view can't move far enough up to show the place below the counters.
bool LiesAtUpperBorder(Vec3 place) {
    // When the camera can centre the place, both points coincide and the distance is 0. Otherwise
    // the place stays that far above the screen centre. On a screen 1000 pixels high with counters
    // of 100 scaled pixels, the limit is 500 - 100 = 400, so a distance of 450 counts as the
    // border.
    const Vec2 size = Screen::Size();
    const Vec3 ground = GameCamera::PointFlattenHeight(place);
    const Vec3 nearest = GameCamera::Instance()->GetPointClamped(ground);
    const float above = GameCamera::Camera()->WorldToScreen(ground).y - GameCamera::Camera()->WorldToScreen(nearest).y;
    return above > size.y / 2 - Map::HeightOfButtons * Canvas::ScaleOn(size);
}

}  // namespace

void UIConfirmAction::Describe(TypeBuilder<UIConfirmAction>& type) {
    type.Base<WindowBase>()
        .Field("question", &UIConfirmAction::question)
        .Field("useConfirmationBubbles", &UIConfirmAction::useConfirmationBubbles)
        .Field("confirmBubble", &UIConfirmAction::confirmBubble)
        .Field("cancelBubble", &UIConfirmAction::cancelBubble)
        .Field("customButtons", &UIConfirmAction::customButtons)
        .Field("bubblePriority", &UIConfirmAction::bubblePriority)
        .Operation("Confirm", &UIConfirmAction::Confirm)
        .Operation("Cancel", &UIConfirmAction::Cancel);
}

void UIConfirmAction::OnCreate() {
    Map::OnConfirmUIRequested.Add<&UIConfirmAction::UpdateConfirmUI>(this);
    Map::OnDragCellProgress.Add(this, [this](const Map::DragProgress& drag) { ShowFit(drag.fits); });
    Player::OnBeforeLoad.Add(this, [this] { Close(); });  // The question is about the town that is being left.
}

void UIConfirmAction::OnDestroy() { confirm = cancel = {}; }

// Both callbacks are replaced. With onCancel left out, cancelling just closes the window.
void UIConfirmAction::Init(Action<> onConfirm, Action<> onCancel, std::string_view questionTag) {
    question->SetText(Language::Get(questionTag));
    confirm = std::move(onConfirm);
    cancel = std::move(onCancel);
}

void UIConfirmAction::Answer(const Action<>& chosen) {
    // `chosen` refers to one of the two members cleared below, so it has to be copied first.
    // Calling the copy last lets the callback open the window again with Init without its new
    // callbacks being wiped.
    const Action<> answer = chosen;
    confirm = cancel = {};
    Close();
    if (answer) answer();
}

void UIConfirmAction::UpdateConfirmUI(bool isVisible) {
    IMapObject* selected = Map::CurrentSelected();
    if (!isVisible || selected == nullptr) {
        Close();
        if (bubbles) bubbles->RemoveGroup();
        bubbles = nullptr;
        // The confirm bubble was part of the removed group. Without this reset, later drag
        // progress would still reach for it.
        tick = nullptr;
        return;
    }
    if (!useConfirmationBubbles) {
        Open();
        Init(Bind<&AcceptDrag>(), Bind<&CancelDrag>(), "replace");
    }
    // Repeated requests keep the existing group. In window mode the group is still needed for the
    // custom buttons, but it has no confirm or cancel bubble.
    if (!bubbles) ShowBubbles(*selected);
}

void UIConfirmAction::ShowBubbles(IMapObject& selected) {
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(selected.GetObject());
    if (!node) return;
    bubbles = &node->GroupAdd(this, bubblePriority);
    if (LiesAtUpperBorder(node->GetObject().Position())) GUIManager::UIHide(bubbles, {"Main"});
    if (useConfirmationBubbles) tick = AddButton(*bubbles, confirmBubble, Icons::ok, Bind<&AcceptDrag>());
    // Sets the initial state, since OnDragCellProgress reports only while the object is dragged.
    // The confirm bubble must exist by now, as ShowFit works on `tick`.
    ShowFit(Map::CheckFreeSpace(selected, selected.GetObject().Position()));
    for (const Shared<CustomButton>& button : customButtons) {
        if (!button->IsActive(selected)) continue;
        AddButton(*bubbles, Bubbles::GetPrefab<BubbleIcon>(BubbleType::Button), button->Icon(),
                  Action(button.Get(), [button = button.Get()] {
                      // The selection is looked up at the time of the press, because the object
                      // passed to ShowBubbles may no longer be selected or exist.
                      if (IMapObject* object = Map::CurrentSelected()) button->Press(*object);
                  }));
    }
    // Lessons that restrict the interface refuse to cancel.
    const bool canCancel = !GameCamera::IsRestricted(Restrictions::UI);
    if (useConfirmationBubbles && canCancel) AddButton(*bubbles, cancelBubble, Icons::cancel, Bind<&CancelDrag>());
}

// The confirm bubble may have a ModeSwitcher with one mode for a free position and one for a taken position.
void UIConfirmAction::ShowFit(bool fits) const {
    // Without a confirm bubble or a ModeSwitcher this does nothing, so progress events may arrive
    // in window mode too.
    if (const Ref<ModeSwitcher> modes = tick ? tick->Find<ModeSwitcher>() : nullptr) modes->SetMode(fits ? 0 : 1);
}

Ref<BubbleIcon> UIConfirmAction::AddButton(BubbleGroup& group, const Ref<BubbleIcon>& prefab, Icons icon,
                                           Action<> action) {
    const Ref<BubbleIcon> bubble = group.AddPrefab(prefab);
    if (!bubble) return nullptr;
    bubble->Set(IconManager::Get(icon));
    ExBubbleButton::AddOnClick(*bubble, std::move(action));
    return bubble;
}

// Extra buttons -------------------------------------------------------------------------------------------------------

Icons FlipButton::Icon() const { return Icons::flip; }
bool FlipButton::IsActive(const IMapObject& selected) const { return selected.IsFlipable(); }
void FlipButton::Press(IMapObject& selected) const { selected.SetFlipped(!selected.IsFlipped()); }

constinit StaticEvent<bool(const EntityData&)> InStorageButton::OnCanReturn;

Icons InStorageButton::Icon() const { return Icons::storage; }

bool InStorageButton::IsActive(const IMapObject& selected) const {
    const Ref<EntityBase> entity = EntityOf(selected);
    // A non-null entity means that EntityOf has already found a MapObject, so the cast to a
    // reference can't throw. The entity test must therefore stay in front.
    if (!entity || !entity->IsComplete() || !dynamic_cast<const MapObject&>(selected).Storeable()) return false;
    const Ref<ComponentShopData> shop = entity->GetData<ComponentShopData>();
    return shop && !shop->ShopPacks().empty() && OnCanReturn.AllOr(true, entity->EntityData());
}

// Only asks the question; the entity moves when the player agrees. The red button accepts the drag
// instead, so refusing storage leaves the object at its new position.
void InStorageButton::Press(IMapObject& selected) const {
    const Ref<EntityBase> entity = EntityOf(selected);
    if (!entity) return;
    // The drag ends before the entity goes into storage. The entity is tested again because the
    // dialog may have been open for a while.
    const auto putAway = [entity] {
        CancelDrag();
        if (entity) entity->Controller()->AddEntityInStorage(*entity);
    };
    GUIController::ShowDialog(Language::Get("instorage_title"),
                              {GUIController::AddItemsList(Language::Get("instorage_text"), {}),
                               GUIController::AddButtonDefault(Language::Get("ok"), Action(entity.Get(), putAway)),
                               GUIController::AddButtonRed(Language::Get("no"), Bind<&AcceptDrag>())});
}

}  // namespace Tolvar::SDK
