#pragma once

#include "core/data/StringHashed.h"
#include "hud/dialogs/UIDialogPreset.h"

namespace Tolvar::SDK {

/// Shows a dialog listing the player's buildings that consume items.
class ConsumingEntitiesPreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<ConsumingEntitiesPreset>& type);

    void OnCreate() override;

private:
    void ShowConsumingEntities(const Action<>& accept);

    StringLocale titleWindowText = "consuming_entities_title";
    StringHashed category;  // The category of the buildings to list.
};

}  // namespace Tolvar::SDK
