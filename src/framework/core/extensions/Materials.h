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

/// How a picture is drawn for the moment: flashing, or locked.
enum class SpriteMode : int { Normal, Additive, Grayscale };

/// The shared materials of a scene, and which of them draw the same pictures in another mode.
class Materials final : public Component {
public:
    static void Describe(TypeBuilder<Materials>& type);

    /// None where the scene has no such one.
    static Ref<Material> Get(MaterialType type);

    /// The twin of a material for another mode; the same one when it has none. No material means the default one.
    static Ref<Material> Swap(Ref<Material> current, SpriteMode to);
    /// The same, but only for one that draws in the mode `from`.
    static Ref<Material> Swap(Ref<Material> current, SpriteMode from, SpriteMode to);
    /// For who swaps several times before going back: from the first swap of a normal material until the one back to
    /// Normal, the key stands for that material, whatever the current one is.
    static Ref<Material> Swap(Ref<Object> key, Ref<Material> current, SpriteMode to);

    void OnCreate() override;

private:
    /// The materials of one kind of pictures, by SpriteMode.
    using Family = std::array<Ref<Material>, 3>;

    static const Ref<Material>& In(const Family& family, SpriteMode mode) { return family[static_cast<size_t>(mode)]; }
    static const Family* Find(Ref<Material> current, SpriteMode mode);

    static inline Ref<Materials> instance;
    static inline std::unordered_map<Ref<Object>, Family> swapped;  // by key

    std::map<MaterialType, Ref<Material>> list;
    std::vector<Family> swaps;
    bool useUnknownMode = false;  // a stranger counts as one of the first family
};

}  // namespace Tolvar::SDK
