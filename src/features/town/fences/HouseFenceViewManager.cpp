/*
 * Guides the player through building and deleting house fences. A fence kind dropped on a house
 * becomes a preview with a question; a confirmed payment makes it permanent, while a refusal, a
 * failed payment or an unanswered question undoes it. `asked` holds the preview only while its
 * question is pending, and whoever settles the question takes it out, so that two outcomes can't
 * both act on it. Tapping a fence selects it and shows the delete button, which leads to a second
 * question. Both questions use the same window type and share `questionSubscriptions`.
 */
#include "town/fences/HouseFenceViewManager.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Messages.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "gui/windows/GUIManager.h"
#include "hud/bubbles/UIConfirmAction.h"
#include "itemgui/widgets/EntityExplanation.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "town/fences/HouseFenceBuilder.h"
#include "world/bubbles/BubbleButton.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

namespace {

bool IsInStorage(const EntityData& kind) {
    const std::vector<Ref<EntityData>>& stored = PlayerEntities::Current()->GetEntitiesInStorage();
    // Records are matched by address, so `kind` has to be the very object that the storage list
    // refers to, not an equal copy.
    return std::ranges::any_of(stored, [&](const Ref<EntityData>& record) { return record == &kind; });
}

void UndoFencePreview(const Ref<HouseFence>& preview) {
    if (preview && HouseFenceBuilder::Instance()) HouseFenceBuilder::Instance()->UndoPreview(*Shared(preview.Get()));
}

}  // namespace

void HouseFenceViewManager::Describe(TypeBuilder<HouseFenceViewManager>& type) {
    type.Name("Tolvar.SDK.Fences.HouseFenceViewManager")
        .Base<Component>()
        .Field("fenceCategory", &HouseFenceViewManager::fenceCategory)
        .Field("houseCategory", &HouseFenceViewManager::houseCategory)
        .Field("deleteButton", &HouseFenceViewManager::deleteButton)
        .Field("deleteTag", &HouseFenceViewManager::deleteTag)
        .Field("buildTag", &HouseFenceViewManager::buildTag);
}

void HouseFenceViewManager::OnCreate() {
    subscriptions.Add<&HouseFenceViewManager::GameCameraOnPreClick>(GameCamera::OnPreClick, this);
    subscriptions.Add<&HouseFenceViewManager::OnClick>(FenceView::OnClick, this);
    subscriptions.Add<&HouseFenceViewManager::MapOnIsNodeAvailable>(Map::IsNodeAvailable, this);
    // A fence is refused everywhere but on a house, so the map's words about missing room would mislead.
    subscriptions.Add(Map::OnDragCellProgress, this, [this](const Map::DragProgress& drag) {
        const Ref<EntityBase> fence = HouseFenceBuilder::EntityOf(&drag.object);
        // The message appears only for a fence that doesn't fit and has no free place nearby; in
        // the other cases the player can still find a spot by dragging.
        if (Vec3 nearby; !IsFence(fence) || drag.fits || Map::FindFreeSpace(drag.object, fence->Position(), nearby))
            return;
        Messages::Show(EntityExplanation(fence->EntityData()).InWords(), 2);
    });
    subscriptions.Add<&HouseFenceViewManager::StartBuild>(ShoppingController::OnCustomBuild, this);
    // The button and frame belong to a fence of the profile that is about to be replaced.
    subscriptions.Add(Player::OnBeforeLoad, this, [this] { HideOffer(); });
    if (deleteButton) deleteButton->SetOnClick(Bind<&HouseFenceViewManager::AskToDelete>(this));
}

void HouseFenceViewManager::OnDestroy() {
    subscriptions.Clear();
    // Cleared before the window closes, so that closing it doesn't call NoteQuestionClosed on an
    // object that is being destroyed.
    questionSubscriptions.Clear();
    if (std::exchange(asked, nullptr)) GUIManager::CloseWindow<UIConfirmAction>();
}

// Building ------------------------------------------------------------------------------------------------------------

bool HouseFenceViewManager::IsFence(const Ref<EntityBase>& entity) const {
    return entity && entity->EntityData().Category() == fenceCategory.Hash();
}

Ref<EntityBase> HouseFenceViewManager::HouseOn(const Node* node) const {
    const Ref<EntityBase> entity = HouseFenceBuilder::EntityOn(node);
    return entity && entity->EntityData().Category() == houseCategory.Hash() ? entity : nullptr;
}

// Gives true for anything but a fence, so that this handler doesn't restrict other objects. A
// fence needs a house that doesn't have the same kind yet; a different kind on that house is no
// obstacle.
bool HouseFenceViewManager::MapOnIsNodeAvailable(const IMapObject& object, const Node& node) const {
    const Ref<EntityBase> dragged = HouseFenceBuilder::EntityOf(&object);
    if (!IsFence(dragged)) return true;
    const Ref<EntityBase> house = HouseOn(&node);
    return house && !HouseFenceBuilder::Instance()->FenceExists(house->ID(), dragged->EntityData().ID());
}

Ref<UIConfirmAction> HouseFenceViewManager::OpenQuestion() {
    const Ref<UIConfirmAction> window = GUIManager::OpenWindow<UIConfirmAction>();
    return window && window->IsOpened() ? window : nullptr;
}

