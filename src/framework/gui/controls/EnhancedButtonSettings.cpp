/*
 * Registers the press feedback of a button kind, such as its duration, scale, colours and sound,
 * as named fields on top of MiniDatabaseSettings; EnhancedButton reads them through Kind().
 */
#include "gui/controls/EnhancedButtonSettings.h"

namespace Tolvar::SDK {

void EnhancedButtonKind::Describe(TypeBuilder<EnhancedButtonKind>& type) {
    type.Name("EnhancedButtonSettings.Settings")
        .Base<MiniDatabaseSettings>()
        .Field("Duration", &EnhancedButtonKind::Duration)
        .Field("PressedSize", &EnhancedButtonKind::PressedSize)
        .Field("PressedStartColor", &EnhancedButtonKind::PressedStartColor)
        .Field("PressedColor", &EnhancedButtonKind::PressedColor)
        .Field("Mode", &EnhancedButtonKind::Mode)
        .Field("PressSound", &EnhancedButtonKind::PressSound);
}

}  // namespace Tolvar::SDK
