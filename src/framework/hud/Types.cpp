/*
 * Makes the classes of the heads-up display known to the type system and arranges the start of the
 * production bubbles. RegisterHudTypes first runs the unit and sound registrations, then goes
 * through its own list, and finally hands the bubble setup to a hook that runs after the first
 * scene.
 */
#include "hud/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "hud/bubbles/BubbleKinds.h"
#include "hud/bubbles/FactoryBubbleCreator.h"
#include "hud/bubbles/ItemOrAdsBubble.h"
#include "hud/bubbles/UIConfirmAction.h"
#include "hud/dialogs/ConfirmPaymentPreset.h"
#include "hud/dialogs/ConsumingEntitiesPreset.h"
#include "hud/dialogs/NeedResourcePreset.h"
#include "hud/dialogs/NeedResourcesPresetEx.h"
#include "hud/dialogs/StorageUpgradePreset.h"
#include "hud/dialogs/UIDialog.h"
#include "hud/dialogs/UIDialogMob.h"
#include "hud/dialogs/UIDialogPartKinds.h"
#include "hud/dialogs/UIDialogProgressbar.h"
#include "hud/display/PeopleIndicator.h"
#include "hud/display/ScreenSafeAreaFitter.h"
#include "hud/display/UIMainInterface.h"
#include "hud/hints/UIBaseHint.h"
#include "sounds/Types.h"
#include "units/Types.h"

namespace Tolvar::SDK {

void RegisterHudTypes() {
    // A caller of this function gets the unit and sound types as well and need not register them
    // separately.
    RegisterUnitTypes();
    RegisterSoundsTypes();
    // The list is in alphabetical order. A new class belongs here in addition to having its own
    // Describe function.
    Type::Register<BubblePrice>();
    Type::Register<BubbleRawImage>();
    Type::Register<ConfirmPaymentPreset>();
    Type::Register<ConsumingEntitiesPreset>();
    Type::Register<FlipButton>();
    Type::Register<FriendIcon>();
    Type::Register<InStorageButton>();
    Type::Register<ItemOrAdsBubble>();
    Type::Register<NeedResourcePreset>();
    Type::Register<NeedResourcesPresetEx>();
    Type::Register<PeopleIndicator>();
    Type::Register<ScreenSafeAreaFitter>();
    Type::Register<StorageUpgradePreset>();
    Type::Register<UIBaseHint>();
    Type::Register<UIConfirmAction>();
    Type::Register<UIDialog>();
    Type::Register<UIDialogButton>();
    Type::Register<UIDialogInput>();
    Type::Register<UIDialogMob>();
    Type::Register<UIDialogMobButton>();
    Type::Register<UIDialogPart>();
    Type::Register<UIDialogProgressbar>();
    Type::Register<UIDialogSound>();
    Type::Register<UIDialogText>();
    Type::Register<UIDialogVideo>();
    Type::Register<UIMainInterface>();
    Type::Register<WorkPeopleIndicator>();

    // Only the function is handed over here. Until the hook calls it, FactoryBubbleCreator listens
    // to no producer events, so registration itself creates no bubbles.
    Hooks::AfterFirstScene(FactoryBubbleCreator::Init);
}

}  // namespace Tolvar::SDK
