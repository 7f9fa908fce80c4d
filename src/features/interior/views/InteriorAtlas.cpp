/*
 * Loads the sprite atlas of one room at a time. Answer first settles what happens to the current
 * atlas, then loads a new one if needed. All requests share Current, isLoading and lastRequest,
 * which may change during any co_await.
 */
#include "interior/views/InteriorAtlas.h"

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

constinit StaticEvent<double> InteriorAtlas::LoadingUpdatePercent;
constinit StaticEvent<const Shared<IRoom>&, const Shared<RoomSpriteAtlas>&> InteriorAtlas::LoadingEnd;
Shared<RoomSpriteAtlas> InteriorAtlas::Current;

void InteriorAtlas::Reset() {
    Current = nullptr;
    isLoading = false;
}

void InteriorAtlas::LoadAsync(const Shared<IRoom>& room) { Delay::Coroutine(Answer(room)); }

Shared<RoomSpriteAtlas> InteriorAtlas::CreateRoomSpriteAtlas(const Shared<IRoom>& room) {
    if (RoomDatabase::Instance()->enableDeliverables) return MakeShared<DeliverableRoomSpriteAtlas>(room);
    return MakeShared<ResourceRoomSpriteAtlas>(room);
}

Routine<> InteriorAtlas::Answer(Shared<IRoom> room) {
    const bool mustLoad = co_await TryUnloadCurrentAsync(room);
    if (mustLoad) co_await LoadRoomAsync(room);
}

Routine<bool> InteriorAtlas::TryUnloadCurrentAsync(Shared<IRoom> room) {
    const int request = ++lastRequest;
    if (!Current) co_return true;
    if (Current->Room().Get() == room.Get() && !Current->IsCancelled()) {
        // The load under way will report the end for this request too.
        if (isLoading) co_return false;
        if (!Current->HasError()) {
            ReportEnd(Current);
            co_return false;
        }
    }
    if (isLoading) {
        Current->Cancel();
        // If rooms B and C are requested in the same frame while A loads, B resumes, finds a newer
        // request number and stops.
        co_await Frame();
        // A later request takes over, and may already have replaced the cancelled atlas.
        if (request != lastRequest) co_return false;
    }
    // Current is emptied first, so it doesn't point to an atlas being disposed.
    std::exchange(Current, {})->Dispose();
    co_return true;
}

Routine<> InteriorAtlas::LoadRoomAsync(Shared<IRoom> room) {
    const Shared<RoomSpriteAtlas> atlas = Current = CreateRoomSpriteAtlas(room);
    isLoading = true;
    co_await atlas->LoadAsync([](double percent) { LoadingUpdatePercent.Raise(percent); });
    co_await Frame();
    // isLoading is left alone here, as it may already belong to a newer load.
    if (atlas->IsCancelled()) co_return;
    isLoading = false;
    ReportEnd(atlas);
}

void InteriorAtlas::ReportEnd(Shared<RoomSpriteAtlas> atlas) {
    LoadingUpdatePercent.Raise(100);
    LoadingEnd.Raise(atlas->Room(), atlas);
}

}  // namespace Tolvar::SDK
