/*
 * Lookups and swaps go through the instance that OnCreate stores; without one, Get returns none
 * and the unkeyed swaps return their input, or the default material for none. A swap finds a
 * family that holds the current material and picks the slot for the wanted mode. The keyed swap
 * also keeps a copy of the family for its key, so later calls needn't recognise the current
 * material.
 */
#include "core/extensions/Materials.h"

#include <algorithm>

#include "core/extensions/ExDictionary.h"
#include "core/extensions/ExList.h"
#include "engine/canvas/Graphic.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

namespace {

Ref<Material> OrDefault(Ref<Material> material) { return material ? material : Graphic::DefaultMaterial(); }

}  // namespace

void Materials::Describe(TypeBuilder<Materials>& type) {
    type.Name("Tolvar.SDK.Materials")
        .Base<Component>()
        .Order(-1000)  // others ask for materials as soon as they are created
        .Field("list", &Materials::list)
        .Field("swaps", &Materials::swaps)
        .Field("useUnknownMode", &Materials::useUnknownMode);
}

void Materials::OnCreate() {
    instance = this;
    // Empty slots become the default material, because the swaps turn an empty `current` into it
    // before they compare.
    for (SwapList& family : swaps) std::ranges::transform(family, family.begin(), OrDefault);
}

Ref<Material> Materials::Get(MaterialType type) {
    return instance ? ExDictionary::GetOrDefault(instance->list, type) : nullptr;
}

const Materials::SwapList* Materials::Find(Ref<Material> current, SpriteMode mode) {
    if (!instance) return nullptr;
    // Compares only the slot of `mode`; if several families share a material there, the first one
    // wins.
    const auto found =
        std::ranges::find(instance->swaps, current, [&](const SwapList& family) { return In(family, mode); });
    return found != instance->swaps.end() ? &*found : nullptr;
}

Ref<Material> Materials::Swap(Ref<Material> current, SpriteMode to) {
    current = OrDefault(current);
    if (!instance) return current;
    for (const SwapList& family : instance->swaps) {
        if (ExList::Contains(family, current)) return In(family, to);
    }
    return current;
}

Ref<Material> Materials::Swap(Ref<Material> current, SpriteMode from, SpriteMode to) {
    current = OrDefault(current);
    const SwapList* family = Find(current, from);
    return family != nullptr ? In(*family, to) : current;
}

Ref<Material> Materials::Swap(Ref<Object> key, Ref<Material> current, SpriteMode from, SpriteMode to) {
    auto entry = swapped.find(key);
    // Once an entry exists, `current` and `from` are ignored: after a swap to Additive, one to
    // Grayscale reads slot 2 of the remembered family.
    if (entry == swapped.end()) {
        current = OrDefault(current);
        const SwapList* family = Find(current, from);
        if (family == nullptr && instance && instance->useUnknownMode && !instance->swaps.empty()) {
            family = &instance->swaps.front();
        }
        if (family == nullptr) {
            Log::Error("Unable to locate swap data for {} as mode {}", current->Name(), Value(from).To<std::string>());
            return current;
        }
        // Drop the keys that were destroyed before they were swapped back.
        std::erase_if(swapped, [](const auto& other) { return !other.first; });
        entry = swapped.emplace(key, *family).first;
    }
    const Ref<Material> result = In(entry->second, to);
    // Erased only after `result` has copied the material out of the entry. The next swap of this
    // key searches afresh.
    if (to == SpriteMode::Normal) swapped.erase(entry);
    return result;
}

}  // namespace Tolvar::SDK
