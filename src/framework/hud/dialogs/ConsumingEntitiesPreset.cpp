/*
 * Lists the player's entities of one configured category in a dialog and passes the caller's
 * callback on as the answer. The entities are looked up anew for each request, so the list
 * reflects the current registry.
 */
#include "hud/dialogs/ConsumingEntitiesPreset.h"

#include "entities/registry/PlayerEntities.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void ConsumingEntitiesPreset::Describe(TypeBuilder<ConsumingEntitiesPreset>& type) {
    type.Name("ConsumingEntitiesPreset")
        .Base<UIDialogPreset>()
        .Field("titleWindowText", &ConsumingEntitiesPreset::titleWindowText)
        .Field("Type", &ConsumingEntitiesPreset::category);
}

void ConsumingEntitiesPreset::OnCreate() {
    GUIController::OnShowConsumingEntitiesRequested.Add<&ConsumingEntitiesPreset::ShowConsumingEntities>(this);
}

void ConsumingEntitiesPreset::ShowConsumingEntities(const Action<>& accept) {
    std::vector<uint16_t> ids;
    for (const Ref<EntityBase>& entity : PlayerEntities::Current()->GetEntities(category.Hash())) {
        ids.push_back(entity->GetEntityID().GetValue());
    }
    GUIController::Elements elements;
    // Two texts are in play: titleText heads the list, while titleWindowText is the title of the
    // dialog.
    const std::string caption = AddCaption(elements, titleText.Text());
    elements.push_back(GUIController::AddEntitiesList(caption, std::move(ids)));
    AddAnswer(elements, accept);
    // Cancelling closes all windows, whereas the accept callback from StorageUpgradePreset leads
    // back to the upgrade dialog.
    GUIController::ShowDialog(titleWindowText.Text(), elements, [] { GUIManager::CloseAllWindows(); });
}

}  // namespace Tolvar::SDK
