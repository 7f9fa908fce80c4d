#pragma once

#include "core/config/MiniDatabase.h"
#include "core/extensions/Materials.h"

namespace Tolvar::SDK {

/// How buttons of one kind answer a finger.
struct EnhancedButtonKind : MiniDatabaseSettings {
    static void Describe(TypeBuilder<EnhancedButtonKind>& type);

    float Duration = 0.1f;
    Vec3 PressedSize{0.9f, 0.9f, 0.9f};
    /// The colours from and to which it goes in the mode.
    Color PressedStartColor = Black, PressedColor{0.37f, 0.37f, 0.37f};
    SpriteMode Mode = SpriteMode::Additive;
    std::string PressSound = "tap";
};

/// The kinds of buttons that the game has. Without them, or for an unknown kind, the defaults hold.
class EnhancedButtonSettings final : public MiniDatabase<EnhancedButtonKind> {
public:
    static void Describe(TypeBuilder<EnhancedButtonSettings>& type) {
        type.Name("EnhancedButtonSettings").Base<MiniDatabase>();
    }
};

}  // namespace Tolvar::SDK
