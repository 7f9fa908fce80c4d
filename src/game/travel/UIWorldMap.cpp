/*
 * Lets the player select a place and loads its scene. On opening, the places are bound to the
 * window and the markers are set. A tap then goes through OnTapped, a payment if a quest asks for
 * one, and MoveToLocation, which closes the window and requests the load. While AwaitArrival waits
 * for that load, isLoading blocks taps and closing. UIWorldMapAwaiter makes a scene load wait for
 * the window's animation.
 */
#include "game/travel/UIWorldMap.h"

#include "characters/events/QuestLogicEvent.h"
#include "characters/events/QuestObjectiveUtilities.h"
#include "core/runtime/Delay.h"
#include "game/travel/UIWorldMapLocation.h"
#include "game/travel/UIWorldMapTrack.h"
#include "gui/windows/GUIManager.h"
#include "items/payment/Payment.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

namespace {

/// Moves `marker` to `place`, or hides it if `place` is null.
void PutMarker(SceneObject& marker, const Ref<UIWorldMapLocation>& place) {
    marker.SetActive(static_cast<bool>(place));
    if (place) marker.SetPosition(place->GetObject().Position());
}

// The conditions are checked anew each frame, so the wait also ends if the window is closed or
// gone, and not only when the flag is cleared.
Routine<> AwaitMapAnimation(Ref<UIWorldMap> window) {
    while (window && window->IsOpened() && window->IsAnimationPlaying) co_await Frame();
}

}  // namespace

void UIWorldMap::Describe(TypeBuilder<UIWorldMap>& type) {
    type.Name("Tolvar.SDK.GUI.Map.UIWorldMap")
        .Base<WindowBase>()
        .Field("markerCurrentLocation", &UIWorldMap::markerCurrentLocation)
        .Field("markerTargetLocation", &UIWorldMap::markerTargetLocation)
        .Field("trackAnimator", &UIWorldMap::trackAnimator)
        .Field("questPaymentTag", &UIWorldMap::questPaymentTag)
        .Field("homeScene", &UIWorldMap::homeScene)
        .Field("IsAnimationPlaying", &UIWorldMap::IsAnimationPlaying)
        .Operation("OnHomeTapped", &UIWorldMap::OnHomeTapped)
        .Operation("_DebugOpen", &UIWorldMap::_DebugOpen);
}

void UIWorldMap::OnCreate() { locations = GetObject().FindAllBelow<UIWorldMapLocation>(Search::All); }

void UIWorldMap::OnOpen() {
    isLoading = false;
    // Cleared first, so that both markers are hidden if no place turns out to be current.
    currentLocation = nullptr;
    for (const Ref<UIWorldMapLocation>& place : locations) {
        place->Init(*this);
        if (place->IsCurrentLocation()) currentLocation = place;
    }
    SetMarker(currentLocation);
    SetSelection(currentLocation);
}

void UIWorldMap::OnClose() {
    for (const Ref<UIWorldMapLocation>& place : locations) place->DeInit(*this);
    isLoading = false;
}

// The selection -------------------------------------------------------------------------------------------------------

void UIWorldMap::SetMarker(const Ref<UIWorldMapLocation>& place) const { PutMarker(*markerCurrentLocation, place); }

void UIWorldMap::SetSelection(const Ref<UIWorldMapLocation>& place) {
    selectedLocation = place;
    const Ref<UIWorldMapLocation> target = place != currentLocation ? place : nullptr;
    PutMarker(*markerTargetLocation, target);
    OnSelectionChanged.Raise(target);
}

void UIWorldMap::OnTapped(UIWorldMapLocation& place) {
    // Opening the window selects the current place A, so a tap on A is ignored at that point. If B
    // is selected instead, a tap on A selects A again and closes the window.
    if (isLoading || selectedLocation == &place) return;
    SetSelection(&place);
    if (selectedLocation == currentLocation) return Close();
    const Shared<Item> price = GetItemRequired(place);
    if (!price) return MoveToLocation(place);
    const Action<> travel(this, [this, target = Ref(&place)] { MoveToLocation(*target); });
    Payment::Pay(*price, travel, {}, questPaymentTag, &GetObject());
}

// Looks only at QuestLogicEnterScene targets. The first of them that asks for an item sets the
// price, and later ones aren't added to it.
Shared<Item> UIWorldMap::GetItemRequired(const UIWorldMapLocation& place) {
    for (const QuestLogic* logic : place.QuestTargets()) {
        if (dynamic_cast<const QuestLogicEnterScene*>(logic) == nullptr) continue;
        if (const Shared<Item> price = ExQuestLogicItems::IsRequestingItem(*logic)) return price;
    }
    return nullptr;
}

// The trip ------------------------------------------------------------------------------------------------------------

void UIWorldMap::OnHomeTapped() {
    Close();
    const Ref<Scene> active = PlayerSceneManager::ActiveScene();
    if (!active || active->Name() != homeScene) PlayerSceneManager::Load(homeScene);
}

// The load is requested outside of the window's routine, because the window may be closed already.
void UIWorldMap::MoveToLocation(UIWorldMapLocation& place) {
    OnLoadBegin.Raise(place);
    // Must come before isLoading is set, because TryClose refuses while it is true.
    Close();
    const RoutineRef<> load = PlayerSceneManager::Load(place.Location());
    if (!GetObject().IsActiveInScene()) return;
    isLoading = true;
    // A wait left over from an earlier trip is stopped, so that it can't clear isLoading or raise
    // OnLoadEnd during this one.
    moveAnimation.Stop();
    moveAnimation = Start(AwaitArrival(load, &place));
}

Routine<> UIWorldMap::AwaitArrival(RoutineRef<> load, Ref<UIWorldMapLocation> place) {
    // If the load isn't running, there is nothing to wait for and the arrival is reported at once.
    if (load.IsRunning()) co_await load;
    // Cleared before the event, so that its listeners can already close the window.
    isLoading = false;
    OnLoadEnd.Raise(*place);
}

void UIWorldMapAwaiter::Describe(TypeBuilder<UIWorldMapAwaiter>& type) {
    type.Name("Tolvar.SDK.GUI.Map.UIWorldMapAwaiter").Base<PlayerSceneManager::Awaiter>();
}

RoutineRef<> UIWorldMapAwaiter::AfterProfileLoad() {
    if (!GUIManager::Instance()) return {};
    return Delay::Coroutine(AwaitMapAnimation(GUIManager::GetWindow<UIWorldMap>()));
}

}  // namespace Tolvar::SDK
