#pragma once

#include "interior/views/RoomSpriteAtlas.h"

namespace Tolvar::SDK {

/// Holds the atlas of the room that was requested last. All views share it, so loading a room releases the previous
/// one.
class InteriorAtlas {
public:
    static void Reset();

    static StaticEvent<double> LoadingUpdatePercent;
    /// Raised for the requests of all views, so listeners must check the room. A cancelled load raises nothing.
    static StaticEvent<const Shared<IRoom>&, const Shared<RoomSpriteAtlas>&> LoadingEnd;
    static Shared<RoomSpriteAtlas> Current;

    /// Starts loading the room's atlas. If it is loaded already, the events are raised before the call returns.
    static void LoadAsync(const Shared<IRoom>& room);
    static Shared<RoomSpriteAtlas> CreateRoomSpriteAtlas(const Shared<IRoom>& room);

private:
    static Routine<> Answer(Shared<IRoom> room);
    /// Returns true if a new load must start.
    static Routine<bool> TryUnloadCurrentAsync(Shared<IRoom> room);
    static Routine<> LoadRoomAsync(Shared<IRoom> room);
    static void ReportEnd(Shared<RoomSpriteAtlas> atlas);

    static inline bool isLoading = false;
    static inline int lastRequest = 0;
};

}  // namespace Tolvar::SDK
