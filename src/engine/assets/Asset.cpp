#include "engine/assets/Asset.h"

#include <algorithm>

#include "engine/log/Log.h"

namespace Engine {

Ref<Asset> Asset::FindPart(std::string_view name) const {
    for (const Owned<Asset>& part : parts) {
        if (part->Name() == name) return part;
    }
    return nullptr;
}

Asset& Asset::AddPart(std::string_view name, const Type& type) {
    const auto found = std::ranges::find_if(
        parts, [&](const Owned<Asset>& part) { return part->Name() == name && &part->GetType() == &type; });
    if (found != parts.end()) {
        std::rotate(found, found + 1, parts.end());  // they stay in the order in which they were added
    } else {
        auto* part = static_cast<Asset*>(type.Make());
        part->SetName(std::string(name));
        if (!assetId.empty()) part->assetId = assetId + '#' + part->Name();
        parts.emplace_back(part);
    }
    return *parts.back();
}

void Asset::DestroyNow() {
    if (IsDead()) return;
    Guard(this, [&] { OnUnloaded(); });
    parts.clear();
    Object::DestroyNow();
}

}  // namespace Engine
