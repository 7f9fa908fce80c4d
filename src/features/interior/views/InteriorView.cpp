/*
 * Loads a room in steps and keeps its slots in line with the player's progress. LoadRoom empties
 * the view and requests the atlas, OnAtlasLoaded starts LoadParts, and LoadParts prepares the
 * slots over several frames and then asks for the room to be drawn. EndLoadRoom measures the
 * result, and FinishLoad reports it through the events and the callback. Slots are kept by part
 * name and reused by later rooms, so a new load hides them instead of removing them. The loading
 * screen at the end follows the view through its begin and load events.
 */
#include "interior/views/InteriorView.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "engine/canvas/Rect.h"
#include "gui/sliders/UIValueSlider.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/views/InteriorAtlas.h"
#include "presentation/effects/SimplePool.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void InteriorView::Describe(TypeBuilder<InteriorView>& type) {
    type.Base<Component>()
        .Field("root", &InteriorView::root)
        .Field("partPool", &InteriorView::partPool)
        .Field("loadSlider", &InteriorView::loadSlider)
        .Field("skipLocked", &InteriorView::skipLocked)
        .Field("loadSwitcher", &InteriorView::loadSwitcher)
        .Field("scrollSpeed", &InteriorView::scrollSpeed);
}

void InteriorView::OnEnable() { InteriorViewController::OnDrawRoomProgress.Add<&InteriorView::DrawRoomProgress>(this); }
void InteriorView::OnDisable() {
    InteriorViewController::OnDrawRoomProgress.Remove<&InteriorView::DrawRoomProgress>(this);
}

// Drops the callback without calling it, so a caller whose view is destroyed during a load gets no
// answer.
void InteriorView::OnDestroy() {
    partLoading.Stop();
    loading.Clear();
    loadCallback = {};
}

// Loading -------------------------------------------------------------------------------------------------------------

void InteriorView::SetLoadMode(LoadState state) const {
    if (loadSwitcher) loadSwitcher->SetMode(state);
}

// Stopping the routine and clearing the subscriptions keeps an earlier load from reaching the new
// one, and the earlier callback is replaced without being called. Listeners of OnRoomLoadBegin run
// before anything is reset, so they still see the previous room.
void InteriorView::LoadRoom(const Shared<IRoom>& room, LoadCallback callback) {
    OnRoomLoadBegin.Raise();
    partLoading.Stop();
    loading.Clear();
    roomAtlas = nullptr;
    currentLoadRoom = room;
    loadCallback = std::move(callback);
    roomIsLoad = false;
    for (const auto& [name, slot] : parts) slot->DisablePart();

    // A locked room is refused only if skipLocked is set. That counts as a success:
    // FinishLoad(true) runs within LoadRoom, and the missing atlas makes it choose the Locked
    // mode.
    const bool mayLoad = !skipLocked || !room || room->IsUnlock();
    SetLoadMode(mayLoad ? LoadState::AtlasLoading : LoadState::Locked);
    if (loadSlider) {
        // With a switcher, the slider's visibility is left to the load modes.
        if (!loadSwitcher) loadSlider->GetObject().SetActive(mayLoad);
        loadSlider->SetInstant(0, 100);
    }
    if (!mayLoad) return FinishLoad(true);
    // Both subscriptions come before the request, so that an answer given during LoadAsync isn't
    // missed.
    loading.Add<&InteriorView::UpdateSlider>(InteriorAtlas::LoadingUpdatePercent, this);
    loading.Add<&InteriorView::OnAtlasLoaded>(InteriorAtlas::LoadingEnd, this);
    InteriorAtlas::LoadAsync(room);
}

void InteriorView::UpdateSlider(double percent) {
    if (loadSlider) loadSlider->Set(percent);
}

