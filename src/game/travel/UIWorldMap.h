#pragma once

#include "gui/windows/WindowBase.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

class Item;
class UIWorldMapLocation;
class UIWorldMapTrack;

/// The window for travel between scenes. A tap on one of the places below it starts the trip.
class UIWorldMap final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIWorldMap>& type);

    /// Raised with the selected place, or with null if that is the current one.
    Event<const Ref<UIWorldMapLocation>&> OnSelectionChanged;
    /// Raised with the destination. OnLoadEnd is raised only if the window is still active when the load ends.
    Event<UIWorldMapLocation&> OnLoadBegin, OnLoadEnd;
    /// While this is set and the window is open, UIWorldMapAwaiter holds back the end of a scene load.
    bool IsAnimationPlaying = false;

    const std::vector<Ref<UIWorldMapLocation>>& Locations() const { return locations; }
    const Ref<UIWorldMapLocation>& SelectedLocation() const { return selectedLocation; }

    /// Returns the item that a running quest asks for the trip to `place`, or null if the trip is free.
    static Shared<Item> GetItemRequired(const UIWorldMapLocation& place);

    /// Selects `place` and travels there once its price is paid. For the current place it only closes the window.
    void OnTapped(UIWorldMapLocation& place);
    void OnHomeTapped();
    void MoveToLocation(UIWorldMapLocation& place);
    void _DebugOpen() { Open(); }

    void OnCreate() override;
    void OnDisable() override { isLoading = false; }

private:
    bool TryClose() override { return !isLoading; }
    void OnOpen() override;
    void OnClose() override;

    void SetMarker(const Ref<UIWorldMapLocation>& place) const;
    void SetSelection(const Ref<UIWorldMapLocation>& place);
    Routine<> AwaitArrival(RoutineRef<> load, Ref<UIWorldMapLocation> place);

    // Read from the data file.
    Ref<SceneObject> markerCurrentLocation, markerTargetLocation;
    Ref<UIWorldMapTrack> trackAnimator;  // Optional. The shipped track is on the loading screen instead.
    std::string questPaymentTag, homeScene;

    std::vector<Ref<UIWorldMapLocation>> locations;
    Ref<UIWorldMapLocation> currentLocation, selectedLocation;
    RoutineRef<> moveAnimation;
};

/// Holds back the end of a scene load while the open world map plays an animation.
class UIWorldMapAwaiter final : public PlayerSceneManager::Awaiter {
public:
    static void Describe(TypeBuilder<UIWorldMapAwaiter>& type);

    RoutineRef<> AfterProfileLoad() override;
};

}  // namespace Tolvar::SDK
