#include "world/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "gui/Types.h"
#include "world/bubbles/BalloonBubble.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"
#include "world/bubbles/BubbleText.h"
#include "world/bubbles/ItemProgressBubble.h"
#include "world/bubbles/LongPressBubble.h"
#include "world/camera/GameCamera.h"
#include "world/map/CollisionHighlight.h"
#include "world/map/Map.h"
#include "world/map/MapCollider.h"
#include "world/map/MapSettings.h"
#include "world/map/OnTapListener.h"
#include "world/map/SelectionHighlight.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

void RegisterWorldTypes() {
    RegisterGuiTypes();
    Type::Register<BalloonBubble>();
    Type::Register<Bubble>();
    Type::Register<BubbleButton>();
    Type::Register<BubbleFill>();
    Type::Register<BubbleGroup>();
    Type::Register<BubbleIcon>();
    Type::Register<BubbleNode>();
    Type::Register<Bubbles>();
    Type::Register<BubbleText>();
    Type::Register<CollisionHighlight>();
    Type::Register<ConfirmBubble>();
    Type::Register<GameCamera>();
    Type::Register<GameCamera::SerializeData>();
    Type::Register<GameCameraBorder>();
    Type::Register<ItemProgressBubble>();
    Type::Register<LongPressBubble>();
    Type::Register<Map>();
    Type::Register<MapCollider>();
    Type::Register<MapSettings>();
    Type::Register<OnTapListener>();
    Type::Register<SelectionHighlight>();

    Hooks::BeforeFirstScene(ExQueueConditions::InitDefaults);
}

}  // namespace Tolvar::SDK