void InteriorView::OnAtlasLoaded(const Shared<IRoom>& room, const Shared<RoomSpriteAtlas>& atlas) {
    // The event is shared by all views, so the end of another room's atlas has to be ignored while
    // this view goes on waiting.
    if (room.Get() != currentLoadRoom.Get()) return;
    loading.Clear();
    if (loadSlider && !loadSwitcher) loadSlider->GetObject().SetActive(false);
    if (atlas->HasError()) return FinishLoad(false);
    roomAtlas = atlas;
    partLoading = Delay::Coroutine(LoadParts());
}

Routine<> InteriorView::LoadParts() {
    constexpr int SlotsPerFrame = 5;
    SetLoadMode(LoadState::PartLoading);
    int index = 0;
    for (const RoomSlot& slot : currentLoadRoom->Data()->Slots) {
        AddPart(slot, index);
        // Spreads the work over frames: with 12 slots the routine pauses after the 5th and the
        // 10th, and goes straight on after the last two.
        if (++index % SlotsPerFrame == 0) co_await Frame();
    }
    // Subscribed before the call, because the room may be drawn during it.
    loading.Add<&InteriorView::EndLoadRoom>(InteriorViewController::OnRoomDrawn, this);
    InteriorViewController::CallDrawRoom(*currentLoadRoom);
}

void InteriorView::AddPart(const RoomSlot& slot, int index) {
    // The lookup adds an empty entry for a new part name, and the reference lets the spawned slot
    // fill it. A slot left by an earlier room is taken over without another Init and only gets its
    // new place in the order.
    Ref<IInteriorViewSlot>& part = parts[slot.part];
    if (!part) {
        part = partPool->Spawn<IInteriorViewSlot>(*root);
        part->Init(*root, slot);
    }
    part->Transform().SetSiblingIndex(index);
}

void InteriorView::EndLoadRoom(IRoom& drawn) {
    loading.Clear();
    // Only the latest drawing request is kept, so one for another room may have replaced ours.
    if (&drawn != currentLoadRoom.Get()) DrawRoomProgress(*currentLoadRoom);
    // Has to follow the drawing, since only active slots are measured.
    CalculateSize();
    FinishLoad(true);
}

void InteriorView::CalculateSize() {
    // Both corners start at the origin, which is why the size includes it. A slot at x = 300 with
    // width 200 and pivot 0.5 spans 200 to 400, so alone it gives a width of 400, not 200.
    Vec2 lower, upper;
    for (const auto& [name, slot] : parts) {
        const Rect* rect = Rect::Of(&slot->Transform());
        if (rect == nullptr || !slot->Transform().IsActiveInScene()) continue;
        for (float Vec2::* axis : {&Vec2::x, &Vec2::y}) {
            const float start = rect->AnchoredPosition().*axis - rect->Size().*axis * rect->Pivot().*axis;
            lower.*axis = std::min(lower.*axis, start);
            upper.*axis = std::max(upper.*axis, start + rect->Size().*axis);
        }
    }
    sizeRoom = upper - lower;
}

void InteriorView::FinishLoad(bool isSuccess) {
    // A listener may start the next load.
    const Shared<IRoom> room = currentLoadRoom;
    // Taken out before the events are raised, so that a load started by a listener can store its
    // own callback without this call using or erasing it.
    const LoadCallback callback = std::exchange(loadCallback, {});
    // Set before the events so that their listeners get the room from CurrentLoadRoom. It is set
    // after a failure too.
    roomIsLoad = true;
    SetLoadMode(!isSuccess ? LoadState::Error : roomAtlas ? LoadState::Ready : LoadState::Locked);
    if (isSuccess) {
        OnRoomLoad.Raise();
        InteriorViewController::OnRoomWasView.Raise(*room, *this);
    }
    if (callback) callback(room, isSuccess);
}

// Drawing -------------------------------------------------------------------------------------------------------------

void InteriorView::DrawRoomProgress(IRoom& room) {
    if (&room != currentLoadRoom.Get()) return;
    for (const auto& [item, variant] : room.ItemState()) SetItem(item, variant);
    // The default variant is used only if no item at all has a recorded state. A single record is
    // enough to leave the unrecorded items as they are.
    if (!room.ItemState().empty()) return;
    for (const RoomItem& item : room.Data()->Items) SetItem(item.name, room.Data()->defaultVariant);
}

