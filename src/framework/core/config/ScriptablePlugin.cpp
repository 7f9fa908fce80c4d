/*
 * Describes the plugin type as an Asset without fields of its own.
 */
#include "core/config/ScriptablePlugin.h"

namespace Tolvar::SDK {

void ScriptablePlugin::Describe(TypeBuilder<ScriptablePlugin>& type) { type.Base<Asset>(); }

}  // namespace Tolvar::SDK
