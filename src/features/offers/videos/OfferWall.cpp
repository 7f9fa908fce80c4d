/*
 * Shows the offer wall's state and translated texts in a quest box. Creation connects the box's
 * button and the update event; enabling, an update and a language change all lead to Refresh.
 */
#include "offers/videos/OfferWall.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"

namespace Tolvar::SDK {

void OfferWallViewController::Describe(TypeBuilder<OfferWallViewController>& type) {
    type.Base<Component>()
        .Field("questBox", &OfferWallViewController::questBox)
        .Field("titleText", &OfferWallViewController::titleText)
        .Field("descriptionText", &OfferWallViewController::descriptionText);
}

void OfferWallViewController::OnCreate() {
    OfferWallQuestController::onUpdateData.Add<&OfferWallViewController::Refresh>(this);
    questBox->QuestButtonTap.Add(this, [] { OfferWallQuestController::QuestButtonPressed(); });
}

void OfferWallViewController::OnEnable() {
    // This override replaces the base version, which therefore has to be called by hand.
    LanguageReciever::OnEnable();
    Refresh();
}

void OfferWallViewController::Refresh() {
    questBox->SetMode(OfferWallQuestController::Status());
    questBox->Title().SetText(Language::Get(titleText));
    questBox->Description().SetText(Language::Get(descriptionText));
}

}  // namespace Tolvar::SDK
