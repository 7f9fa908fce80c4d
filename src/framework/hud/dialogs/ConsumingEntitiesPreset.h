#pragma once

#include "core/data/StringHashed.h"
#include "hud/dialogs/UIDialogPreset.h"

namespace Tolvar::SDK {

/// Shows which of the player's buildings use up items.
class ConsumingEntitiesPreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<ConsumingEntitiesPreset>& type);

    void OnCreate() override;

private:
    void ShowConsumingEntities(const Action<>& accept);

    StringLocale titleWindowText = "consuming_entities_title";
    StringHashed category;  // of these buildings
};

}  // namespace Tolvar::SDK
