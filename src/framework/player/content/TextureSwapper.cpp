/*
 * Puts a delivered texture into a material and hands the original back later. Swap waits for the
 * delivery, lets UpdateInfo note the original texture and the new owner, and then sets the
 * texture. ReleaseTexture goes through the same UpdateInfo, which restores the original once the
 * owner list is empty. The static modifiedMaterials list is shared, so several references can own
 * one material at a time.
 */
#include "player/content/TextureSwapper.h"

#include <algorithm>

#include "core/runtime/SmartCoroutine.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

void TextureSwapUtility::SwapTextureInMaterial(Ref<Material> material, Reference swapTo, CompleteDelegate onComplete) {
    SmartCoroutine::Start(Swap(material, std::move(swapTo)), std::move(onComplete));
}

Routine<bool> TextureSwapUtility::Swap(Ref<Material> material, Reference swapTo) {
    if (swapTo->IsValid()) co_return true;
    const Shared<Delivery> load = swapTo->Load();
    co_await load;
    // Validity alone is not enough: after a release and a new swap the reference is valid again,
    // but with another delivery. Load is called only on a valid reference, so the check can't
    // start a new load.
    if (!swapTo->IsValid() || swapTo->Load() != load) co_return false;  // it was released in the meantime
    if (!material || !swapTo->Get()) {
        std::string reason = load->Error();
        if (reason.empty()) reason = material ? swapTo->Key() + " is not a texture" : "there is no material";
        Log::Error("There was a problem during the swapping ({}).", reason);
        swapTo->Release();  // otherwise the next attempt would report success
        co_return false;
    }
    // Must run before SetTexture, because it records the material's present texture as the
    // original.
    UpdateInfo(*material, swapTo, Use::Begins);
    material->SetTexture(swapTo->Get());
    co_return true;
}

void TextureSwapUtility::ReleaseTexture(const Ref<Material>& material, const Reference& swapTo) {
    if (!swapTo->IsValid()) return;
    if (material) UpdateInfo(*material, swapTo, Use::Ends);
    swapTo->Release();
}

void TextureSwapUtility::UpdateInfo(Material& material, const Reference& swapTo, Use use) {
    std::erase_if(modifiedMaterials, [](const MaterialInfo& known) { return !known.material; });
    auto info = std::ranges::find(modifiedMaterials, Ref(&material), &MaterialInfo::material);
    // The entry outlives its owners, so a later swap reuses the original recorded first.
    if (info == modifiedMaterials.end()) info = modifiedMaterials.insert(info, {&material, material.GetTexture(), {}});
    // Erasing first keeps a reference from being listed twice, which would leave an owner behind
    // after its release.
    std::erase(info->Owners, swapTo);
    if (use == Use::Begins) info->Owners.push_back(swapTo);
    if (info->Owners.empty()) material.SetTexture(info->OriginalTexture);
}

void TextureSwapper::Describe(TypeBuilder<TextureSwapper>& type) {
    type.Name("Tolvar.SDK.TextureSwapper")
        .Base<Component>()
        .Field("Material", &TextureSwapper::material)
        .Field("SwapTo", &TextureSwapper::key);
}

}  // namespace Tolvar::SDK
