#pragma once

#include <array>
#include <map>
#include <unordered_map>
#include <vector>

#include "core/Core.h"
#include "engine/drawing/Material.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// The materials that the whole game shares.
enum class MaterialType : uint8_t {
    Noone,
    Grayscale,
    GrayscalePost,
    Additive,
    Sprite,
    SpriteDefault,
    UINormal,
    UIAdditive,
    UIPostDraw,
    UIPostDrawAdditive,
    Ice,
    UINormalMasked,
    UIPostMasked,
    Premultiplied,
    UISilhuette,
};

/// A temporary drawing mode: additive for flashing, greyscale for locked things.
enum class SpriteMode : int { Normal, Additive, Grayscale };

/// The shared materials of a scene, and their variants for each SpriteMode.
class Materials final : public Component {
public:
    static void Describe(TypeBuilder<Materials>& type);

    /// Returns the material, or none if the scene doesn't define it.
    static Ref<Material> Get(MaterialType type);

    /// Returns the variant of `current` for mode `to`, or `current` if it has none. None stands for the default
    /// material.
    static Ref<Material> Swap(Ref<Material> current, SpriteMode to);
    /// Swaps only if `current` is a material of mode `from`.
    static Ref<Material> Swap(Ref<Material> current, SpriteMode from, SpriteMode to);
    /// Supports several swaps in a row: the original normal material is remembered under `key`, and used instead of
    /// `current`, until it is swapped back to Normal.
    static Ref<Material> Swap(Ref<Object> key, Ref<Material> current, SpriteMode to) {
        return Swap(key, current, SpriteMode::Normal, to);
    }
    /// The same for a first swap from a material of mode `from`.
    static Ref<Material> Swap(Ref<Object> key, Ref<Material> current, SpriteMode from, SpriteMode to);

    void OnCreate() override;

private:
    /// The variants of one material, indexed by SpriteMode.
    using SwapList = std::array<Ref<Material>, 3>;

    static const Ref<Material>& In(const SwapList& family, SpriteMode mode) {
        return family[static_cast<size_t>(mode)];
    }
    static const SwapList* Find(Ref<Material> current, SpriteMode mode);

    static inline Ref<Materials> instance;
    static inline std::unordered_map<Ref<Object>, SwapList> swapped;  // by key

    std::map<MaterialType, Ref<Material>> list;
    std::vector<SwapList> swaps;
    bool useUnknownMode = false;  // treats unknown materials as members of the first family
};

}  // namespace Tolvar::SDK
