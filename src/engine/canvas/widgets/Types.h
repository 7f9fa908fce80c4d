#pragma once

namespace Engine {

void RegisterWidgetTypes();

}  // namespace Engine
