#pragma once

#include <string>

#include "core/localisation/LanguageReciever.h"
#include "offers/videos/UIQuestBox.h"

namespace Tolvar::SDK {

/// The place for an offer-wall service. The game has no such service, so the wall is never ready.
class OfferWallQuestController {
public:
    static inline constinit StaticEvent<> onUpdateData;

    static UIQuestBox::Modes Status() { return UIQuestBox::Modes::NotReady; }
    static void QuestButtonPressed() {}
};

/// Fills a UIQuestBox with the state and the texts of the offer wall.
class OfferWallViewController final : public LanguageReciever {
public:
    static void Describe(TypeBuilder<OfferWallViewController>& type);

    void OnCreate() override;
    void OnEnable() override;

private:
    void ChangedLanguage(LanguageCode) override { Refresh(); }
    void Refresh();

    Ref<UIQuestBox> questBox;
    std::string titleText = "offerwall_quest_title", descriptionText = "offerwall_quest_description";
};

}  // namespace Tolvar::SDK
