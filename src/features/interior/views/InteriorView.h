#pragma once

#include <map>

#include "engine/events/Subscriptions.h"
#include "interior/views/InteriorViewSlot.h"
#include "interior/views/RoomSpriteAtlas.h"

namespace Tolvar::SDK {

class ModeSwitcher;
class SimplePool;
class UIValueSlider;

/// Loads a room and draws each of its items in the look that the player gave it.
class InteriorView final : public Component {
public:
    static void Describe(TypeBuilder<InteriorView>& type);

    enum class LoadState : uint8_t { Ready, Locked, AtlasLoading, PartLoading, Error };
    /// Receives the room and whether it was loaded.
    using LoadCallback = Action<const Shared<IRoom>&, bool>;
    using Slots = std::map<std::string, Ref<IInteriorViewSlot>, std::less<>>;

    Event<> OnRoomLoadBegin;
    /// Raised only if the load succeeded.
    Event<> OnRoomLoad;

    /// Empties the view, abandons a running load and loads `room` over the next frames.
    void LoadRoom(const Shared<IRoom>& room, LoadCallback callback = {});
    /// Returns null until the load has finished.
    Shared<IRoom> CurrentLoadRoom() const { return roomIsLoad ? currentLoadRoom : nullptr; }
    /// Returns the slots by part name, including hidden ones of rooms shown earlier.
    const Slots& Parts() const { return parts; }
    /// Returns the size of the drawn room, including the view's origin.
    Vec2 SizeRoom() const { return sizeRoom; }
    float ScrollSpeed() const { return scrollSpeed; }

    /// Does nothing unless the view shows `room`.
    void DrawRoomProgress(IRoom& room);
    /// An empty or unknown variant hides the item.
    void SetItem(std::string_view item, std::string_view variant, bool isPreview = false);
    /// Shows the item with its appear effect, and returns the effect's length in seconds.
    float AnimateItem(std::string_view item, std::string_view variant);
    void DisableItem(std::string_view item);
    std::span<const ItemPart> GetItemParts(std::string_view item, std::string_view variant) const;
    /// Returns the slot of a part, or none.
    Ref<IInteriorViewSlot> FindSlot(std::string_view part) const;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void SetLoadMode(LoadState state) const;
    void UpdateSlider(double percent);
    void OnAtlasLoaded(const Shared<IRoom>& room, const Shared<RoomSpriteAtlas>& atlas);
    Routine<> LoadParts();
    void AddPart(const RoomSlot& slot, int index);
    void EndLoadRoom(IRoom& drawn);
    void CalculateSize();
    void FinishLoad(bool isSuccess);

    Ref<SceneObject> root;
    Ref<SimplePool> partPool;
    Ref<UIValueSlider> loadSlider;
    bool skipLocked = false;
    Ref<ModeSwitcher> loadSwitcher;
    float scrollSpeed = 0.2f;

    Slots parts;
    Shared<IRoom> currentLoadRoom;
    Shared<RoomSpriteAtlas> roomAtlas;
    bool roomIsLoad = false;
    LoadCallback loadCallback;
    Vec2 sizeRoom;
    RoutineRef<> partLoading;
    Subscriptions loading;
};

/// Covers a view while it loads a room, and stays if the load fails.
class LoadingRoomScreen final : public Component {
public:
    static void Describe(TypeBuilder<LoadingRoomScreen>& type);

    enum class Mode : uint8_t { Show, Hide };

    Mode mode() const;
    void Show();
    void Hide();

    void OnCreate() override;

private:
    Ref<ModeSwitcher> modeSwitcher;
    Ref<InteriorView> owner;
};

}  // namespace Tolvar::SDK
