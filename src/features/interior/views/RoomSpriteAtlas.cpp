/*
 * Loads the atlases of a room over several frames, finds sprites in them and releases them.
 * LoadAsync leaves the work to the subclass, which fills `atlases`, and then marks the end itself,
 * so a load that fails or is cancelled on the way also counts as loaded; HasError and IsCancelled
 * tell the difference.
 */
#include "interior/views/RoomSpriteAtlas.h"

#include "engine/assets/Assets.h"
#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

Routine<> RoomSpriteAtlas::LoadAsync(Progress progress) {
    // The constructor sets hasError when the room or its data is missing, so the implementations
    // can use Room()->Data() unchecked.
    if (hasError) co_return;
    co_await LoadImplAsync(progress);
    isLoaded = true;
}

Ref<Sprite> RoomSpriteAtlas::GetSprite(std::string_view name) const {
    for (const Ref<Atlas>& atlas : atlases) {
        if (const Ref<Sprite> sprite = atlas ? atlas->Find(name) : nullptr) return sprite;
    }
    return nullptr;
}

void RoomSpriteAtlas::Dispose() {
    // Has to precede the clear, as the resource variant takes the asset names from `atlases`.
    ReleaseUnmanagedResources();
    isLoaded = false;
    atlases.clear();
}

Routine<> DeliverableRoomSpriteAtlas::LoadImplAsync(Progress progress) {
    Delivery::Keys keys;
    for (const AssetReferenceSpriteAtlas& reference : Room()->Data()->AtlasReferences) keys.push_back(reference.Key());
    if (keys.empty()) keys.push_back(Room()->Data()->atlasReference.Key());
    loader = Delivery::Load(std::move(keys));
    while (!IsCancelled() && loader->GetStatus() == Delivery::Status::Open) {
        progress(loader->Progress() * 100);
        co_await Frame();
    }
    // The loader stays set after a cancel, so Dispose can still release it.
    if (IsCancelled()) co_return;
    hasError = loader->GetStatus() == Delivery::Status::Failed;
    for (const Ref<Asset>& asset : loader->Loaded()) atlases.push_back(Cast<Atlas>(asset));
}

void DeliverableRoomSpriteAtlas::ReleaseUnmanagedResources() {
    if (loader) std::exchange(loader, {})->Release();
}

Routine<> ResourceRoomSpriteAtlas::LoadImplAsync(Progress progress) {
    std::vector<std::string> names = Room()->Data()->Atlases;
    if (names.empty()) names.push_back(Room()->Data()->Name());
    for (const std::string& name : names) {
        // Four names report 0, 25, 50 and 75. A missing atlas is stored as null and so still
        // counts.
        progress(100.0 * static_cast<double>(atlases.size()) / static_cast<double>(names.size()));
        co_await Frame();
        if (IsCancelled()) co_return;
        atlases.push_back(Assets::Get<Atlas>("atlas/" + name));
    }
}

void ResourceRoomSpriteAtlas::ReleaseUnmanagedResources() {
    // Popping each entry leaves nothing to unload twice when the destructor runs after Dispose.
    for (; !atlases.empty(); atlases.pop_back()) {
        if (atlases.back()) Assets::Unload(std::string(atlases.back()->AssetId()));
    }
}

}  // namespace Tolvar::SDK
