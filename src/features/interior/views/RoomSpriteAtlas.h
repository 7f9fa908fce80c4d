#pragma once

#include "engine/routines/Routine.h"
#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

/// The atlases of one room, which are loaded and released together.
class RoomSpriteAtlas : public Counted {
public:
    /// Receives the progress of a load in percent.
    using Progress = void (*)(double);

    explicit RoomSpriteAtlas(Shared<IRoom> atlasRoom)
        : hasError(!atlasRoom || !atlasRoom->Data()), room(std::move(atlasRoom)) {}

    const Shared<IRoom>& Room() const { return room; }
    /// Returns whether the load has ended, even if it failed or was cancelled.
    bool IsLoaded() const { return isLoaded; }
    bool HasError() const { return hasError; }
    bool IsCancelled() const { return isCancelled; }

    Routine<> LoadAsync(Progress progress);
    /// Makes a running load end in the next frame.
    void Cancel() { isCancelled = true; }
    /// Returns the sprite from the first atlas that has it, or none.
    Ref<Sprite> GetSprite(std::string_view name) const;
    void Dispose();

protected:
    virtual Routine<> LoadImplAsync(Progress progress) = 0;
    virtual void ReleaseUnmanagedResources() = 0;

    bool hasError;
    std::vector<Ref<Atlas>> atlases;

private:
    Shared<IRoom> room;
    bool isLoaded = false, isCancelled = false;
};

/// Loads the room's `atlasReferences`, or else its `atlasReference`, through content delivery.
class DeliverableRoomSpriteAtlas final : public RoomSpriteAtlas {
public:
    using RoomSpriteAtlas::RoomSpriteAtlas;

private:
    Routine<> LoadImplAsync(Progress progress) override;
    void ReleaseUnmanagedResources() override;

    Shared<Delivery> loader;
};

/// Loads the shipped atlases that the room names in `atlases`, or else the one named after the room, one per frame.
/// A missing atlas is not an error.
class ResourceRoomSpriteAtlas final : public RoomSpriteAtlas {
public:
    using RoomSpriteAtlas::RoomSpriteAtlas;
    ~ResourceRoomSpriteAtlas() override { ReleaseUnmanagedResources(); }

private:
    Routine<> LoadImplAsync(Progress progress) override;
    void ReleaseUnmanagedResources() override;
};

}  // namespace Tolvar::SDK
