#pragma once

#include "core/config/MiniDatabase.h"
#include "core/extensions/Materials.h"

namespace Tolvar::SDK {

/// The press feedback of one kind of button.
struct EnhancedButtonKind : MiniDatabaseSettings {
    static void Describe(TypeBuilder<EnhancedButtonKind>& type);

    float Duration = 0.1f;
    Vec3 PressedSize{0.9f, 0.9f, 0.9f};
    /// The start and end colours of the press animation, drawn in `Mode`.
    Color PressedStartColor = Black, PressedColor{0.37f, 0.37f, 0.37f};
    SpriteMode Mode = SpriteMode::Additive;
    std::string PressSound = "tap";
};

/// The game's button kinds. Defaults apply if these settings are missing or a kind is unknown.
class EnhancedButtonSettings final : public MiniDatabase<EnhancedButtonKind> {
public:
    static void Describe(TypeBuilder<EnhancedButtonSettings>& type) {
        type.Name("EnhancedButtonSettings").Base<MiniDatabase>();
    }
};

}  // namespace Tolvar::SDK
