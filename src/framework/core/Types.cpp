/*
 * Makes the core of the framework known to the engine: first the classes, then the functions to
 * run before the first scene and on a reset. RegisterCoreTypes is the one entry point and
 * registers the engine's own types too. The hooks receive functions and decide when to call them;
 * none is called directly here.
 */
#include "core/Types.h"

#include "core/config/BundleManager.h"
#include "core/config/CurrentBundle.h"
#include "core/config/DataManager.h"
#include "core/config/Definitions.h"
#include "core/config/EditorTools.h"
#include "core/config/IconManager.h"
#include "core/config/SceneAddLoader.h"
#include "core/config/SceneData.h"
#include "core/config/WebListener.h"
#include "core/data/General.h"
#include "core/data/PlayerPrefsWrapperConfig.h"
#include "core/extensions/ExternalAppTools.h"
#include "core/extensions/Materials.h"
#include "core/facades/Statistics.h"
#include "core/localisation/Language.h"
#include "core/localisation/LocalizationSettings.h"
#include "core/localisation/LocalizationTable.h"
#include "core/localisation/TextMeshLocale.h"
#include "core/localisation/UILocale.h"
#include "core/runtime/ActionTrigger.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/ConditionComposites.h"
#include "core/runtime/ConditionDeliverable.h"
#include "core/runtime/Delay.h"
#include "core/runtime/GCF.h"
#include "core/runtime/OnCondition.h"
#include "core/runtime/UiActionTriggerDrawer.h"
#include "engine/frame/Hooks.h"
#include "engine/Types.h"

namespace Tolvar::SDK {

void RegisterCoreTypes() {
    // The engine's types come first, so that they are in place before the framework classes that
    // build on them.
    RegisterEngineTypes();
    // Including a header doesn't register its class. A new class that data files should name needs
    // its own line in this list.
    Type::Register<Delay>();
    Type::Register<Clocks>();
    Type::Register<ConditionList>();
    Type::Register<ConditionNot>();
    Type::Register<ConditionDelay>();
    Type::Register<ConditionDeliverable>();
    Type::Register<OnCondition>();
    Type::Register<ActionTriggerTimePeriod>();
    Type::Register<DataManager>();
    Type::Register<BundleManager>();
    Type::Register<Bundle>();
    Type::Register<BundleData>();
    Type::Register<BundleDataMisc>();
    Type::Register<PlayerPrefsWrapperConfig>();
    Type::Register<General>();
    Type::Register<IconManager>();
    Type::Register<SceneData>();
    Type::Register<SceneAddLoader>();
    Type::Register<WebListener>();
    Type::Register<DefinitionManager>();
    Type::Register<DefinitionInfo>();
    Type::Register<PrefabAutoUnpack>();
    Type::Register<Materials>();
    Type::Register<LocalizationSettings>();
    Type::Register<LocalizationTable>();
    Type::Register<UILocale>();
    Type::Register<TextMeshLocale>();
    Type::Register<UiTimePeriodActionTriggerDrawer>();

    // Start-up and reset are registered separately, and a facility may need one or both. Delay has
    // a function in each group, Language only in this one, and Clocks only in the next.
    Hooks::BeforeFirstScene(Delay::Init);
    Hooks::BeforeFirstScene(Language::Init);
    Hooks::BeforeFirstScene(ExternalAppTools::Init);
    // A facility whose state must not survive a reset needs a line here, or its old state would
    // carry over. Registering its class above doesn't do this: Clocks and WebListener appear in
    // both places.
    Hooks::Reset(CurrentBundle::Reset);
    Hooks::Reset(Delay::Reset);
    Hooks::Reset(Clocks::Reset);
    Hooks::Reset(GCF::Reset);
    Hooks::Reset(WebListener::Reset);
    Hooks::Reset(ExternalAppTools::ClearAppsCache);
    Hooks::Reset(Statistics::Reset);
}

}  // namespace Tolvar::SDK
