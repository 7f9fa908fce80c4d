#pragma once

#include "engine/events/Action.h"
#include "gui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// One slot in a producer's queue: empty, holding a queued job or a finished product, or locked and for sale.
class TaskItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<TaskItem>& type);

    enum class TaskState { Empty, Queue, Drop, Locked };

    using GUIItem::Init;
    void Init(TaskState newState, const Ref<Sprite>& picture = {}, Action<> onClick = {});
    void InitLocked(int price, Action<> onBuy);
    TaskState State() const { return state; }

    void OnCreate() override;
    void OnDestroy() override { onTap = {}; }

private:
    void HandleClaim() const;
    void HandleUnlock() const;
    void Refresh() const;

    Ref<Label> emptyText, priceText;
    Ref<Image> iconImage;
    Ref<SceneObject> dropObject;
    Ref<Button> claimButton, unlockButton;
    Ref<ModeSwitcher> priceMode;      // Mode 1 means free.
    Ref<ModeSwitcher> stateSwitcher;  // One mode per `TaskState`. If null, the objects above are toggled directly.

    TaskState state = TaskState::Empty;
    Action<> onTap;
};

}  // namespace Tolvar::SDK
