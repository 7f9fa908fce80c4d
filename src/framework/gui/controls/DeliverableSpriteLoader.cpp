/*
 * Fetches a sprite by address and shows it in the Image, or else the SpriteView, on the same
 * object. Load starts a delivery and the routine ShowWhenLoaded, which polls the handle once a
 * frame and then reports success or failure. The handle stays set after either result, until
 * Release drops it.
 */
#include "gui/controls/DeliverableSpriteLoader.h"

#include "engine/canvas/Image.h"
#include "engine/drawing/SpriteView.h"
#include "engine/log/Log.h"
#include "engine/text/Split.h"

namespace Tolvar::SDK {

void DeliverableSpriteLoader::Describe(TypeBuilder<DeliverableSpriteLoader>& type) {
    type.Base<Component>()
        .Field("reference", &DeliverableSpriteLoader::reference)
        .Field("autoLoad", &DeliverableSpriteLoader::autoLoad)
        .Field("autoUnload", &DeliverableSpriteLoader::autoUnload);
}

bool DeliverableSpriteLoader::IsLoaded() const { return handle && handle->IsOver(); }

void DeliverableSpriteLoader::OnEnable() {
    // The flag survives a disable when autoUnload is off, so the wait resumes on the same handle
    // instead of loading again.
    if (isWaiting) {
        Restart(waiting, ShowWhenLoaded());
    } else if (autoLoad && !handle && !reference.empty()) {
        Load(reference);
    }
}

void DeliverableSpriteLoader::OnDisable() {
    if (autoUnload) Unload();
}

void DeliverableSpriteLoader::Load(std::string address) {
    reference = std::move(address);
    Release();
    // Hides only a picture without a sprite, so an earlier one stays on display while the next
    // loads.
    if (!ShownSprite()) Show(nullptr);
    // For "atlas/items#gem" this delivers "atlas/items", and ShowWhenLoaded looks up "gem" in it.
    handle = Delivery::Load({std::string(SplitAt(reference, '#').first)});
    isWaiting = true;
    Restart(waiting, ShowWhenLoaded());
}

void DeliverableSpriteLoader::Unload() {
    if (!handle) return;
    Show(nullptr);
    Release();
}

void DeliverableSpriteLoader::Release() {
    waiting.Stop();
    isWaiting = false;
    // Emptied before the event, so listeners find IsInitialized() false and a repeated call raises
    // nothing.
    if (std::exchange(handle, {})) OnReleased.Raise();
}

Routine<> DeliverableSpriteLoader::ShowWhenLoaded() {
    while (!handle->IsOver()) co_await Frame();
    // Cleared before the events, because a listener that calls Load sets it again.
    isWaiting = false;
    Ref<Asset> asset = handle->Loaded().empty() ? nullptr : handle->Loaded().front();
    const std::string_view part = SplitAt(reference, '#').second;
    if (asset && !part.empty()) asset = asset->FindPart(part);
    if (const Ref<Sprite> sprite = Cast<Sprite>(asset)) {
        Show(sprite);
        OnSucceeded.Raise();
    } else {
        Log::Error("Sprite load failed.");
        OnFailed.Raise();
    }
}

Ref<Sprite> DeliverableSpriteLoader::ShownSprite() const {
    if (const Ref<Image> image = Find<Image>()) return image->GetSprite();
    const Ref<SpriteView> view = Find<SpriteView>();
    return view ? view->GetSprite() : nullptr;
}

void DeliverableSpriteLoader::Show(Ref<Sprite> sprite) const {
    const auto showOn = [&](auto& picture) {
        picture.SetSprite(sprite);
        picture.SetEnabled(static_cast<bool>(sprite));
    };
    if (const Ref<Image> image = Find<Image>()) {
        showOn(*image);
    } else if (const Ref<SpriteView> view = Find<SpriteView>()) {
        showOn(*view);
    }
}

}  // namespace Tolvar::SDK
