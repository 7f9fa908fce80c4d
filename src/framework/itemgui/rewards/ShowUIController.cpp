/*
 * Opens one destination when a button is clicked or the ShowInterface operation is called. The
 * bank page comes first, then the target window, which is opened for the player's entity if it is
 * an entity window and such an entity exists, and plainly otherwise.
 */
#include "itemgui/rewards/ShowUIController.h"

#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void ShowUIController::Describe(TypeBuilder<ShowUIController>& type) {
    type.Name("ShowUIController")
        .Base<Component>()
        .Field("button", &ShowUIController::button)
        .Field("closeAllWindows", &ShowUIController::closeAllWindows)
        .Field("Target", &ShowUIController::target)
        .Field("BankPage", &ShowUIController::bankPage)
        .Field("ItemID", &ShowUIController::itemId)
        .Field("entityID", &ShowUIController::entityId)
        .Operation("ShowInterface", &ShowUIController::ShowInterface);
}

void ShowUIController::OnCreate() {
    // Both links are required, even for a bank page, whose target is not used later. If one is
    // missing, the button stays unconnected.
    if (!button || target == nullptr) return Log::Error("[ShowUIController: {}] Не указаны линки", GetObject().Name());
    button->OnClick.Add<&ShowUIController::ShowInterface>(this);
}

void ShowUIController::ShowInterface() {
    // Closing has to come first, or it would also close the window opened below.
    if (closeAllWindows) GUIManager::CloseAllWindows(true);
    if (bankPage) return GUIController::ShowBank(itemId);
    // The target is checked again because the operation can run without the check in OnCreate
    // having passed.
    const Ref<WindowBase> window = target != nullptr ? GUIManager::GetWindow(*target) : nullptr;
    if (auto* entityWindow = dynamic_cast<EntityWindowBase*>(window.Get())) {
        const Ref<EntityData>& record = EntityDatabase::Instance()->Get(entityId);
        // A missing record or entity, as with an ID that the database doesn't know, falls through
        // to the plain Open below. Once an entity is found, that fallback is not used, whatever
        // the window's Open returns.
        if (const Ref<EntityBase> entity = record ? PlayerEntities::Current()->GetEntity(*record) : nullptr) {
            entityWindow->Open(entity);
            return;
        }
    }
    if (window) window->Open();
}

}  // namespace Tolvar::SDK
