#pragma once

#include <ranges>

#include "core/Core.h"
#include "engine/assets/AssetReference.h"

namespace Tolvar::SDK::ExDeliverables {

/// Returns the last loaded asset of class T among the references, or none.
template<class T, std::ranges::bidirectional_range References>
Ref<T> GetAsset(const References& references) {
    for (auto reference = std::rbegin(references); reference != std::rend(references); ++reference) {
        if (const Ref<T> asset = Cast<T>(reference->Get())) return asset;
    }
    return nullptr;
}

/// Releases all references, the last one first.
template<std::ranges::bidirectional_range References>
void Release(References& references) {
    for (auto reference = std::rbegin(references); reference != std::rend(references); ++reference)
        reference->Release();
}

}  // namespace Tolvar::SDK::ExDeliverables