Ref<IInteriorViewSlot> InteriorView::FindSlot(std::string_view part) const {
    const auto found = parts.find(part);
    return found != parts.end() ? found->second : nullptr;
}

std::span<const ItemPart> InteriorView::GetItemParts(std::string_view item, std::string_view variant) const {
    const ItemVariant* found = currentLoadRoom ? currentLoadRoom->Data()->GetItemVariant(item, variant) : nullptr;
    return found != nullptr ? found->parts : std::span<const ItemPart>();
}

void InteriorView::DisableItem(std::string_view item) {
    if (!currentLoadRoom) return;
    // Goes through the item's full part list and not just one variant's parts, so that nothing of
    // the previous look remains when the new one uses fewer parts.
    for (const std::string& part : currentLoadRoom->Data()->GetFullPartList(item)) {
        if (const Ref<IInteriorViewSlot> slot = FindSlot(part)) slot->DisablePart();
    }
}

void InteriorView::SetItem(std::string_view item, std::string_view variant, bool isPreview) {
    // LoadRoom clears the atlas whenever it changes the room, so an atlas that is set belongs to
    // currentLoadRoom.
    if (!roomAtlas) return;
    DisableItem(item);
    using enum IInteriorViewSlot::ItemDisplayMode;
    // Previewing the default variant counts as clearing the item, and previewing another one as
    // building it.
    const auto mode = !isPreview                                           ? normal
                      : variant == currentLoadRoom->Data()->defaultVariant ? cleanPreview
                                                                           : buildPreview;
    for (const ItemPart& part : GetItemParts(item, variant)) {
        if (const Ref<IInteriorViewSlot> slot = FindSlot(part.slot))
            slot->SetPart(roomAtlas->GetSprite(part.image), part, mode);
    }
}

float InteriorView::AnimateItem(std::string_view item, std::string_view variant) {
    if (!roomAtlas) return 0;
    DisableItem(item);
    const RoomItem* record = currentLoadRoom->Data()->GetItem(item);
    const SlotEffects::AppearEffect* effect = nullptr;
    if (record != nullptr && !record->appearEffect.empty())
        effect = FindRoomRecord(RoomDatabase::effects().appearEffects, record->appearEffect);
    for (const ItemPart& part : GetItemParts(item, variant)) {
        if (const Ref<IInteriorViewSlot> slot = FindSlot(part.slot))
            slot->AnimatePart(roomAtlas->GetSprite(part.image), part, effect);
    }
    // Returns at once while the slots go on animating. The result is 0 if the item names no effect
    // or the effect isn't found.
    return effect != nullptr ? effect->duration() : 0;
}

// LoadingRoomScreen ---------------------------------------------------------------------------------------------------

void LoadingRoomScreen::Describe(TypeBuilder<LoadingRoomScreen>& type) {
    type.Base<Component>()
        .Field("_modeSwitcher", &LoadingRoomScreen::modeSwitcher)
        .Field("owner", &LoadingRoomScreen::owner);
}

LoadingRoomScreen::Mode LoadingRoomScreen::mode() const { return static_cast<Mode>(modeSwitcher->Mode()); }
void LoadingRoomScreen::Show() { modeSwitcher->SetMode(Mode::Show); }
void LoadingRoomScreen::Hide() { modeSwitcher->SetMode(Mode::Hide); }

void LoadingRoomScreen::OnCreate() {
    // Without an owner, Show and Hide have to be called from outside. With one, a skipped locked
    // room also hides the screen, because it raises OnRoomLoad.
    if (!owner) return;
    owner->OnRoomLoadBegin.Add<&LoadingRoomScreen::Show>(this);
    owner->OnRoomLoad.Add<&LoadingRoomScreen::Hide>(this);
}

}  // namespace Tolvar::SDK
