/*
 * Registers the widget types with the type system, Button before Toggle, which names it as its
 * base.
 */
#include "engine/canvas/widgets/Types.h"

#include "engine/canvas/widgets/ScrollView.h"
#include "engine/canvas/widgets/TextInput.h"
#include "engine/canvas/widgets/Toggle.h"

namespace Engine {

void RegisterWidgetTypes() {
    Type::Register<Button>();
    Type::Register<Toggle>();
    Type::Register<TextInput>();
    Type::Register<ScrollView>();
}

}  // namespace Engine