// The result tells whether the request was handled here, not whether a fence was built: it is also
// true when the house already has this kind or the window refuses to open.
bool HouseFenceViewManager::StartBuild(const ShoppingController::BuildRequest& request) {
    if (!Player::IsAtHome() || !IsFence(&request.entity)) return false;
    const Ref<EntityBase> house = HouseOn(Map::Instance()->At(request.entity.ViewObjectPosition()));
    if (!house) return false;
    // Only one preview can be pending, so an earlier unanswered one goes before `asked` is set
    // again.
    UndoAsked();
    HouseFenceBuilder& builder = *HouseFenceBuilder::Instance();
    const EntityData& kind = request.entity.EntityData();
    if (builder.FenceExists(house->ID(), kind.ID())) return true;

    // The window is opened before the preview is laid, so that a refusal leaves nothing to undo.
    const Ref<UIConfirmAction> window = OpenQuestion();
    if (!window) return true;
    asked = builder.AddPreview(kind, *house).Get();
    window->Init(Bind<&HouseFenceViewManager::Pay>(this), Bind<&HouseFenceViewManager::UndoAsked>(this), buildTag);
    questionSubscriptions.Add<&HouseFenceViewManager::NoteQuestionClosed>(window->OnThisClosed, this);
    return true;
}

// The window closes before it calls an answer, so only the next frame shows whether the question went unanswered.
void HouseFenceViewManager::NoteQuestionClosed() {
    questionSubscriptions.Clear();
    Delay::Call(Action<>(this, [this, closed = asked] {
        // If Pay or UndoAsked has run by then, `asked` is null, and if another build has begun, it
        // is a different preview. Only an unchanged `asked` means that nobody answered.
        if (asked == closed) UndoAsked();
    }));
}

// Emptying `asked` first makes a repeated call harmless, since UndoFencePreview ignores null.
void HouseFenceViewManager::UndoAsked() { UndoFencePreview(std::exchange(asked, nullptr)); }

Shared<Item> HouseFenceViewManager::GetPrice(const EntityData& kind) const {
    const Ref<ComponentShopData> shop = kind.GetData<ComponentShopData>();
    // A kind without shop data or without a price also ends up at zero coins, so the result is
    // never null here and Pay can dereference it.
    const Shared<Item> price = shop && !IsInStorage(kind) ? shop->GetPrice() : nullptr;
    return price ? price : MakeShared<Item>(Item::Coin(), 0);
}

void HouseFenceViewManager::Pay() {
    // Taking the preview out of `asked` keeps the delayed check in NoteQuestionClosed from undoing
    // it while the payment is still running.
    const Ref<HouseFence> preview = std::exchange(asked, nullptr);
    if (!preview || !preview->IsPreview) return;
    const Ref<EntityData> kind = EntityDatabase::Instance()->Get(preview->FenceID);
    const auto keep = [preview, kind] {
        // The preview may have been destroyed during the payment, in which case the stored fence
        // isn't used up either.
        if (!preview) return;
        preview->IsPreview = false;
        // A stored kind costs zero coins, so the storage entry is what the player really gives. It
        // is removed only after the payment has gone through.
        if (IsInStorage(*kind)) PlayerEntities::Current()->RemoveEntityFromStorage(*kind);
    };
    // The failure branch needs its own copy of the preview, because `asked` no longer holds it.
    Payment::Pay(*GetPrice(*kind), {this, keep}, {this, [preview] { UndoFencePreview(preview); }},
                 kind->Settings().PaymentTag, &GetObject());
}

// Deleting ------------------------------------------------------------------------------------------------------------

void HouseFenceViewManager::ShowDeleteButton(bool isShown) const {
    if (deleteButton) deleteButton->GetObject().SetActive(isShown);
}

void HouseFenceViewManager::OnClick(FenceView& piece) {
    if (!Player::IsAtHome() || GUIManager::AnyWindowsOpened()) return;
    HouseFenceBuilder& builder = *HouseFenceBuilder::Instance();
    // Stays null if the piece has no owner or the owner's house can't be found; the button is then
    // hidden and the selection dropped.
    const Ref<EntityBase> house =
        piece.Owner ? PlayerEntities::Current()->GetEntityByID(EntityID(piece.Owner->HouseId)) : nullptr;
    ShowDeleteButton(static_cast<bool>(house));
    if (!house) return builder.DeselectFence();
    // AskToDelete passes no fence along, so this selection decides what DeleteFence removes.
    builder.SelectFence(*piece.Owner);
    if (deleteButton) deleteButton->GetObject().SetPosition(house->ViewObjectPosition());
}

void HouseFenceViewManager::GameCameraOnPreClick() {
    // A tap on the button itself must not hide it, as that tap still has to reach AskToDelete.
    if (deleteButton && Map::GetScreenPointCollider() != &deleteButton->GetObject()) HideOffer();
}

void HouseFenceViewManager::HideOffer() {
    // The active button marks an open offer. Without this check, each tap elsewhere would also
    // clear a highlight that a road has put up.
    if (!deleteButton || !deleteButton->GetObject().IsActive()) return;
    ShowDeleteButton(false);
    SelectionHighlight::HideArea();
}

// The frame shows which fence the question is about.
void HouseFenceViewManager::AskToDelete() {
    ShowDeleteButton(false);
    const Ref<UIConfirmAction> window = OpenQuestion();
    // With no window there is no closing event either, so NoteDeletionAnswered would not come to
    // hide the frame.
    if (!window) return SelectionHighlight::HideArea();
    const auto remove = [] { HouseFenceBuilder::Instance()->DeleteFence(); };
    // Refusing needs no action, because nothing has been changed before the answer.
    window->Init({this, remove}, {}, deleteTag);
    questionSubscriptions.Add<&HouseFenceViewManager::NoteDeletionAnswered>(window->OnThisClosed, this);
}

// Runs whenever the window closes, whatever the answer, so the frame goes in either case.
void HouseFenceViewManager::NoteDeletionAnswered() {
    questionSubscriptions.Clear();
    SelectionHighlight::HideArea();
}

}  // namespace Tolvar::SDK
