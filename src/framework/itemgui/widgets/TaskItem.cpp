/*
 * Shows one slot in one of four states and passes clicks on its buttons to a stored callback. Both
 * ways of filling it save the state and the callback, then call Refresh, which hands the state to
 * a mode switcher or toggles the parts itself.
 */
#include "itemgui/widgets/TaskItem.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void TaskItem::Describe(TypeBuilder<TaskItem>& type) {
    type.Name("TaskItem")
        .Base<GUIItem>()
        .Field("emptyText", &TaskItem::emptyText)
        .Field("priceText", &TaskItem::priceText)
        .Field("iconImage", &TaskItem::iconImage)
        .Field("dropObject", &TaskItem::dropObject)
        .Field("claimButton", &TaskItem::claimButton)
        .Field("unlockButton", &TaskItem::unlockButton)
        .Field("priceMode", &TaskItem::priceMode)
        .Field("stateSwitcher", &TaskItem::stateSwitcher);
}

void TaskItem::OnCreate() {
    // Registered once. The handlers read `onTap` at the time of the click, so each Init can
    // replace the action.
    if (claimButton) claimButton->OnClick.Add<&TaskItem::HandleClaim>(this);
    if (unlockButton) unlockButton->OnClick.Add<&TaskItem::HandleUnlock>(this);
}

void TaskItem::HandleClaim() const {
    // Both buttons share one callback, which buys the slot while it is locked. The state check
    // keeps a claim click from buying.
    if (onTap && state != TaskState::Locked) onTap();
}

void TaskItem::HandleUnlock() const {
    if (onTap && state == TaskState::Locked) onTap();
}

void TaskItem::Init(TaskState newState, const Ref<Sprite>& picture, Action<> onClick) {
    Init();
    state = newState;
    onTap = std::move(onClick);
    iconImage->SetSprite(picture);
    Refresh();
}

void TaskItem::InitLocked(int price, Action<> onBuy) {
    Init();
    state = TaskState::Locked;
    onTap = std::move(onBuy);
    if (priceText) priceText->SetText(std::to_string(price));
    // A price of 0 selects mode 1, while a price of 50 selects mode 0 and shows the number set
    // above.
    if (priceMode) priceMode->SetMode(price == 0 ? 1 : 0);
    Refresh();
}

void TaskItem::Refresh() const {
    if (stateSwitcher) {
        stateSwitcher->SetMode(state);
        // The switcher then controls the look alone, and the toggles below are skipped.
        return;
    }
    iconImage->SetEnabled(state == TaskState::Queue || state == TaskState::Drop);
    if (emptyText) emptyText->SetEnabled(state == TaskState::Empty);
    if (unlockButton) unlockButton->GetObject().SetActive(state == TaskState::Locked);
    if (dropObject) dropObject->SetActive(state == TaskState::Drop);
}

}  // namespace Tolvar::SDK
